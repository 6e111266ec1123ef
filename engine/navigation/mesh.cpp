#include "engine/navigation/mesh.h"

#include <DetourAlloc.h>
#include <cfloat>
#include <cstring>

namespace Engine::Navigation {

namespace {

constexpr float storey = 0.3f;    // what lies higher or lower belongs to another floor
constexpr int mostCorners = 256;
constexpr float acrossWild = 1.5f;    // times as long as on a pavement

}

Map::Mesh::Mesh(Handle number, Asset<Walkable> baked)
    : number(number), baked(std::move(baked)), open(this->baked->regions.size())
{
    const std::string& from = this->baked->mesh;
    auto* data = static_cast<unsigned char*>(dtAlloc(from.size(), DT_ALLOC_PERM));    // opening regions changes it
    std::memcpy(data, from.data(), from.size());
    if (dtStatusFailed(mesh.init(data, int(from.size()), DT_TILE_FREE_DATA))) {
        dtFree(data);
        throw BadData("a baked mesh can't be read: bake it anew");
    }
    const int count = static_cast<const dtNavMesh&>(mesh).getTile(0)->header->polyCount;
    query.init(&mesh, std::clamp(count, 2048, 65535));    // as many as a search may visit
    for (std::size_t i = 0; i < open.size(); i++) SetOpen(i, this->baked->regions[i].open);
}

void Map::Mesh::SetOpen(std::size_t region, bool on)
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
Spot Map::Mesh::Nearest(Vec3 point, float radius, std::uint32_t areas) const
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

bool Map::Mesh::Route(const Spot& from, const Spot& to, std::uint32_t areas, Path& path)
{
    dtQueryFilter filter = Among(areas);
    for (std::size_t i = 0; i < open.size(); i++)
        if (baked->regions[i].areas == Wild) filter.setAreaCost(int(i), acrossWild);
    int count = 0;
    query.findPath(from.polygon, to.polygon, &from.point.x, &to.point.x, &filter, polygons, &count, Longest);
    if (!count) return false;
    path.reach = polygons[count - 1] == to.polygon ? Path::Reach::Complete : Path::Reach::Partial;
    path.mesh = number;
    path.polygons.assign(polygons, polygons + count);
    path.end = to.point;
    if (!path.Complete()) query.closestPointOnPoly(polygons[count - 1], &to.point.x, &path.end.x, nullptr);
    path.corners.resize(mostCorners);
    query.findStraightPath(&from.point.x, &path.end.x, polygons, count, &path.corners[0].x, nullptr, nullptr, &count,
                           mostCorners);
    path.corners.resize(std::size_t(count));
    return count > 0;
}

std::optional<Vec3> Map::Mesh::Straight(const Spot& from, Vec3 to, std::uint32_t areas)
{
    const dtQueryFilter filter = Among(areas);
    dtRaycastHit hit{};
    hit.path = polygons, hit.maxPath = Longest;
    query.raycast(from.polygon, &from.point.x, &to.x, &filter, 0, &hit);
    if (hit.t != FLT_MAX || !hit.pathCount) return std::nullopt;
    Vec3 end = to;
    if (dtStatusFailed(query.getPolyHeight(polygons[hit.pathCount - 1], &to.x, &end.y))) return std::nullopt;
    return end;
}

}
