#include "game/town/world/city_road_router.h"

namespace KelboGame::Town {

using Engine::Vec2;

namespace {

constexpr float SamePoint = 0.1f;

void Append(std::vector<Vec2>& points, Vec2 point)
{
    const Vec2 step = point - points.back();
    if (Dot(step, step) > SamePoint * SamePoint) points.push_back(point);
}

}

Vec2 CityRoadRouter::Project(Vec2 point, Vec2 a, Vec2 b)
{
    const Vec2 way = b - a;
    return a + way * Engine::Hold01(Dot(point - a, way) / std::max(Dot(way, way), 0.0001f));
}

CityRoadRouter::Nearest CityRoadRouter::NearestEdge(Vec2 point) const
{
    Nearest nearest{.point = point};
    float best = INFINITY;
    for (std::size_t i = 0; i < map->edges.size(); i++) {
        const CityMapEdge& edge = map->edges[i];
        const Vec2 on = Project(point, map->nodes[std::size_t(edge.a)], map->nodes[std::size_t(edge.b)]);
        const float square = Dot(point - on, point - on);
        if (!(square < best)) continue;    // nor what is no number
        best = square;
        nearest.edge = std::int32_t(i);
        nearest.point = on;
    }
    nearest.distance = std::sqrt(best);
    return nearest;
}

bool CityRoadRouter::Route(Vec2 start, Vec2 end, std::vector<Vec2>& points, Gaps& gaps) const
{
    points.clear();
    const Nearest first = NearestEdge(start), last = NearestEdge(end);
    gaps = {first.distance, last.distance};
    if (first.distance > FarthestRoad || last.distance > FarthestRoad) return false;    // infinite without streets
    points.push_back(first.point);
    if (first.edge == last.edge) {
        points.push_back(last.point);
        return true;
    }

    const CityMapEdge &from = map->edges[std::size_t(first.edge)], &to = map->edges[std::size_t(last.edge)];
    const std::size_t count = map->nodes.size();
    std::int32_t leave = -1, arrive = -1;
    float best = INFINITY;
    for (const std::int32_t s : {from.a, from.b})
        for (const std::int32_t t : {to.a, to.b}) {
            const float cost = map->costs[std::size_t(s) * count + std::size_t(t)];
            const float whole = cost + Length(first.point - map->nodes[std::size_t(s)]) +
                                Length(last.point - map->nodes[std::size_t(t)]);
            if (cost < 0 || !(whole < best)) continue;
            best = whole;
            leave = s;
            arrive = t;
        }
    if (leave >= 0 && Follow(leave, arrive, last.point, points)) return true;
    points.clear();
    return false;
}

bool CityRoadRouter::Follow(std::int32_t from, std::int32_t to, Vec2 end, std::vector<Vec2>& points) const
{
    const std::size_t count = map->nodes.size();
    std::int32_t at = from;
    for (std::size_t step = 0; step < count && at >= 0; step++) {
        Append(points, map->nodes[std::size_t(at)]);
        if (at == to) {
            Append(points, end);
            return true;
        }
        at = map->nextHop[std::size_t(at) * count + std::size_t(to)];
    }
    return false;
}

}
