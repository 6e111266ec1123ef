#include "engine/physics/space.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/vehicle_lift.h"

namespace KelboGame::Vehicles {

using Engine::Up;
using Engine::Vec3;
using Engine::Physics::AllLayers;
using Engine::Physics::Collider;
using Engine::Physics::Hit;
using Engine::Physics::Space;
using Engine::Physics::Volume;

std::optional<float> VehicleLift::FindGround() const
{
    constexpr float Reach = 7, Level = 0.65f;    // metres down; of a normal's y
    std::array<Hit, 8> hits;
    const auto stands = [](const Collider& other) { return !other.Body(); };
    const std::size_t count =
        Space::Of(world).Rays(hull->Bounds().centre, -Up, Reach, {AllLayers, false, stands}, hits);
    if (count == hits.size()) return {};
    std::optional<float> highest;
    for (std::size_t i = 0; i < count; i++)
        if (hits[i].normal.y >= Level) highest = std::max(highest.value_or(-INFINITY), hits[i].point.y);
    return highest;
}

Volume VehicleLift::Hull(float share, const Engine::Place& place) const
{
    const auto [centre, half] = vehicle->HullBox();
    return Volume::Box({place.position + place.rotation * centre, place.rotation}, half * (2 * share));
}

/// From the side or from above: the ground below doesn't count.
bool VehicleLift::HullObstructed() const
{
    constexpr float Touches = 0.015f;    // metres
    std::array<Collider*, 16> near;
    const auto others = [this](const Collider& other) { return !other.object.IsUnder(object); };
    const Space& space = Space::Of(world);
    const std::size_t count = space.Touching(Hull(0.5f, object.WorldPlace()), {AllLayers, false, others}, near);
    return count == near.size() ||
           std::any_of(near.begin(), near.begin() + std::ptrdiff_t(count), [&](Collider* other) {
               const auto out = space.Separation(*hull, object.WorldPlace(), *other, other->object.WorldPlace());
               return out.depth > Touches && out.direction.y < 0.7f;
           });
}

float VehicleLift::ClearanceAbove(float distance, const Engine::Place& place) const
{
    std::array<Hit, 16> hits;
    const auto others = [this](const Collider& other) { return !other.object.IsUnder(object); };
    const std::size_t count =
        Space::Of(world).Sweeps(Hull(0.49f, place), Up, distance, {AllLayers, false, others}, hits);
    if (count == hits.size()) return 0;
    for (std::size_t i = 0; i < count; i++) distance = std::min(distance, hits[i].distance);
    return distance;
}

}
