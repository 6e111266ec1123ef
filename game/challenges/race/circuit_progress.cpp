/*
 * Detects when a car's path between two looks crosses the plane of the next gate, and ranks two
 * cars by what they have crossed. A crossing counts only forwards, within the gate's width and
 * height.
 */
#include "game/challenges/race/circuit_progress.h"

#include "engine/maths/ground.h"

#include <utility>

namespace KelboGame::Challenges {

using namespace Engine;

namespace {

constexpr float Jump = 45;            // metres in one frame: somebody has moved it
constexpr float Height = 3;           // metres above or below a gate
constexpr float LeastWay = 0.001f;    // metres across it

}

bool CircuitProgress::Sample(Vec3 car)
{
    // Stored before any early return, so a car that was moved is measured from its new place next
    // time.
    const Vec3 from = std::exchange(before, car);
    if (Finished() || Distance(from, car) > Jump) return false;
    const Vec3 gate = Gate(), way = Normal(Flat(gate - Gate(-1)));
    const float was = Dot(from - gate, way), is = Dot(car - gate, way);
    if (was > 0 || is < 0 || is - was < LeastWay) return false;
    // From 2 m before to 1 m behind, the crossing lies two thirds along the path.
    const Vec3 crossing = Lerp(from, car, -was / (is - was)) - gate;
    if (std::fabs(crossing.y) > Height || std::fabs(Dot(crossing, Cross(Up, way))) > halfWidth) return false;
    gates++;
    // The count starts at gate 1, so driving over the line from the grid completes no lap.
    if (next == 0) laps++;
    next = (next + 1) % route.size();
    return true;
}

Vec3 CircuitProgress::Gate(int ahead) const
{
    const auto count = int(route.size());
    // Adding the count keeps the index from going negative for -1 when the line is next.
    return route[std::size_t((int(next) + ahead + count) % count)];
}

bool CircuitProgress::Leads(Vec3 car, const CircuitProgress& other, Vec3 otherCar) const
{
    if (gates != other.gates) return gates > other.gates;
    return DistanceToNext(car) < other.DistanceToNext(otherCar);
}

}
