#pragma once

#include "game/challenges/balls/ball_game.h"
#include "game/challenges/balls/sports_net.h"
#include "game/challenges/poses/lent_pose.h"
#include "game/challenges/poses/sports_throw_pose.h"

namespace KelboGame::Challenges {

/// Five throws at a hoop.
class Basketball final : public BallGame {
public:
    static constexpr float Clean = 0.15f;    // metres from the middle of the hoop

    explicit Basketball(Round& round);

private:
    Plan PlanOf(const Shot& shot) const override;
    void Prepare() override;
    void Swing() override { pose->Throw(); }
    void Holds() override { Rest(pose->HoldPosition()); }
    void Launched(const Shot& shot) override;
    void Flew(Engine::Vec3 from, Engine::Vec3 to) override;
    void Met(Engine::Physics::Collider& other) override;
    void FallThroughNet();
    const char* WhyMissed() const;

    const LentPose<SportsThrowPose> pose;
    Engine::Ref<SportsNet> net;    // of the hoop
    Engine::Vec2 off;              // metres from the middle of it: aside, and too far
};

}
