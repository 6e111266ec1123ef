#include "game/town/world/city_navigation.h"

#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "game/base/phone_notices.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "game/family/screen/family_interaction_ui.h"
#include "game/town/errands.h"
#include "game/town/world/city_map_view.h"
#include "game/town/world/city_radar.h"
#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Town {

using namespace Engine;
using Character::Busy;

COMPONENT(CityNavigation)

namespace {

constexpr double RefreshPause = 0.15, RoutePause = 1.2;    // seconds
constexpr float Stray = 5;                                 // metres after which the way is looked for anew
constexpr float There = 11, OnStreet = 20;                 // metres
constexpr float AboveHead = 1.75f, HighestRoof = 12;       // metres
/// Past the edge of a skylight, on all sides of whoever stands below it.
constexpr Vec3 PastSkylight[] = {{2.5f, 1.5f, 0}, {-2.5f, 1.5f, 0}, {0, 1.5f, 3}, {0, 1.5f, -3}};
const CityGuidance Idle{"Explore the city", "map"};

Vec2 OnMap(Vec3 at) { return {at.x, at.z}; }

}

CityNavigation::CityNavigation() : guidance(Idle) {}
CityNavigation::~CityNavigation() = default;

void CityNavigation::Started()
{
    if (!data || !player || !art) {
        Log::Error("City navigation needs its map and scene references", &object);
        return SetEnabled(false);
    }
    controls = player->object.Get<Character::PlayerControls>();
    errands = world.First<Errands>();
    notices = world.First<PhoneNotices>();
    if (family) people = family->object.Get<Family::FamilyInteractionUI>();
    Character::Moment::Of(world).Ask(*this, Busy::Map, [this] { return MapOpen(); });

    router.emplace(data);
    route.reserve(128);
    radar = world.Create("City radar", &object).Add<CityRadar>();
    radar->Initialize(*this);
    map = world.Create("City map", &object).Add<CityMapView>();
    map->Initialize(*this);
    RefreshLabels();
}

TextureRef CityNavigation::Picture()
{
    if (!std::exchange(asked, true)) coming = Background([name = data->atlas] { return ReadPhoto(name, true); });
    if (!coming.Empty() && coming.Done()) picture = TakePhoto(coming);
    return picture;
}

// Where he is.

Vehicles::CityVehicle* CityNavigation::Vehicle() const { return errands ? errands->DrivingVehicle() : nullptr; }

const Object& CityNavigation::Moving() const
{
    const auto* vehicle = Vehicle();
    return vehicle ? vehicle->object : player->object;
}

Vec2 CityNavigation::Position() const { return OnMap(Moving().Position()); }

float CityNavigation::Heading() const { return Engine::Heading(Moving().Rotation() * Forward); }

float CityNavigation::Speed() const
{
    const auto* vehicle = Vehicle();
    return vehicle ? vehicle->SpeedKph() : 0;
}

bool CityNavigation::UnderRoof() const
{
    if (!family || Vehicle()) return false;
    const Vec3 at = player->object.Position();
    if (!family->Inside(at)) return false;
    const auto isRoof = [this](const Physics::Collider& c) {
        return !c.object.IsUnder(player->object) && !c.object.Above<Family::FamilyNpc>();
    };
    const auto covered = [&](Vec3 way) {
        return bool(Physics::Space::Of(world).Ray(at + Up * AboveHead, Normal(way), Length(way),
                                                  {Physics::VisibleLayers, false, isRoof}));
    };
    return covered(Up * HighestRoof) || std::ranges::all_of(PastSkylight, covered);
}

// Where he wants to go.

void CityNavigation::SetDestination(const CityMapLocation& place)
{
    destination = CityMapLocation(place);    // it may be the one that is replaced
    arrived = false;
    Recalculate();
    RefreshLabels();
}

void CityNavigation::SetWaypoint(Vec2 at)
{
    SetDestination({"waypoint", "Custom waypoint", "Waypoint", "map-pin", at});
}

void CityNavigation::ClearRoute()
{
    destination.reset();
    arrived = false;
    route.clear();
    revision++;
    remaining = 0;
    guidance = Idle;
    RefreshLabels();
}

void CityNavigation::Recalculate()
{
    if (!router) return;    // it has yet to start, and looks for the way then
    nextRoute = Clock().Unscaled() + RoutePause;
    routedFrom = Position();
    revision++;
    CityRoadRouter::Gaps gaps;
    if (!router->Route(routedFrom, destination->position, route, gaps)) {
        remaining = 0;
        guidance = {"No connected road route", "map-pin"};
        return;
    }
    remaining = gaps.start + LengthOf(route) + gaps.end;
    guidance = Guide(route, gaps, Heading(), Speed());
}

void CityNavigation::Arrive()
{
    arrived = true;
    route.clear();
    revision++;
    remaining = 0;
    guidance = {"Destination reached", "check"};
    if (notices) notices->Notify("Arrived: " + destination->title);
}

// The large map.

bool CityNavigation::Suppressed() const
{
    constexpr Busy Elsewhere = Busy::Loading | Busy::Settings | Busy::Advertisement | Character::AnyDevice |
                               Busy::Shop | Busy::Repair | Busy::Recovery | Busy::Activity | Busy::Talk;
    return Character::Moment::Of(world).Is(Elsewhere) || (people && people->Selected());
}

bool CityNavigation::OpenMap()
{
    if (!map || MapOpen() || Suppressed() || !controls->readDevices) return false;
    taken.emplace(*controls, Character::TakenOver::Input | Character::TakenOver::Camera);
    if (auto* vehicle = Vehicle()) parked.emplace(*vehicle, "map");
    map->ShowMap(true);
    return true;
}

void CityNavigation::CloseMap()
{
    if (!MapOpen()) return;
    parked.reset();
    taken.reset();
    if (map) map->ShowMap(false);
}

// Its frame.

void CityNavigation::Frame()
{
    auto& input = world.Use<Input>();
    if (input.Pressed(Key::M)) MapOpen() ? CloseMap() : void(OpenMap());
    else if (MapOpen() && (input.Take(Key::Escape) || input.Take(Key::PadEast))) CloseMap();
}

void CityNavigation::LateFrame()
{
    if (MapOpen() && Suppressed()) CloseMap();
    const double now = Clock().Unscaled();
    if (now < nextRefresh) return;
    nextRefresh = now + RefreshPause;
    indoors = UnderRoof();
    const Vec2 at = Position();
    const auto road = router->NearestEdge(at);
    street = road.distance < OnStreet ? data->edges[std::size_t(road.edge)].name : "Off road";
    if (destination && !arrived) {
        if (Length(at - destination->position) < There) Arrive();
        else if (now >= nextRoute && (Length(at - routedFrom) > Stray || !HasRoute())) Recalculate();
    }
    RefreshLabels();
}

void CityNavigation::RefreshLabels()
{
    if (!radar || !map) return;
    radar->RefreshLabels();
    map->RefreshLabels();
}

void CityNavigation::Enabled()
{
    if (radar) radar->object.SetActive(true);
}

void CityNavigation::Disabled()
{
    CloseMap();
    if (radar) radar->object.SetActive(false);
}

}
