#pragma once

#include "engine/animation/figure.h"

namespace KelboGame::Challenges {

/// A penalty kick: a step to the ball, the right leg swings through it, and he steps back. It stands beside his figure.
class SportsKickPose final : public Engine::Component {
public:
    static constexpr float Contact = 0.38f;    // seconds until his foot meets the ball
    Engine::Vec3 ball;                         // where it lies, in the world

    void Kick();
    void ResetPose();    // back to where he stood

    using Needs = Engine::Types<Engine::Animation::Figure>;
    static constexpr bool OnePerObject = true;
    void Created() override;
    void Frame() override;
    void Pose(int layer) override;
    void Disabled() override { ResetPose(); }

private:
    void Legs(float weight) const;

    Engine::Ref<Engine::Animation::Figure> animator;
    Engine::Vec3 origin;
    Engine::Vec3 leftFoot, rightFoot;    // their joints, as he stood
    float timer = -1;                    // seconds since the kick began; below 0 there is none

public:
    FIELDS(SportsKickPose, ball)
};

}
