#pragma once

#include "game/challenges/poses/sports_motions.h"

namespace KelboGame::Challenges {

/// A penalty kick: one long step to the ball, the right leg swings through it, and he steps back. It stands beside his
/// figure, 1.1 m behind the ball, and brings the motions along.
class SportsKickPose final : public Engine::Component {
public:
    static constexpr float Contact = 0.38f;    // seconds until his foot meets the ball
    Engine::Vec3 ball;                         // its middle as it lies there, in the world

    void Kick();
    void ResetPose();    // he stands ready, where he stood

    using Needs = Engine::Types<Engine::Animation::Figure>;
    static constexpr bool OnePerObject = true;
    void Created() override { animator = object.Get<Engine::Animation::Figure>(); }
    void Enabled() override;
    void Frame() override;
    void Pose(int layer) override;
    void Disabled() override;

private:
    Engine::Ref<Engine::Animation::Figure> animator;
    SportsMotions motions;
    float timer = -1;    // seconds since the kick began; below 0 there is none

public:
    FIELDS(SportsKickPose, ball)
};

}
