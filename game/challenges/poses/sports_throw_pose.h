#pragma once

#include "game/challenges/poses/sports_motions.h"

namespace KelboGame::Challenges {

/// A throw at the hoop: the ball before the chest, then over the head, then away. It stands beside his figure and brings the
/// motions along.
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
    void Created() override { animator = object.Get<Engine::Animation::Figure>(); }
    void Enabled() override;
    void Frame() override;
    void Pose(int layer) override;
    void Disabled() override;

private:
    Engine::Ref<Engine::Animation::Figure> animator;
    SportsMotions motions;
    float timer = -1;    // seconds since the throw began; below 0 there is none

public:
    FIELDS(SportsThrowPose, Released)
};

}
