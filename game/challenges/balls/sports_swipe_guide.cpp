/*
 * Draws a fading ribbon along a swipe path that it only points to and doesn't own. LateFrame asks
 * for a redraw while there is a path, and Fill then builds the ribbon anew from the points that
 * are still fresh. Times are unscaled, like those of the points.
 */
#include "game/challenges/balls/sports_swipe_guide.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Challenges {

using namespace Engine;

COMPONENT(SportsSwipeGuide)

namespace {

constexpr double Lifetime = 0.45, Fades = 0.22;        // seconds: of a point of the trail
constexpr float Thin = 4.5f, Thicker = 4, Halo = 5;    // canvas units
constexpr Colour Glow{0.35f, 1, 0.8f, 0.1f}, Core{0.94f, 1, 0.98f, 0.62f};

}

void SportsSwipeGuide::Begin(const SportsSwipePath& drawn)
{
    // A release left from the last swipe would make the new trail fade at once.
    path = &drawn, releasedAt.reset();
    Redraw();
}

void SportsSwipeGuide::Clear()
{
    if (std::exchange(path, nullptr)) Redraw();
}

int SportsSwipeGuide::VisiblePathPoints() const
{
    const double now = Clock().Unscaled();
    const auto fresh = [now](const SportsSwipePath::Point& point) { return now - point.time < Lifetime; };
    return path ? int(std::ranges::count_if(path->Points(), fresh)) : 0;
}

void SportsSwipeGuide::Disabled()
{
    path = nullptr;
    Graphic::Disabled();
}

void SportsSwipeGuide::LateFrame()
{
    if (!path) return;
    // A paused game removes the trail at once; otherwise it goes 0.22 s after the release.
    if (Clock().scale <= 0 || (releasedAt && Clock().Unscaled() - *releasedAt >= Fades)) return Clear();
    Redraw();
}

void SportsSwipeGuide::Fill(Ui::MeshMaker& mesh)
{
    if (!path) return;
    const double now = Clock().Unscaled();
    const float left = releasedAt ? Hold01(float(1 - (now - *releasedAt) / Fades)) : 1;
    const auto points = path->Points();
    const auto draw = [&](Vec2 a, Vec2 b, float width, Colour colour, float share) {
        const Vec2 way = b - a;
        // Ends that almost coincide give no direction to set the width across.
        if (Dot(way, way) < 0.01f) return;
        const Vec2 side = Normal(Vec2{-way.y, way.x}) * (width / 2);
        colour.a *= share;
        const auto corner = [&](Vec2 at) { return mesh.Corner(at, colour); };
        const std::uint32_t first = corner(a - side), second = corner(a + side), third = corner(b + side);
        mesh.Triangle(first, second, third);
        mesh.Triangle(first, third, corner(b - side));
    };
    for (std::size_t i = 0; i + 1 < points.size(); i++) {
        const auto& [from, before] = points[i];
        const auto& [to, time] = points[i + 1];
        Vec2 a, b;
        if (now - before >= Lifetime || now - time >= Lifetime || !box.ToLocal(from, a) || !box.ToLocal(to, b))
            continue;
        // Grows towards the newest point, where it reaches 4.5 + 4 = 8.5 units, or 13.5 with the
        // halo.
        const float width = Thin + Thicker * float(i + 1) / float(points.size() - 1);
        // A piece keeps its full strength until its newer end is 0.23 s old, then fades to nothing
        // at 0.45 s.
        const float share = left * Hold01(float((Lifetime - (now - time)) / Fades));
        draw(a, b, width + Halo, Glow, share);
        draw(a, b, width, Core, share);
    }
}

}
