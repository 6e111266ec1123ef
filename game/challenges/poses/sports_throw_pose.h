#pragma once

#include "engine/animation/figure.h"

namespace KelboGame::Challenges {

/// A throw at the hoop: the ball before the chest, then over the head, then away. It stands beside his figure.
class SportsThrowPose final : public Engine::Component {
public:
    static constexpr float Release = 0.45f;    // seconds until the ball leaves his hands

    void Throw();
    void ResetPose();    // he holds the ball again

    Engine::Vec3 HoldPosition() const;       // of the ball's middle, in the world
    Engine::Vec3 ReleasePosition() const;    // from where it flies
    bool Released() const { return timer >= Release; }

    using Needs = Engine::Types<Engine::Animation::Figure>;
    static constexpr bool OnePerObject = true;
    void Created() override;
    void Frame() override;
    void Pose(int layer) override;

private:
    Engine::Ref<Engine::Animation::Figure> animator;
    float timer = -1;    // seconds since the throw began; below 0 there is none

public:
    FIELDS(SportsThrowPose, Released)
};

}
