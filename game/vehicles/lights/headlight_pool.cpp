#include "game/vehicles/lights/headlight_pool.h"

namespace KelboGame::Vehicles {

using namespace Engine;
using Physics::Collider;
using Physics::Hit;
using Physics::Space;

namespace {

// metres
constexpr float HalfWidth = 1.4f, Widens = 0.3f;    // of the light, and for each metre of its length
constexpr float Lift = 0.025f;                      // above the ground
constexpr float Above = 2, Below = 3;               // where the ground is looked for
constexpr float Climbs = 0.35f;                     // what rises higher stands on the road
constexpr float LampHeight = 0.6f;
constexpr float Post = 0.4f;    // half as wide: light gets round it

constexpr float Foot = 0.3f;      // of its strength just before the lamps, so that it is no ring round a rider
constexpr float Full = 0.45f;     // of its length, from where on it has all of that
constexpr float Flat = 0.8f;      // upward part of a normal
constexpr float Lasts = 0.15f;    // seconds until it is felt again
constexpr float UsualAside = 0.7f;

const auto Stands = [](const Collider& c) { return !c.Body() && c.Form() != Physics::Shape::Walker; };

}

bool HeadlightPool::Feel(const Object& vehicle, const Lamps& lamps, float speed, bool traffic)
{
    ahead = Normal(OnPlane(vehicle.Rotation() * Forward, Up)), right = Cross(Up, ahead);
    origin = vehicle.Position() + ahead * lamps.ahead;
    const Space& space = Space::Of(vehicle.world);
    const std::size_t wanted = std::min(Spots, std::size_t(lamps.reach + 2 + speed * Lasts));
    float level = origin.y;
    for (count = 0; count < wanted; count++)
        if (!FindGround(space, origin + ahead * float(count), level, spots[count])) break;
    if (count < 2) return false;
    open = std::min(FindEnd(space, vehicle), lamps.reach);
    if (!Shows()) place = RoadLight::Of(vehicle.world).Take(traffic);
    return Shows();
}

/// Parked cars, stalls and the like stand on it: the light passes below them.
bool HeadlightPool::FindGround(const Space& space, Vec3 at, float& level, Spot& spot) const
{
    std::array<Hit, 8> hits;
    const Vec3 from{at.x, level + Above, at.z};
    const std::size_t found = space.Rays(from, -Up, Above + Below, {Physics::VisibleLayers, false, Stands}, hits);
    if (found == hits.size()) return false;
    for (const Hit& hit : std::span(hits).first(found)) {
        if (hit.normal.y < Flat || hit.point.y > level + Climbs) continue;
        level = hit.point.y;
        spot = {level, -Dot(hit.normal, right) / hit.normal.y};
        return true;
    }
    return false;
}

/// Metres to the wall or the vehicle at which the light ends. It looks along the ground, up and down with that.
float HeadlightPool::FindEnd(const Space& space, const Object& vehicle) const
{
    constexpr std::size_t Stretch = 5;    // metres
    const auto blocks = [&](const Collider& c) {
        const Vec3 half = c.Bounds().half;
        return std::max(half.x, half.z) > Post && c.Form() != Physics::Shape::Walker && !c.object.IsUnder(vehicle);
    };
    const auto above = [&](std::size_t spot) {
        const Vec3 at = origin + ahead * float(spot);
        return Vec3{at.x, spots[spot].height + LampHeight, at.z};
    };
    for (std::size_t from = 0; from + 1 < count; from += Stretch) {
        const Vec3 lamp = above(from), way = above(std::min(from + Stretch, count - 1)) - lamp;
        const Hit wall = space.Ray(lamp, Normal(way), Length(way), {Physics::VisibleLayers, false, blocks});
        if (wall) return float(from) + wall.distance;
    }
    return float(count - 1);
}

float HeadlightPool::HeightAt(Vec3 point) const
{
    const float along = Hold(Dot(point - origin, ahead), 0, float(count - 1)), aside = Dot(point - origin, right);
    const std::size_t first = std::min(std::size_t(along), count - 2);
    const Spot &a = spots[first], &b = spots[first + 1];
    const float share = along - float(first);
    return Lerp(a.height, b.height, share) + aside * Lerp(a.tilt, b.tilt, share);
}

void HeadlightPool::Lay(const Object& vehicle, const Lamps& lamps)
{
    const Vec3 way = Normal(OnPlane(vehicle.Rotation() * Forward, Up));
    const Vec3 start = vehicle.Position() + way * lamps.ahead;
    const Vec3 side = Cross(Up, way) * (HalfWidth * Hold(lamps.aside / UsualAside, 0.8f, 1.4f));
    const float gone = Dot(start - origin, ahead);    // since the ground was felt
    const float apart = lamps.reach / (RoadLight::Rows - 1);
    RoadLight::Pool pool;
    for (std::size_t i = 0; i < pool.size(); i++) {
        const float along = apart * float(i / 2);
        const float wide = 1 + Widens * std::max(along - lamps.spreadsFrom, 0.f);
        Vec3 at = start + way * along + side * (i % 2 ? wide : -wide);
        at.y = HeightAt(at) + Lift;
        pool[i] = {at, lamps.strength * Lerp(Foot, 1, Hold01(along / (Full * lamps.reach))) *
                           Hold01(1 + (open - gone - along) / apart)};
    }
    RoadLight::Of(vehicle.world).Lay(place, pool);
}

void HeadlightPool::Hide(World& world)
{
    if (Shows()) RoadLight::Of(world).Give(std::exchange(place, -1));
}

}
