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
        return surface;
    }
    Vec3 half = collider.Size() * 0.5f;
    if (collider.Form() != Physics::Shape::Box) half = One * collider.Radius();
    if (collider.Form() == Physics::Shape::Capsule) half.y = collider.Height() / 2;
    for (int i = 0; i < 8; i++)
        surface.points.push_back(
            there.Point(collider.Centre() + half * Vec3{i & 1 ? 1.f : -1.f, i & 2 ? 1.f : -1.f, i & 4 ? 1.f : -1.f}));
    surface.corners = {0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6, 0, 1, 4, 1, 5, 4,
                       2, 6, 3, 3, 6, 7, 0, 4, 2, 2, 4, 6, 1, 3, 5, 3, 7, 5};
    return surface;
}

}

class Baking {
public:
    Baking(const std::vector<const Scene*>& scenes, const Box& part, const Measure& measure, const Ground* ground)
        : part(part), measure(measure), ground(ground)
    {
        result.regions.push_back({"", Household, true});
        for (const Scene* scene : scenes)
            for (const auto& root : scene->Roots()) Add(*root);
    }

    Walkable Run()
    {
        rcConfig config{};
        config.cs = measure.cell, config.ch = measure.cellHeight;
        config.walkableSlopeAngle = measure.slope;
        config.walkableHeight = int(std::ceil(measure.height / measure.cellHeight));
        config.walkableClimb = int(std::floor(measure.step / measure.cellHeight));
        config.walkableRadius = int(std::ceil(measure.radius / measure.cell - 0.001f));
        const Vec3 low = part.centre - part.half, high = part.centre + part.half;
        std::copy_n(&low.x, 3, config.bmin), std::copy_n(&high.x, 3, config.bmax);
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
        Mark(*ground);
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
    struct Zone {
        const Object& object;
        Vec3 half;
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
        if (marker->kind == Marker::As::Blocked) return RC_NULL_AREA;
        const auto same = [&](const Walkable::Region& region) {
            return region.name == marker->region && region.areas == marker->areas;
        };
        const auto known = std::find_if(result.regions.begin(), result.regions.end(), same);
        if (known != result.regions.end()) return static_cast<unsigned char>(known - result.regions.begin() + 1);
        if (result.regions.size() == RC_WALKABLE_AREA - 1) throw BadData("a mesh has at most 62 regions");
        result.regions.push_back({marker->region, marker->areas, marker->open});
        return static_cast<unsigned char>(result.regions.size());
    }

    void Add(const Object& object, const Marker* marker = nullptr)
    {
        if (!object.IsActive()) return;
        for (const auto& component : object.Components())
            if (const auto* found = dynamic_cast<const Marker*>(component.get())) {
                const Ground* of = object.Above<Ground>();
                if (found->size == Vec3{}) marker = found;
                else if (!of || !ground || of == ground) zones.push_back({object, found->size * 0.5f, AreaOf(found)});
            }
        if (marker && marker->kind == Marker::As::Absent) return;
        for (const auto& component : object.Components()) {
            const auto* collider = dynamic_cast<const Physics::Collider*>(component.get());
            if (!collider || !collider->IsEnabled() || collider->Trigger() || collider->Body()) continue;
            if (collider->Form() != Physics::Shape::Walker) solids.push_back({SurfaceOf(*collider), AreaOf(marker)});
        }
        for (const auto& child : object.Children()) Add(*child, marker);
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

    /// After the edges were taken off, so that people walk from one zone into the next.
    void Mark(rcCompactHeightfield& ground) const
    {
        if (zones.empty()) return;
        for (int i = 0; i < ground.width * ground.height; i++)
            for (int k = int(ground.cells[i].index), end = k + int(ground.cells[i].count); k < end; k++) {
                if (!ground.areas[k]) continue;
                const Vec3 at{ground.bmin[0] + (float(i % ground.width) + 0.5f) * ground.cs,
                              ground.bmin[1] + float(ground.spans[k].y) * ground.ch,
                              ground.bmin[2] + (float(i / ground.width) + 0.5f) * ground.cs};
                const auto holds = [&](const Zone& zone) {
                    return Box{{}, zone.half}.Contains(zone.object.PointToLocal(at));
                };
                const auto last = std::find_if(zones.rbegin(), zones.rend(), holds);
                if (last != zones.rend()) ground.areas[k] = last->area;
            }
    }

    /// What hangs together with the largest piece, gates open. Pavement that one reaches only across the wild is wild:
    /// whoever keeps to pavements could never leave it.
    void KeepLargest(rcCompactHeightfield& ground) const
    {
        const auto floor = [](unsigned char area) { return area != RC_NULL_AREA; };
        ReplaceScraps(ground, floor, RC_NULL_AREA);
        if (std::none_of(ground.areas, ground.areas + ground.spanCount, floor))
            throw BadData("there is nowhere to walk");
        const auto wild = std::ranges::find(result.regions, Wild, &Walkable::Region::areas);
        if (wild == result.regions.end()) return;
        const auto pavement = [&](unsigned char area) { return area && result.regions[area - 1u].areas != Wild; };
        ReplaceScraps(ground, pavement, static_cast<unsigned char>(wild - result.regions.begin() + 1));
    }

    /// Gives another area to all pieces of such floor but the largest.
    template<class F> static void ReplaceScraps(rcCompactHeightfield& ground, const F& such, unsigned char by)
    {
        std::vector<int> part(std::size_t(ground.spanCount), 0), waiting;
        std::vector<int> cell(std::size_t(ground.spanCount));
        for (int i = 0; i < ground.width * ground.height; i++)
            for (unsigned k = 0; k < ground.cells[i].count; k++) cell[ground.cells[i].index + k] = i;
        int parts = 0, largest = 0, size = 0;
        for (int first = 0; first < ground.spanCount; first++) {
            if (!such(ground.areas[first]) || part[std::size_t(first)]) continue;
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
                    if (!such(ground.areas[next]) || part[std::size_t(next)]) continue;
                    part[std::size_t(next)] = parts;
                    waiting.push_back(next);
                }
            }
            if (count > size) size = count, largest = parts;
        }
        for (int i = 0; i < ground.spanCount; i++)
            if (part[std::size_t(i)] && part[std::size_t(i)] != largest) ground.areas[i] = by;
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

    const Box part;
    const Measure measure;
    const Ground* const ground;    // none: every marker counts
    rcContext context{false};
    Walkable result;
    std::vector<Solid> solids;
    std::vector<Zone> zones;    // the last one counts
};

Walkable Bake(const Scene& scene, const Box& part, const Measure& measure)
{
    return Baking({&scene}, part, measure, nullptr).Run();
}

Walkable Bake(const std::vector<const Scene*>& scenes, const Ground& ground)
{
    Measure measure;
    measure.cell = ground.cell;
    measure.radius = std::max(measure.radius, 1.5f * ground.cell);    // outlines are only as true as the cells
    return Baking(scenes, {ground.object.Position(), ground.size * 0.5f}, measure, &ground).Run();
}

}
