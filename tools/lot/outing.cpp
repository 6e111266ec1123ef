#include "tools/lot/outing.h"

#include "engine/animation/figures.h"
#include "engine/data/dates.h"
#include "engine/data/preferences.h"
#include "engine/data/scene_file.h"
#include "engine/input/input.h"
#include "engine/maths/ground.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/space.h"
#include "engine/platform/device.h"
#include "engine/render/picture.h"
#include "engine/ui/screens.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/members/family_npc.h"
#include "game/shell/settings/mobile_game_settings.h"
#include "game/shell/streaming/world_stream_controller.h"
#include "game/town/city_commerce.h"
#include "game/town/world/city_navigation.h"
#include "game/ui/device_ui.h"
#include "game/ui/layers.h"
#include "game/vehicles/city_vehicle.h"
#include "tests/temp_folder.h"

#include <filesystem>

using namespace Engine;
using namespace KelboGame;

namespace {

constexpr int Width = 1280, Height = 720, Loads = 40;
constexpr double Step = 1 / 60.;
constexpr double Settles = 1.5, Rolls = 2.5, GetsIn = 0.5;                          // seconds
constexpr float Morning = 6, Midnight = 24;                                         // nobody plays at other hours
constexpr float Yard = 0.05f, Storeys[] = {-2.8f, 0.5f, 0.5f, 4, 4, 7.5f, Yard};    // metres
constexpr float Beside = 0.4f, AcrossStreet = 9, RoundPlace = 18;                   // metres
constexpr float LeftOfMiddle = 2.2f, Room = 2.6f, Crossing = 25;    // metres, for a vehicle on its street
constexpr float Wide = 0.3f, Tall = 1.7f, HeadRoom = 2.3f;          // metres that he needs

std::int64_t clockShows;    // until the next picture

/// All that he may own.
std::vector<std::string> Fleet()
{
    std::vector<std::string> all;
    for (const auto& file : std::filesystem::directory_iterator(Assets::folder + "/vehicles"))
        if (file.path().extension() == ".json") all.push_back(file.path().stem());
    std::ranges::sort(all);
    return all;
}

template<class T, std::size_t N> const T& Any(const T (&all)[N], Random& dice) { return all[dice.Below(int(N))]; }

}

Ticket::Ticket(std::uint64_t seed, int number) : number(number), dice(seed << 32 | std::uint32_t(number))
{
    constexpr Where chances[] = {Where::House,  Where::House, Where::House, Where::House,   Where::Street,
                                 Where::Street, Where::Place, Where::Place, Where::Vehicle, Where::Vehicle};
    where = Any(chances, dice);
    hour = dice.Between(Morning, Midnight);
    graphics = dice.Below(3);
    company = dice.Below(3) == 0;
}

Outing::Outing() : world(std::make_shared<SceneFiles>())
{
    Dice = Random(1);
    static const TempFolder saves;    // a new family
    Platform::Device::given.dataFolder = saves / "";
    Platform::Device::given.appVersion.clear();    // nobody reads what's new
    world.Use<Preferences>(saves / "preferences");
    clockShows = Dates::AtHour(Dates::TestDay, Morning);
    Dates::machine = [] { return clockShows; };
    world.Use<Input>();
    Physics::Space::Of(world);
    Navigation::Map::Of(world);
    Animation::Figures::Of(world);
    Ui::Screens::Of(world).Resize({Width, Height});
    Render::Picture& picture = Render::Picture::Of(world);
    if (!picture.OpenHidden(Width, Height)) throw IoError("There is no display to draw on.");
    picture.draws = false;
    const SceneTask scene = world.scenes.Open("HouseRefinementV9");
    while (!scene.Done()) world.Step(Step);
    life = world.First<Family::FamilyLife>();
    settings = world.First<Shell::MobileGameSettings>();
    streaming = world.First<Streaming::WorldStreamController>();
    town = world.First<Town::CityCommerce>();
    map = world.First<Town::CityNavigation>();
    if (!life || !settings || !streaming || !town || !map) throw IoError("The scene lacks a part of the game.");
    player = life->player.Get();
    Run(Settles);
    life->FinishHouseArrival(nullptr);
    life->AutoConversations = false;    // `talk-sheet` shows them
    auto& sheet = world.Create("Number").Add<Ui::Canvas>();
    sheet.order = Layer::System, sheet.touchable = false;
    number = DeviceUI(nullptr).Text(sheet.box, "", {0, 686, 1280, 30}, {20, Colour{1, 1, 1, 1}, true, {0.5f, 0.5f}});
}

void Outing::Run(double seconds)
{
    for (double passed = 0; passed < seconds; passed += Step) world.Step(Step);
}

Shot Outing::Take(Ticket ticket)
{
    GoHome();
    clockShows = Dates::AtHour(Dates::TestDay, ticket.hour);
    auto& chosen = MobilePreferences::Current();
    chosen.autoGraphics = chosen.msaa2x = false, chosen.graphics = ticket.graphics;
    settings->Apply();
    if (ticket.where == Ticket::Where::Vehicle) Drive(ticket);
    else {
        std::optional<Vec3> at;
        while (!at) at = Standing(ticket);
        player->object.SetPlace({*at, Turn(ticket.dice.Between(0, 360), Up)});
        player->orbit->SetHeading(ticket.dice.Between(0, 360), ticket.dice.Between(0, 16));
        if (ticket.company) Invite(ticket);
        Run(Settles);
    }
    number->text = std::to_string(ticket.number);
    const Vec3 at = player->object.Position();
    char text[160];
    constexpr const char* names[] = {"low", "balanced", "high"};
    std::snprintf(text, sizeof text, "%5.2f h  %-8s  %7.1f %5.2f %7.1f  yaw %3.0f  %s", double(ticket.hour),
                  names[ticket.graphics], double(at.x), double(at.y), double(at.z), double(player->orbit->Yaw()),
                  car ? car->object.name.c_str() : "");
    said = text;
    return Look();
}

void Outing::GoHome()
{
    life->CancelConversation();
    for (const auto& member : life->actors) {
        if (!member || life->Inside(member->object.Position())) continue;
        member->object.SetPlace(member->home->approach->WorldPlace());
        member->Wait("The picture is taken");
    }
    if (!car) return;
    town->EndDrive({{2, 0.05f, -12}, {}});
    town->Own().familyVehicles.pop_back();
    Destroy(car->object);
    world.Step(Step);
}

void Outing::Arrive(Vec3 at)
{
    player->SetEnabled(false);    // or he falls before there is any ground
    player->object.SetPosition(at);
    do Run(0.3);
    while (!streaming->Ready());
    player->SetEnabled(true);
}

Vec3 Outing::Wish(Ticket& ticket) const
{
    Random& dice = ticket.dice;
    if (ticket.where == Ticket::Where::House) {
        const float floor = Any(Storeys, dice);
        return floor == Yard ? Vec3{dice.Between(-2.8f, 14.2f), floor, dice.Between(-14, -0.5f)}
                             : Vec3{dice.Between(0, 14), floor, dice.Between(0, 24)};
    }
    const Town::CityMapData& data = *map->data;
    if (ticket.where == Ticket::Where::Place) {
        const auto& place = data.locations[std::size_t(dice.Below(int(data.locations.size())))];
        const Vec2 at = place.position + dice.InDisc() * RoundPlace;
        return {at.x, 0, at.y};
    }
    const auto& street = data.edges[std::size_t(dice.Below(int(data.edges.size())))];
    const Vec2 from = data.nodes[std::size_t(street.a)], to = data.nodes[std::size_t(street.b)];
    const Vec2 at = from + (to - from) * dice.Between(0, 1) + dice.InDisc() * AcrossStreet;
    return {at.x, 0, at.y};
}

std::optional<Vec3> Outing::Standing(Ticket& ticket)
{
    const Vec3 wish = Wish(ticket);
    if (ticket.where == Ticket::Where::House) return Navigation::Map::Of(world).Nearest(wish, Beside, Navigation::Ways);
    Arrive(wish);
    if (ticket.where == Ticket::Where::Place) return Ground(wish);
    const auto pavement = Navigation::Map::Of(world).Nearest(wish, Beside, Navigation::Ways);
    return pavement ? Ground(*pavement) : pavement;
}

std::optional<Vec3> Outing::Ground(Vec3 at)
{
    const auto& space = Physics::Space::Of(world);
    const auto others = [&](const Physics::Collider& c) { return !c.object.IsUnder(player->object); };
    const Physics::Among among{Physics::WorldLayers, false, others};
    const Physics::Hit floor = space.Ray(Flat(at) + Up * HeadRoom, -Up, 2 * HeadRoom, among);
    if (!floor || floor.normal.y < 0.9f) return {};
    const Physics::Volume body =
        Physics::Volume::Capsule(floor.point + Up * (Wide + 0.1f), floor.point + Up * (Tall - Wide), Wide);
    return space.Free(body, among) ? std::optional(floor.point) : std::nullopt;
}

void Outing::Drive(Ticket& ticket)
{
    Random& dice = ticket.dice;
    const Town::CityMapData& data = *map->data;
    const auto others = [&](const Physics::Collider& c) { return !c.object.IsUnder(player->object); };
    const Physics::Among among{Physics::WorldLayers, false, others};
    Place on;
    bool runs;    // or he would soon leave it
    do {
        const auto& street = data.edges[std::size_t(dice.Below(int(data.edges.size())))];
        const bool back = dice.Below(2);
        const Vec2 a = data.nodes[std::size_t(back ? street.b : street.a)];
        const Vec2 b = data.nodes[std::size_t(back ? street.a : street.b)];
        const Vec3 from{a.x, 0.1f, a.y}, way = Vec3{b.x, 0.1f, b.y} - from;
        const Quat ahead = Engine::Look(way);
        on = {from + Normal(way) * dice.Between(Crossing, std::max(Length(way) - 3 * Crossing, Crossing)) -
                  ahead * Right * LeftOfMiddle,
              ahead};
        Arrive(on.position);
        runs = Length(way) > 3 * Crossing &&
               Physics::Space::Of(world).Free(
                   Physics::Volume::Box({on.position + Up * 1.2f, on.rotation}, {1, 0.8f, Room}), among);
    } while (!runs);
    static const std::vector<std::string> fleet = Fleet();
    car = Vehicles::Make(world, fleet[std::size_t(dice.Below(int(fleet.size())))], on);
    town->Own().familyVehicles.push_back(car);    // or he may not drive it
    Run(GetsIn);
    if (!town->TryEnterVehicle(*car, true)) throw IoError("He can't get into the " + car->object.name + ".");
    Run(GetsIn);
    for (int view = dice.Below(4); view > 1; view--) player->orbit->CycleVehicleView();    // from behind, afar, inside
    car->object.Get<Physics::Body>()->SetVelocity(on.rotation * Forward * dice.Between(2, 12));
    if (dice.Below(3) == 0) player->orbit->SetHeading(dice.Between(0, 360), 8);
    world.Use<Input>().Feed(Key::W, true);
    Run(Rolls);
    world.Use<Input>().Feed(Key::W, false);
}

/// Within the picture, as far off as one talks.
void Outing::Invite(Ticket& ticket)
{
    Random& dice = ticket.dice;
    const auto& member = life->actors[std::size_t(dice.Below(int(life->actors.size())))];
    if (!member || member->SleepDue()) return;
    for (int i = 0; i < 30; i++) {
        const float aside = dice.Between(15, 50), yaw = player->orbit->Yaw() + (dice.Below(2) ? aside : -aside);
        const Vec3 wish = player->object.Position() + Turn(yaw, Up) * Forward * dice.Between(0.9f, 3);
        const auto at = ticket.where == Ticket::Where::House
                            ? Navigation::Map::Of(world).Nearest(wish, Beside, Navigation::Ways)
                            : Ground(wish);
        if (!at || !life->SpaceFree(*member, *at, true)) continue;
        member->EndOccasion();
        member->Wait("Somebody wants a picture");
        member->object.SetPlace({*at, Engine::Look(Flat(player->object.Position() - *at))});
        member->Rest(30);
        member->Look(life->PlayerHead(), 30);
        return;
    }
}

Shot Outing::Look()
{
    Render::Picture& picture = Render::Picture::Of(world);
    picture.hurries = true;
    for (int i = 0; i < Loads; i++) {    // light comes little by little, and models with it
        const auto whole = picture.Last().pictures;
        picture.SetScale(0.1f);
        picture.Read();
        world.Step(Step);
        if (i > 8 && picture.Last().pictures > whole) break;
    }
    picture.SetScale(1);
    return {Width, Height, picture.Read()};
}
