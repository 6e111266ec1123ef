#include "engine/maths/ground.h"
#include "engine/physics/body.h"
#include "engine/physics/space.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/services/tow_points.h"
#include "game/vehicles/services/vehicle_recovery_planner.h"

/// How a crane lifts a vehicle out of where it is stuck, and sets it down beside its truck.
namespace KelboGame::Vehicles {

using namespace Engine;
using Physics::Collider;
using Physics::Space;

namespace {

constexpr float Stands[] = {14, 16, 18};    // metres from the vehicle to the truck, and degrees in which ways
constexpr float Ways[] = {90,    -90,    45,    -45,    135,    -135,    0,      180,
                          22.5f, -22.5f, 67.5f, -67.5f, 112.5f, -112.5f, 157.5f, -157.5f};
constexpr float Near[] = {10, 12, 14, 16};    // where that fails, it may stand across these ways, or closer
constexpr float Heights[] = {3.2f, 4.4f, 5.6f}, Asides[] = {0, 1.5f, 3, 4.5f};    // metres
constexpr float Comes = 5, Away = 2.4f;                     // metres: to its stand; that the vehicle is moved at least
constexpr int Checks = 12;                                  // of the truck's way
constexpr float Lasts = 14, StepsASecond = 10;              // seconds of a lift that goes straight
constexpr float Straps = 2.4f, Loose = 3.1f, Topped = 5;    // seconds: it leaves the ground, is off it, hangs on top
constexpr float Margin = 0.07f, Reach = 14, Cable = 0.14f, Hangs = 0.85f;    // metres
constexpr Vec3 TruckRoom{1.7f, 3.4f, 5.8f};                                  // in which nothing may hang

/// Looks at a few moments far apart first: what is in the way is soon found.
template<class Test> bool Throughout(float from, float to, Test free)
{
    const int last = int(std::lround(to * StepsASecond));
    for (const int first : {0, 8, 4, 12, 2, 10, 6, 14, 1, 9, 5, 13, 3, 11, 7, 15})
        for (int i = int(std::lround(from * StepsASecond)) + first; i <= last; i += 16)
            if (!free(float(i) / StepsASecond)) return false;
    return true;
}

/// One search for a lift.
class Lift {
public:
    Lift(const VehicleRecoveryPlanner& planner, const CityVehicle& vehicle,
         const VehicleRecoveryPlanner::Accepts& accepts)
        : planner(planner),
          vehicle(vehicle),
          accepts(accepts),
          space(Space::Of(vehicle.world)),
          lies(vehicle.object.WorldPlace()),
          heading(Turn(EulerOf(lies.rotation).y, Up)),
          body(vehicle.HullBox()),
          hull(body)
    {
        const float below =
            std::max(body.centre.y - body.half.y - VehicleRecoveryPlanner::Lifted, 0.f) / 2;    // wheels
        hull.centre.y -= below, hull.half.y += below;
        const auto blocks = [&](const Collider& other) { return !VehicleRecoveryPlanner::Ignored(other, vehicle); };
        std::array<Collider*, 64> found;
        const std::size_t count = space.Touching(Around(lies), {Physics::AllLayers, false, blocks}, found);
        touched.assign(found.begin(), found.begin() + std::ptrdiff_t(count));
    }

    VehicleRecoveryPlanner::Plan Find()
    {
        VehicleRecoveryPlan lowest;
        lowest.liftOrigin = lies.position, lowest.liftRotation = lies.rotation;
        lowest.liftHeight = Heights[0] + lies.position.y;
        if (!Rises(lowest)) return {};    // below a roof
        for (const float metres : Stands)
            for (const float way : Ways)
                if (auto found = From(metres, way, 0)) return found;
        for (const float metres : Near)
            for (const float way : Ways)
                for (const float across : Ways)
                    if (auto found = From(metres, way, across)) return found;
        return {};
    }

private:
    std::optional<Vec3> Ground(Vec3 seed) const { return planner.Ground(seed, vehicle); }
    Physics::Volume Around(const Place& place) const
    {
        return Physics::Volume::Box({place.position + place.rotation * hull.centre, place.rotation},
                                    hull.half + One * Margin);
    }

    VehicleRecoveryPlanner::Plan From(float metres, float way, float across)
    {
        const Quat towards = heading * Turn(way, Up);
        VehicleRecoveryPlan plan;
        if (!Stand(plan, lies.position + towards * Forward * metres, towards * Turn(across, Up))) return {};
        const Vec3 mast = Mast(plan);
        if (Length(Flat(CableTo(mast, lies))) > Reach || !CableClear(mast, lies)) return {};    // wherever it should go
        return SetDown(std::move(plan));
    }

    /// The truck comes backwards, since the crane is at its rear.
    bool Stand(VehicleRecoveryPlan& plan, Vec3 seed, Quat facing) const
    {
        const Vec3 ahead = facing * Forward;
        const auto truck = Ground(seed);
        if (!truck || Meets({*truck, facing}) || !planner.TruckClear(vehicle, {*truck, facing})) return false;
        const auto approach = Ground(*truck + ahead * Comes);
        if (!approach || !planner.TruckClear(vehicle, {*approach, facing})) return false;
        for (int i = 1; i < Checks; i++)
            if (!planner.TruckClear(vehicle, {Lerp(*approach, *truck, float(i) / Checks), facing})) return false;
        plan.truck = *truck, plan.approach = *approach;
        plan.truckRotation = plan.vehicleRotation = plan.destinationRotation = facing;
        return FeetClear({*truck, facing});
    }

    /// Whether it would run over the vehicle.
    bool Meets(const Place& truck) const
    {
        const Quat back = Inverse(truck.rotation);
        const Box seen = Moved(hull, Axes({back * (lies.position - truck.position), back * lies.rotation}));
        return std::fabs(seen.centre.x) < seen.half.x + TruckRoom.x && seen.centre.z > -seen.half.z - TruckRoom.z &&
               seen.centre.z < seen.half.z + TruckRoom.z + Comes;
    }

    bool FeetClear(const Place& truck) const
    {
        constexpr float Aside = 2.65f, Along[] = {-3.9f, 1.3f}, Step = 0.25f;
        constexpr Vec3 Half{0.35f, 0.4f, 0.35f};
        const auto blocks = [&](const Collider& other) { return !VehicleRecoveryPlanner::Ignored(other, vehicle); };
        for (const float x : {-Aside, Aside})
            for (const float z : Along) {
                const auto foot = Ground(truck.position + truck.rotation * Vec3{x, 0, z});
                if (!foot || std::fabs(foot->y - truck.position.y) > Step) return false;
                const Place room{*foot + Up * 0.5f, truck.rotation};
                if (!space.Free(Physics::Volume::Box(room, Half), {Physics::AllLayers, false, blocks})) return false;
            }
        return true;
    }

    VehicleRecoveryPlanner::Plan SetDown(VehicleRecoveryPlan plan)
    {
        plan.craneLift = true;
        plan.liftOrigin = lies.position, plan.liftRotation = lies.rotation, plan.liftCenter = body.centre;
        const float side = std::fabs(body.centre.x) + body.half.x + 3.35f;
        for (const Vec3 spot : {Vec3{0, 0, -(body.half.z + 9)}, Vec3{-side, 0, -3.9f}, Vec3{side, 0, -3.9f},
                                Vec3{-side, 0, 0}, Vec3{side, 0, 0}, Vec3{-side, 0, 3}, Vec3{side, 0, 3}}) {
            const auto landing = Ground(plan.truck + plan.truckRotation * spot);
            if (!landing || GroundDistance(*landing, lies.position) < Away ||
                !planner.LandingClear(vehicle, {*landing, plan.truckRotation}) ||
                (accepts && !accepts({*landing, plan.truckRotation})))
                continue;
            plan.alignedPosition = plan.pickup = plan.destination = *landing;
            for (const float height : Heights)
                for (const float aside : Asides) {
                    plan.liftHeight = height + std::max(lies.position.y, landing->y);
                    plan.liftClearanceOffset = Normal(Flat(*landing - lies.position)) * aside;
                    plan.alignmentDuration = Lasts + plan.LiftClearanceDuration();
                    if (PathClear(plan)) return plan;
                }
        }
        return {};
    }

    bool PathClear(const VehicleRecoveryPlan& plan)
    {
        const float landed = plan.Landed();
        const Vec3 mast = Mast(plan);
        return Throughout(Straps, landed, [&](float t) { return InReach(plan, mast, plan.LiftPose(t)); }) &&
               Rises(plan) && Throughout(Topped, landed, [&](float t) { return Passes(plan, t); }) &&
               Throughout(Straps, landed, [&](float t) { return CableClear(mast, plan.LiftPose(t)); });
    }

    static Vec3 Mast(const VehicleRecoveryPlan& plan)
    {
        return plan.truck + plan.truckRotation * VehicleRecoveryPlanner::CraneMastLocal;
    }
    Vec3 CableTo(Vec3 mast, const Place& place) const { return TowPoints::Above(vehicle, place) + Up * Hangs - mast; }

    /// Of the boom, and never low over the truck.
    bool InReach(const VehicleRecoveryPlan& plan, Vec3 mast, const Place& place) const
    {
        if (Length(Flat(CableTo(mast, place))) > Reach) return false;
        const Quat back = Inverse(plan.truckRotation);
        const Box seen = Moved(hull, Axes({back * (place.position - plan.truck), back * place.rotation}));
        return std::fabs(seen.centre.x) >= seen.half.x + TruckRoom.x ||
               std::fabs(seen.centre.z) >= seen.half.z + TruckRoom.z || seen.centre.y - seen.half.y >= TruckRoom.y;
    }

    /// The same for all landings, so it is looked at once for each height.
    bool Rises(const VehicleRecoveryPlan& plan)
    {
        for (const auto& [height, free] : risen)
            if (height == plan.liftHeight) return free;
        const bool free = Throughout(Straps, Topped - 1 / StepsASecond, [&](float t) {
            const Place place = plan.LiftPose(t);
            const auto blocks = [&](const Collider& other) {
                if (VehicleRecoveryPlanner::Ignored(other, vehicle)) return false;
                return std::ranges::count(touched, &other) == 0 || !(t < Loose || LetsGo(other, place));
            };
            return space.Free(Around(place), {Physics::AllLayers, false, blocks});
        });
        risen.push_back({plan.liftHeight, free});
        return free;
    }

    /// What it lay on, and a slim post or panel that it leaned on and slides along.
    bool LetsGo(const Collider& other, const Place& now) const
    {
        constexpr float Low = 0.2f, Vertical = 0.98f, Sideways = 0.25f, Deeper = 0.015f;
        const Box bounds = other.Bounds();
        if (bounds.centre.y + bounds.half.y <= lies.position.y + Low) return true;
        if (other.Form() != Physics::Shape::Box || std::fabs((other.object.Rotation() * Up).y) < Vertical ||
            bounds.half.y < 2 * std::min(bounds.half.x, bounds.half.z))
            return false;
        const Collider& own = *vehicle.Hull();
        const Place there = other.object.WorldPlace();
        const Physics::WayOut before = space.Separation(own, lies, other, there),
                              after = space.Separation(own, now, other, there);
        if (before && std::fabs(before.direction.y) > Sideways) return false;
        return !after || (after.direction.y >= -Sideways && after.depth <= before.depth + Deeper);
    }

    bool Passes(const VehicleRecoveryPlan& plan, float t) const
    {
        constexpr float Touches = 0.1f, Level = 0.02f;    // seconds before it stands; metres over the landing
        const auto blocks = [&](const Collider& other) {
            if (VehicleRecoveryPlanner::Ignored(other, vehicle)) return false;
            if (t < plan.Landed() - Touches) return true;
            const Box bounds = other.Bounds();
            return bounds.centre.y + bounds.half.y > plan.alignedPosition.y + Level;
        };
        return space.Free(Around(plan.LiftPose(t)), {Physics::AllLayers, false, blocks});
    }

    bool CableClear(Vec3 mast, const Place& place) const
    {
        const Vec3 cable = CableTo(mast, place);
        const auto blocks = [&](const Collider& other) { return !VehicleRecoveryPlanner::Ignored(other, vehicle); };
        return !space.Sweep(Physics::Volume::Ball(mast, Cable), Normal(cable), Length(cable),
                            {Physics::AllLayers, false, blocks});
    }

    const VehicleRecoveryPlanner& planner;
    const CityVehicle& vehicle;
    const VehicleRecoveryPlanner::Accepts& accepts;
    const Space& space;
    const Place lies;
    const Quat heading;
    const Box body;                          // as it is,
    Box hull;                                // and with its wheels
    std::vector<const Collider*> touched;    // where it lies
    std::vector<std::pair<float, bool>> risen;
};

}

VehicleRecoveryPlanner::Plan VehicleRecoveryPlanner::TryCrane(const CityVehicle& vehicle, const Accepts& accepts) const
{
    if (!vehicle.Hull()) return {};
    return Lift(*this, vehicle, accepts).Find();
}

}
