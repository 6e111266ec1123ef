#pragma once

#include "engine/physics/query.h"

namespace KelboGame::Vehicles {

/// What a motorcycle's tyre does to the ground in one physics step.
struct BikeTyre {
    bool grounded = false;
    Engine::Physics::Hit hit;    // of the ground; its pointers live for one call
    float forwardSlip = 0;       // 0 to 1
    float wheelSpeed = 0;        // m/s of its tread
    Engine::Vec3 velocity;       // of the point where it touches, in the world
};

}
