#pragma once

#include "engine/data/asset.h"
#include "engine/maths/vector.h"
#include "engine/render/model_file.h"
#include "engine/render/rooms.h"

#include <array>

namespace Engine::Render {

/// A data asset: the light that arrives at places in and around a building, in the units of its lightmaps.
struct Probes {
    /// What arrives from each side, as sums over 1, y, z, x, xy, yz, 3z² - 1, xz, x² - y² of the way that a surface faces.
    struct Probe {
        Vec3 position;
        std::vector<float> day, lamps;    // 9 times red, green, blue; 9 numbers
        FIELDS(Probe, position, day, lamps)
    };
    std::vector<Probe> probes;

    /// For which state of a model its lightmap was made: its first node has the same word.
    struct Made {
        std::string model, light;
        FIELDS(Made, model, light)
    };
    std::vector<Made> maps;

    void Check() const;

    FIELDS(Probes, probes, maps)
};

/// What arrives on surfaces that face east, west, up, down, north and south.
struct Arriving {
    struct Side {
        Vec3 day;
        float lamps = 0;
    };
    std::array<Side, 6> sides;
    float share = 0;    // of it in all light: the rest is that of the open sky

    void Add(const Arriving& other, float weight);
    bool IsNear(const Arriving& other) const;    // nobody sees the difference
};

/// Which way those surfaces face.
inline constexpr std::array<Vec3, 6> Sides{{{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}}};

/// The probes, sorted by the rooms of their building: no light comes through a wall.
class ProbeField {
public:
    ProbeField() = default;
    ProbeField(const Probes& probes, const Rooms& building);

    /// From the nearest four in that room. Out of doors they matter less the farther off they are.
    Arriving At(int room, Vec3 place) const;
    const Box& Reach() const { return reach; }    // of all its light

    /// False for a model that was built anew since: its lightmap would show the light of other places.
    bool Fit(const std::string& path, const ModelFile& file) const;

private:
    struct Known {
        Vec3 at;
        Arriving light;
    };
    std::vector<std::vector<Known>> rooms;    // out of doors first
    Box reach;
    std::vector<Probes::Made> maps;
};

}
