#pragma once

#include "engine/physics/collider.h"

namespace KelboGame::Vehicles {

/// How soft a piece of ground is: bytes on a grid, row by row.
class MudSurfaceMap {
public:
    struct Area {
        float minimumX, minimumZ, sizeX, sizeZ;    // in the ground's own space; the outer values lie on its edges
    };
    MudSurfaceMap(std::string values, int width, int height, const Area& area);    // throws when they don't fit

    float Sample(float x, float z) const;    // 0 firm to 1 softest, and 0 outside

private:
    float At(int column, int row) const { return std::uint8_t(values[std::size_t(column + width * row)]); }

    std::string values;
    int width, height;
    Area area;
};

/// The bytes of a map, as packaged.
struct MudSoftness {
    std::string bytes;
};

struct FrontPlotMudSurface {
    Engine::Asset<Engine::Physics::Surface> ground;    // the same that its collider uses
    Engine::Asset<MudSoftness> softness;
    float wetSurfaceHeight = 0.21f;    // in the ground's own space

    void Check();
    FIELDS(FrontPlotMudSurface, ground, softness, wetSurfaceHeight)
};

/// The muddy field in front of the house, for whatever stands, rolls or lands on it.
class FrontPlotMud {
public:
    static constexpr int Width = 128, Height = 192;

    static float Sample(const Engine::Physics::Collider* collider, Engine::Vec3 point, Engine::Vec3 normal);
    static float Sample(const Engine::Physics::Hit& hit) { return Sample(hit.collider, hit.point, hit.normal); }

    /// The point itself, or just above the wet surface that a tyre has sunk below.
    static Engine::Vec3 SurfacePoint(const Engine::Physics::Hit& hit);

    static void Reset();
};

}

template<> struct Engine::AssetFile<KelboGame::Vehicles::MudSoftness> {
    static constexpr const char* Ending = ".bytes";
    static KelboGame::Vehicles::MudSoftness Read(const std::string& text, const std::string&) { return {text}; }
};
