#include "game/town/world/city_map_view.h"

#include "engine/data/scene_file.h"
#include "engine/ui/canvas.h"
#include "game/character/third_person_motor.h"
#include "game/town/owned/own_vehicles.h"
#include "game/town/world/city_navigation.h"
#include "game/ui/reading_zoom.h"
#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Town {

using namespace Engine;

COMPONENT(CityMapView)

namespace {

constexpr float FarthestZoom = 0.8f, NearestZoom = 12, OpenedAt = 1.5f, ChosenAt = 1.5f, FoundAt = 2;
constexpr float Edge = 700;                       // metres from the middle of the town that the view's middle may go
constexpr float DistrictsUpTo = 4;                // zoom
constexpr float SticksPan = 900;                  // canvas units a second
constexpr float TriggersZoom = 4;                 // times a second
constexpr float Letters = 17, MostZoom = 1.3f;    // of rows; on a small phone
constexpr float PinReaches = 16, RowRim = 4;      // canvas units beyond the middle; beyond the row
constexpr float AtHome = 40;                      // metres from the house: nobody looks for a car there
constexpr Colour RowColour{0.1f, 0.13f, 0.14f, 1}, ChosenRow{0.21f, 0.32f, 0.29f, 1};

}

void CityMapView::ShowMap(bool open)
{
    byCross = open && Ui::Screens::Of(world).focus.On();
    object.SetActive(open);
    tooltip->text = "";
    if (!open) return;
    mapCenter = navigation->Position();
    zoom = OpenedAt;
    Clamp();
    RefreshLabels();
}

// What is done to it.

float CityMapView::FullScale() const
{
    const Vec2 size = viewport->Size();
    return std::min(size.x, size.y) / navigation->data->worldSize * zoom;
}

void CityMapView::Clamp()
{
    zoom = Hold(zoom, FarthestZoom, NearestZoom);
    mapCenter = {Hold(mapCenter.x, -Edge, Edge), Hold(mapCenter.y, -Edge, Edge)};
}

void CityMapView::Pan(Vec2 pixels)
{
    mapCenter = mapCenter - pixels / (safe->OnCanvas()->Scale() * FullScale());
    Clamp();
}

void CityMapView::Zoom(float by)
{
    zoom *= by;
    Clamp();
}

void CityMapView::Zoom(float by, Vec2 at)
{
    const auto from = OnMap(at);
    const float before = FullScale();
    Zoom(by);
    if (from) mapCenter = mapCenter + *from * (1 / before - 1 / FullScale());
    Clamp();
}

std::optional<Vec2> CityMapView::OnMap(Vec2 pixels) const
{
    Vec2 at;
    if (!viewport->ToLocal(pixels, at)) return {};
    return at - viewport->Local().Centre();
}

void CityMapView::PlaceWaypoint(Vec2 at)
{
    const auto from = OnMap(at);
    if (!from) return;
    const Vec2 there = mapCenter + *from / FullScale(), share = navigation->data->WorldToUV(there);
    if (share.x >= 0 && share.y >= 0 && share.x <= 1 && share.y <= 1) navigation->SetWaypoint(there);
}

void CityMapView::Choose(std::size_t place)
{
    const CityMapLocation& chosen = navigation->data->locations[place];
    navigation->SetDestination(chosen);
    mapCenter = chosen.position;
    zoom = std::max(zoom, ChosenAt);
    Clamp();
}

void CityMapView::FindPlayer()
{
    mapCenter = navigation->Position();
    zoom = FoundAt;
    Clamp();
}

void CityMapView::ShowAll()
{
    mapCenter = {};
    zoom = 1;
}

// Its frame.

void CityMapView::LateFrame()
{
    safe->OnCanvas()->fit = ReadableFit(world, UsualFit, Letters, MostZoom);
    if (!(safe->Size() == arranged)) Arrange(safe->Size());
    Steer(Clock().UnscaledDelta());
    FollowFocus();
    Update();
}

/// Sticks and keys drag it, triggers zoom.
void CityMapView::Steer(float seconds)
{
    const auto& input = world.Use<Input>();
    const auto axis = [&input](Key more, Key less) { return float(input.Held(more)) - float(input.Held(less)); };
    const Vec2 keys{axis(Key::D, Key::A) + axis(Key::Right, Key::Left),
                    axis(Key::W, Key::S) + axis(Key::Up, Key::Down)};
    const Vec2 push = Shorten(input.Stick() + input.LookStick() + keys, 1);
    if (!(push == Vec2{})) Pan(push * (-SticksPan * seconds * safe->OnCanvas()->Scale()));
    const float nearer = input.Triggers().y - input.Triggers().x;
    if (nearer != 0) Zoom(std::pow(TriggersZoom, nearer * seconds));
}

/// The gamepad's cross begins in the list, which scrolls to what it marks.
void CityMapView::FollowFocus()
{
    auto& focus = Ui::Screens::Of(world).focus;
    if (std::exchange(byCross, false)) focus.Set(rows.front().button.Get());
    if (!focus.Below(list->object)) return;
    list->Reveal(focus.On()->box, RowRim);
}

void CityMapView::Update()
{
    const float scale = FullScale();
    atlas->texture = navigation->Picture();
    ShowPart(*atlas, *navigation->data, mapCenter, scale, viewport->Size());
    route->SetProjection(mapCenter, scale);
    scaleText->text = FormatDistance(ScaleBar / scale);
    PinRoom room = UpdatePins(scale);
    ShowCars(scale, room);
    for (const District& district : districts) {
        const auto free = room.TakeName((district.at - mapCenter) * scale, district.label->Covers().Size());
        district.label->object.SetActive(zoom < DistrictsUpTo && free);
        if (free) district.label->box.position = *free;
    }
}

PinRoom CityMapView::UpdatePins(float scale)
{
    const CityMapLocation* chosen = navigation->Destination();
    const auto onMap = [&](Vec2 point) { return (point - mapCenter) * scale; };
    const Vec2 here = onMap(navigation->Position()), there = chosen ? onMap(chosen->position) : Vec2{};
    player->position = here;
    player->turn = -navigation->Heading();
    destination->object.SetActive(chosen);
    destination->box.position = there;

    const auto& places = navigation->data->locations;
    const Area seen = viewport->Local().Shrunk(-PinReaches);
    PinRoom room(here, chosen ? &there : nullptr);
    for (std::size_t i = 0; i < places.size(); i++) {
        const bool candidate = rows[i].button->box.Outer()->object.IsActive();    // what the list shows
        if (!candidate || (chosen && chosen->id == places[i].id)) {
            pins.Hide(i);
            continue;
        }
        const Vec2 belongs = onMap(places[i].position), at = room.Take(belongs);
        if (seen.Contains(at)) pins.Put(i, at, belongs);
        else pins.Hide(i);    // the gamepad's cross passes over it
    }
    return room;
}

/// They stay where he left them, also when the game begins anew, and that may be across the town.
void CityMapView::ShowCars(float scale, PinRoom& room)
{
    const auto& places = navigation->data->locations;
    const auto home = std::ranges::find(places, "Home", &CityMapLocation::category);
    for (std::size_t i = 0; i < cars.Count(); i++) {
        const auto* car = own ? own->familyVehicles[i].Get() : nullptr;
        const Vec3 at = car ? car->object.Position() : Vec3{};
        const Vec2 there{at.x, at.z}, belongs = (there - mapCenter) * scale;
        const bool missed = car && car->Live() && Length(there - navigation->Position()) * scale > CarSign &&
                            (home == places.end() || Length(there - home->position) > AtHome);
        if (missed) cars.Put(i, room.Take(belongs), belongs);
        else cars.Hide(i);
    }
}

void CityMapView::RefreshLabels()
{
    if (!object.InPlay()) return;
    const CityMapLocation* chosen = navigation->Destination();
    const std::string& instruction = navigation->Guidance().instruction;
    street->text = navigation->Street();
    title->text = chosen ? chosen->title : "City destinations";
    detail->text = !chosen                  ? "Velora region"
                   : navigation->HasRoute() ? FormatDistance(navigation->RemainingDistance()) + "   /   " + instruction
                                            : instruction;
    go->object.SetActive(navigation->HasRoute());
    clear->object.SetActive(chosen);
    if (chosen && destinationShown != chosen->icon) {
        destinationShown = chosen->icon;
        destination->sprite = DeviceArt::Packaged(destinationShown);
    }
    const auto& places = navigation->data->locations;
    for (std::size_t i = 0; i < places.size(); i++) {
        const float metres = Length(places[i].position - navigation->Position());
        rows[i].distance->text = places[i].category + "  /  " + FormatDistance(metres);
        rows[i].button->target->colour = chosen && chosen->id == places[i].id ? ChosenRow : RowColour;
    }
}

}
