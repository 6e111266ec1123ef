#include "game/family/screen/comic_graphics.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr float RowStep = 64, StackHeight = 184;    // of the reply ribbons
constexpr float ScalePerSecond = 1.4f;

// Outlines are rims beside their fill, not plates under it: those would shine through while a group fades.
Colour OutlineOf(const Colour& fill) { return {ComicInk.r, ComicInk.g, ComicInk.b, fill.a}; }

void Triangle(Ui::MeshMaker& mesh, Vec2 a, Vec2 b, Vec2 c, const Colour& colour)
{
    const uint32_t first = mesh.Corner(a, colour);
    mesh.Corner(b, colour);
    mesh.Corner(c, colour);
    mesh.Triangle(first, first + 1, first + 2);
}

void Quad(Ui::MeshMaker& mesh, Vec2 a, Vec2 b, Vec2 c, Vec2 d, const Colour& colour)
{
    Triangle(mesh, a, b, c, colour);
    Triangle(mesh, a, c, d, colour);
}

}

std::array<Vec2, ComicSpeechBubble::Points> ComicSpeechBubble::Rim(float inset) const
{
    const Area a = box.Local().Shrunk(inset);
    const auto [left, bottom] = a.low;
    const auto [right, top] = a.high;
    const float tail = bottom + 0.54f * (top - bottom);
    return {{{left + 8, top},
             {right - 8, top},
             {right, top - 8},
             {right, bottom + 8},
             {right - 8, bottom},
             {left + 8, bottom},
             {left, bottom + 8},
             {left, tail - 10},
             {left - 25 + inset, tail + 7},
             {left, tail + 19},
             {left, top - 8}}};
}

void ComicSpeechBubble::Fill(Ui::MeshMaker& mesh)
{
    const auto outer = Rim(0), inner = Rim(outlineWidth);
    for (uint32_t i = 0, next = 1; i < Points; ++i, next = (i + 1) % Points) {
        Triangle(mesh, box.Local().Centre(), inner[i], inner[next], colour);
        if (outlineWidth > 0) Quad(mesh, outer[i], outer[next], inner[next], inner[i], OutlineOf(colour));
    }
}

void ComicBottomShade::Fill(Ui::MeshMaker& mesh)
{
    const Area a = box.Local();
    const Colour dark{0.02f, 0.03f, 0.035f, 0.34f}, clear = Faded(dark, 0);
    const uint32_t first = mesh.Corner(a.low, dark);
    mesh.Corner({a.high.x, a.low.y}, dark);
    mesh.Corner(a.high, clear);
    mesh.Corner({a.low.x, a.high.y}, clear);
    mesh.Triangle(first, first + 1, first + 2);
    mesh.Triangle(first + 2, first + 3, first);
}

void ComicReplyRibbon::Configure(int index, float curve)
{
    if (index == row && std::abs(curve - contour) < 0.001f) return;
    row = index;
    contour = curve;
    Redraw();
}

ComicReplyRibbon::Span ComicReplyRibbon::Edges(float depth, float inset) const
{
    const Area a = box.Local();
    const float height = a.Size().y, t = std::clamp((RowStep * float(row) + depth) / StackHeight, 0.f, 1.f);
    const float radius = std::min(0.5f * height, 8.f), beyond = std::max(0.f, radius - std::min(depth, height - depth));
    const float round = radius - std::sqrt(std::max(0.f, radius * radius - beyond * beyond)) + inset;
    return {a.low.x + t * t * contour + round, a.high.x - (1 - (1 - t) * (1 - t)) * contour * 0.65f - round};
}

bool ComicReplyRibbon::Hits(Vec2 local) const
{
    const Span edges = Edges(box.Local().high.y - local.y, 0);
    return local.x >= edges.left && local.x <= edges.right;
}

void ComicReplyRibbon::Rows(float inset, Vec2* left, Vec2* right) const
{
    const Area a = box.Local();
    for (int k = 0; k <= Segments; ++k) {
        const float depth = (a.Size().y - 2 * inset) * float(k) / Segments + inset;
        const Span edges = Edges(depth, inset);
        left[k] = {edges.left, a.high.y - depth};
        right[k] = {edges.right, a.high.y - depth};
    }
}

void ComicReplyRibbon::Fill(Ui::MeshMaker& mesh)
{
    Vec2 left[Segments + 1], right[Segments + 1], outerLeft[Segments + 1], outerRight[Segments + 1];
    Rows(outlineWidth, left, right);
    Rows(0, outerLeft, outerRight);
    const Colour ink = OutlineOf(colour);
    for (int k = 0; k < Segments; ++k) {
        Quad(mesh, left[k], left[k + 1], right[k + 1], right[k], colour);
        if (outlineWidth <= 0) continue;
        Quad(mesh, outerLeft[k], outerLeft[k + 1], left[k + 1], left[k], ink);
        Quad(mesh, outerRight[k], outerRight[k + 1], right[k + 1], right[k], ink);
    }
    if (outlineWidth > 0)
        for (const int end : {0, Segments}) Quad(mesh, outerLeft[end], outerRight[end], right[end], left[end], ink);
}

void ComicReplyMotion::Aim(float scale)
{
    if (const auto* button = object.Get<Ui::Button>(); button && button->Usable()) target = scale;
}

void ComicReplyMotion::Frame()
{
    Ui::Box& box = *object.Get<Ui::Box>();
    const float now = box.scale->x, way = target - now;
    if (std::abs(way) < 0.0001f) return;
    const float step = ScalePerSecond * world.clock.UnscaledDelta();
    const float next = std::abs(way) <= step ? target : now + std::copysign(step, way);
    box.scale = Vec2{next, next};
}

void ComicReplyMotion::Disabled()
{
    target = 1;
    object.Get<Ui::Box>()->scale = Vec2{1, 1};
}

}
