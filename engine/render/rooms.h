#pragma once

#include "engine/maths/bounds.h"
#include "engine/maths/plane.h"

#include <string>
#include <vector>

namespace Engine::Render {

/// A data asset: the rooms of a building and what lies open between them and to the outside.
struct Rooms {
    static constexpr int Outdoors = -1;

    struct Space {
        Vec3 low, high;
        FIELDS(Space, low, high)
    };
    struct Room {
        std::string name;
        std::vector<Space> spaces;
        FIELDS(Room, name, spaces)
    };
    struct Opening {
        Vec3 low, high;          // thin along the way through
        bool glass = false;      // one looks through it, but doesn't walk
        Vec3 Through() const;    // its thin axis
        FIELDS(Opening, low, high, glass)
    };
    struct Solid {    // nobody around the building sees what lies behind it
        Vec3 low, high;
        bool fromAbove = false;    // nobody who stands on it, that is
        FIELDS(Solid, low, high, fromAbove)
    };
    std::vector<Room> rooms;
    std::vector<Opening> openings;
    std::vector<Solid> solids;
    std::vector<std::string> walls;    // models that are the building itself; the others stand in it
    float looksIn = 1000;              // metres from which one sees more through its panes than what hangs there
    float evenness = 0;                // more than the hour has: eyes make up for the dim far ends of halls

    /// Where something lies: a room, Outdoors, in the thickness of a wall, or (below that) in an opening.
    static constexpr int Between = -2;
    static constexpr float Beside = 0.35f;       // metres from an opening's middle: out of any wall
    int Find(Vec3 middle, Vec3 normal) const;    // of a surface
    int OpeningAt(Vec3 point) const;             // Between when there is none
    const Opening& Numbered(int opening) const { return openings[std::size_t(Between - 1 - opening)]; }
    bool IsOuter(int opening) const;    // leads out of doors
    std::pair<int, int> Sides(const Opening& opening) const;
    Box Size() const;                                 // all of them
    int At(Vec3 point) const;                         // its room, or Outdoors
    bool IsNear(Vec3 point, float distance) const;    // to any of them

    FIELDS(Rooms, rooms, openings, solids, walls, looksIn, evenness)
};

/// The outer walls of a building. Those around it see only the ones on their side, but all of the ground.
enum class OuterWall : std::uint8_t { West, East, South, North, None };
OuterWall WallOf(const Box& building, Vec3 point, Vec3 normal);    // of a surface on its outside
bool Shows(const Box& building, OuterWall wall, Vec3 eye);

/// Whether all of a box lies behind another one, which is solid.
bool Hides(const Box& solid, const Box& box, Vec3 eye);

}
