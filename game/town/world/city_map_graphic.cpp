#include "game/town/world/city_map_graphic.h"

#include "game/town/world/city_navigation.h"

namespace KelboGame::Town {

using namespace Engine;

namespace {

constexpr Colour Casing{21 / 255.f, 25 / 255.f, 26 / 255.f, 240 / 255.f}, Gold{1, 202 / 255.f, 89 / 255.f, 1};
constexpr Colour Dash{245 / 255.f, 210 / 255.f, 132 / 255.f, 190 / 255.f};
constexpr float CasingWidth = 7, GoldWidth = 3.6f, DashWidth = 2;    // canvas units
constexpr float DashLength = 5, DashStep = 10, LongestDashes = 4000;
constexpr float Shortest = 0.1f;

}

void CityMapGraphic::SetProjection(Vec2 origin, float scale)
{
    const Vec2 from = navigation->HasRoute() ? navigation->Position() : Vec2{};
    const bool same = Engine::Alike(origin, centre) && Engine::Alike(scale, pixelsPerMetre) &&
                      Engine::Alike(from, drawnFrom) && revision == navigation->RouteRevision();
    if (same) return;
    centre = origin;
    pixelsPerMetre = scale;
    revision = navigation->RouteRevision();
    drawnFrom = from;
    Redraw();
}

void CityMapGraphic::Fill(Ui::MeshMaker& mesh)
{
    if (!navigation || !navigation->HasRoute()) return;
    const auto& route = navigation->Route();
    const auto at = [this](Vec2 point) { return (point - centre) * pixelsPerMetre; };
    for (const auto& [width, ink] : {std::pair{CasingWidth, Casing}, std::pair{GoldWidth, Gold}}) {
        for (std::size_t i = 1; i < route.size(); i++) Line(mesh, at(route[i - 1]), at(route[i]), width, ink);
        for (std::size_t i = 1; i + 1 < route.size(); i++) {    // rounds the bends
            const Vec2 half{width / 2, width / 2};
            mesh.Rounded({at(route[i]) - half, at(route[i]) + half}, width / 2, ink);
        }
    }
    Dashes(mesh, at(navigation->Position()), at(route.front()));
    Dashes(mesh, at(route.back()), at(navigation->Destination()->position));
}

void CityMapGraphic::Line(Ui::MeshMaker& mesh, Vec2 a, Vec2 b, float width, const Colour& ink)
{
    const Vec2 way = b - a;
    if (Length(way) < Shortest) return;
    const Vec2 aside = Vec2{-way.y, way.x} * (width / 2 / Length(way));
    const std::uint32_t first = mesh.Corner(a + aside, ink);
    mesh.Corner(b + aside, ink);
    mesh.Corner(b - aside, ink);
    mesh.Corner(a - aside, ink);
    mesh.Triangle(first, first + 1, first + 2);
    mesh.Triangle(first, first + 2, first + 3);
}

void CityMapGraphic::Dashes(Ui::MeshMaker& mesh, Vec2 a, Vec2 b)
{
    const float length = std::min(Length(b - a), LongestDashes);
    const Vec2 along = Normal(b - a);
    for (float from = 0; from < length; from += DashStep)
        Line(mesh, a + along * from, a + along * std::min(from + DashLength, length), DashWidth, Dash);
}

}
