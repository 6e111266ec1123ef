#pragma once

#include "engine/maths/bounds.h"
#include "engine/maths/plane.h"

#include <span>
#include <string>
#include <vector>

namespace Engine::Render {

/// A data asset: the rooms of a house and what lies open between them and to the outside.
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
        Vec3 low, high;        // thin along the way through
        bool glass = false;    // from afar only its curtains are seen
        FIELDS(Opening, low, high, glass)
    };
    Space core;    // nobody sees through it from out of doors
    std::vector<Room> rooms;
    std::vector<Opening> openings;

    /// Where something lies: a room, Outdoors, in the thickness of a wall, or (below that) in an opening.
    static constexpr int Between = -2;
    int Find(Vec3 middle, Vec3 normal) const;    // of a surface
    int OpeningAt(Vec3 point) const;             // Between when there is none
    bool IsOuter(int opening) const;             // leads out of doors
    std::pair<int, int> Sides(const Opening& opening) const;
    Box Size() const;                                 // all of them
    int At(Vec3 point) const;                         // its room, or Outdoors
    bool IsNear(Vec3 point, float distance) const;    // to any of them

    FIELDS(Rooms, core, rooms, openings)
};

/// The outer walls of a house. Those around it see only the ones on their side, but all of the ground.
enum class OuterWall : std::uint8_t { West, East, South, North, None };
OuterWall WallOf(const Box& house, Vec3 point, Vec3 normal);    // of a surface on its outside
bool Shows(const Box& house, OuterWall wall, Vec3 eye);

/// Whether all of a box lies behind another one, which is solid.
bool Hides(const Box& solid, const Box& box, Vec3 eye);

/// What one camera may see of a house: for each room the part of the picture in which it can show.
class Sight {
public:
    static constexpr float IntoWindows = 8;    // metres from which one looks into a room

    Sight() = default;    // without a house everything may show
    explicit Sight(const Rooms& rooms);

    /// Not inwards: from so far away that nobody looks in.
    void Look(const Place& eye, float fieldOfView, float aspect, bool inwards = true);
    struct Window {
        int room;
        Vec3 at;       // a little inside
        float area;    // square metres
    };
    std::vector<Window> Windows() const;         // and doors through which daylight comes in
    int Here() const { return here; }            // the camera's room
    bool GetsSun(int room, Vec3 toSun) const;    // through windows of its own or of the room that it is open to
    bool OneSpace(int a, int b) const;           // so wide open to each other that a lamp lights both
    bool LooksInto(int opening) const;           // near enough to see more than its curtains
    std::pair<int, int> Sides(int opening) const { return sides[std::size_t(Rooms::Between - 1 - opening)]; }

    // In parts of the picture, from the lower left corner (-1, -1) to (1, 1).
    std::span<const Area> Of(int room) const;        // none: out of sight
    std::span<const Area> Behind(int room) const;    // where its curtains leave a glimpse of its walls

private:
    struct Way {    // out of one room into the next
        int to;
        bool glass, wide;
        Vec3 middle, half, u, v;
        Vec3 back;    // out of the next one
    };
    struct Areas {    // a few; what is more is drawn together
        std::array<Area, 5> all;
        std::size_t count = 0;
        bool Add(const Area& area);    // false when it is there already
    };
    struct Part {
        std::vector<Way> ways;
        Areas seen, behind;
    };
    void Enter(int room, const Area& part, int steps);
    Vec2 InPicture(Vec3 ahead) const;
    Area InPicture(const Way& way, Vec3 rim) const;

    const Rooms* rooms = nullptr;
    std::vector<Part> parts;                   // out of doors first
    std::vector<std::pair<int, int>> sides;    // of each opening
    Place eye;
    Quat back;
    float up = 1, side = 1;
    int here = Rooms::Outdoors;
};

}
