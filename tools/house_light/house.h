#pragma once

#include "engine/maths/random.h"
#include "engine/render/model_file.h"
#include "engine/render/rooms.h"

#include <embree3/rtcore.h>

namespace HouseLight {

using namespace Engine;

/// A triangle that throws back light.
struct Surface {
    enum class Kind : std::uint8_t { Solid, Cloth, Leaves, Glass };
    std::array<Vec3, 3> corners, normals;
    std::array<Vec2, 3> map;    // in texels, from the top left
    Vec3 facing, colour;
    int model = -1;    // whose map it has; -1: none
    Kind kind = Kind::Solid;
    bool twoSided = false, indoors = false;
    int room = Render::Rooms::Outdoors;

    Vec3 At(float u, float v) const
    {
        return corners[0] + (corners[1] - corners[0]) * u + (corners[2] - corners[0]) * v;
    }
    Vec3 NormalAt(float u, float v) const
    {
        return Normal(normals[0] + (normals[1] - normals[0]) * u + (normals[2] - normals[0]) * v);
    }
    Vec2 MapAt(float u, float v) const { return map[0] + (map[1] - map[0]) * u + (map[2] - map[0]) * v; }
};

struct Lamp {
    Vec3 at;
    float power;        // times the hour's lampLight, at one metre
    float byDay = 0;    // how much of it burns where no daylight comes
};

/// The way in which daylight comes into a room.
struct Window {
    Vec3 low, along, up, out;    // a corner and the two edges
    float area;
};

struct Hit {
    int surface = -1;    // none: the open air
    float u = 0, v = 0, far = 0;
    bool behind = false;    // of a surface that has only one side
    Vec3 through = One;     // what glass, curtains and leaves let pass
};

/// Everything that stands still in and around the house, and how light gets through it.
class House {
public:
    /// Those of `lit` have maps of their own, whose sizes they tell.
    House(const std::vector<std::string>& lit, const std::vector<int>& sizes, const std::vector<std::string>& around,
          const std::string& rooms = "models/house/rooms");
    ~House();
    House(const House&) = delete;

    Hit Follow(Vec3 from, Vec3 way, Random& dice, float far = INFINITY) const;
    Vec3 Open(Vec3 from, Vec3 way, float far) const;    // the share of light that gets so far

    std::vector<Surface> surfaces;
    std::vector<Lamp> lamps;
    std::vector<std::vector<Window>> windows;    // that one sees from somewhere in each room
    std::vector<std::string> marks;              // of the layouts of the lit ones
    Asset<Render::Rooms> rooms;

private:
    std::vector<Window> Outer() const;
    bool Sees(const Render::Rooms::Room& room, const Window& window, Random& dice) const;
    void Add(const std::string& name, int model, float size);
    RTCRayHit Cast(Vec3 from, Vec3 way, float far) const;

    RTCDevice device;
    RTCScene scene;
};

}
