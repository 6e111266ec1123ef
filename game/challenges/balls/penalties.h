#pragma once

#include "game/challenges/balls/ball_game.h"
#include "game/challenges/balls/sports_goalkeeper.h"
#include "game/challenges/poses/lent_pose.h"
#include "game/challenges/poses/sports_kick_pose.h"

namespace KelboGame::Challenges {

/// Five kicks at a goal that somebody guards.
class Penalties final : public BallGame {
public:
    static constexpr float HalfGoal = 3.5f, Ground = 0.1f, Bar = 2.32f;    // metres: where a ball's middle is a goal

    explicit Penalties(Round& round);

private:
    Plan PlanOf(const Shot& shot) const override;
    void Prepare() override;
    void Swing() override { kick->Kick(); }
    void Launched(const Shot& shot) override;
    void Flew(Engine::Vec3 from, Engine::Vec3 to) override;
    void Met(Engine::Physics::Collider& other) override;
    bool Decided() const override { return scored || saved; }

    const LentPose<SportsKickPose> kick;
    Engine::Ref<SportsGoalkeeper> keeper;
    bool saved = false;
};

}
