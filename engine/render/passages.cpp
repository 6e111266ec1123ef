#include "engine/render/passages.h"

namespace Engine::Render {

namespace {

constexpr float Wide = 4;    // square metres

float Breadth(Vec3 half) { return 4 * std::max({half.x * half.y, half.y * half.z, half.x * half.z}); }

Vec3 NextAxis(Vec3 axis) { return {axis.z, axis.x, axis.y}; }

}

Passages::Passages(const Asset<Rooms>& of) : rooms(of), ways(of->rooms.size() + 1)
{
    for (const Rooms::Opening& o : rooms->openings) {
        const Vec3 middle = (o.low + o.high) * 0.5f, half = (o.high - o.low) * 0.5f;
        const Vec3 ahead = o.Through(), u = NextAxis(ahead), v = NextAxis(u);
        const auto [a, b] = rooms->Sides(o);
        sides.emplace_back(a, b);
        if (a == b) continue;
        const Way way{b, o.glass, !o.glass && Breadth(half) > Wide, middle, half, u * half, v * half, -ahead};
        ways[std::size_t(a + 1)].push_back(way);
        Way& home = ways[std::size_t(b + 1)].emplace_back(way);
        home.to = a, home.back = ahead;
    }
}

std::vector<Passages::Window> Passages::Windows() const
{
    std::vector<Window> windows;
    for (const Way& way : OutOf(Rooms::Outdoors))
        windows.push_back({way.to, way.middle - way.back * Rooms::Beside, Breadth(way.half)});
    return windows;
}

int Passages::Around(Vec3 eye) const
{
    const int room = rooms->At(eye);
    if (room != Rooms::Outdoors) return room;
    for (int beside = 0; beside < std::ssize(rooms->rooms); beside++)
        for (const Way& way : OutOf(beside))
            if (Distance(Box{way.middle, way.half}, eye) < Rooms::Beside) return beside;
    return Rooms::Outdoors;
}

int Passages::Before(int opening, Vec3 eye) const
{
    const Rooms::Opening& o = rooms->Numbered(opening);
    const auto [one, other] = Sides(opening);
    return Dot(eye - (o.low + o.high) * 0.5f, o.Through()) > 0 ? other : one;
}

bool Passages::GetsSun(int room, Vec3 toSun) const
{
    const auto shines = [&](int into) {
        return std::ranges::any_of(
            OutOf(into), [&](const Way& way) { return way.to == Rooms::Outdoors && Dot(way.back, toSun) < 0; });
    };
    return shines(room) || std::ranges::any_of(OutOf(room), [&](const Way& way) {
               return !way.glass && way.to != Rooms::Outdoors && shines(way.to);
           });
}

bool Passages::Shines(Vec3 lamp, float reach, int from, int into) const
{
    return std::ranges::any_of(OutOf(from), [&](const Way& way) {
        return way.to == into && way.wide && Distance(Box{way.middle, way.half}, lamp) < reach;
    });
}

}
