#pragma once

#include "engine/maths/vector.h"

namespace KelboGame::Vehicles {

/// What becomes of the rider when his motorcycle hits a wall. A component beside the motorcycle's BikeRide, which asks it.
class RiderThrow {
public:
    virtual ~RiderThrow() = default;

    /// With the motorcycle's velocity before the hit, the way out of the wall, and m/s against it. False: he keeps his seat.
    virtual bool Throw(Engine::Vec3 velocity, Engine::Vec3 normal, float closing) = 0;
    virtual bool Active() const = 0;     // he is off the saddle
    virtual bool Settled() const = 0;    // and has come to rest, or has had time enough
    virtual void Finish() = 0;           // he sits again
};

}
