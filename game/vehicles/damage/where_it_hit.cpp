#include "game/vehicles/damage/where_it_hit.h"

#include <array>

namespace KelboGame::Vehicles {

using Engine::Vec3;
using Engine::Physics::Shape;

Vec3 WhereItHit(const Engine::Physics::Collider& hull, const Engine::Physics::Collider& other, Vec3 point, Vec3 inward)
{
    constexpr float Sills = 0.15f, Waist = 0.5f;    // share of the hull's height: between them there is metal
    constexpr float Yields = 0.12f;                 // metres of metal before the others touch, too
    constexpr int Across = 9;
    if (hull.Form() != Shape::Box) return point;
    const Engine::Object& vehicle = hull.object;
    const Vec3 half = hull.Size() / 2, way = vehicle.DirectionToLocal(inward);
    Vec3 local = vehicle.PointToLocal(point);
    const float low = hull.Centre().y - half.y;
    local.y = Engine::Hold(local.y, low + hull.Size().y * Sills, low + hull.Size().y * Waist);
    if (other.Form() == Shape::Mesh) return vehicle.ToWorld().Point(local);    // it would take too long to measure

    const bool end = std::fabs(way.z) > std::fabs(way.x);    // nose or tail
    std::array<std::pair<Vec3, float>, Across> places;       // on that side, and how far the other is from there
    float least = INFINITY;
    for (int i = 0; i < Across; i++) {
        const float share = float(2 * i) / (Across - 1) - 1;
        Vec3 at = hull.Centre() + (end ? Vec3{share * half.x, 0, -std::copysign(half.z, way.z)}
                                       : Vec3{-std::copysign(half.x, way.x), 0, share * half.z});
        at.y = local.y;
        const Vec3 world = vehicle.ToWorld().Point(at);
        const float away = Distance(world, other.Closest(world));
        places[std::size_t(i)] = {at, away}, least = std::min(least, away);
    }
    Vec3 middle;
    float count = 0;
    for (const auto& [at, away] : places)
        if (away <= least + Yields) middle += at, count++;
    return vehicle.ToWorld().Point(middle / count);
}

}
