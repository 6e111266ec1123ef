#include "game/town/world/city_radar_layout.h"

#include <algorithm>
#include <numeric>

namespace KelboGame::Town {

using Engine::Vec2;

namespace {

constexpr float InnerRing = 56;
constexpr float PlayerArrow = 22;    // what lies nearer is below it
constexpr Vec2 NorthMark{0, 87};
constexpr float NorthSpacing = 21, SelectedSpacing = 28;
constexpr float FadeMetres = 650, FadeShare = 0.58f;
constexpr int Bearings = 7;    // tried on each ring
constexpr float Fan = 8;       // degrees between them, to both sides in turn

bool Within(Vec2 a, Vec2 b, float distance) { return Dot(a - b, a - b) < distance * distance; }

float CategoryRank(std::string_view category)
{
    static constexpr std::pair<std::string_view, float> known[] = {
        {"Home", 10000}, {"Fuel", 12000}, {"Services", 14000}, {"Activities", 16000}, {"Showrooms", 18000}};
    for (const auto& [name, rank] : known)
        if (category == name) return rank;
    return 20000;
}

}

CityRadarLayout::CityRadarLayout(Engine::Asset<CityMapData> map) : map(std::move(map))
{
    const std::size_t count = this->map->locations.size();
    markers.resize(count);
    order.resize(count);
    distances.resize(count);
    ranks.resize(count);
}

float CityRadarLayout::Rank(std::size_t location, float scale) const
{
    const float distance = distances[location];
    return distance * scale <= Rim ? distance : CategoryRank(map->locations[location].category) + distance;
}

bool CityRadarLayout::NearestOfItsIcon(std::size_t location) const
{
    for (std::size_t i = 0; i < distances.size(); i++) {
        if (i == location || map->locations[i].icon != map->locations[location].icon) continue;
        if (Engine::Alike(distances[i], distances[location]) ? i < location : distances[i] < distances[location])
            return false;
    }
    return true;
}

bool CityRadarLayout::Free(Vec2 place, const Vec2* selected) const
{
    if (Within(place, NorthMark, NorthSpacing) || (selected && Within(place, *selected, SelectedSpacing))) return false;
    return std::ranges::none_of(markers,
                                [&](const Marker& m) { return m.visible && Within(place, m.position, Spacing); });
}

void CityRadarLayout::Update(Vec2 centre, float scale, const CityMapLocation* destination)
{
    // Asked in every frame, so nothing is copied before it differs.
    const bool selectedAsBefore =
        destination ? previous.selected == destination->position && previous.destination == destination->id
                    : !previous.selected;
    if (valid && previous.centre == centre && previous.scale == scale && selectedAsBefore) return;
    valid = true;
    previous.centre = centre;
    previous.scale = scale;
    previous.selected.reset();
    if (destination) previous.destination = destination->id, previous.selected = destination->position;

    for (std::size_t i = 0; i < markers.size(); i++) {
        markers[i] = {};
        distances[i] = Length(centre - map->locations[i].position);
        ranks[i] = Rank(i, scale);
    }
    std::iota(order.begin(), order.end(), 0);
    std::ranges::sort(order, {}, [this](std::size_t i) { return std::pair(ranks[i], i); });

    std::optional<Vec2> selected;
    if (destination) selected = Engine::Shorten((destination->position - centre) * scale, Rim - 1);
    for (const std::size_t i : order)
        if (!destination || map->locations[i].id != destination->id)
            Place(i, selected ? &*selected : nullptr, FadeMetres * scale);
}

void CityRadarLayout::Place(std::size_t location, const Vec2* selected, float fadeEnd)
{
    const CityMapLocation& place = map->locations[location];
    const Vec2 way = (place.position - previous.centre) * previous.scale;
    const float distance = Length(way);
    const bool edge = distance > Rim;
    if (distance < PlayerArrow) return;
    if (edge && (place.category == "Properties" || !NearestOfItsIcon(location))) return;

    const Vec2 anchor = Engine::Shorten(way, Rim);
    const float bearing = std::atan2(anchor.y, anchor.x);
    const float fade = Engine::Hold01((distance - Rim) / (std::max(fadeEnd, Rim + 1) - Rim));
    for (int k = 0; k < (edge ? 2 * Bearings : 1); k++) {
        const int m = k % Bearings;
        const float turn = float(m + m % 2) * (m % 2 ? Fan : -Fan) / Engine::DegreesPerRadian;
        const float radius = k < Bearings ? Rim : InnerRing;
        const Vec2 spot = k == 0 ? anchor : Vec2{std::cos(bearing + turn), std::sin(bearing + turn)} * radius;
        if (!Free(spot, selected)) continue;
        markers[location] = {true, edge, spot, anchor, 1 - FadeShare * fade};
        return;
    }
}

}
