#pragma once

#include "engine/maths/vector.h"

namespace KelboGame::Character {

/// How somebody sits in a vehicle. A component beside his figure.
class SeatedPose {
public:
    virtual ~SeatedPose() = default;
    virtual Engine::Vec3 PoseAlignment() const = 0;    // from where his hips are now to the seat
};

}
