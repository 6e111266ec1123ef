#include "engine/navigation/crowd.h"

#include "engine/maths/ground.h"

#include <DetourCommon.h>

namespace Engine::Navigation {

namespace {

constexpr int MostEdges = 8;
constexpr float Bodies = 0.6f;        // of both radii: nobody gives up more than the rest
constexpr float OtherFloor = 1.2f;    // metres of height
constexpr float Respect = 0.6f;       // of the radius of who yields more
constexpr float Horizon = 2.5f;       // seconds

const dtObstacleAvoidanceParams Manner{.velBias = 0.4f,
                                       .weightDesVel = 2,
                                       .weightCurVel = 0.75f,
                                       .weightSide = 0.75f,
                                       .weightToi = 2.5f,
                                       .horizTime = Horizon,
                                       .gridSize = 33,
                                       .adaptiveDivs = 7,
                                       .adaptiveRings = 2,
                                       .adaptiveDepth = 3};

}

Map::Crowd::Crowd() { query.init(Most, MostEdges); }

void Map::Crowd::Meet(const Near& one)
{
    if (one.gap > Sees || (count == Most && one.gap >= nearest[Most - 1].gap)) return;
    std::size_t place = count < Most ? count++ : Most - 1;
    for (; place > 0 && nearest[place - 1].gap > one.gap; place--) nearest[place] = nearest[place - 1];
    nearest[place] = one;
}

std::optional<Vec3> Map::Crowd::Evade(const Map& map, const Agent& agent, Vec3 wanted, const dtLocalBoundary& edges)
{
    const Vec3 here = agent.object.Position();
    count = 0;
    for (const auto& other : map.agents) {
        if (other.Get() == &agent || !other->OnMesh()) continue;
        const Vec3 at = other->object.Position();
        if (HeightBetween(at, here) > OtherFloor) continue;
        const bool yields = other->priority > agent.priority && !other->stopped && other->HasPath();
        const float radius = other->radius * (yields ? Respect : 1);
        Meet({at, other->velocity, radius, GroundDistance(at, here) - radius - agent.radius});
    }
    for (const Obstacle& obstacle : map.obstacles) {
        const auto& [at, radius] = obstacle.circle;
        if (HeightBetween(at, here) <= OtherFloor)
            Meet({at, {}, radius, GroundDistance(at, here) - radius - agent.radius});
    }
    if (!count) return {};

    query.reset();
    for (std::size_t i = 0; i < count; i++) {
        const Near& one = nearest[i];
        query.addCircle(&one.at.x, one.radius, &one.velocity.x, &one.velocity.x);
    }
    for (int i = 0; i < std::min(edges.getSegmentCount(), MostEdges); i++) {
        const float* edge = edges.getSegment(i);
        if (dtTriArea2D(&here.x, edge, edge + 3) >= 0) query.addSegment(edge, edge + 3);    // seen from its inner side
    }
    Vec3 way;
    query.sampleVelocityAdaptive(&here.x, agent.radius, agent.speed, &agent.velocity.x, &wanted.x, &way.x, &Manner);
    return way;
}

Vec3 Map::Crowd::PushOut(const Map& map, const Agent& agent, Vec3 at)
{
    Vec3 push;
    for (const auto& other : map.agents) {
        if (other.Get() == &agent || !other->OnMesh()) continue;
        const Vec3 there = other->object.Position(), off = Flat(at - there);
        const float room = (agent.radius + other->radius) * Bodies, distance = Length(off);
        if (distance >= room || HeightBetween(at, there) > OtherFloor) continue;
        const Vec3 away =
            distance > 0.001f ? off / distance : Right * (agent.object.Id() < other->object.Id() ? -1.f : 1.f);
        push += away * ((room - distance) * (other->stopped ? 1 : 0.5f));
    }
    for (const Obstacle& obstacle : map.obstacles) {
        const auto& [there, radius] = obstacle.circle;
        const Vec3 off = Flat(at - there);
        const float room = radius + agent.radius * Bodies, distance = Length(off);
        if (distance < room && HeightBetween(at, there) <= OtherFloor) push += Normal(off) * (room - distance);
    }
    return push;
}

}
