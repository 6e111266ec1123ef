#include "engine/render/rooms.h"

#include <array>

namespace Engine::Render {

namespace {

constexpr Area Everything{{-1, -1}, {1, 1}}, Far{{1e6f, 1e6f}, {-1e6f, -1e6f}};
constexpr float Beside = 0.35f;      // metres from an opening's middle: out of any wall
constexpr float IntoRoom = 0.12f;    // metres off a surface, where its room is looked up
constexpr float Frame = 0.33f;       // metres around an opening that hold its frame
constexpr float OuterRim = 0.1f;     // metres from an opening's middle to where its wall still narrows the view
constexpr float InnerRim = 0.05f;
constexpr float Reveal = 0.16f;          // metres from an opening's middle to the face of its wall
constexpr float Ledge = 1;               // metres that things stick out of a wall
constexpr float WallThickness = 0.3f;    // metres around rooms
constexpr float Closest = 0.05f;         // metres ahead of the eye
constexpr float Wide = 4;                // square metres
constexpr int FromOutside = 2;           // rooms behind each other that are seen in full
constexpr float Glimpse = 0.012f;        // of the picture's size, which is 4: through that only walls are seen
constexpr int MostRooms = 12;            // behind each other

bool Holds(const Rooms::Space& s, Vec3 p)
{
    return p.x >= s.low.x && p.y >= s.low.y && p.z >= s.low.z && p.x <= s.high.x && p.y <= s.high.y && p.z <= s.high.z;
}

int ThinAxis(Vec3 size) { return size.x <= size.y && size.x <= size.z ? 0 : size.y <= size.z ? 1 : 2; }

Vec3 Along(int axis) { return axis == 0 ? Right : axis == 1 ? Up : Forward; }

/// Not the wall, floor or canopy around it, which has nothing of the light and sight behind.
bool IsPartOf(const Rooms::Opening& o, Vec3 middle, Vec3 normal)
{
    const Box box = Between(o.low, o.high);
    const Vec3 way = Along(ThinAxis(box.half)), off = middle - box.centre;
    if (std::fabs(Dot(off, way)) > Reveal) return false;
    const bool facing = std::fabs(Dot(normal, way)) > 0.9f;
    return !facing || Distance(box, middle - way * Dot(off, way)) <= 0;
}

float Breadth(Vec3 half) { return 4 * std::max({half.x * half.y, half.y * half.z, half.x * half.z}); }

bool Within(const Area& inner, const Area& outer)
{
    return inner.low.x >= outer.low.x && inner.low.y >= outer.low.y && inner.high.x <= outer.high.x &&
           inner.high.y <= outer.high.y;
}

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
    if (opening != Between && IsPartOf(openings[std::size_t(Between - 1 - opening)], middle, normal)) return opening;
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
    const Vec3 middle = (o.low + o.high) * 0.5f, way = Along(ThinAxis(o.high - o.low)) * Beside;
    return {At(middle - way), At(middle + way)};
}

bool Rooms::IsOuter(int opening) const
{
    const auto [one, other] = Sides(openings[std::size_t(Between - 1 - opening)]);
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

OuterWall WallOf(const Box& house, Vec3 point, Vec3 normal)
{
    const Vec3 low = point - (house.centre - house.half), high = house.centre + house.half - point;
    const float away[] = {low.x, high.x, low.z, high.z};
    if (normal.y > 0.9f && *std::min_element(std::begin(away), std::end(away)) < 0) return OuterWall::None;
    return OuterWall(std::min_element(std::begin(away), std::end(away)) - away);
}

bool Shows(const Box& house, OuterWall wall, Vec3 eye)
{
    const Vec3 low = house.centre - house.half, high = house.centre + house.half;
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

Sight::Sight(const Rooms& rooms) : rooms(&rooms), parts(rooms.rooms.size() + 1)
{
    for (const Rooms::Opening& o : rooms.openings) {
        const Vec3 middle = (o.low + o.high) * 0.5f, half = (o.high - o.low) * 0.5f;
        const int axis = ThinAxis(half);
        const auto [a, b] = rooms.Sides(o);
        sides.emplace_back(a, b);
        if (a == b) continue;
        const Vec3 u = Along((axis + 1) % 3) * half, v = Along((axis + 2) % 3) * half;
        const Way way{b, o.glass, !o.glass && Breadth(half) > Wide, middle, half, u, v, -Along(axis)};
        parts[std::size_t(a + 1)].ways.push_back(way);
        Way& home = parts[std::size_t(b + 1)].ways.emplace_back(way);
        home.to = a, home.back = Along(axis);
    }
}

std::vector<Sight::Window> Sight::Windows() const
{
    std::vector<Window> windows;
    for (const Way& way : parts.empty() ? std::vector<Way>{} : parts[0].ways)
        windows.push_back({way.to, way.middle - way.back * Beside, Breadth(way.half)});
    return windows;
}

bool Sight::GetsSun(int room, Vec3 toSun) const
{
    const auto shines = [&](const Part& part) {
        return std::any_of(part.ways.begin(), part.ways.end(),
                           [&](const Way& way) { return way.to == Rooms::Outdoors && Dot(way.back, toSun) < 0; });
    };
    const Part& part = parts[std::size_t(room + 1)];
    return shines(part) || std::any_of(part.ways.begin(), part.ways.end(), [&](const Way& way) {
               return !way.glass && way.to != Rooms::Outdoors && shines(parts[std::size_t(way.to + 1)]);
           });
}

bool Sight::OneSpace(int a, int b) const
{
    if (a == b || !rooms) return a == b;
    const auto& ways = parts[std::size_t(a + 1)].ways;
    return std::any_of(ways.begin(), ways.end(), [&](const Way& way) { return way.to == b && way.wide; });
}

void Sight::Look(const Place& from, float fieldOfView, float aspect, bool inwards)
{
    if (!rooms) return;
    eye = from, back = Inverse(from.rotation);
    up = std::tan(fieldOfView / DegreesPerRadian / 2), side = up * aspect;
    for (Part& part : parts) part.seen.count = part.behind.count = 0;
    here = Rooms::Outdoors;
    if (!inwards) {
        parts[0].seen.Add(Everything);
        return;
    }
    here = rooms->At(eye.position);
    if (here == Rooms::Outdoors)    // or in a doorway
        for (std::size_t i = 1; i < parts.size() && here == Rooms::Outdoors; i++)
            for (const Way& way : parts[i].ways)
                if (Distance(Box{way.middle, way.half}, eye.position) < Beside) here = int(i) - 1;
    Enter(here, Everything, 0);
}

bool Sight::LooksInto(int opening) const
{
    const Rooms::Opening& o = rooms->openings[std::size_t(Rooms::Between - 1 - opening)];
    return !o.glass || Distance(Between(o.low, o.high), eye.position) <= IntoWindows;
}

std::span<const Area> Sight::Behind(int room) const
{
    const Areas& areas = parts[std::size_t(room + 1)].behind;
    return {areas.all.data(), areas.count};
}

std::span<const Area> Sight::Of(int room) const
{
    const Areas& areas = parts[std::size_t(room + 1)].seen;
    return {areas.all.data(), areas.count};
}

bool Sight::Areas::Add(const Area& area)
{
    for (std::size_t i = 0; i < count; i++)
        if (Within(area, all[i])) return false;
    if (count < all.size()) all[count++] = area;
    else all.back() = {Least(all.back().low, area.low), Most(all.back().high, area.high)};
    return true;
}

void Sight::Enter(int room, const Area& part, int steps)
{
    Part& entered = parts[std::size_t(room + 1)];
    if (part.Empty() || steps > MostRooms || !entered.seen.Add(part)) return;
    for (const Way& way : entered.ways) {
        const float distance = Distance(Box{way.middle, way.half}, eye.position);
        if (distance < Beside) {    // one stands in it
            Enter(way.to, part, steps + 1);
            continue;
        }
        if (Dot(eye.position - way.middle, way.back) < 0) continue;       // it looks the other way
        const Vec3 rim = way.back * (way.glass ? OuterRim : InnerRim);    // nobody sees through walls from the side
        const Area through = InPicture(way, rim).Cut(InPicture(way, -rim)).Cut(part);
        const bool afar = here == Rooms::Outdoors && (steps >= FromOutside || (way.glass && distance > IntoWindows));
        if (through.Empty()) continue;
        if (afar || through.Size().x * through.Size().y < Glimpse) parts[std::size_t(way.to + 1)].behind.Add(through);
        else Enter(way.to, through, steps + 1);
    }
}

/// Where one of its rims shows.
Area Sight::InPicture(const Way& way, Vec3 rim) const
{
    const Vec3 middle = way.middle + rim;
    std::array<Vec3, 4> corners{middle - way.u - way.v, middle + way.u - way.v, middle + way.u + way.v,
                                middle - way.u + way.v};
    for (Vec3& corner : corners) corner = back * (corner - eye.position);
    Area shows = Far;
    for (std::size_t i = 0; i < 4; i++) {    // cut where it lies behind the eye
        const Vec3 a = corners[i], b = corners[(i + 1) % 4];
        if (a.z > Closest) shows = shows.With(InPicture(a));
        if ((a.z > Closest) != (b.z > Closest))
            shows = shows.With(InPicture(a + (b - a) * ((Closest - a.z) / (b.z - a.z))));
    }
    return shows;
}

Vec2 Sight::InPicture(Vec3 ahead) const { return {ahead.x / (ahead.z * side), ahead.y / (ahead.z * up)}; }

}
