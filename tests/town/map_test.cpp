#include "engine/audio/sound.h"
#include "engine/render/overlay.h"
#include "game/base/phone_notices.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/members/family_npc.h"
#include "game/family/pet/family_pet.h"
#include "game/family/speech/family_dialogue_voice.h"
#include "game/town/services/fuel_service.h"
#include "game/town/world/city_interior_audio.h"
#include "game/town/world/city_map_view.h"
#include "game/town/world/city_navigation.h"
#include "game/town/world/city_radar.h"
#include "game/town/world/outdoor_sound.h"
#include "tests/town/yard.h"

using namespace Engine;
using namespace KelboGame::Town;
using KelboGame::Character::Busy;
using KelboGame::Character::Moment;

namespace {

struct Notices final : Component, KelboGame::PhoneNotices {
    std::vector<std::string> all;
    bool raised = false;

    bool Ready() const override { return true; }
    void Notify(const std::string& text) override { all.push_back(text); }
};

/// A street that turns right after 100 m, and a screen of one pixel a unit.
struct InTown : Yard {
    Notices& notices = Add<Notices>();
    CityNavigation& way = Add<CityNavigation>();
    CityMapLocation mill{"mill", "Old Mill", "Shopping", "shirt", {60, 104}};

    InTown() : Yard({3, 0, 40})
    {
        CityMapData map;
        map.worldMin = {-700, -700};
        map.nodes = {{0, 0}, {0, 100}, {100, 100}};
        map.edges = {{0, 1, "Mill Lane"}, {1, 2, "High Street"}};
        map.locations = {mill};
        map.Check();
        way.data = Asset<CityMapData>(std::move(map));
        way.player = motor;
        way.art = Add<KelboGame::DeviceArt>();
        Moment::Of(*this).Ask(notices, Busy::Phone, [this] { return notices.raised; });
        Run(0.3);
    }
    void Stand(Vec2 at)
    {
        man.SetPlace({{at.x, 0, at.y}, {}});
        Run(1.5);
    }
    void Touch(int finger, PointerStep::Kind kind, Vec2 at)
    {
        Use<Input>().FeedTouch(finger, kind, at);
        Run(0.04);
    }
    std::string Goes() const { return way.Destination() ? way.Destination()->title : ""; }
};

}

TEST(CityGuidance, TellsWhatMattersFirst)
{
    const std::vector<Vec2> corner{{0, 40}, {0, 100}, {60, 100}};
    const auto bend = [](float degrees, float arm) {
        const float angle = degrees / DegreesPerRadian;
        return std::vector<Vec2>{{0, 0}, {0, 100}, Vec2{0, 100} + Vec2{std::sin(angle), std::cos(angle)} * arm};
    };
    const struct {
        const char* name;
        std::vector<Vec2> way;
        CityRoadRouter::Gaps gaps;
        float heading, kph;
        const char* says;
    } cases[] = {
        {"the next corner", corner, {3, 4}, 0, 0, "Right in 60 m"},
        {"the other way round", {{60, 100}, {0, 100}, {0, 40}}, {}, 0, 0, "Left in 60 m"},
        {"beside the road", corner, {15, 4}, 0, 0, "Right in 60 m"},
        {"off the road", corner, {16.1f, 4}, 0, 0, "Join the highlighted road"},
        {"the wrong way", corner, {}, 180, 6, "Turn around when safe"},
        {"on foot one just turns", corner, {}, 180, 0, "Right in 60 m"},
        {"nearly straight on", bend(31, 50), {}, 0, 0, "Continue on route"},
        {"a bend", bend(32.1f, 50), {}, 0, 0, "Right in 100 m"},
        {"a bend that is over at once", bend(90, 2.9f), {}, 0, 0, "Continue on route"},
        {"almost there", {{0, 0}, {0, 40}}, {0, 10}, 0, 0, "Destination ahead"},
        {"almost there, in the fields", {{0, 0}, {0, 40}}, {0, 19}, 0, 0, "Approach destination off road"},
    };
    for (const auto& c : cases) EXPECT_EQ(Guide(c.way, c.gaps, c.heading, c.kph).instruction, c.says) << c.name;
}

TEST(CityGuidance, RoundsDistances)
{
    const std::pair<float, const char*> cases[] = {{2.5f, "0 m"},     {7.5f, "10 m"},      {12.5f, "10 m"},
                                                   {17.5f, "20 m"},   {999.9f, "1000 m"},  {1000, "1.0 km"},
                                                   {12'437, "12.4 km"}};
    for (const auto& [metres, text] : cases) EXPECT_EQ(FormatDistance(metres), text);
}

TEST(CityNavigation, ArrivesOnce)
{
    InTown world;
    world.way.SetDestination(world.mill);
    EXPECT_EQ(world.way.Guidance().instruction, "Right in 60 m");
    EXPECT_EQ(FormatDistance(world.way.RemainingDistance()), "125 m");
    EXPECT_EQ(world.way.Street(), "Mill Lane");
    world.Stand({71, 104});
    EXPECT_FALSE(world.way.Arrived());
    world.Stand({70.9f, 104});
    world.Stand({65, 104});
    EXPECT_TRUE(world.way.Arrived());
    EXPECT_FALSE(world.way.HasRoute());
    EXPECT_EQ(world.notices.all, std::vector<std::string>{"Arrived: Old Mill"});
    world.way.ClearRoute();
    EXPECT_EQ(world.way.Guidance().instruction, "Explore the city");
}

TEST(CityNavigation, LeadsToTheNearestPump)
{
    InTown world;
    CityMapData map = *world.way.data;
    for (const float x : {100.f, 40.f, 70.f}) map.locations.push_back({"pump", "Pump at " + std::to_string(int(x)), "Fuel", "fuel", {x, 100}});
    world.way.data = Asset<CityMapData>(std::move(map));
    world.Stand({2, 0});
    ASSERT_TRUE(world.town->TryEnterVehicle(world.car));
    world.town->object.Get<FuelService>()->FuelAction();
    EXPECT_EQ(world.Goes(), "Pump at 40");
}

TEST(CityNavigation, TheMapGivesBackWhatItTook)
{
    InTown world;
    world.Press(Key::M);
    EXPECT_TRUE(world.way.MapOpen());
    EXPECT_FALSE(world.input.readDevices);
    EXPECT_FALSE(world.camera.IsEnabled());
    world.notices.raised = true;
    world.Step(TestWorld::Frame);
    EXPECT_FALSE(world.way.MapOpen()) << "something else raised the phone";
    EXPECT_TRUE(world.input.readDevices);
    EXPECT_TRUE(world.camera.IsEnabled());
    world.Press(Key::M);
    EXPECT_FALSE(world.way.MapOpen()) << "not over the phone";

    world.notices.raised = false;
    world.Stand({2, 0});
    ASSERT_TRUE(world.town->TryEnterVehicle(world.car));
    world.Press(Key::M);
    EXPECT_TRUE(world.car.ServiceBrake());
    world.Press(Key::Escape);
    EXPECT_FALSE(world.way.MapOpen());
    EXPECT_FALSE(world.car.ServiceBrake());
}

TEST(CityMapView, OnlyATapSetsAWaypoint)
{
    using Kind = PointerStep::Kind;
    const Vec2 there{800, 300};
    const struct {
        const char* name;
        Vec2 from;
        float slips;
        bool second;
        const char* goes;
    } cases[] = {{"a tap", there, 7.9f, false, "Custom waypoint"},
                 {"a short drag", there, 8, false, ""},
                 {"a pinch", there, 0, true, ""},
                 {"beyond the edge", {1260, 640}, 0, false, ""}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        InTown world;
        ASSERT_TRUE(world.way.OpenMap());
        auto* map = world.First<CityMapView>();
        map->Zoom(0.1f);
        EXPECT_FLOAT_EQ(map->Zoomed(), 0.8f);
        world.Run(0.1);
        world.Touch(1, Kind::Pressed, c.from);
        if (c.second) world.Touch(2, Kind::Pressed, c.from + Vec2{40, 0});
        world.Touch(1, Kind::Moved, c.from + Vec2{c.slips, 0});
        world.Touch(1, Kind::Lifted, c.from + Vec2{c.slips, 0});
        if (c.second) world.Touch(2, Kind::Lifted, c.from + Vec2{40, 0});
        EXPECT_EQ(world.Goes(), c.goes);
    }
}

TEST(CityMapView, WhatLiesUnderTheFingersStaysThere)
{
    using Kind = PointerStep::Kind;
    InTown world;
    ASSERT_TRUE(world.way.OpenMap());
    auto* map = world.First<CityMapView>();
    world.Run(0.1);
    const Vec2 left{700, 300}, right{800, 300};
    const float before = map->Zoomed();
    world.Touch(1, Kind::Pressed, left);
    world.Touch(2, Kind::Pressed, right);
    world.Touch(1, Kind::Moved, left - Vec2{50, 0});
    world.Touch(2, Kind::Moved, right + Vec2{50, 0});
    EXPECT_NEAR(map->Zoomed(), before * 2, 0.01);
    const Vec2 centre = map->Centre();
    for (const int finger : {1, 2}) world.Touch(finger, Kind::Moved, (finger == 1 ? left : right) + Vec2{0, 60});
    EXPECT_LT(map->Centre().y, centre.y) << "it follows both of them";
}

TEST(CityMapView, NoPinHidesAnother)
{
    PinRoom three({500, 500}, nullptr);
    const Vec2 place{10, 20};
    EXPECT_EQ(three.Take(place), place);
    EXPECT_LT(Length(three.Take(place) - place - Vec2{0, 34}), 0.1f);
    EXPECT_LT(Length(three.Take(place) - place - Vec2{-25, -27}), 0.5f);

    const auto town = Load<CityMapData>("town/map");
    const float scale = 574 / town->worldSize;    // the whole of it on 1280 x 720
    const Vec2 gate = Vec2{7, -13} * scale;
    PinRoom room(gate, nullptr);
    std::vector<Vec2> taken;
    int aside = 0;
    for (const auto& location : town->locations) {
        const Vec2 belongs = location.position * scale, at = room.Take(belongs);
        EXPECT_GT(Length(at - gate), 29.9f) << location.title;
        for (const Vec2 other : taken) EXPECT_GT(Length(at - other), 33.9f) << location.title;
        taken.push_back(at);
        aside += !(at == belongs);
    }
    EXPECT_EQ(aside, 14);

    // nor does a name, or it stays away
    const Vec2 size{150, 20};
    for (const Vec2 district : {Vec2{0, 70}, Vec2{260, 100}, Vec2{-340, 150}}) {
        const auto at = room.TakeName(district * scale, size);
        ASSERT_TRUE(at);
        const Area name{*at - size / 2, *at + size / 2};
        for (const Vec2 pin : taken) EXPECT_FALSE(name.Shrunk(-16).Contains(pin));
    }
    EXPECT_FALSE(room.TakeName({}, {2000, 2000}));
}

TEST(CityRadar, RestsWithThePlayer)
{
    InTown world;
    const auto drawn = [] {
        std::uint64_t versions = 0;
        for (const auto& [place, sheet] : ShownOverlays()) versions += sheet.version;
        return versions;
    };
    world.Run(3);
    auto* radar = world.First<CityRadar>();
    EXPECT_NEAR(radar->Range(), 100, 0.1);
    const auto before = drawn();
    world.Run(1);
    EXPECT_EQ(drawn(), before) << "nothing is drawn anew while he stands";
    world.man.SetPlace({{3, 0, 41}, Turn(40, Up)});
    world.Run(0.1);
    EXPECT_NE(drawn(), before);
}

TEST(OutdoorSound, HasItsHours)
{
    struct {
        const char* name;
        float hour;
        Vec2 hours;
        float heard;
    } cases[] = {{"always", 3, {0, 0}, 1},         {"by day", 12, {6, 19}, 1},       {"at dusk", 18.75f, {6, 19}, 0.5f},
                 {"not at night", 23, {6, 19}, 0}, {"over midnight", 1, {19, 6}, 1}, {"not by day", 12, {19, 6}, 0}};
    for (const auto& c : cases) EXPECT_FLOAT_EQ(KelboGame::Town::OutdoorSound::HeardAt(c.hour, c.hours), c.heard) << c.name;
}

TEST(CityInteriorAudio, WallsKeepTheTownOut)
{
    InTown world;
    const std::vector<float> hum(8000, 0.1f);
    auto& lane = world.Add<Audio::Sound>();
    lane.object.SetPosition({3, 0, 30});
    lane.clip = Asset<Audio::Clip>(Audio::Clip("lane", 8000, 1, hum));
    lane.loop = true;
    lane.volume = 0.5f;
    lane.Play();
    auto& walls = world.Add<CityInteriorAudio>();
    walls.navigation = world.way;
    lane.object.Add<KelboGame::Town::OutdoorSound>();
    auto& home = world.Add<KelboGame::Family::FamilyLife>();
    home.permittedArea = {{3, 0, 40}, {20, 10, 20}};
    world.way.family = home;
    world.Run(0.2);
    EXPECT_FLOAT_EQ(lane.volume, 0.5f);
    EXPECT_FALSE(lane.muffled);

    world.Solid({3, 3, 40}, {8, 0.2f, 8});
    const auto turns = [&world](bool indoors) {
        while (world.way.Indoors() != indoors) world.Step(TestWorld::Frame);
        world.Run(1);
    };
    turns(true);
    EXPECT_NEAR(lane.volume / 0.5f, 0.14, 0.01);
    EXPECT_NEAR(lane.cutoff, 1875, 30);
    world.clock.scale = 0;
    const float before = lane.volume;
    world.man.SetPlace({{13, 0, 40}, {}});
    world.Run(0.5);
    EXPECT_EQ(lane.volume, before) << "time stands still";
    world.clock.scale = 1;
    world.Run(1);
    EXPECT_NEAR(lane.volume / 0.5f, 0.98, 0.01);
}
