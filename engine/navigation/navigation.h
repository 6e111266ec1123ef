#pragma once

#include "engine/core/component.h"
#include "engine/data/asset.h"
#include "engine/maths/rotation.h"

#include <cstdint>
#include <optional>
#include <span>

namespace Engine::Navigation {

// Areas are bits of a mask. Roads, lawns and fields are Wild: only those cross them who may walk anywhere.
inline constexpr std::uint32_t Household = 1, Pedestrians = 8, Wild = 16;
inline constexpr std::uint32_t Ways = Household | Pedestrians, Anywhere = Ways | Wild;

class Agent;
class Map;
class Passage;
struct Walkable;    // a baked mesh, "content/navigation/house.walkable"

/// A way round all corners. Keep it and use it again: then it needs no memory any more.
class Path {
public:
    enum class Reach { None, Partial, Complete };

    Reach reach = Reach::None;
    std::vector<Vec3> corners;    // from the start on, on the real floor

    bool Complete() const { return reach == Reach::Complete; }
    std::size_t Corners(std::span<Vec3> buffer) const;    // never more than fit
    float Length() const;

private:
    friend Agent;
    friend Map;
    std::uint32_t mesh = 0;                 // that it lies on
    std::vector<std::uint32_t> polygons;    // of it, from the start on
    Vec3 end;
};

/// Where one can walk: baked meshes, each with its regions. Routes lead from one to another where a Passage joins them.
class Map final : public System {
public:
    using Handle = std::uint32_t;    // 0 is none

    static Map& Of(World& world) { return world.Use<Map>(world); }
    explicit Map(World& world);
    ~Map() override;

    Handle Add(Asset<Walkable> mesh);
    void Remove(Handle mesh);
    bool Has(Handle mesh) const;

    /// A gate, a plot or a door that the markers of the scene have named. Paths that were found stay valid.
    void SetOpen(std::string_view region, bool on);
    bool IsOpen(std::string_view region) const;

    /// The nearest floor within a ball, or none.
    std::optional<Vec3> Nearest(Vec3 point, float radius, std::uint32_t areas) const;
    /// At once. Both ends may lie up to 0.5 m off the mesh. False when there is no way at all.
    bool FindPath(Vec3 from, Vec3 to, std::uint32_t areas, Path& path) const;
    /// A straight walk that meets no edge and ends at that height.
    bool Clear(Vec3 from, Vec3 to, std::uint32_t areas) const;

    /// What stands in the way of agents for a while, such as a parked car: three circles. Whoever names it gives it
    /// other places or, with none, takes it away.
    struct Circle {
        Vec3 centre;
        float radius = 0;
    };
    void SetObstacle(std::uint32_t name, std::span<const Circle> circles);

    void Steer() override;

private:
    friend Agent;
    friend class Passage;
    class Crowd;
    class Mesh;
    struct Obstacle {
        std::uint32_t name;
        Circle circle;
    };
    Vec3 OnFloor(Vec3 point) const;
    void FindThroughPassage(Vec3 from, Vec3 to, std::uint32_t areas, Path& path) const;
    void FindOnOne(Vec3 from, Vec3 to, std::uint32_t areas, Path& path) const;

    World& world;
    std::vector<std::unique_ptr<Mesh>> meshes;
    std::vector<Ref<Passage>> passages;
    std::vector<Ref<Agent>> agents;    // that are switched on
    std::vector<Obstacle> obstacles;
    std::unique_ptr<Crowd> crowd;
    Handle last = 0;
};

/// Brings a baked mesh with its scene. `tools/walkable SCENE` bakes it from all that stands in the box.
class Ground final : public Component {
public:
    // set in the scene
    std::string mesh;      // path of the asset
    Vec3 size;             // of the box round its object
    float cell = 0.05f;    // metres it is measured by; streets need less care than doors

    void Enabled() override;
    void Disabled() override;

private:
    Map::Handle added = 0;

public:
    FIELDS(Ground, mesh, size, cell)
};

/// Its object stands where one mesh takes over from another, such as in a gate.
class Passage final : public Component {
public:
    void Enabled() override { Map::Of(world).passages.push_back(this); }
    void Disabled() override { std::erase(Map::Of(world).passages, Ref<Passage>(this)); }
};

/// Tells the bake what the colliders on its object and below it are; with a size, what all floor in the box round its
/// object is. Of several boxes the last in the scene counts. Without a marker all that stands is floor.
class Marker final : public Component {
public:
    enum class As { Floor, Blocked, Absent };    // Absent: doors and whatever else moves away

    As kind = As::Floor;
    std::string region;    // of the floor; it opens and closes as a whole
    std::uint32_t areas = Household;
    bool open = true;    // at the start
    Vec3 size;

    FIELDS(Marker, kind, region, areas, open, size)
};

}
