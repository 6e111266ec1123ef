#include "game/vehicles/damage/where_it_hit.h"

#include <array>

namespace KelboGame::Vehicles {

using Engine::Vec3;
using Engine::Physics::Shape;

Vec3 WhereItHit(const Engine::Physics::Collider& hull, const Engine::Physics::Collider& other, Vec3 point, Vec3 inward)
{
    constexpr float Heights[] = {0.2f, 0.35f, 0.5f};    // shares of the hull's: between sills and waist there is metal
    constexpr float Yields = 0.12f;                     // metres of metal before the others touch, too
    constexpr int Across = 9;
    if (hull.Form() != Shape::Box) return point;
    const Engine::Object& vehicle = hull.object;
    const Vec3 half = hull.Size() / 2, way = vehicle.DirectionToLocal(inward);
    const bool end = std::fabs(way.z) > std::fabs(way.x);                      // nose or tail
    std::array<std::pair<Vec3, float>, Across * std::size(Heights)> places;    // there, and how far the other is
    float least = INFINITY;
    for (std::size_t i = 0; i < places.size(); i++) {
        const float aside = float(2 * (i % Across)) / (Across - 1) - 1, up = Heights[i / Across] * 2 - 1;
        const Vec3 at = hull.Centre() + (end ? Vec3{aside * half.x, up * half.y, -std::copysign(half.z, way.z)}
                                             : Vec3{-std::copysign(half.x, way.x), up * half.y, aside * half.z});
        const Vec3 world = vehicle.ToWorld().Point(at);
        const bool simple = other.Form() != Shape::Mesh;    // there it would take too long
        const float away = Distance(world, simple ? other.Closest(world) : point);
        places[i] = {at, away}, least = std::min(least, away);
    }
    Vec3 middle;
    float count = 0;
    for (const auto& [at, away] : places)
        if (away <= least + Yields) middle += at, count++;
    return vehicle.ToWorld().Point(middle / count);
}

}
