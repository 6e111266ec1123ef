#pragma once

#include "engine/core/component.h"
#include "engine/data/asset.h"
#include "engine/maths/rotation.h"

#include <cstdint>
#include <span>

namespace Engine::Navigation {

inline constexpr std::uint32_t Household = 1, Pedestrians = 8, AllAreas = ~0u;

struct Walkable;    // a baked mesh

/// A way round corners, to keep and to use again.
class Path {
public:
    enum class Reach { None, Partial, Complete };

    Reach reach = Reach::None;
    bool Complete() const { return reach == Reach::Complete; }
    std::span<const Vec3> Corners() const { return corners; }    // from the start on, on the real floor
    std::size_t Corners(std::span<Vec3> buffer) const;           // never more than fit
    float Length() const;

private:
    friend class Map;
    std::vector<Vec3> corners;
};

/// Where one can walk: baked meshes, each with its regions.
class Map final : public System {
public:
    struct Handle {
        std::uint32_t number = 0;
    };

    static Map& Of(World& world) { return world.Use<Map>(world); }
    explicit Map(World& world);
    ~Map() override;

    Handle Add(const Asset<Walkable>& mesh);
    void Remove(Handle mesh);
    bool Valid(Handle mesh) const;

    /// Parts of a mesh that the markers named: a gate, a plot, a door. Running paths stay valid.
    void SetOpen(std::string_view region, bool on);
    bool IsOpen(std::string_view region) const;

    std::optional<Vec3> Nearest(Vec3 point, float radius, std::uint32_t areas) const;    // at the height of the floor
    bool FindPath(Vec3 from, Vec3 to, std::uint32_t areas, Path& path) const;            // false: there is none at all
    bool Clear(Vec3 from, Vec3 to, std::uint32_t areas) const;    // a straight walk that meets no edge

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};

/// Brings a baked mesh with its scene.
class Ground final : public Component {
public:
    void Enabled() override;
    void Disabled() override;

private:
    Asset<Walkable> mesh;
    Map::Handle added;

public:
    FIELDS(Ground, mesh)
};

/// Tells the bake what the colliders on its object and below it are. The nearest marker above a collider counts.
class Marker final : public Component {
public:
    enum class As { Walkable, Blocked, Ignored, Region };    // Ignored: as if it were not there

    As as = As::Walkable;
    std::uint32_t areas = Household;
    std::string region;    // a box collider that only names the floor within it
    bool open = true;      // at the start

    FIELDS(Marker, as, areas, region, open)
};

}
