#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/physics/collider.h"
#include "game/street/traffic/traffic_agent.h"
#include "game/vehicles/city_vehicle.h"

/// How it gets round a vehicle that nobody will move out of its lane: one that was parked there, or a wreck.
namespace KelboGame::Street {

using namespace Engine;

namespace {

constexpr float Room = 0.35f;                        // metres between the two
constexpr float Notices = 12;                        // metres before it
constexpr float SeesAhead = 22;                      // metres beyond it that nobody may come from
constexpr float BeforeJunction = 12;                 // metres that are left to be back in the lane
constexpr float Middle = 0.9f, HalfHeight = 0.5f;    // metres above the road, of what would be in the way
constexpr float Oncoming = 0.75f;                    // share of the road to the right of the lane's middle

}

void TrafficAgent::PassParked()
{
    if (passed) {
        const auto* what = passed->what ? passed->what->Get<Vehicles::CityVehicle>() : nullptr;
        if (!joining && what && !what->driver && progress < passed->until) return;
        passed.reset();
        nextSense = 0;
    }
    if (joining || !parked || clearance < TurnsOut || clearance > Notices) return;
    const auto* hull = parked->Get<Physics::Collider>();
    if (!hull) return;
    const Box bounds = hull->Bounds();
    const Town::TrafficLane::Spot spot = Lane().Sample(progress);
    const Vec3 way = spot.forward, right = Cross(Up, way), off = bounds.centre - spot.point;
    const auto reach = [&](Vec3 along) {
        return bounds.half.x * std::fabs(along.x) + bounds.half.z * std::fabs(along.z);
    };
    const float aside = Dot(off, right) + reach(right) + Room + width / 2, beyond = Dot(off, way) + reach(way);
    const float back = beyond + (wheelbase + length) / 2;
    if (aside + width / 2 > Lane().width * Oncoming || LeftOnLane() < back + BeforeJunction) return;

    const float half = (beyond + SeesAhead) / 2;
    const Vec3 middle = spot.point + right * aside + way * half + Up * Middle;
    if (Fits(Physics::Volume::Box({middle, Look(way)}, {width / 2, HalfHeight, half})))
        passed = Passed{parked, aside, progress + back};
}

}
