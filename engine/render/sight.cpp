#include "engine/render/sight.h"

namespace Engine::Render {

namespace {

constexpr Area Far{{1e6f, 1e6f}, {-1e6f, -1e6f}};
constexpr float OuterRim = 0.1f;    // metres from an opening's middle to where its wall still narrows the view
constexpr float InnerRim = 0.05f;
constexpr float Closest = 0.05f;     // metres ahead of the eye
constexpr int FromOutside = 2;       // rooms behind each other that are seen in full
constexpr float Glimpse = 0.012f;    // of the picture's size, which is 4: through that only walls are seen
constexpr int MostRooms = 12;        // behind each other

bool Within(const Area& inner, const Area& outer)
{
    return inner.low.x >= outer.low.x && inner.low.y >= outer.low.y && inner.high.x <= outer.high.x &&
           inner.high.y <= outer.high.y;
}

}

void Sight::Look(const Eye& from, int room, std::span<const Area> through)
{
    eye = from.place.position, back = Inverse(from.place.rotation);
    up = std::tan(from.fieldOfView / DegreesPerRadian / 2), side = up * from.aspect;
    outdoors = room == Rooms::Outdoors;
    for (Part& part : parts) part.seen.Clear(), part.walls.Clear();
    for (const Area& area : through) Enter(room, area, 0);
}

bool Sight::LooksInto(int opening) const
{
    const Rooms::Opening& o = passages->rooms->Numbered(opening);
    return !o.glass || Distance(Between(o.low, o.high), eye) <= passages->rooms->looksIn;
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
    if (part.Empty() || steps > MostRooms || !parts[std::size_t(room + 1)].seen.Add(part)) return;
    for (const Passages::Way& way : passages->OutOf(room)) {
        const float distance = Distance(Box{way.middle, way.half}, eye);
        if (distance < Rooms::Beside) {    // one stands in it
            Enter(way.to, part, steps + 1);
            continue;
        }
        if (Dot(eye - way.middle, way.back) < 0) continue;                // it looks the other way
        const Vec3 rim = way.back * (way.glass ? OuterRim : InnerRim);    // nobody sees through walls from the side
        const Area through = InPicture(way, rim).Cut(InPicture(way, -rim)).Cut(part);
        const bool afar = outdoors && (steps >= FromOutside || (way.glass && distance > passages->rooms->looksIn));
        if (through.Empty()) continue;
        if (afar || through.Size().x * through.Size().y < Glimpse) parts[std::size_t(way.to + 1)].walls.Add(through);
        else Enter(way.to, through, steps + 1);
    }
}

/// Where one of its rims shows.
Area Sight::InPicture(const Passages::Way& way, Vec3 rim) const
{
    const Vec3 middle = way.middle + rim;
    std::array<Vec3, 4> corners{middle - way.u - way.v, middle + way.u - way.v, middle + way.u + way.v,
                                middle - way.u + way.v};
    for (Vec3& corner : corners) corner = back * (corner - eye);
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
