#include "game/vehicles/services/vehicle_recovery_planner.h"

#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "game/base/world_edge.h"
#include "game/character/player_controls.h"
#include "game/character/third_person_motor.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/front_plot_mud.h"
#include "game/vehicles/services/tow_points.h"
#include "game/vehicles/vehicle_lift.h"

#include <array>

namespace KelboGame::Vehicles {

using namespace Engine;
using Physics::Collider;
using Physics::Space;

COMPONENT(VehicleRecoveryPlanner)

namespace {

constexpr float Above = 3, Length = 9;           // metres: where the ray begins, and how far it looks down
constexpr float Level = 0.93f, Step = 2.2f;      // of the normal's height; metres from the height asked for
constexpr Vec3 Room{0.14f, 0.015f, 0.14f};       // metres that stay free round it
constexpr float Uneven = 0.25f, Soft = 0.05f;    // metres; how muddy ground may be
constexpr float Beyond = 0.35f, PerMetre = 2;    // metres round its footprint; points that are looked at

// metres round the vehicle, and ways behind it and against its own heading in which it may stand there
constexpr float Rings[] = {3, 5, 8, 12, 18, 24, 32, 44}, Headings[] = {0, 45, -45, 90};
constexpr int Directions = 12;

}

bool VehicleRecoveryPlanner::Ignored(const Collider& other, const CityVehicle& vehicle)
{
    constexpr int Unseen = 2;
    if (other.object.IsUnder(vehicle.object) || other.object.Above<Character::ThirdPersonMotor>()) return true;
    if (!other.Body() || other.object.layer != Unseen) return false;
    const Collider* hull = vehicle.Hull();
    return hull && Space::Of(vehicle.world).Ignored(other, *hull);
}

Physics::Hit VehicleRecoveryPlanner::Highest(Vec3 seed, const CityVehicle& vehicle, bool standing) const
{
    const auto ground = [&](const Collider& other) {
        return !(standing && other.Body()) && !Ignored(other, vehicle) && !other.object.Above<CityVehicle>();
    };
    std::array<Physics::Hit, 64> hits;
    const std::size_t count =
        Space::Of(world).Rays(seed + Up * Above, -Up, Length, {Physics::AllLayers, false, ground}, hits);
    for (std::size_t i = 0; i < count; i++)    // the nearest, and so the highest, first
        if (hits[i].normal.y >= Level && std::fabs(hits[i].point.y - seed.y) <= Step) return hits[i];
    return {};
}

std::optional<Vec3> VehicleRecoveryPlanner::Ground(Vec3 seed, const CityVehicle& vehicle) const
{
    const Physics::Hit hit = Highest(seed, vehicle, false);
    return hit ? std::optional(Vec3{seed.x, hit.point.y + Lifted, seed.z}) : std::nullopt;
}

bool VehicleRecoveryPlanner::Clear(const CityVehicle& vehicle, const Place& place) const
{
    if (!vehicle.Hull()) return false;
    const Box hull = vehicle.HullBox();
    const auto blocks = [&](const Collider& other) { return !Ignored(other, vehicle); };
    return Space::Of(world).Free(
        Physics::Volume::Box({place.position + place.rotation * hull.centre, place.rotation}, hull.half + Room),
        {Physics::AllLayers, false, blocks});
}

bool VehicleRecoveryPlanner::Firm(const CityVehicle& vehicle, Vec3 seed, float height) const
{
    const Physics::Hit hit = Highest(seed, vehicle, true);
    return hit && std::fabs(hit.point.y + Lifted - height) <= Uneven && FrontPlotMud::Sample(hit) <= Soft;
}

/// Under each wheel, and on a grid a little larger than the vehicle.
bool VehicleRecoveryPlanner::Supported(const CityVehicle& vehicle, const Place& place) const
{
    const auto firm = [&](float x, float z) {
        return Firm(vehicle, place.position + place.rotation * Vec3{x, 0, z}, place.position.y);
    };
    const Vec3 scale = vehicle.object.Scale();
    if (!firm(0, 0)) return false;
    for (const Vec3 foot : vehicle.Feet())
        if (!firm(foot.x * scale.x, foot.z * scale.z)) return false;
    const auto [centre, half] = vehicle.HullBox();
    const float w = half.x + Beyond, l = half.z + Beyond;
    const int across = std::max(1, int(std::ceil(2 * PerMetre * w))),
              along = std::max(1, int(std::ceil(2 * PerMetre * l)));
    for (int i = 0; i <= across; i++)
        for (int j = 0; j <= along; j++)
            if (!firm(centre.x - w + 2 * w * float(i) / float(across), centre.z - l + 2 * l * float(j) / float(along)))
                return false;
    return true;
}

bool VehicleRecoveryPlanner::LandingClear(const CityVehicle& vehicle, const Place& place) const
{
    return Clear(vehicle, place) && Supported(vehicle, place);
}

/// From near to far, first behind it.
VehicleRecoveryPlanner::Landing VehicleRecoveryPlanner::TryNearbyLanding(const CityVehicle& vehicle,
                                                                         const Accepts& accepts) const
{
    const Quat heading = Turn(EulerOf(vehicle.object.Rotation()).y, Up);
    for (const float ring : Rings)
        for (int i = 0; i < Directions; i++) {
            const Vec3 way = heading * Turn(360.f * float(i) / Directions, Up) * -Forward;
            const auto ground = Ground(vehicle.object.Position() + way * ring, vehicle);
            if (!ground || WorldEdge::InFoothills(*ground)) continue;
            for (const float turned : Headings) {
                const Place place{*ground, heading * Turn(turned, Up)};
                if (LandingClear(vehicle, place) && (!accepts || accepts(place))) return place;
            }
        }
    return {};
}

void VehicleRecoveryPlanner::MoveVehicleToLanding(CityVehicle& vehicle, const Place& landing)
{
    if (auto* lift = vehicle.object.Get<VehicleLift>()) lift->EndForWorldReturn();
    auto* body = vehicle.object.Get<Physics::Body>();
    const bool rolls = body && !body->Kinematic();
    if (rolls) body->SetVelocity({}), body->SetSpin({});
    vehicle.object.SetPlace(landing);
    if (vehicle.driver) vehicle.driver->ResetInput();
    if (rolls) body->Wake();
}

}
