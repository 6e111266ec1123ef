#include "game/vehicles/services/vehicle_recovery_planner.h"

#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "game/character/third_person_motor.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/front_plot_mud.h"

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

const Collider* Hull(const CityVehicle& vehicle)
{
    const auto* hull = vehicle.object.Get<Collider>();
    return hull && hull->Form() == Physics::Shape::Box ? hull : nullptr;
}

/// Itself, whoever walks, and what passes through it anyway.
bool Passes(const Collider& other, const CityVehicle& vehicle)
{
    constexpr int Unseen = 2;
    if (other.object.IsUnder(vehicle.object) || other.object.Above<Character::ThirdPersonMotor>()) return true;
    const Collider* hull = Hull(vehicle);
    return other.Body() && other.object.layer == Unseen && hull && Space::Of(vehicle.world).Ignored(other, *hull);
}

}

Physics::Hit VehicleRecoveryPlanner::Highest(Vec3 seed, const CityVehicle& vehicle, bool standing) const
{
    const auto ground = [&](const Collider& other) {
        return !(standing && other.Body()) && !Passes(other, vehicle) && !other.object.Above<CityVehicle>();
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
    const Collider* hull = Hull(vehicle);
    if (!hull) return false;
    const Vec3 scale = vehicle.object.Scale(), centre = place.position + place.rotation * (hull->Centre() * scale);
    const auto blocks = [&](const Collider& other) { return !Passes(other, vehicle); };
    return Space::Of(world).Free(Physics::Volume::Box({centre, place.rotation}, hull->Size() * scale * 0.5f + Room),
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
    const Collider* hull = Hull(vehicle);
    const Vec3 centre = hull->Centre() * scale, half = hull->Size() * scale * 0.5f;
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

}
