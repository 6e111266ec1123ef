#pragma once

#include "engine/navigation/walkable.h"

#include "engine/navigation/navigation.h"

#include <DetourNavMesh.h>
#include <DetourNavMeshQuery.h>

namespace Engine::Navigation {

struct Spot {    // on a mesh
    dtPolyRef polygon = 0;
    Vec3 point;
    float distance = INFINITY;
};

/// One baked mesh and the means to search it.
class Map::Mesh {
public:
    Mesh(Handle number, Asset<Walkable> baked);

    const Handle number;
    const Asset<Walkable> baked;
    dtNavMeshQuery query;

    bool IsOpen(std::size_t region) const { return open[region]; }
    void SetOpen(std::size_t region, bool on);

    Spot Nearest(Vec3 point, float radius, std::uint32_t areas) const;
    bool Route(const Spot& from, const Spot& to, std::uint32_t areas, Path& path);    // its corners lie on the mesh
    std::optional<Vec3> Straight(const Spot& from, Vec3 to, std::uint32_t areas);     // where it ends

    static dtQueryFilter Among(std::uint32_t areas)
    {
        dtQueryFilter filter;
        filter.setIncludeFlags(std::uint16_t(areas));
        return filter;
    }
    static constexpr int Longest = 1024;    // polygons of a path

private:
    dtNavMesh mesh;
    std::vector<bool> open;
    dtPolyRef polygons[Longest];
};

}
