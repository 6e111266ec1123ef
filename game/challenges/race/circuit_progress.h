#pragma once

#include "engine/maths/vector.h"

#include <span>

namespace KelboGame::Challenges {

/// Counts the gates that one car of a race has passed: one at each point of the route, across the way to it, and in
/// their order. It looks at the car once a frame.
class CircuitProgress {
public:
    static constexpr int Laps = 3;

    /// The route is closed, and its first point is the line. It must outlive this.
    CircuitProgress(std::span<const Engine::Vec3> route, float halfWidth, Engine::Vec3 car)
        : route(route), halfWidth(halfWidth), before(car)
    {}
    bool Sample(Engine::Vec3 car);    // true when it has passed one since the last look

    int CompletedLaps() const { return laps; }
    int GatesPassed() const { return gates; }
    bool Finished() const { return laps >= Laps; }
    Engine::Vec3 Gate(int ahead = 0) const;    // 0: the next one, -1: the last one passed
    float DistanceToNext(Engine::Vec3 car) const { return Engine::Distance(car, Gate()); }
    bool Leads(Engine::Vec3 car, const CircuitProgress& other, Engine::Vec3 otherCar) const;

private:
    std::span<const Engine::Vec3> route;
    float halfWidth;    // metres
    Engine::Vec3 before;
    std::size_t next = 1;
    int laps = 0, gates = 0;
};

}
