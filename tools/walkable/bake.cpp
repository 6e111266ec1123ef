#include "tools/walkable/bake.h"

#include "engine/navigation/navigation.h"
#include "engine/physics/body.h"

#include <DetourAlloc.h>
#include <DetourNavMeshBuilder.h>
#include <Recast.h>

namespace Engine::Navigation {

namespace {

template<class T, void (*Free)(T*)> struct Freed {
    void operator()(T* thing) const { Free(thing); }
};
template<class T, void (*Free)(T*)> using Owned = std::unique_ptr<T, Freed<T, Free>>;

constexpr int most = 6;    // corners of a polygon

struct Triangles {
    std::vector<Vec3> points;
    std::vector<int> corners;
};

/// Balls and capsules become boxes: they are furniture that nobody steps on.
Triangles SurfaceOf(const Physics::Collider& collider)
{
    Triangles surface;
    const Affine& there = collider.object.ToWorld();
    if (collider.Mesh()) {
        for (const Vec3 point : collider.Mesh()->points)
            surface.points.push_back(there.Point(collider.Centre() + point));
        surface.corners = collider.Mesh()->corners;
        if (!surface.corners.empty()) return surface;
    }
    Affine box = there;
    Vec3 centre = collider.Centre(), half = collider.Size() * 0.5f;
    if (collider.Form() != Physics::Shape::Box) {
        const Box bounds = collider.Bounds();
        box = {}, centre = bounds.centre, half = bounds.half;
    }
    surface.points.clear();
    for (int i = 0; i < 8; i++)
        surface.points.push_back(
            box.Point(centre + half * Vec3{i & 1 ? 1.f : -1.f, i & 2 ? 1.f : -1.f, i & 4 ? 1.f : -1.f}));
    surface.corners = {0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6, 0, 1, 4, 1, 5, 4,
                       2, 6, 3, 3, 6, 7, 0, 4, 2, 2, 4, 6, 1, 3, 5, 3, 7, 5};
    return surface;
}

}

/// Keeps what hangs together with the largest part, gates open.
class Baking {
public:
    Baking(World& world, const Measure& measure) : measure(measure)
    {
        result.regions.push_back({"", Household, true});
        for (const Physics::Collider* collider : world.All<Physics::Collider>())
            if (collider->IsEnabled()) Add(*collider);
        if (solids.empty()) throw BadData("nothing stands in this scene");
    }

    Walkable Run()
    {
        rcConfig config{};
        config.cs = measure.cell, config.ch = measure.cellHeight;
        config.walkableSlopeAngle = measure.slope;
        config.walkableHeight = int(std::ceil(measure.height / measure.cellHeight));
        config.walkableClimb = int(std::floor(measure.step / measure.cellHeight));
        config.walkableRadius = int(std::ceil(measure.radius / measure.cell - 0.001f));
        for (int i = 0; i < 3; i++) config.bmin[i] = (&low.x)[i], config.bmax[i] = (&high.x)[i];
        config.bmax[1] += measure.height;
        rcCalcGridSize(config.bmin, config.bmax, config.cs, &config.width, &config.height);

        Owned<rcHeightfield, rcFreeHeightField> field(rcAllocHeightfield());
        Check(rcCreateHeightfield(&context, *field, config.width, config.height, config.bmin, config.bmax, config.cs,
                                  config.ch));
        for (const Solid& solid : solids) Draw(solid, config, *field);
        rcFilterLowHangingWalkableObstacles(&context, config.walkableClimb, *field);
        rcFilterLedgeSpans(&context, config.walkableHeight, config.walkableClimb, *field);
        rcFilterWalkableLowHeightSpans(&context, config.walkableHeight, *field);

        Owned<rcCompactHeightfield, rcFreeCompactHeightfield> ground(rcAllocCompactHeightfield());
        Check(rcBuildCompactHeightfield(&context, config.walkableHeight, config.walkableClimb, *field, *ground));
        field.reset();
        Check(rcErodeWalkableArea(&context, config.walkableRadius, *ground));
        for (const Zone& zone : zones)
            rcMarkConvexPolyArea(&context, &zone.corners[0].x, 4, zone.low, zone.high, zone.area, *ground);
        KeepLargest(*ground);
        Check(rcBuildDistanceField(&context, *ground));
        Check(rcBuildRegions(&context, *ground, 0, 100, 400));

        Owned<rcContourSet, rcFreeContourSet> outline(rcAllocContourSet());
        Check(rcBuildContours(&context, *ground, 1.f, 0, *outline));
        Owned<rcPolyMesh, rcFreePolyMesh> mesh(rcAllocPolyMesh());
        Check(rcBuildPolyMesh(&context, *outline, most, *mesh));
        Owned<rcPolyMeshDetail, rcFreePolyMeshDetail> heights(rcAllocPolyMeshDetail());
        Check(rcBuildPolyMeshDetail(&context, *mesh, *ground, 0.5f, 0.05f, *heights));
        Pack(config, *mesh, *heights);
        return std::move(result);
    }

private:
    struct Solid {
        Triangles surface;
        unsigned char area;
    };
    struct Zone {    // of a trigger
        Vec3 corners[4];
        float low, high;
        unsigned char area;
    };

    static void Check(bool well)
    {
        if (!well) throw BadData("the mesh can't be built: see what the library says above");
    }

    /// Region 0 is all floor without a name. The library uses 0 for what is blocked, so areas count from 1 here.
    unsigned char AreaOf(const Marker* marker)
    {
        if (!marker) return 1;
        if (marker->as == Marker::As::Blocked) return RC_NULL_AREA;
        const auto same = [&](const Walkable::Region& region) {
            return region.name == marker->region && region.areas == marker->areas;
        };
        const auto known = std::find_if(result.regions.begin(), result.regions.end(), same);
        if (known != result.regions.end()) return static_cast<unsigned char>(known - result.regions.begin() + 1);
        if (result.regions.size() == RC_WALKABLE_AREA - 1) throw BadData("a mesh has at most 62 regions");
        result.regions.push_back({marker->region, marker->areas, marker->open});
        return static_cast<unsigned char>(result.regions.size());
    }

    void Add(const Physics::Collider& collider)
    {
        const Marker* marker = collider.object.Above<Marker>();
        if (collider.Form() == Physics::Shape::Walker || collider.Body() || (collider.Trigger() && !marker)) return;
        if (marker && marker->as == Marker::As::Absent) return;
        const unsigned char area = AreaOf(marker);
        Triangles surface = SurfaceOf(collider);
        if (collider.Trigger()) {
            const auto& p = surface.points;
            const Box bounds = collider.Bounds();
            zones.push_back(
                {{p[0], p[1], p[5], p[4]}, bounds.centre.y - bounds.half.y, bounds.centre.y + bounds.half.y, area});
            return;
        }
        for (const Vec3 point : surface.points)
            for (int i = 0; i < 3; i++) {
                (&low.x)[i] = std::min((&low.x)[i], (&point.x)[i]);
                (&high.x)[i] = std::max((&high.x)[i], (&point.x)[i]);
            }
        solids.push_back({std::move(surface), area});
    }

    void Draw(const Solid& solid, const rcConfig& config, rcHeightfield& field)
    {
        const Triangles& surface = solid.surface;
        const int count = int(surface.corners.size() / 3);
        std::vector<unsigned char> areas(std::size_t(count), RC_NULL_AREA);
        rcMarkWalkableTriangles(&context, config.walkableSlopeAngle, &surface.points[0].x, int(surface.points.size()),
                                surface.corners.data(), count, areas.data());
        for (unsigned char& area : areas) area = area ? solid.area : 0;
        Check(rcRasterizeTriangles(&context, &surface.points[0].x, int(surface.points.size()), surface.corners.data(),
                                   areas.data(), count, field, 1));
    }

    static void KeepLargest(rcCompactHeightfield& ground)
    {
        std::vector<int> part(std::size_t(ground.spanCount), 0), waiting;
        std::vector<int> cell(std::size_t(ground.spanCount));
        for (int i = 0; i < ground.width * ground.height; i++)
            for (unsigned k = 0; k < ground.cells[i].count; k++) cell[ground.cells[i].index + k] = i;
        int parts = 0, largest = 0, size = 0;
        for (int first = 0; first < ground.spanCount; first++) {
            if (!ground.areas[first] || part[std::size_t(first)]) continue;
            int count = 0;
            part[std::size_t(first)] = ++parts;
            waiting.push_back(first);
            for (; !waiting.empty(); count++) {
                const int span = waiting.back();
                waiting.pop_back();
                for (int side = 0; side < 4; side++) {
                    const int link = rcGetCon(ground.spans[span], side);
                    if (link == RC_NOT_CONNECTED) continue;
                    const int there =
                        cell[std::size_t(span)] + rcGetDirOffsetX(side) + rcGetDirOffsetY(side) * ground.width;
                    const int next = int(ground.cells[there].index) + link;
                    if (!ground.areas[next] || part[std::size_t(next)]) continue;
                    part[std::size_t(next)] = parts;
                    waiting.push_back(next);
                }
            }
            if (count > size) size = count, largest = parts;
        }
        for (int i = 0; i < ground.spanCount; i++)
            if (part[std::size_t(i)] != largest) ground.areas[i] = RC_NULL_AREA;
        if (!size) throw BadData("there is nowhere to walk");
    }

    void Pack(const rcConfig& config, rcPolyMesh& mesh, const rcPolyMeshDetail& heights)
    {
        for (int i = 0; i < mesh.npolys; i++) {
            mesh.areas[i]--;
            mesh.flags[i] = std::uint16_t(result.regions[mesh.areas[i]].areas);
        }
        dtNavMeshCreateParams from{};
        from.verts = mesh.verts, from.vertCount = mesh.nverts;
        from.polys = mesh.polys, from.polyAreas = mesh.areas, from.polyFlags = mesh.flags;
        from.polyCount = mesh.npolys, from.nvp = mesh.nvp;
        from.detailMeshes = heights.meshes;
        from.detailVerts = heights.verts, from.detailVertsCount = heights.nverts;
        from.detailTris = heights.tris, from.detailTriCount = heights.ntris;
        std::copy_n(mesh.bmin, 3, from.bmin), std::copy_n(mesh.bmax, 3, from.bmax);
        from.walkableHeight = measure.height, from.walkableRadius = measure.radius, from.walkableClimb = measure.step;
        from.cs = config.cs, from.ch = config.ch;
        from.buildBvTree = true;
        unsigned char* data = nullptr;
        int size = 0;
        Check(dtCreateNavMeshData(&from, &data, &size));
        result.mesh.assign(reinterpret_cast<const char*>(data), std::size_t(size));
        dtFree(data);
    }

    const Measure measure;
    rcContext context{false};
    Walkable result;
    std::vector<Solid> solids;
    std::vector<Zone> zones;
    Vec3 low{INFINITY, INFINITY, INFINITY}, high = -low;
};

Walkable Bake(World& world, const Measure& measure) { return Baking(world, measure).Run(); }

}
