#include "engine/render/rooms.h"

#include <array>

namespace Engine::Render {

namespace {

constexpr Area Everything{{-1, -1}, {1, 1}}, Nothing{{1, 1}, {-1, -1}}, Far{{1e6f, 1e6f}, {-1e6f, -1e6f}};
constexpr float Behind = 0.35f;     // metres from an opening's middle: out of any wall
constexpr float Closest = 0.05f;    // metres ahead of the eye
constexpr float Wide = 4;           // square metres
constexpr int MostRooms = 12;       // behind each other

bool Holds(const Rooms::Space& s, Vec3 p)
{
    return p.x >= s.low.x && p.y >= s.low.y && p.z >= s.low.z && p.x <= s.high.x && p.y <= s.high.y && p.z <= s.high.z;
}

int ThinAxis(Vec3 size) { return size.x <= size.y && size.x <= size.z ? 0 : size.y <= size.z ? 1 : 2; }

Vec3 Along(int axis) { return axis == 0 ? Right : axis == 1 ? Up : Forward; }

float Breadth(Vec3 half) { return 4 * std::max({half.x * half.y, half.y * half.z, half.x * half.z}); }

bool Within(const Area& inner, const Area& outer)
{
    return inner.low.x >= outer.low.x && inner.low.y >= outer.low.y && inner.high.x <= outer.high.x &&
           inner.high.y <= outer.high.y;
}

Area Joined(const Area& a, const Area& b)
{
    if (a.Empty()) return b;
    return {Least(a.low, b.low), Most(a.high, b.high)};
}

}

int Rooms::At(Vec3 point) const
{
    for (std::size_t i = 0; i < rooms.size(); i++)
        for (const Space& space : rooms[i].spaces)
            if (Holds(space, point)) return int(i);
    return Outdoors;
}

bool Rooms::IsNear(Vec3 point, float distance) const
{
    return std::any_of(rooms.begin(), rooms.end(), [&](const Room& room) {
        return std::any_of(room.spaces.begin(), room.spaces.end(), [&](const Space& space) {
            return Distance(Between(space.low, space.high), point) < distance;
        });
    });
}

Sight::Sight(const Rooms& rooms) : rooms(&rooms), parts(rooms.rooms.size() + 1)
{
    for (const Rooms::Opening& o : rooms.openings) {
        const Vec3 middle = (o.low + o.high) * 0.5f, half = (o.high - o.low) * 0.5f;
        const int axis = ThinAxis(half);
        const int a = rooms.At(middle - Along(axis) * Behind), b = rooms.At(middle + Along(axis) * Behind);
        if (a == b) continue;
        const Way way{b,
                      o.glass,
                      !o.glass && Breadth(half) > Wide,
                      middle,
                      half,
                      Along((axis + 1) % 3) * half,
                      Along((axis + 2) % 3) * half};
        parts[std::size_t(a + 1)].ways.push_back(way);
        parts[std::size_t(b + 1)].ways.push_back(way), parts[std::size_t(b + 1)].ways.back().to = a;
    }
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
    for (Part& part : parts) part.seen = Nothing;
    here = Rooms::Outdoors;
    if (!inwards) {
        parts[0].seen = Everything;
        return;
    }
    here = rooms->At(eye.position);
    if (here == Rooms::Outdoors)    // or in a doorway
        for (std::size_t i = 1; i < parts.size() && here == Rooms::Outdoors; i++)
            for (const Way& way : parts[i].ways)
                if (Distance(Box{way.middle, way.half}, eye.position) < Behind) here = int(i) - 1;
    Enter(here, Everything, 0);
}

Area Sight::Of(int room) const { return rooms ? parts[std::size_t(room + 1)].seen : Everything; }

void Sight::Enter(int room, const Area& part, int steps)
{
    Part& entered = parts[std::size_t(room + 1)];
    if (part.Empty() || Within(part, entered.seen) || steps > MostRooms) return;
    entered.seen = Joined(entered.seen, part);
    for (const Way& way : entered.ways) {
        const float distance = Distance(Box{way.middle, way.half}, eye.position);
        if (way.glass && here == Rooms::Outdoors && distance > IntoWindows) continue;
        if (distance < Behind) {    // one stands in it
            Enter(way.to, part, steps + 1);
            continue;
        }
        std::array<Vec3, 4> corners{way.middle - way.u - way.v, way.middle + way.u - way.v, way.middle + way.u + way.v,
                                    way.middle - way.u + way.v};
        for (Vec3& corner : corners) corner = back * (corner - eye.position);
        Area shows = Far;
        for (std::size_t i = 0; i < 4; i++) {    // cut where it lies behind the eye
            const Vec3 a = corners[i], b = corners[(i + 1) % 4];
            if (a.z > Closest) shows = shows.With(InPicture(a));
            if ((a.z > Closest) != (b.z > Closest))
                shows = shows.With(InPicture(a + (b - a) * ((Closest - a.z) / (b.z - a.z))));
        }
        Enter(way.to, shows.Cut(part), steps + 1);
    }
}

Vec2 Sight::InPicture(Vec3 ahead) const { return {ahead.x / (ahead.z * side), ahead.y / (ahead.z * up)}; }

}
