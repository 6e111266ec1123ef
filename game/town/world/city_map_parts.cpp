#include "game/town/world/city_map_parts.h"

#include "game/town/dashboard_parts.h"

namespace KelboGame::Town {

using namespace Engine;

namespace {

constexpr Colour Disc{0.025f, 0.04f, 0.045f, 0.95f};
constexpr float FromPlayer = 30, FromPins = 34;    // canvas units between middles
constexpr float FirstStep = 34, NextStep = 3;      // of the spiral, and what each step adds
constexpr float FirstAngle = 90, NextAngle = 137.5f;
constexpr int Steps = 16;
constexpr Vec2 NameStep{30, 6};
constexpr float BetweenNames = 16;    // or two read as one
constexpr int NameStepsAside = 2, NameStepsUp = 15;
constexpr float Slack = 0.01f;    // places that touch exactly are free, however they are rounded
constexpr float ShortestLine = 1;

}

Colour CategoryColour(const std::string& category)
{
    static constexpr std::pair<std::string_view, Colour> Colours[] = {
        {"Home", {0.5f, 0.9f, 0.76f, 1}},      {"Fuel", {1, 0.76f, 0.4f, 1}},
        {"Services", {0.48f, 0.77f, 1, 1}},    {"Activities", {0.96f, 0.58f, 0.52f, 1}},
        {"Shopping", {0.83f, 0.7f, 0.97f, 1}}, {"Parked", MapGold},
    };
    for (const auto& [name, colour] : Colours)
        if (name == category) return colour;
    return {0.85f, 0.9f, 0.91f, 1};
}

void ShowPart(Ui::TextureView& picture, const CityMapData& map, Vec2 centre, float scale, Vec2 window)
{
    const Vec2 half = window / (2 * scale), side{map.worldSize, map.worldSize};
    const Area seen = Area{centre - half, centre + half}.Cut({map.worldMin, map.worldMin + side});
    picture.part = Area{map.WorldToUV(seen.low), map.WorldToUV(seen.high)};
    picture.box.position = (seen.Centre() - centre) * scale;
    picture.box.extra = seen.Size() * scale;
}

void MapArrow::Fill(Ui::MeshMaker& mesh)
{
    constexpr Vec2 Shape[] = {{0, 1}, {0.76f, -0.86f}, {0, -0.46f}, {-0.76f, -0.86f}}, Heart{0, -0.12f};
    const Vec2 half = box.Size() / 2;
    for (const auto& [ink, share] : {std::pair{Colour{0, 0, 0, 1}, 1.f}, std::pair{colour(), 0.68f}}) {
        std::uint32_t corners[4];
        for (std::size_t i = 0; i < 4; i++) corners[i] = mesh.Corner((Heart + (Shape[i] - Heart) * share) * half, ink);
        mesh.Triangle(corners[0], corners[1], corners[2]);
        mesh.Triangle(corners[0], corners[2], corners[3]);
    }
}

PinRoom::PinRoom(Vec2 player, const Vec2* destination)
{
    marks.push_back({player, FromPlayer - Slack});
    if (destination) marks.push_back({*destination, FromPins - Slack});
}

bool PinRoom::Free(Vec2 at) const
{
    return std::ranges::none_of(marks, [at](const Mark& mark) { return Length(at - mark.at) < mark.keepsOff; });
}

/// The last step is taken even where there is no room.
Vec2 PinRoom::Take(Vec2 place)
{
    Vec2 at = place;
    for (int step = 0; step < Steps && !Free(at); step++) {
        const float angle = (NextAngle * float(step) + FirstAngle) / DegreesPerRadian;
        at = place + Vec2{std::cos(angle), std::sin(angle)} * (FirstStep + NextStep * float(step));
    }
    marks.push_back({at, FromPins - Slack});
    return at;
}

bool PinRoom::Free(const Area& name) const
{
    const auto covers = [&](const Mark& mark) { return name.Shrunk(-FromPins / 2).Contains(mark.at); };
    const auto meets = [&](const Area& other) { return !name.Shrunk(-BetweenNames).Cut(other).Empty(); };
    return std::ranges::none_of(marks, covers) && std::ranges::none_of(names, meets);
}

/// The nearest place where it covers nothing. There is none where signs crowd: they tell more than a name.
std::optional<Vec2> PinRoom::TakeName(Vec2 place, Vec2 size)
{
    Area best;
    float least = INFINITY;
    for (int aside = -NameStepsAside; aside <= NameStepsAside; aside++)
        for (int up = -NameStepsUp; up <= NameStepsUp; up++) {
            const Vec2 step = NameStep * Vec2{float(aside), float(up)}, middle = place + step;
            const Area name{middle - size / 2, middle + size / 2};
            if (Length(step) < least && Free(name)) least = Length(step), best = name;
        }
    if (least == INFINITY) return {};
    names.push_back(best);
    return best.Centre();
}

void CityMapPins::Build(Ui::Box& on, std::span<const CityMapLocation> places, float size, const Colour& lines)
{
    Ui::Box& below = on.New("Lines").Fill();
    for (const CityMapLocation& place : places) {
        auto& line = Centred(below, place.title, Middle, {}, {1, 1}).Add<Ui::Picture>();
        line.colour = lines;
        line.touchable = false;
        auto& disc = Centred(on, place.title, Middle, {}, {size, size}).Add<Ui::Picture>();
        disc.colour = Disc;
        disc.radius = size / 2;
        disc.touchable = false;
        Sign(disc.box, place.icon, {}, {size - 8, size - 8}, CategoryColour(place.category));
        pins.push_back({disc, line, disc.box.Add<Ui::Fade>()});
        Hide(pins.size() - 1);
    }
}

void CityMapPins::Put(std::size_t place, Vec2 at, Vec2 belongs, float alpha)
{
    const Pin& pin = pins[place];
    pin.disc->object.SetActive(true);
    pin.disc->box.position = at;
    pin.fade->alpha = alpha;
    const Vec2 way = at - belongs;
    const bool aside = Length(way) > ShortestLine;
    pin.line->object.SetActive(aside);
    if (!aside) return;
    pin.line->box.position = (at + belongs) * 0.5f;
    pin.line->box.extra = Vec2{Length(way), 1};
    pin.line->box.turn = std::atan2(way.y, way.x) * DegreesPerRadian;
}

void CityMapPins::Hide(std::size_t place)
{
    pins[place].disc->object.SetActive(false);
    pins[place].line->object.SetActive(false);
}

}
