#pragma once

#include "game/vehicles/riding/bike_ride.h"

namespace KelboGame::Vehicles {

/// For the sources of BikeRide.
struct BikeRide::Moment {
    float dt;
    float steer;           // -1 to 1
    bool ridden, held;     // somebody sits on it; and holds its brake
    Engine::Vec3 moves;    // m/s in its own space
    float speed;

    float throttle = 0;    // -1 to 1
    bool blocked = false;
    bool braking = false;
    bool stays = false;                   // where it came to rest, though nobody brakes
    Engine::Physics::Hit hits[2] = {};    // of the ground, by End

    float Forward() const { return moves.z; }
    bool Held() const { return braking || stays; }
};

}
