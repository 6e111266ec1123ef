#pragma once

#include "engine/physics/query.h"

namespace KelboGame::Vehicles {

class CityVehicle;

/// What a motorcycle's tyre does to the ground in one physics step.
struct BikeTyre {
    bool grounded = false;
    Engine::Physics::Hit hit;    // of the ground; its pointers live for one call
    float forwardSlip = 0;       // 0 to 1
    float wheelSpeed = 0;        // m/s of its tread
    Engine::Vec3 velocity;       // of the point where it touches, in the world
};

/// Marks and dust of tyres, for whoever has no wheels of the physics. A component of the world.
class BikeTyreEffects {
public:
    virtual ~BikeTyreEffects() = default;
    virtual void SubmitBike(CityVehicle& bike, const BikeTyre& front, const BikeTyre& rear, float sidewaysSlip,
                            bool burnout, float dt) = 0;
};

}
