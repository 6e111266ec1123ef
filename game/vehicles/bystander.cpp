#include "game/vehicles/bystander.h"

#include "engine/physics/space.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/tyre_surface.h"

#include <array>

namespace KelboGame::Vehicles {

using namespace Engine;
using Physics::Collider;
using Physics::Space;

namespace {

constexpr float Steepest = 0.65f;                   // height of a normal
constexpr float AtHull = 1.6f, OverBikes = 1.1f;    // metres
constexpr float Step = 0.3f, Jump = 2;              // metres above and below his feet

}

Bystander Bystander::Of(const Physics::Walker& body)
{
    const Vec3 ends = Up * std::max(body.Height() / 2 - body.Radius(), 0.f);
    return {body.object, body.Centre() - ends, body.Centre() + ends, body.Radius()};
}

Physics::Hit Bystander::GroundBelow(Vec3 point, float above, float below) const
{
    const auto ground = [](const Collider& c) {
        return c.Form() != Physics::Shape::Walker && !c.object.Above<CityVehicle>();
    };
    std::array<Physics::Hit, 12> hits;
    const std::size_t count =
        Space::Of(who.world).Rays(point + Up * above, -Up, above + below, {Physics::WorldLayers, false, ground}, hits);
    for (std::size_t i = 0; i < count; i++)
        if (hits[i].normal.y >= Steepest) return hits[i];
    return {};
}

std::optional<Vec3> Bystander::Ground(Vec3 point, float above, float below) const
{
    const Physics::Hit hit = GroundBelow(point, above, below);
    return hit ? std::optional(hit.point) : std::nullopt;
}

bool Bystander::OnRoad(Vec3 feet) const
{
    const Physics::Hit hit = GroundBelow(feet, Step, Jump);
    return hit && TyreSurface::IsRoad(*hit.collider);
}

bool Bystander::Fits(Vec3 feet, const Object* vehicle) const
{
    const auto other = [&](const Collider& c) {
        return !c.object.IsUnder(who) && !(vehicle && c.object.IsUnder(*vehicle));
    };
    return Space::Of(who.world).Free(Physics::Volume::Capsule(feet + low, feet + high, radius),
                                     {Physics::WorldLayers, false, other});
}

bool Bystander::Beside(const CityVehicle& car) const
{
    const Vec3 here = who.Position();
    return Distance(car.HullBox(), car.object.PointToLocal(here)) < AtHull &&
           Clear(here, car.object.Position(), OverBikes, &car.object);
}

bool Bystander::Clear(Vec3 from, Vec3 to, float height, const Object* vehicle) const
{
    const auto other = [&](const Collider& c) {
        return c.Form() != Physics::Shape::Walker && !c.object.IsUnder(who) && !(vehicle && c.object.IsUnder(*vehicle));
    };
    const Vec3 way = to - from;
    return !Space::Of(who.world).Ray(from + Up * height, Normal(way), Length(way),
                                     {Physics::WorldLayers, false, other});
}

}
