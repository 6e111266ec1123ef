#include "engine/navigation/agent.h"

#include "engine/data/scene_file.h"

namespace Engine::Navigation {

COMPONENT(Agent)

namespace {

constexpr float Beside = 0.1f, AboveOrBelow = 0.3f;    // metres off the mesh that still count as on it
constexpr float Foresight = 0.35f;                     // metres of the path that it turns into
constexpr float Climb = 0.5f;                          // metres between two frames; a higher floor is another one

Vec3 Level(Vec3 v) { return {v.x, 0, v.z}; }

}

void Agent::Enabled()
{
    Map& map = Map::Of(world);
    map.agents.push_back(this);
    const Vec3 here = object.Position();
    const auto floor = map.Nearest(here, Beside + AboveOrBelow, areas);
    onMesh = floor && Length(Level(*floor - here)) <= Beside && std::fabs(floor->y - here.y) <= AboveOrBelow;
}

void Agent::Disabled()
{
    ClearPath();
    onMesh = false;
    std::erase(Map::Of(world).agents, Ref<Agent>(this));
}

bool Agent::SetPath(const Path& path)
{
    if (!onMesh || path.corners.empty()) return false;
    corners.assign(path.corners.begin(), path.corners.end());
    next = 0;
    Advance(0);
    return true;
}

void Agent::ClearPath()
{
    corners.clear();
    next = 0;
    pace = 0;
    velocity = {};
}

Vec3 Agent::NextCorner() const { return next < corners.size() ? corners[next] : object.Position(); }

float Agent::Remaining() const
{
    float way = Distance(object.Position(), NextCorner());
    for (std::size_t i = next + 1; i < corners.size(); i++) way += Distance(corners[i - 1], corners[i]);
    return way;
}

bool Agent::Warp(Vec3 to)
{
    const auto floor = Map::Of(world).Nearest(to, Beside + AboveOrBelow, areas);
    if (!floor) return false;
    ClearPath();
    object.SetPosition(*floor);
    return onMesh = true;
}

/// Where it will be after so many metres.
Vec3 Agent::Ahead(float way) const
{
    Vec3 from = object.Position();
    for (std::size_t i = next; i < corners.size(); from = corners[i++]) {
        const float leg = Length(Level(corners[i] - from));
        if (leg >= way) return Towards(from, corners[i], way);
        way -= leg;
    }
    return from;
}

void Agent::Advance(float way)
{
    Vec3 at = object.Position();
    while (next < corners.size()) {
        const Vec3 leg = Level(corners[next] - at);
        const float length = Length(leg);
        if (length > way + 0.001f) {
            at += leg * (way / length);
            break;
        }
        way = std::max(way - length, 0.f);
        at += leg;
        if (next + 1 == corners.size()) break;    // the last one stays the goal
        next++;
    }
    if (Level(at - object.Position()) == Vec3{}) return;
    const auto floor = Map::Of(world).Nearest(at, Climb, areas);
    object.SetPosition({at.x, floor ? floor->y : at.y, at.z});
}

void Agent::Walk(float seconds)
{
    if (seconds <= 0) return;
    const Vec3 before = object.Position();
    float wanted = 0;
    if (const Vec3 way = Level(Ahead(Foresight) - before); HasPath() && !stopped && Length(way) > 0.01f) {
        const Quat goal = Look(way), turned = TurnTowards(object.Rotation(), goal, turnSpeed * seconds);
        const float toGo = std::max(Remaining() - stopDistance, 0.f);
        wanted =
            std::min(speed, std::sqrt(2 * acceleration * toGo)) * Hold01(1.2f * Dot(turned * Forward, Normal(way)));
        object.SetRotation(turned);
    }
    pace = Towards(pace, wanted, acceleration * seconds);
    if (pace > 0) Advance(pace * seconds);
    velocity = (object.Position() - before) / seconds;
}

}
