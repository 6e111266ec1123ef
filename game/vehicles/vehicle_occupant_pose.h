#pragma once

#include "engine/core/component.h"

namespace KelboGame::Vehicles {

/// How somebody sits in a vehicle.
class VehicleOccupantPose : public Engine::Component {
public:
    virtual Engine::Vec3 PoseAlignment() const = 0;    // from where his hips are now to the seat
};

}
