#include "engine/core/log.h"
#include "engine/navigation/agent.h"
#include "engine/navigation/walkable.h"
#include "engine/physics/space.h"

#include <DetourAlloc.h>
#include <DetourNavMesh.h>
#include <DetourNavMeshQuery.h>
#include <cfloat>
#include <cstring>

namespace Engine::Navigation {

namespace {

constexpr float snap = 0.5f;      // of both ends of a path
constexpr float beside = 0.2f;    // how far off the mesh a straight walk may start
constexpr float storey = 0.3f;    // what lies higher or lower belongs to another floor
constexpr int longest = 1024;     // polygons of a path
constexpr int mostCorners = 256;

struct Spot {    // on a mesh
    dtPolyRef polygon = 0;
    Vec3 point;
    float distance = INFINITY;
};

}

/// One baked mesh and the means to search it.
class Map::Mesh {
public:
    Mesh(Handle number, Asset<Walkable> baked)
        : number(number), baked(std::move(baked)), open(this->baked->regions.size())
    {
        const std::string& from = this->baked->mesh;
        auto* data = static_cast<unsigned char*>(dtAlloc(from.size(), DT_ALLOC_PERM));    // opening regions changes it
        std::memcpy(data, from.data(), from.size());
        if (dtStatusFailed(mesh.init(data, int(from.size()), DT_TILE_FREE_DATA))) {
            dtFree(data);
            throw BadData("a baked mesh can't be read: bake it anew");
        }
        const int polygons = static_cast<const dtNavMesh&>(mesh).getTile(0)->header->polyCount;
        query.init(&mesh, std::clamp(polygons, 2048, 65535));    // as many as a search may visit
        for (std::size_t i = 0; i < open.size(); i++) SetOpen(i, this->baked->regions[i].open);
    }

    const Handle number;
    const Asset<Walkable> baked;

    bool IsOpen(std::size_t region) const { return open[region]; }
    void SetOpen(std::size_t region, bool on)
    {
        open[region] = on;
        const dtNavMesh& tiles = mesh;
        const dtMeshTile& tile = *tiles.getTile(0);
        for (int i = 0; i < tile.header->polyCount; i++)
            if (tile.polys[i].getArea() == region)
                mesh.setPolyFlags(mesh.getPolyRefBase(&tile) | dtPolyRef(i),
                                  on ? std::uint16_t(baked->regions[region].areas) : std::uint16_t(0));
    }

    /// The library searches a box and forgives height; here the real distance counts.
    Spot Nearest(Vec3 point, float radius, std::uint32_t areas) const
    {
        struct Nearer final : dtPolyQuery {
            const dtNavMeshQuery& query;
            Vec3 from;
            Spot best;
            Nearer(const dtNavMeshQuery& query, Vec3 from) : query(query), from(from) {}
            void process(const dtMeshTile*, dtPoly**, dtPolyRef* polygons, int count) override
            {
                for (int i = 0; i < count; i++) {
                    Vec3 on;
                    query.closestPointOnPoly(polygons[i], &from.x, &on.x, nullptr);
                    if (const float way = Distance(on, from); way < best.distance) best = {polygons[i], on, way};
                }
            }
        } nearer(query, point);
        const dtQueryFilter filter = Among(areas);
        const float reach = radius + storey;    // the mesh may lie that far off the floor
        const Vec3 half{radius, reach, radius};
        query.queryPolygons(&point.x, &half.x, &filter, &nearer);
        return nearer.best;
    }

    /// Appends the corners as they lie on the mesh.
    bool Route(const Spot& from, const Spot& to, std::uint32_t areas, Path& path)
    {
        const dtQueryFilter filter = Among(areas);
        int count = 0;
        query.findPath(from.polygon, to.polygon, &from.point.x, &to.point.x, &filter, polygons, &count, longest);
        if (!count) return false;
        path.reach = polygons[count - 1] == to.polygon ? Path::Reach::Complete : Path::Reach::Partial;
        Vec3 end = to.point;
        if (!path.Complete()) query.closestPointOnPoly(polygons[count - 1], &to.point.x, &end.x, nullptr);
        path.corners.resize(mostCorners);
        query.findStraightPath(&from.point.x, &end.x, polygons, count, &path.corners[0].x, nullptr, nullptr, &count,
                               mostCorners);
        path.corners.resize(std::size_t(count));
        return count > 0;
    }

    std::optional<Vec3> Straight(const Spot& from, Vec3 to, std::uint32_t areas)
    {
        const dtQueryFilter filter = Among(areas);
        dtRaycastHit hit{};
        hit.path = polygons, hit.maxPath = longest;
        query.raycast(from.polygon, &from.point.x, &to.x, &filter, 0, &hit);
        if (hit.t != FLT_MAX || !hit.pathCount) return std::nullopt;
        Vec3 end = to;
        if (dtStatusFailed(query.getPolyHeight(polygons[hit.pathCount - 1], &to.x, &end.y))) return std::nullopt;
        return end;
    }

private:
    static dtQueryFilter Among(std::uint32_t areas)
    {
        dtQueryFilter filter;
        filter.setIncludeFlags(std::uint16_t(areas));
        return filter;
    }

    dtNavMesh mesh;
    dtNavMeshQuery query;
    std::vector<bool> open;
    dtPolyRef polygons[longest];
};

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

Map::Map(World& world) : world(world) {}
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
    for (Vec3& corner : path.corners) corner = OnFloor(corner);
    return !path.corners.empty();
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

void Map::Steer()
{
    for (const auto& agent : agents)
        if (agent) agent->Walk(world.clock.Delta());
}

}
