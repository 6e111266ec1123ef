#pragma once

#include "engine/animation/figure.h"

namespace KelboGame::Street {

class StreetPedestrian;

/// What somebody of the street does with head and hands: he looks at whom he talks with, reaches for what he buys, and
/// protects himself. It stands beside his figure.
class StreetPedestrianPose final : public Engine::Component {
public:
    using Needs = Engine::Types<Engine::Animation::Figure>;
    static constexpr bool OnePerObject = true;
    void Created() override;
    void Pose(int layer) override;

private:
    void Look(float dt);
    void React(float weight);
    void Protect(Engine::Animation::Side side, float weight, Engine::Vec3 head, bool duck);
    void Gesture(bool allowed, float beat);

    Engine::Ref<Engine::Animation::Figure> animator;
    Engine::Ref<StreetPedestrian> actor;
    float gestureWeight = 0, gazeWeight = 0;

public:
    FIELDS(StreetPedestrianPose)
};

}
