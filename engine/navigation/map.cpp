#include "engine/core/log.h"
#include "engine/core/marker.h"
#include "engine/navigation/agent.h"
#include "engine/navigation/crowd.h"
#include "engine/navigation/mesh.h"
#include "engine/physics/space.h"

namespace Engine::Navigation {

namespace {

constexpr float snap = 0.5f;      // of both ends of a path
constexpr float beside = 0.2f;    // how far off the mesh a straight walk may start
constexpr float storey = 0.3f;    // what lies higher or lower belongs to another floor

}

std::size_t Path::Corners(std::span<Vec3> buffer) const
{
    const std::size_t count = std::min(buffer.size(), corners.size());
    std::copy_n(corners.begin(), count, buffer.begin());
    return count;
}

float Path::Length() const
{
    float length = 0;
    for (std::size_t i = 1; i < corners.size(); i++) length += Distance(corners[i - 1], corners[i]);
    return length;
}

Map::Map(World& world) : world(world), crowd(std::make_unique<Crowd>()) {}
Map::~Map() = default;

Map::Handle Map::Add(Asset<Walkable> mesh)
{
    if (!mesh) return 0;
    Handle added = 0;
    Log::Guarded("Walkable ground is missing", [&] {
        meshes.push_back(std::make_unique<Mesh>(last + 1, std::move(mesh)));
        added = ++last;
    });
    return added;
}

void Map::Remove(Handle mesh)
{
    for (const auto& agent : agents)
        if (agent) agent->Lose(mesh);
    std::erase_if(meshes, [=](const auto& other) { return other->number == mesh; });
}

bool Map::Has(Handle mesh) const
{
    return std::any_of(meshes.begin(), meshes.end(), [=](const auto& other) { return other->number == mesh; });
}

void Map::SetOpen(std::string_view region, bool on)
{
    for (const auto& mesh : meshes)
        for (std::size_t i = 1; i < mesh->baked->regions.size(); i++)
            if (mesh->baked->regions[i].name == region && mesh->IsOpen(i) != on) mesh->SetOpen(i, on);
}

bool Map::IsOpen(std::string_view region) const
{
    for (const auto& mesh : meshes)
        for (std::size_t i = 1; i < mesh->baked->regions.size(); i++)
            if (mesh->baked->regions[i].name == region) return mesh->IsOpen(i);
    return false;
}

/// A mesh lies up to 0.2 m off treads, and callers test 0.15 m.
Vec3 Map::OnFloor(Vec3 point) const
{
    const auto floor = [](const Physics::Collider& c) { return c.Form() != Physics::Shape::Walker && !c.Body(); };
    const float above = storey + 0.05f;
    const Physics::Hit hit =
        Physics::Space::Of(world).Ray(point + Up * above, -Up, 2 * above, {Physics::AllLayers, false, floor});
    return hit ? hit.point : point;
}

std::optional<Vec3> Map::Nearest(Vec3 point, float radius, std::uint32_t areas) const
{
    Spot best;
    for (const auto& mesh : meshes)
        if (const Spot spot = mesh->Nearest(point, radius, areas); spot.distance < best.distance) best = spot;
    if (!best.polygon) return std::nullopt;
    const Vec3 floor = OnFloor(best.point);
    return Distance(floor, point) <= radius ? std::optional(floor) : std::nullopt;
}

bool Map::FindPath(Vec3 from, Vec3 to, std::uint32_t areas, Path& path) const
{
    FindOnOne(from, to, areas, path);
    if (path.corners.empty()) FindThroughPassage(from, to, areas, path);
    for (Vec3& corner : path.corners) corner = OnFloor(corner);
    return !path.corners.empty();
}

/// The polygons are those up to the passage: an agent plans anew on the way.
void Map::FindThroughPassage(Vec3 from, Vec3 to, std::uint32_t areas, Path& path) const
{
    Path first, second;
    for (const auto& passage : passages) {
        const Vec3 place = passage->object.Position();
        FindOnOne(from, place, areas, first);
        if (first.Complete()) FindOnOne(place, to, areas, second);
        if (!first.Complete() || !second.Complete()) continue;
        first.corners.insert(first.corners.end(), second.corners.begin() + 1, second.corners.end());
        if (!path.Complete() || first.Length() < path.Length()) std::swap(path, first);
    }
}

void Map::FindOnOne(Vec3 from, Vec3 to, std::uint32_t areas, Path& path) const
{
    path.reach = Path::Reach::None;
    path.corners.clear();
    Path other;
    for (const auto& mesh : meshes) {
        const Spot start = mesh->Nearest(from, snap, areas), end = mesh->Nearest(to, snap, areas);
        if (!start.polygon || !end.polygon) continue;
        Path& found = path.corners.empty() ? path : other;
        if (!mesh->Route(start, end, areas, found) || &found == &path) continue;
        if (found.reach > path.reach || (found.reach == path.reach && found.Length() < path.Length()))
            std::swap(path, found);
    }
}

bool Map::Clear(Vec3 from, Vec3 to, std::uint32_t areas) const
{
    for (const auto& mesh : meshes) {
        const Spot start = mesh->Nearest(from, beside, areas);
        if (!start.polygon) continue;
        if (const auto end = mesh->Straight(start, to, areas); end && std::fabs(OnFloor(*end).y - to.y) <= storey)
            return true;
    }
    return false;
}

void Map::SetObstacle(std::uint32_t name, std::span<const Circle> circles)
{
    std::erase_if(obstacles, [=](const Obstacle& other) { return other.name == name; });
    for (const Circle& circle : circles) obstacles.push_back({name, circle});
}

void Map::Steer()
{
    const Engine::Marker timing("Agents");
    const float seconds = world.clock.Delta();
    if (seconds <= 0) return;
    std::erase_if(agents, [](const auto& agent) { return !agent; });
    for (const auto& agent : agents) agent->Walk(seconds);
}

}
