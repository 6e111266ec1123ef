#include "game/ui/arcade_panel.h"

namespace KelboGame {

using Engine::Vec2;

namespace {

constexpr float LongestCut = 0.2f;    // of the shorter side
constexpr float RimWidth = 1.5f;

}

void ArcadePanel::Fill(Engine::Ui::MeshMaker& mesh)
{
    const Engine::Area a = box.Local();
    const float c = std::min<float>(corner, LongestCut * std::min(a.Size().x, a.Size().y));
    const Vec2 outline[8] = {{a.low.x + c, a.low.y},   {a.high.x - c, a.low.y},  {a.high.x, a.low.y + c},
                             {a.high.x, a.high.y - c}, {a.high.x - c, a.high.y}, {a.low.x + c, a.high.y},
                             {a.low.x, a.high.y - c},  {a.low.x, a.low.y + c}};
    const std::uint32_t centre = mesh.Corner(a.Centre(), colour);
    for (const Vec2 at : outline) mesh.Corner(at, colour);
    for (std::uint32_t i = 0; i < 8; i++) mesh.Triangle(centre, centre + 1 + i, centre + 1 + (i + 1) % 8);
    if (edge->a <= 0) return;
    for (std::size_t i = 0; i < 8; i++) {
        const Vec2 from = outline[i], to = outline[(i + 1) % 8], along = Normal(to - from);
        const Vec2 in = Vec2{-along.y, along.x} * RimWidth;
        const std::uint32_t first = mesh.Corner(from, edge);
        for (const Vec2 at : {to, to + in, from + in}) mesh.Corner(at, edge);
        mesh.Triangle(first, first + 1, first + 2);
        mesh.Triangle(first, first + 2, first + 3);
    }
}

}
