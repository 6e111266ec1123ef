#include "game/town/delivery_space.h"

#include "engine/physics/space.h"
#include "game/town/city_point.h"
#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Town {

using namespace Engine;
using Physics::Collider;

namespace {

constexpr float Air = 0.08f, Kerb = 0.25f;    // metres

std::optional<Physics::Volume> Room(const Object& model, const Place& at)
{
    const auto* car = model.Get<Vehicles::CityVehicle>();
    if (!car || !car->Hull()) return {};
    const auto [centre, half] = car->HullBox();
    return Physics::Volume::Box({at.position + at.rotation * centre, at.rotation}, half + One * Air);
}

}

bool ClearDelivery(const Object& model, const Place& at, const Object* ignored)
{
    const auto room = Room(model, at);
    const auto blocks = [&](const Collider& other) {
        const Box bounds = other.Bounds();
        return bounds.centre.y + bounds.half.y > at.position.y + Kerb && !(ignored && other.object.IsUnder(*ignored));
    };
    return room && Physics::Space::Of(model.world).Free(*room, {Physics::AllLayers, false, blocks});
}

/// Nothing stands there yet, so its room goes to meet each car instead.
bool TrafficStopsBefore(const Object& model, const Place& at)
{
    const auto room = Room(model, at);
    const auto stops = [&](const Vehicles::CityVehicle* car) {
        const auto met = [&](const Collider& other) { return other.object.IsUnder(car->object); };
        return !Physics::Space::Of(model.world)
                    .Sweep(*room, -car->object.Get<Physics::Body>()->Velocity(), car->StopsWithin(),
                           {Physics::AllLayers, false, met});
    };
    return room && std::ranges::all_of(model.world.All<Vehicles::CityVehicle>(), stops);
}

std::optional<Place> TryDeliveryPose(const CityPoint& shop, const Object& model, const Object* ignored)
{
    if (!shop.delivery) return {};
    const Place spot = shop.delivery->WorldPlace();
    if (ClearDelivery(model, spot, ignored)) return spot;
    for (const Vec2 aside : shop.deliveryOverflow) {
        const Place other{spot.position + spot.rotation * Vec3{aside.x, 0, aside.y}, spot.rotation};
        if (ClearDelivery(model, other, ignored)) return other;
    }
    return {};
}

}
