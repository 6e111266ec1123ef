#pragma once

#include "engine/navigation/agent.h"

#include <DetourLocalBoundary.h>
#include <DetourObstacleAvoidance.h>

namespace Engine::Navigation {

/// How agents get past one another.
class Map::Crowd {
public:
    Crowd();

    /// Where it should go instead of straight on, in metres a second; nothing when nobody is near.
    std::optional<Vec3> Evade(const Map& map, const Agent& agent, Vec3 wanted, const dtLocalBoundary& edges);

    /// Out of whom it has walked into.
    static Vec3 PushOut(const Map& map, const Agent& agent, Vec3 at);

    static constexpr float Sees = 4;    // metres

private:
    struct Near {
        Vec3 at, velocity;
        float radius, gap;
    };
    void Meet(const Near& one);

    static constexpr std::size_t Most = 6;
    std::array<Near, Most> nearest;
    std::size_t count = 0;
    dtObstacleAvoidanceQuery query;
};

}
