#pragma once

#include "engine/data/asset.h"
#include "engine/render/rooms.h"

#include <span>

namespace Engine::Render {

/// How the rooms of a building are joined to each other and to the open.
class Passages {
public:
    explicit Passages(const Asset<Rooms>& of);

    struct Way {    // out of one room into the next
        int to;
        bool glass, wide;
        Vec3 middle, half, u, v;
        Vec3 back;    // out of the next one
    };
    std::span<const Way> OutOf(int room) const { return ways[std::size_t(room + 1)]; }
    std::pair<int, int> Sides(int opening) const { return sides[std::size_t(Rooms::Between - 1 - opening)]; }

    int Before(int opening, Vec3 eye) const;    // what lies on that side of it

    struct Window {
        int room;
        Vec3 at;       // a little inside
        float area;    // square metres
    };
    std::vector<Window> Windows() const;         // and doors through which daylight comes in
    int Around(Vec3 eye) const;                  // its room; who stands in a doorway is in one of both
    bool GetsSun(int room, Vec3 toSun) const;    // through windows of its own or of the room that it is open to
    bool Shines(Vec3 lamp, float reach, int from, int into) const;    // a lamp, through a way that is wide enough

    const Asset<Rooms> rooms;

private:
    std::vector<std::vector<Way>> ways;        // out of doors first
    std::vector<std::pair<int, int>> sides;    // of each opening
};

}
