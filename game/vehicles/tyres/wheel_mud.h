#pragma once

#include "engine/physics/wheel.h"

namespace KelboGame::Vehicles {

/// A wheel of the player's car in soft mud, as VehicleTyreEffects has just found it. It lives for one call.
struct MudWheel {
    int number;    // below 8
    const Engine::Physics::Wheel& wheel;
    const Engine::Physics::Footing& ground;
    Engine::Vec3 velocity;            // m/s, of the point where it stands
    float groundSpeed, wheelSpeed;    // m/s along the ground, and of its tread: below 0 it turns backwards
    float softness, throttle;         // above 0 to 1; -1 to 1
    float markWidth;                  // metres
    float seconds;                    // since the last time
};

/// Who draws splashes and ruts. It stands beside VehicleTyreEffects on its template "VehicleTyreEffects139", writes to
/// that one's Marks, and asks its Room before it lets anything fly.
class WheelMud : public Engine::Component {
public:
    virtual void Roll(const MudWheel& wheel) = 0;    // for up to four wheels, 25 times a second
    virtual void Leave(int wheel) = 0;               // it has no mud below it: what comes next joins nothing
    virtual int Flying() const = 0;                  // drops that count in the budget
};

}
