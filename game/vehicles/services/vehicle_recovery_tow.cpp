#include "engine/physics/collider.h"
#include "engine/physics/space.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/services/fuel_station.h"
#include "game/vehicles/services/tow_points.h"
#include "game/vehicles/services/vehicle_recovery_planner.h"

/// How a truck drags a vehicle onto clear ground, and where it unloads one.
namespace KelboGame::Vehicles {

using namespace Engine;
using Physics::Space;

namespace {

constexpr float Upright = 0.75f;    // cosine of the tilt up to which it rolls
constexpr float Turns[] = {0, 45, -45, 90, -90, 135, -135, 180, -180}, Backs[] = {0, 3, 6, 9, 12};
constexpr float Drags[] = {6, 9, 13, 18};                           // metres on to the pickup
constexpr float Stride = 0.35f, Widest = 0.85f, Tightest = 3.5f;    // metres; of its length and metres, of its bends
constexpr float Kerb = 0.18f, Uneven = 0.25f, Near = 0.9f;    // metres: where it stands now nothing can be in the way
constexpr float Ahead = 6.1f, Comes = 6, Slack = 0.012f;    // metres: from its nose to the truck's middle; of the cable
constexpr int Checks = 12, Ramp = 8;
constexpr float Unloads = 8.95f, Deck = 1.13f, OnDeck = 1.5f;    // metres

int Strides(float metres) { return int(std::ceil(metres / Stride)); }

/// One search for a tow. The truck must fit before the way to it is worth a look.
class Tow {
public:
    Tow(const VehicleRecoveryPlanner& planner, const CityVehicle& vehicle)
        : planner(planner),
          vehicle(vehicle),
          start(vehicle.object.WorldPlace()),
          heading(Turn(EulerOf(start.rotation).y, Up)),
          length(2 * vehicle.HullBox().half.z),
          radius(std::max(Widest * length, Tightest))
    {}

    VehicleRecoveryPlanner::Plan Find() const
    {
        for (const float turn : Turns)
            for (const float back : Backs)
                for (const bool reversing : {true, false}) {
                    if (reversing && turn == 0) continue;
                    if (auto plan = Along({turn, back, reversing})) return plan;
                }
        return {};
    }

private:
    struct Way {    // back in a straight line, then round a bend
        float turn, back;
        bool reversing;
    };
    std::optional<Vec3> Ground(Vec3 seed) const { return planner.Ground(seed, vehicle); }
    Vec3 Lifted() const { return start.position + Up * VehicleRecoveryPlanner::Lifted; }
    Vec3 Behind(float metres) const { return start.position - heading * Forward * metres; }
    Vec3 Round(const Way& way, Vec3 from, float share) const
    {
        const float side = (way.turn < 0 ? -1.f : 1.f) * (way.reversing ? -1.f : 1.f);
        const float angle = way.turn * share / DegreesPerRadian;
        return from + heading * Vec3{side * (1 - std::cos(angle)), 0, side * std::sin(angle)} * radius;
    }

    VehicleRecoveryPlanner::Plan Along(const Way& way) const
    {
        const auto from = way.back > 0 ? Ground(Behind(way.back)) : start.position;
        const auto aligned = from && way.turn != 0 ? Ground(Round(way, *from, 1)) : from;
        if (!aligned) return {};
        VehicleRecoveryPlan plan;
        plan.alignedPosition = *aligned;
        plan.vehicleRotation = plan.truckRotation = plan.destinationRotation = heading * Turn(way.turn, Up);
        std::optional<bool> free;
        for (const float drag : Drags) {
            if (!Stand(plan, drag)) continue;
            if (!free) free = Align(plan, way);
            if (!*free) return {};
            if (Reaches(plan)) return plan;
        }
        return {};
    }

    bool Stand(VehicleRecoveryPlan& plan, float drag) const
    {
        const Quat facing = plan.vehicleRotation;
        const Vec3 ahead = facing * Forward;
        const auto pickup = Ground(plan.alignedPosition + ahead * drag);
        const auto truck = pickup ? Ground(*pickup + ahead * (length / 2 + Ahead)) : pickup;
        if (!truck || !planner.TruckClear(vehicle, {*truck, facing})) return false;
        const auto approach = Ground(*truck + ahead * Comes);
        if (!approach || !planner.TruckClear(vehicle, {*approach, facing})) return false;
        plan.pickup = plan.destination = *pickup, plan.truck = *truck, plan.approach = *approach;
        return planner.LandingClear(vehicle, {*pickup, facing});
    }

    bool Align(VehicleRecoveryPlan& plan, const Way& way) const
    {
        plan.alignment = {{start, 0}};
        float height = Lifted().y;
        const auto add = [&](Vec3 seed, Quat rotation) {
            const auto at = Ground(seed);
            if (!at || std::fabs(at->y - height) > Kerb) return false;
            if (Distance(*at, start.position) > Near && !planner.Clear(vehicle, {*at, rotation})) return false;
            height = at->y;
            const auto& last = plan.alignment.back();
            plan.alignment.push_back({{*at, rotation}, last.metres + Distance(last.place.position, *at)});
            return true;
        };
        for (int i = 1, count = Strides(way.back); i <= count; i++)
            if (!add(Behind(std::min(way.back, Stride * float(i))), heading)) return false;
        const Vec3 from = plan.alignment.back().place.position;
        const int count = Strides(std::fabs(way.turn) / DegreesPerRadian * radius);
        for (int i = 1; i <= count; i++) {
            const float share = float(i) / float(count);
            if (!add(Round(way, from, share), heading * Turn(way.turn * share, Up))) return false;
        }
        const float metres = plan.alignment.back().metres;
        plan.alignmentDuration = metres > 0.01f ? Hold(metres / 2, 2, 9) : 0;
        return true;
    }

    /// The cable only ever gets shorter, and nothing stands in its way or in the truck's.
    bool Reaches(const VehicleRecoveryPlan& plan) const
    {
        const Vec3 hook = TowPoints::Towards(vehicle, plan.truck);
        float before = INFINITY;
        for (const auto& [place, metres] : plan.alignment) {
            const float now = Distance(place.position + place.rotation * hook, plan.truck);
            if (now > before + Slack) return false;
            before = now;
        }
        const Vec3 from = plan.alignment.size() > 1 ? plan.alignedPosition : Lifted();
        for (int i = 1; i <= Checks; i++) {
            const float share = float(i) / Checks;
            const Place truck{Lerp(plan.truck, plan.approach, share), plan.truckRotation};
            const Place dragged{Lerp(from, plan.pickup, share), plan.vehicleRotation};
            const auto ground = Ground(dragged.position);
            if (!ground || std::fabs(ground->y - dragged.position.y) > Uneven || !planner.TruckClear(vehicle, truck))
                return false;
            if ((i >= 3 || plan.alignmentDuration > 0) && !planner.Clear(vehicle, dragged)) return false;
        }
        return true;
    }

    const VehicleRecoveryPlanner& planner;
    const CityVehicle& vehicle;
    const Place start;
    const Quat heading;
    const float length, radius;
};

}

VehicleRecoveryPlanner::Plan VehicleRecoveryPlanner::TryRecovery(const CityVehicle& vehicle) const
{
    if ((vehicle.object.Rotation() * Up).y > Upright)
        if (Plan tow = Tow(*this, vehicle).Find()) return tow;
    return TryCrane(vehicle);
}

bool VehicleRecoveryPlanner::TruckClear(const CityVehicle& vehicle, const Place& truck) const
{
    constexpr Vec3 Half{1.55f, 1.35f, 5.65f};
    constexpr float Middle = 1.55f, Axles[] = {-4.6f, 0, 4.6f}, Slope = 0.3f;    // metres
    const auto blocks = [&vehicle](const Physics::Collider& other) { return !Ignored(other, vehicle); };
    const Place middle{truck.position + Up * Middle, truck.rotation};
    if (!Space::Of(world).Free(Physics::Volume::Box(middle, Half), {Physics::AllLayers, false, blocks})) return false;
    return std::ranges::all_of(Axles, [&](float along) {
        const auto ground = Ground(truck.position + truck.rotation * Forward * along, vehicle);
        return ground && std::fabs(ground->y - truck.position.y) <= Slope;
    });
}

/// The nearest free place to its middle, with room for the truck ahead.
bool VehicleRecoveryPlanner::AddGarage(const CityVehicle& vehicle, const DropOff& there,
                                       VehicleRecoveryPlan& plan) const
{
    constexpr int Rings = 4, Directions = 8;
    constexpr float Apart = 3, Turned[] = {180, 0, 90, -90};    // metres; degrees
    const float length = 2 * vehicle.HullBox().half.z;
    for (int ring = 0; ring < Rings; ring++)
        for (int i = 0; i < (ring ? Directions : 1); i++) {
            const Vec3 way = Turn(360.f * float(i) / Directions, Up) * Forward;
            const auto spot = Ground(there.centre.position + way * (Apart * float(ring)), vehicle);
            if (!spot || Distance(*spot, there.point) > there.radius - 1) continue;
            for (const float turned : Turned) {
                const Place place{*spot, there.centre.rotation * Turn(turned, Up)};
                const Vec3 ahead = place.rotation * Forward;
                if (!LandingClear(vehicle, place)) continue;
                if (there.station && !there.station->CanServe(vehicle, place)) continue;
                const auto truck = Ground(*spot + ahead * (length / 2 + Unloads), vehicle);
                if (!truck || !TruckClear(vehicle, {*truck, place.rotation})) continue;
                const Vec3 deck = *truck - ahead * OnDeck + Up * Deck;
                bool free = true;
                for (int k = 1; free && k <= Ramp; k++)
                    free = Clear(vehicle, {Lerp(deck, *spot, float(k) / Ramp), place.rotation});
                if (!free) continue;
                plan.destination = *spot, plan.destinationRotation = place.rotation, plan.garageTruck = *truck;
                return true;
            }
        }
    return false;
}

}
