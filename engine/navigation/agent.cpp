#include "engine/navigation/agent.h"

#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/navigation/crowd.h"
#include "engine/navigation/mesh.h"

#include <DetourPathCorridor.h>

namespace Engine::Navigation {

COMPONENT(Agent)

namespace {

constexpr float Beside = 0.1f, AboveOrBelow = 0.3f;    // metres off the mesh that still count as on it
constexpr float Foresight = 0.35f;                     // metres of the path that it turns into
constexpr float Strays = 0.005f, Jumps = 1;            // metres that somebody has moved its object by
constexpr double BetweenLooks = 0.1;                   // seconds: people don't change their minds faster
constexpr std::size_t MostCorners = 64;

}

struct Agent::Way {
    explicit Way(Map::Mesh& mesh) : mesh(mesh) { corridor.init(Map::Mesh::Longest + 1); }

    Map::Mesh& mesh;
    dtPathCorridor corridor;
    dtLocalBoundary edges;    // of the floor around it
    std::array<Vec3, 4> ahead;
    int count = 0;    // of them
    bool toEnd = false;

    Vec3 At() const
    {
        const float* at = corridor.getPos();
        return {at[0], at[1], at[2]};
    }
    void Begin(const Spot& spot)
    {
        corridor.reset(spot.polygon, &spot.point.x);
        edges.reset();
        count = 0;
    }
    void Move(Vec3 to, const dtQueryFilter& filter) { corridor.movePosition(&to.x, &mesh.query, &filter); }
    int Corners(std::span<Vec3> into, const dtQueryFilter& filter, bool& reachesEnd)
    {
        std::array<unsigned char, MostCorners> flags;
        std::array<dtPolyRef, MostCorners> polygons;
        const int found =
            corridor.findCorners(&into[0].x, flags.data(), polygons.data(), int(into.size()), &mesh.query, &filter);
        reachesEnd = !found || flags[std::size_t(found) - 1] & DT_STRAIGHTPATH_END;
        return found;
    }
    void LookAhead(const dtQueryFilter& filter) { count = Corners(ahead, filter, toEnd); }
    const dtLocalBoundary& Edges(const dtQueryFilter& filter)
    {
        const float* seen = edges.getCenter();
        if (!edges.getSegmentCount() || GroundDistance({seen[0], seen[1], seen[2]}, At()) > Map::Crowd::Sees / 4)
            edges.update(corridor.getFirstPoly(), corridor.getPos(), Map::Crowd::Sees, &mesh.query, &filter);
        return edges;
    }
};

Agent::Agent() = default;
Agent::~Agent() = default;

void Agent::Enabled()
{
    Map::Of(world).agents.push_back(this);
    Bind(object.Position());
}

void Agent::Disabled()
{
    ClearPath();
    way.reset();
    std::erase(Map::Of(world).agents, Ref<Agent>(this));
}

void Agent::Bind(Vec3 at)
{
    Map& map = Map::Of(world);
    Spot best;
    Map::Mesh* on = nullptr;
    for (const auto& mesh : map.meshes) {
        const Spot spot = mesh->Nearest(at, Beside + AboveOrBelow, areas);
        if (!spot.polygon || spot.distance >= best.distance || GroundDistance(spot.point, at) > Beside) continue;
        if (HeightBetween(map.OnFloor(spot.point), at) <= AboveOrBelow) best = spot, on = mesh.get();
    }
    if (!on) return way.reset();
    if (!way || &way->mesh != on) way = std::make_unique<Way>(*on);
    way->Begin(best);
}

void Agent::Lose(Map::Handle mesh)
{
    if (!way || way->mesh.number != mesh) return;
    ClearPath();
    way.reset();
}

bool Agent::SetPath(const Path& path)
{
    if (!way || path.polygons.empty()) return false;
    if (path.mesh != way->mesh.number) {
        const auto& meshes = Map::Of(world).meshes;
        const auto other = std::ranges::find(meshes, path.mesh, [](const auto& mesh) { return mesh->number; });
        if (other == meshes.end()) return false;
        way = std::make_unique<Way>(**other);
    }
    const Vec3 here = object.Position();
    Spot start{path.polygons[0]};
    if (dtStatusFailed(way->mesh.query.closestPointOnPoly(start.polygon, &here.x, &start.point.x, nullptr)))
        return false;
    way->Begin(start);
    way->corridor.setCorridor(&path.end.x, path.polygons.data(), int(path.polygons.size()));
    const dtQueryFilter filter = Map::Mesh::Among(areas);
    way->Move(here, filter);
    way->LookAhead(filter);
    reach = path.reach, goal = path.corners.back();
    nextLook = 0;
    return true;
}

void Agent::ClearPath()
{
    if (way && HasPath()) way->Begin({way->corridor.getFirstPoly(), way->At(), 0});
    reach = Path::Reach::None;
    velocity = wanted = aside = {};
}

bool Agent::Stale() const
{
    if (!way || !HasPath()) return false;
    const dtQueryFilter filter = Map::Mesh::Among(areas);
    return !way->corridor.isValid(Map::Mesh::Longest, &way->mesh.query, &filter);
}

Vec3 Agent::Goal() const { return HasPath() ? goal : object.Position(); }
Vec3 Agent::NextCorner() const { return HasPath() && way->count ? way->ahead[0] : Goal(); }

float Agent::Remaining() const
{
    if (!HasPath()) return 0;
    std::array<Vec3, MostCorners> corners;
    bool all;
    const int count = way->Corners(corners, Map::Mesh::Among(areas), all);
    float left = 0;
    Vec3 from = way->At();
    for (int i = 0; i < count; i++) left += Distance(from, corners[std::size_t(i)]), from = corners[std::size_t(i)];
    return left;
}

bool Agent::Warp(Vec3 to)
{
    const auto floor = Map::Of(world).Nearest(to, Beside + AboveOrBelow, areas);
    if (!floor) return false;
    ClearPath();
    object.SetPosition(*floor);
    Bind(*floor);
    return OnMesh();
}

void Agent::Shift(Vec3 by)
{
    if (way) MoveTo(object.Position() + Flat(by));
}

/// Somebody has moved the object since.
void Agent::Follow(Vec3 at)
{
    const float off = GroundDistance(way->At(), at);
    if (off < Strays) return;
    if (off < Jumps) return way->Move(at, Map::Mesh::Among(areas));
    ClearPath();
    Bind(at);
}

void Agent::MoveTo(Vec3 to)
{
    way->Move(to, Map::Mesh::Among(areas));
    const Vec3 at = way->At();
    object.SetPosition({at.x, Map::Of(world).OnFloor({at.x, at.y, at.z}).y, at.z});
}

/// Where it will be after so many metres.
Vec3 Agent::Ahead(float metres) const
{
    Vec3 from = way->At();
    for (int i = 0; i < way->count; from = way->ahead[std::size_t(i++)]) {
        const Vec3 corner = way->ahead[std::size_t(i)];
        const float leg = GroundDistance(from, corner);
        if (leg >= metres) return Engine::Towards(from, corner, metres);
        metres -= leg;
    }
    return from;
}

Vec3 Agent::Aim(float seconds)
{
    if (!HasPath() || stopped) return {};
    way->LookAhead(Map::Mesh::Among(areas));
    const Vec3 here = way->At();
    if (!way->count) return {};
    float pace = speed;
    if (way->toEnd) {
        float left = GroundDistance(here, way->ahead[0]);
        for (std::size_t i = 1; i < std::size_t(way->count); i++)
            left += GroundDistance(way->ahead[i - 1], way->ahead[i]);
        pace = std::min(pace, std::sqrt(2 * acceleration * std::max(left - stopDistance, 0.f)));
    }
    if (const Vec3 ahead = Flat(Ahead(Foresight) - here); turnsObject && Length(ahead) > 0.01f) {
        const Quat turned = TurnTowards(object.Rotation(), Look(ahead), turnSpeed * seconds);
        object.SetRotation(turned);
        pace *= Hold01(1.2f * Dot(turned * Forward, Normal(ahead)));
    }
    return Normal(Flat(way->ahead[0] - here)) * pace;
}

void Agent::Walk(float seconds)
{
    if ((passed += seconds) < every) return;
    seconds = std::exchange(passed, 0.f);
    const Vec3 before = object.Position();
    if (way && movesObject) Follow(before);
    if (!way || !movesObject) {
        velocity = wanted = {};
        return;
    }
    Map& map = Map::Of(world);
    wanted = Aim(seconds);
    if (!avoids || wanted == Vec3{}) aside = {};
    else if (world.clock.Now() >= nextLook) {
        nextLook = world.clock.Now() + BetweenLooks;
        const auto other = map.crowd->Evade(map, *this, wanted, way->Edges(Map::Mesh::Among(areas)));
        aside = other ? *other - wanted : Vec3{};
    }
    velocity = Towards(velocity, wanted + aside, acceleration * seconds);
    const float pace = Length(velocity);
    const Vec3 push = avoids && !stopped ? Map::Crowd::PushOut(map, *this, before) : Vec3{};
    if (pace == 0 && push == Vec3{}) return;
    MoveTo(before + velocity * seconds + push);
    velocity = Shorten(Flat(object.Position() - before) / seconds, pace);    // walls may have taken some of it
}

}
