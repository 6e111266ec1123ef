/*
 * Looks for somebody within the court's area at most five times a second and keeps the answer in
 * between. Vehicles go first, and walkers are looked for if none is there, so drives tells of
 * which kind who is.
 */
#include "game/challenges/badminton/court_intruder.h"

#include "engine/physics/walker.h"
#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Challenges {

using namespace Engine;

namespace {

constexpr double BetweenLooks = 0.2;      // seconds
constexpr float Wide = 3.6f, Long = 7;    // metres from the middle of the court

}

void CourtIntruder::Look(World& world, const CourtLines& lines)
{
    if (world.clock.Now() < looksAgain) return;
    looksAgain = world.clock.Now() + BetweenLooks;
    who = {};
    const auto meets = [&](Object& one) {
        const Vec3 at = one.Position();
        if (std::fabs(lines.Aside(at)) < Wide && std::fabs(lines.BeyondNet(at)) < Long) who = one;
    };
    for (auto* vehicle : world.All<Vehicles::CityVehicle>()) meets(vehicle->object);
    drives = bool(who);
    if (drives) return;
    for (auto* walker : world.All<Physics::Walker>()) meets(walker->object);
}

}
