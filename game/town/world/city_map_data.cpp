#include "game/town/world/city_map_data.h"

#include <queue>

namespace KelboGame::Town {

using Engine::BadData;

void CityMapData::Check()
{
    const auto expect = [](bool holds, const char* list, std::size_t i, const char* what) {
        if (!holds) throw BadData(std::string(list) + "[" + std::to_string(i) + "]: " + what);
    };
    const std::int64_t count = std::int64_t(nodes.size());
    const auto isNode = [&](std::int32_t node) { return node >= 0 && node < count; };

    if (!(worldSize > 0) || !std::isfinite(worldSize)) throw BadData("worldSize: it must be above 0");
    const auto finite = [](Engine::Vec2 point) { return std::isfinite(point.x) && std::isfinite(point.y); };
    for (std::size_t i = 0; i < nodes.size(); i++) expect(finite(nodes[i]), "nodes", i, "it must be finite");
    for (std::size_t i = 0; i < locations.size(); i++)
        expect(finite(locations[i].position), "locations", i, "its position must be finite");
    for (std::size_t i = 0; i < edges.size(); i++)
        expect(isNode(edges[i].a) && isNode(edges[i].b), "edges", i, "there is no such node");
    if (nextHop.empty() && costs.empty()) FindWays();
    if (nextHop.size() != nodes.size() * nodes.size())
        throw BadData("nextHop: it needs an entry for each pair of nodes");
    if (costs.size() != nextHop.size()) throw BadData("costs: it needs an entry for each pair of nodes");
    for (std::size_t i = 0; i < nextHop.size(); i++) {
        expect(nextHop[i] < count, "nextHop", i, "there is no such node");
        expect(std::isfinite(costs[i]), "costs", i, "it must be finite");
    }
}

/// From each node in turn, always going on from the nearest one that is reached.
void CityMapData::FindWays()
{
    struct Street {
        std::int32_t to;
        float length;
    };
    const std::size_t count = nodes.size();
    std::vector<std::vector<Street>> streets(count);
    for (const CityMapEdge& edge : edges) {
        const float length = Length(nodes[std::size_t(edge.b)] - nodes[std::size_t(edge.a)]);
        streets[std::size_t(edge.a)].push_back({edge.b, length});
        streets[std::size_t(edge.b)].push_back({edge.a, length});
    }
    nextHop.assign(count * count, -1);
    costs.assign(count * count, -1);

    using Reached = std::pair<float, std::int32_t>;
    for (std::size_t from = 0; from < count; from++) {
        std::int32_t* const hops = &nextHop[from * count];
        float* const lengths = &costs[from * count];
        std::priority_queue<Reached, std::vector<Reached>, std::greater<>> front;
        lengths[from] = 0;
        hops[from] = std::int32_t(from);
        front.emplace(0.f, std::int32_t(from));
        while (!front.empty()) {
            const auto [length, at] = front.top();
            front.pop();
            if (length > lengths[at]) continue;    // a shorter way was found meanwhile
            for (const Street& street : streets[std::size_t(at)]) {
                const float whole = length + street.length;
                if (lengths[street.to] >= 0 && lengths[street.to] <= whole) continue;
                lengths[street.to] = whole;
                hops[street.to] = at == std::int32_t(from) ? street.to : hops[at];
                front.emplace(whole, street.to);
            }
        }
    }
}

}
