#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/physics/collider.h"
#include "engine/physics/space.h"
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
constexpr float TurnsIn = 5;                         // metres behind it, to leave the pavement
constexpr float Pavement = 2.5f;                     // metres of it that it drives over when the road is barred
constexpr float ForWalkers = 0.7f;                   // metres that it keeps from them on their pavement
constexpr float Scratches = 0.5f, Creeps = 5;        // metres before another parked one; free for walking pace
constexpr float DrivesOff = 3;                       // km/h; who only gets in is passed all the same

}

void TrafficAgent::PassParked()
{
    if (passed) {
        const auto* what = passed->what ? passed->what->Get<Vehicles::CityVehicle>() : nullptr;
        const bool leaves = what && what->driver && what->SpeedKph() > DrivesOff;
        if (what && !leaves && (joining || progress < passed->until)) {
            // Its nose points aside for a moment. Who or what stands there isn't in the way that it will go.
            const bool squeezes = parked && clearance > Scratches;
            const bool beside = !joining && (!obstacleVehicle || squeezes) && clearance < Notices;
            const float elbows = passed->right < 0 ? ForWalkers : 0;    // over the kerb they walk into its way
            if (beside && ClearBeside(passed->right, clearance + length, elbows))
                clearance = squeezes ? std::max(clearance, Creeps) : Notices;
            return;
        }
        passed.reset();
        nextSense = 0;
    }
    if (!parked || clearance > Notices) return;
    if (joining) {
        if (Clock().Now() < nextCurve) return;
        if (CurveClear(false) || FindCurve(object.Position() - Ahead() * (wheelbase / 2), Ahead()))
            passed = Passed{parked, 0, 0};
        return;
    }
    const auto* hull = parked->Get<Physics::Collider>();
    if (!hull || clearance < TurnsOut) return;
    const Box bounds = hull->Bounds();
    const Town::TrafficLane::Spot spot = Lane().Sample(progress);
    const Vec3 way = spot.forward, right = Cross(Up, way), off = bounds.centre - spot.point;
    const auto reach = [&](Vec3 along) {
        return bounds.half.x * std::fabs(along.x) + bounds.half.z * std::fabs(along.z);
    };
    const float beside = reach(right) + Room + width / 2, beyond = Dot(off, way) + reach(way);
    const float toRight = Dot(off, right) + beside, toLeft = Dot(off, right) - beside;
    const float back = beyond + (wheelbase + length) / 2;
    std::optional<float> side;
    const float seen = std::min(beyond + SeesAhead, std::max(back, LeftOnLane()));    // nobody else is in the junction
    if (toRight + width / 2 <= Lane().width * Oncoming && ClearBeside(toRight, seen)) side = toRight;
    else if (width / 2 - toLeft <= Lane().width * (1 - Oncoming) + Pavement && ClearBeside(toLeft, back + TurnsIn))
        side = toLeft;
    if (!side) return;
    // Near the end of the lane it only gets back into it behind the junction.
    const bool nearEnd = LeftOnLane() < back + BeforeJunction;
    if (nearEnd && (exitLane < 0 || !WayOver() || !traffic->Reserve(Lane().end, *this))) return;
    passed = Passed{parked, *side, progress + back};
}

/// The road, so many metres to the right of its lane and as far ahead; with elbows also of people, who else will have gone
/// on by then.
bool TrafficAgent::ClearBeside(float right, float beyond, std::optional<float> elbows) const
{
    const Town::TrafficLane::Spot spot = Lane().Sample(progress);
    const Place from{spot.point + Cross(Up, spot.forward) * right, Look(spot.forward)};
    const Vec3 middle = from.position + spot.forward * (beyond / 2) + Up * Middle;
    const auto way = [&](float aside) {
        return Physics::Volume::Box({middle, from.rotation}, {width / 2 + aside, HalfHeight, beyond / 2});
    };
    const auto walks = [&](const Physics::Collider& c) { return OnFoot(c); };
    if (elbows && !Physics::Space::Of(world).Free(way(*elbows), {Physics::AllLayers, true, walks})) return false;
    if (!Fits(way(0))) return false;
    if (!PetAhead(from, beyond)) return true;
    AskPet(from, beyond);
    return false;
}

}
