#pragma once

#include "game/town/services/handle.h"

namespace KelboGame::Town {

/// What the attendant's hands, eyes and back do while he fills up a car. It stands beside his figure.
class FuelAttendantPose final : public Engine::Component {
public:
    // written in each frame by whoever directs him
    Handle nozzle;    // in his right hand
    float working = 0, gripAmount = 0;
    Handle filler;    // its flap or its cap, for his left one
    float leftHandWeight = 0, leftGripAmount = 0;
    Engine::Vec3 lookTarget;
    float bending = 0;    // over his work, 0 to 1; his feet stay where they are

    void Walk(float metresPerSecond);
    void Arrive();    // at once in another place

    using Needs = Engine::Types<Engine::Animation::Figure>;
    static constexpr bool OnePerObject = true;
    void Created() override;
    void Pose(int layer) override;
    void LateFrame() override;

private:
    Engine::Ref<Engine::Animation::Figure> animator;
    std::string gait;

public:
    FIELDS(FuelAttendantPose)
};

}
