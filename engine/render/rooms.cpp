#include "engine/render/rooms.h"

namespace Engine::Render {

namespace {

constexpr float IntoRoom = 0.12f;        // metres off a surface, where its room is looked up
constexpr float Frame = 0.33f;           // metres around an opening that hold its frame
constexpr float Reveal = 0.16f;          // metres from an opening's middle to the face of its wall
constexpr float Ledge = 1;               // metres that things stick out of a wall
constexpr float WallThickness = 0.3f;    // metres around rooms

bool Holds(const Rooms::Space& s, Vec3 p)
{
    return p.x >= s.low.x && p.y >= s.low.y && p.z >= s.low.z && p.x <= s.high.x && p.y <= s.high.y && p.z <= s.high.z;
}

/// Not the wall, floor or canopy around it, which has nothing of the light and sight behind.
bool IsPartOf(const Rooms::Opening& o, Vec3 middle, Vec3 normal)
{
    const Box box = Between(o.low, o.high);
    const Vec3 way = o.Through(), off = middle - box.centre;
    if (std::fabs(Dot(off, way)) > Reveal) return false;
    const bool facing = std::fabs(Dot(normal, way)) > 0.9f;
    return !facing || Distance(box, middle - way * Dot(off, way)) <= 0;
}

}

Vec3 Rooms::Opening::Through() const
{
    const Vec3 size = high - low;
    return size.x <= size.y && size.x <= size.z ? Right : size.y <= size.z ? Up : Forward;
}

int Rooms::At(Vec3 point) const
{
    for (std::size_t i = 0; i < rooms.size(); i++)
        for (const Space& space : rooms[i].spaces)
            if (Holds(space, point)) return int(i);
    return Outdoors;
}

Box Rooms::Size() const
{
    Box all;
    for (std::size_t i = 0; i < rooms.size(); i++)
        for (const Space& space : rooms[i].spaces) {
            const Box box = Engine::Between(space.low, space.high);
            all = all.half == Vec3{} ? box : Joined(all, box);
        }
    return all;
}

int Rooms::Find(Vec3 middle, Vec3 normal) const
{
    const Vec3 spot = middle + normal * IntoRoom;
    for (const Vec3 point : {spot, middle})    // the back of a cupboard faces the wall
        if (const int room = At(point); room != Outdoors) return room;
    const int opening = OpeningAt(spot);
    if (opening != Between && IsPartOf(Numbered(opening), middle, normal)) return opening;
    return IsNear(spot, WallThickness) ? Between : Outdoors;
}

int Rooms::OpeningAt(Vec3 point) const
{
    for (std::size_t i = 0; i < openings.size(); i++)
        if (Distance(Engine::Between(openings[i].low, openings[i].high), point) < Frame) return Between - 1 - int(i);
    return Between;
}

std::pair<int, int> Rooms::Sides(const Opening& o) const
{
    const Vec3 middle = (o.low + o.high) * 0.5f, way = o.Through() * Beside;
    return {At(middle - way), At(middle + way)};
}

bool Rooms::IsOuter(int opening) const
{
    const auto [one, other] = Sides(Numbered(opening));
    return one == Outdoors || other == Outdoors;
}

bool Rooms::IsNear(Vec3 point, float distance) const
{
    return std::any_of(rooms.begin(), rooms.end(), [&](const Room& room) {
        return std::any_of(room.spaces.begin(), room.spaces.end(), [&](const Space& space) {
            return Distance(Engine::Between(space.low, space.high), point) < distance;
        });
    });
}

OuterWall WallOf(const Box& building, Vec3 point, Vec3 normal)
{
    const Vec3 low = point - (building.centre - building.half), high = building.centre + building.half - point;
    const float away[] = {low.x, high.x, low.z, high.z};
    if (normal.y > 0.9f && *std::min_element(std::begin(away), std::end(away)) < 0) return OuterWall::None;
    return OuterWall(std::min_element(std::begin(away), std::end(away)) - away);
}

bool Shows(const Box& building, OuterWall wall, Vec3 eye)
{
    const Vec3 low = building.centre - building.half, high = building.centre + building.half;
    switch (wall) {
    case OuterWall::West: return eye.x < low.x + Ledge;
    case OuterWall::East: return eye.x > high.x - Ledge;
    case OuterWall::South: return eye.z < low.z + Ledge;
    case OuterWall::North: return eye.z > high.z - Ledge;
    default: return true;
    }
}

bool Hides(const Box& solid, const Box& box, Vec3 eye)
{
    // what lies behind a convex thing is convex too, so the corners speak for the whole box
    for (int corner = 0; corner < 8; corner++) {
        const Vec3 side{corner & 1 ? 1.f : -1.f, corner & 2 ? 1.f : -1.f, corner & 4 ? 1.f : -1.f};
        const Vec3 way = box.centre + box.half * side - eye, off = solid.centre - eye;
        float enters = 0, leaves = 1;
        const auto cut = [&](float step, float middle, float half) {
            if (std::fabs(step) < 1e-6f) return void(enters = std::fabs(middle) < half ? enters : 2);
            const float a = (middle - half) / step, b = (middle + half) / step;
            enters = std::max(enters, std::min(a, b)), leaves = std::min(leaves, std::max(a, b));
        };
        cut(way.x, off.x, solid.half.x), cut(way.y, off.y, solid.half.y), cut(way.z, off.z, solid.half.z);
        if (enters >= leaves) return false;
    }
    return true;
}

}
