#include "game/town/world/traffic_network.h"

#include <algorithm>

namespace KelboGame::Town {

using Engine::Vec3;

namespace {

constexpr float LookBack = 5, LookAhead = 22;    // metres

}

void TrafficLane::Initialize()
{
    distance.assign(points.size(), 0);
    for (std::size_t i = 1; i < points.size(); i++)
        distance[i] = distance[i - 1] + Engine::Distance(points[i - 1], points[i]);
}

TrafficLane::Spot TrafficLane::Sample(float metres) const
{
    std::size_t low = 0, high = distance.size() - 1;
    while (high - low >= 2) {
        const std::size_t middle = (low + high) / 2;
        (distance[middle] < metres ? low : high) = middle;
    }
    const float share = Engine::InverseLerp(distance[low], distance[high], metres);
    return {Lerp(points[low], points[high], share), Normal(points[high] - points[low])};
}

float TrafficLane::Closest(Vec3 position, float previous) const
{
    const auto from = std::lower_bound(distance.begin() + 1, distance.end(), previous - LookBack);
    float closest = previous, best = INFINITY;
    for (std::size_t i = std::size_t(from - distance.begin());
         i < points.size() && distance[i - 1] <= previous + LookAhead; i++) {
        const Vec3 start = points[i - 1], way = points[i] - start;
        const float share = Engine::Hold01(Dot(position - start, way) / std::max(Dot(way, way), 0.001f));
        const Vec3 gap = position - (start + way * share);
        if (!(Dot(gap, gap) < best)) continue;
        best = Dot(gap, gap);
        closest = distance[i - 1] + (distance[i] - distance[i - 1]) * share;
    }
    return closest;
}

void TrafficNetwork::Check()
{
    const auto within = [](std::int32_t index, std::size_t count) { return index >= 0 && std::size_t(index) < count; };
    for (std::size_t i = 0; i < lanes.size(); i++) {
        TrafficLane& lane = lanes[i];
        const auto expect = [&](bool holds, const char* field, const char* what) {
            if (!holds) throw Engine::BadData("lanes[" + std::to_string(i) + "]." + field + ": " + what);
        };
        const std::size_t junctions = std::size_t(std::max(junctionCount, 0));
        expect(within(lane.start, junctions), "start", "there is no such junction");
        expect(within(lane.end, junctions), "end", "there is no such junction");
        expect(lane.points.size() >= 2, "points", "a lane has two or more");
        for (const std::int32_t next : lane.next)
            expect(within(next, lanes.size()) && lanes[std::size_t(next)].start == lane.end, "next",
                   "no such lane starts there");
        lane.Initialize();
        expect(std::isfinite(lane.Length()), "points", "they must be finite");
    }
}

}
