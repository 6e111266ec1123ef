#include "game/town/world/city_radar.h"

#include "engine/core/marker.h"
#include "engine/data/scene_file.h"
#include "engine/ui/canvas.h"
#include "game/character/touch_disc.h"
#include "game/town/dashboard_parts.h"
#include "game/town/world/city_navigation.h"
#include "game/ui/layers.h"
#include "game/ui/reading_zoom.h"

namespace KelboGame::Town {

using namespace Engine;

COMPONENT(CityRadar)

namespace {

constexpr float Size = 0.76f;                // of its units on the screen
constexpr Vec2 Corner{134, -166};            // of the safe area, to its middle
constexpr float Disc = 95, PinnedAt = 79;    // radii: of the map; up to where the destination lies at its place
constexpr float NorthAt = 87;
constexpr float ReadoutLetters = 16, MostReadoutZoom = 1.45f;
constexpr float NearRange = 100, FastRange = 90;    // metres; and what full speed adds
constexpr float FullSpeed = 130;                    // km/h
constexpr float Easing = 4, Settled = 0.0002f;
constexpr Colour Bezel{0.03f, 0.04f, 0.045f, 0.9f}, Rim{0.62f, 0.71f, 0.7f, 0.6f}, Ground{0.12f, 0.165f, 0.16f, 1};
constexpr Colour Lines{0.65f, 0.78f, 0.75f, 0.35f}, ButtonColour{0.14f, 0.18f, 0.19f, 0.96f};
constexpr Colour Black{0, 0, 0, 1};

Ui::Picture& Round(Ui::Box& on, std::string_view name, Vec2 at, float radius, const Colour& colour)
{
    auto& disc = Centred(on, name, Middle, at, {2 * radius, 2 * radius}).Add<Ui::Picture>();
    disc.colour = colour;
    disc.radius = radius;
    disc.touchable = false;
    return disc;
}

}

void CityRadar::Initialize(CityNavigation& to)
{
    navigation = to;
    layout.emplace(to.data);
    auto& canvas = object.Add<Ui::Canvas>();
    canvas.order = Layer::Radar;
    canvas.fit = Ui::Fit::Match(1280 / Size, 720 / Size, 0.5f);    // letters are drawn at the size that is seen
    safe = canvas.box.New("Safe area").Fill();
    safe->Add<Character::TouchSafeArea>();
    Ui::Box& root = Centred(*safe, "Circular radar", {0, 1}, Corner, {216, 258});
    BuildDisc(root);
    BuildReadout(root);
    street = Words(root, "Street", {0, 139}, {240, 24}, 17, true);
}

void CityRadar::BuildDisc(Ui::Box& root)
{
    auto& bezel = Round(root, "Radar bezel", {0, 25}, 100, Bezel);
    bezel.touchable = true;
    auto& rim = Round(bezel.box, "Fine rim", {}, 97, Rim);
    auto& mask = Round(rim.box, "Circular map mask", {}, Disc, MapWhite);
    auto& clip = mask.box.Add<Ui::Clip>();
    clip.radius = Disc;
    clip.shown = false;
    Round(mask.box, "Map ground", {}, Disc, Ground);
    turning = Centred(mask.box, "Heading up map", Middle, {}, {2 * Disc, 2 * Disc});
    atlas = Centred(*turning, "Local streets", Middle, {}, {1, 1}).Add<Ui::TextureView>();
    atlas->touchable = false;
    route = turning->New("GPS route").Fill().Add<CityMapGraphic>();
    route->navigation = navigation;
    route->touchable = false;
    pins.Build(mask.box, navigation->data->locations, 23, Lines);
    destination = Sign(mask.box, "map-pin", {}, {28, 28}, MapGold);
    destination->box.Add<Ui::Outline>().colour = Black;
    Centred(mask.box, "Player", Middle, {}, {25, 27}).Add<MapArrow>().touchable = false;
    north = Words(bezel.box, "N", {}, {24, 24}, 14, true).box;
    north->Get<Ui::Label>()->text = "N";

    const auto open = [this] { navigation->OpenMap(); };
    auto& tap = bezel.box.Add<Ui::Button>();
    tap.target = bezel;
    tap.clicked = open;
    auto& back = Round(root, "Open city map", {79, -65}, 18, ButtonColour);
    back.touchable = true;
    Sign(back.box, "map", {}, {22, 22});
    auto& button = back.box.Add<Ui::Button>();
    button.target = back;
    button.clicked = open;
    button.offered = true;
}

void CityRadar::BuildReadout(Ui::Box& root)
{
    readout = Centred(root, "Route readout", Middle, {36, -112}, {284, 62}).MovePivot({0, 1});
    auto& back = readout->Add<Ui::Picture>();
    back.colour = Faded(MapInk, 0.9f);
    back.radius = DeviceUI::Rounded;
    back.touchable = false;
    turn = Sign(*readout, "map", {-114, 0}, {32, 32}, MapGold);
    const auto line = [this](const char* name, float y, float size, const Colour& colour, bool bold) {
        auto& label = Words(*readout, name, {24, y}, {220, 28}, size, bold);
        label.align = Vec2{0, 0.5f};
        label.colour = colour;
        label.least = 13;
        label.shortens = true;
        return Ref(label);
    };
    instruction = line("Instruction", 13, 19, MapWhite, true);
    distance = line("Distance", -13, 16, MapMuted, false);
}

void CityRadar::RefreshLabels()
{
    const CityMapLocation* place = navigation->Destination();
    readout->object.SetActive(place);
    readout->scale = Vec2{1, 1} * ReadingZoom(*readout, ReadoutLetters, MostReadoutZoom);
    street->text = navigation->Street();
    if (!place) return;
    instruction->text = navigation->Guidance().instruction;
    distance->text = navigation->HasRoute() ? FormatDistance(navigation->RemainingDistance()) + "  /  " + place->title
                                            : place->title;
    if (turnShown == navigation->Guidance().icon) return;
    turnShown = navigation->Guidance().icon;
    turn->sprite = DeviceArt::Packaged(turnShown);
}

float CityRadar::Range() const { return Disc / scale; }

void CityRadar::LateFrame()
{
    const Marker timing("Kelbo.Radar");
    const bool shows = !navigation->MapOpen() && !navigation->Indoors() && !navigation->Suppressed();
    safe->object.SetActive(shows);
    if (!shows) return;
    const float wanted = Disc / (NearRange + FastRange * Hold01(navigation->Speed() / FullSpeed));
    scale += (wanted - scale) * Ease(Easing, Clock().UnscaledDelta());
    if (std::fabs(wanted - scale) < Settled) scale = wanted;    // at rest nothing is drawn anew
    Turn(navigation->Heading());
}

/// Only map and way turn; all signs stay upright.
void CityRadar::Turn(float heading)
{
    const Vec2 centre = navigation->Position();
    const Pose2 turned = Pose2::Of({}, heading, {1, 1});
    turning->turn = heading;
    atlas->texture = navigation->Picture();
    const float corner = 2 * Disc * std::numbers::sqrt2_v<float>;
    ShowPart(*atlas, *navigation->data, centre, scale, {corner, corner});
    route->SetProjection(centre, scale);
    north->position = turned * Vec2{0, NorthAt};
    PlacePlaces(centre, turned);
}

void CityRadar::PlacePlaces(Vec2 centre, const Pose2& turned)
{
    const CityMapLocation* place = navigation->Destination();
    destination->object.SetActive(place);
    if (place) destination->box.position = turned * Shorten((place->position - centre) * scale, PinnedAt);
    layout->Update(centre, scale, place);
    for (std::size_t i = 0; i < pins.Count(); i++) {
        const auto& marker = layout->markers[i];
        if (marker.visible) pins.Put(i, turned * marker.position, turned * marker.anchor, marker.alpha);
        else pins.Hide(i);
    }
}

}
