#include "game/town/delivery_space.h"

#include "engine/physics/space.h"
#include "game/town/city_point.h"

namespace KelboGame::Town {

using namespace Engine;
using Physics::Collider;

bool ClearDelivery(const Object& model, const Place& at, const Object* ignored)
{
    constexpr float Air = 0.08f, Kerb = 0.25f;    // metres
    const auto* hull = model.Get<Collider>();
    if (!hull || hull->Form() != Physics::Shape::Box) return false;
    const Vec3 scale = model.Scale(), half = hull->Size() * scale * 0.5f;
    const Vec3 centre = at.position + at.rotation * (hull->Centre() * scale);
    const auto blocks = [&](const Collider& other) {
        const Box bounds = other.Bounds();
        return bounds.centre.y + bounds.half.y > at.position.y + Kerb && !(ignored && other.object.IsUnder(*ignored));
    };
    const Vec3 room = Vec3{std::fabs(half.x), std::fabs(half.y), std::fabs(half.z)} + One * Air;
    return Physics::Space::Of(model.world)
        .Free(Physics::Volume::Box({centre, at.rotation}, room), {Physics::AllLayers, false, blocks});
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
