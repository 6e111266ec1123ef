#include "tests/devices/phone_in_hand.h"

#include "engine/data/dates.h"
#include "engine/ui/field.h"
#include "game/base/loading.h"
#include "game/character/player_controls.h"

using namespace KelboGame;
using namespace KelboGame::Devices;
using Character::PhoneMode;
using Engine::Key;
using Engine::Vec2;

TEST_F(PhoneInHand, EscapeEndsTheLastThingFirst)
{
    Open("Bank");
    life.State().OpenApp("Quick", true);
    EXPECT_EQ(life.App(), "Bank");
    world.Next(20);
    const auto now = [&] { return std::pair(life.Shell().shade.IsOpen(), life.PhoneOpen() ? life.App() : "away"); };
    for (const auto& after : {std::pair(false, "Bank"), std::pair(false, "Home"), std::pair(false, "away")}) {
        world.input.Feed(Key::Escape, true);
        world.Next();
        EXPECT_FALSE(world.input.Pressed(Key::Escape)) << "others would hear it too";
        world.input.Feed(Key::Escape, false);
        world.Next(20);
        EXPECT_EQ(now(), (std::pair<bool, std::string>(after)));
    }
}

TEST_F(PhoneInHand, TheShadeFollowsAFingerFromTheStatusRow)
{
    struct { const char* name; Vec2 from, to; bool opens; } cases[] = {
        {"90 units", {60, 15}, {60, 105}, true}, {"40 units", {60, 15}, {60, 55}, false},
        {"sideways", {60, 15}, {160, 20}, false}, {"in the right third", {250, 15}, {250, 105}, true}};
    Open("Settings");
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const Vec2 to = On(c.to.x, c.to.y);
        Drag(On(c.from.x, c.from.y), to);
        world.Lift(to);
        world.Next(20);
        EXPECT_EQ(life.Shell().shade.IsOpen(), c.opens);
        if (!c.opens) continue;
        Drag(On(150, 560), On(150, 400));    // a swipe up over what it shows
        world.Lift(On(150, 400));
        world.Next(20);
        EXPECT_FALSE(life.Shell().shade.IsOpen());
    }
}

TEST_F(PhoneInHand, HasNoPageForTheFestival)
{
    Open("Bank");
    EXPECT_FALSE(life.SuspendFirecrackersPhone());
    EXPECT_TRUE(life.PhoneOpen());
    life.State().OpenApp(DeviceState::FestivalApp, true);
    EXPECT_EQ(life.App(), "Home");
    life.ClosePhone();
    EXPECT_FALSE(life.ResumeFirecrackersPhone());
    EXPECT_FALSE(life.PhoneOpen());
}

TEST_F(PhoneInHand, ACallEndsWithThePhoneWhoeverPutsItAway)
{
    auto& controls = *man.Get<Character::PlayerControls>();
    struct { const char* name; void (*end)(DigitalLife&); } cases[] = {
        {"a scene lowers it", [](DigitalLife& life) { life.phone->SetMode(PhoneMode::Hidden); }},
        {"the player does", [](DigitalLife& life) { life.TogglePhone(); }},
        {"it is switched off", [](DigitalLife& life) { life.SetEnabled(false); }}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        life.SetEnabled(true);
        Open();
        life.State().Call("Mirvan");
        Run(3.2);
        c.end(life);
        world.Next(2);
        EXPECT_FALSE(life.PhoneOpen());
        EXPECT_FALSE(life.State().Calling());
        ASSERT_FALSE(life.Library().data.calls.empty());
        EXPECT_EQ(life.Library().data.calls.front().seconds, 1);
        life.Library().data.calls.clear();
        EXPECT_TRUE(controls.readDevices);
    }
}

TEST_F(PhoneInHand, NobodyComesBackToACallThatIsOver)
{
    Open("Notes");
    for (const bool over : {false, true}) {
        life.State().Call("Home");
        life.State().OpenApp("Bank", true);
        if (over) life.State().EndCall();
        life.State().Back();
        EXPECT_EQ(life.App(), over ? "Notes" : "Call");
        if (!over) life.State().Back();
    }
}

TEST_F(PhoneInHand, WhoTypesStandsStillAndHisCarToo)
{
    auto& controls = *man.Get<Character::PlayerControls>();
    auto& car = world.Add<Vehicles::CityVehicle>();
    wheel.car = car;
    Open("Apps");
    EXPECT_FALSE(car.ServiceBrake());
    world.Tap(On(150, 36 + 540));    // the search
    ASSERT_TRUE(life.Typing());
    world.Next();
    EXPECT_TRUE(car.ServiceBrake());
    EXPECT_FALSE(controls.readDevices);
    life.State().ClosePhone();
    world.Next();
    EXPECT_FALSE(car.ServiceBrake());
    EXPECT_TRUE(controls.readDevices);
}

TEST_F(PhoneInHand, TwoThumbsLoseNoDigit)
{
    const auto shows = [&](const std::string& digits) {
        return std::ranges::any_of(world.All<Engine::Ui::Label>(), [&](auto* label) { return label->text() == digits; });
    };
    const auto key = [&](char digit) -> Engine::Ui::Box& {
        for (auto* button : world.All<Engine::Ui::Button>())
            if (button->object.name == std::string(1, digit)) return button->box;
        throw std::runtime_error("there is no such key");
    };
    for (const char* app : {"Calculator", "Dialer"}) {
        Open(app);
        for (const char* pair : {"12", "34", "56"}) {
            for (int i : {0, 1}) world.Press(ScreenWorld::Centre(key(pair[i])), i + 1);
            for (int i : {0, 1}) world.Lift(ScreenWorld::Centre(key(pair[i])), i + 1);
        }
        EXPECT_TRUE(shows("123456")) << app;
        life.State().ClosePhone();
    }
}

TEST_F(PhoneInHand, TellsOfDamageOnceHeSeesIt)
{
    Engine::Files::Replace(folder / "DigitalLife-v1/library.json", "{");
    const Engine::Restore loading(KelboGame::Loading, true);
    auto& next = world.Add<DigitalLife>();
    next.player = life.player, next.phone = life.phone, next.art = life.art;
    Run(5);
    EXPECT_EQ(next.Toast(), "");
    KelboGame::Loading = false;
    world.Next();
    EXPECT_EQ(next.Toast(), "Recovered media library. Original save retained.");
}

TEST_F(PhoneInHand, TheShadesSidesAreAlsoPages)
{
    Open("Bank");
    life.State().Call("Mirvan");
    for (const char* app : {"Notifications", "Quick"}) {
        life.State().DeviceState::OpenApp(app, true);
        EXPECT_FALSE(life.Shell().shade.IsOpen());
        const auto told = [&] { return world.Find(app[0] == 'N' ? "Mirvan - Calling..." : "Mirvan") != nullptr; };
        EXPECT_TRUE(told()) << app;
    }
    world.Find("Flight mode")->Get<Engine::Ui::Button>()->Submit();
    EXPECT_TRUE(life.Library().data.airplane);
    EXPECT_FALSE(life.State().Calling());
    EXPECT_TRUE(world.Find("Tavren's Deveza"));
}

TEST_F(PhoneInHand, ClipsPlayToTheirEnd)
{
    const auto clip = std::make_shared<DeviceClip>();
    clip->id = Engine::Id::New();
    clip->duration = 1;
    life.Library().data.clips = {clip};
    Open();
    life.Clips().View(clip, false);
    EXPECT_EQ(life.App(), "Gallery") << "there is no file";
    EXPECT_TRUE(life.Toast().starts_with("Cannot open media: ")) << life.Toast();

    const std::string picture = *Engine::Files::Read(std::string(CONTENT) + "/wallpaper.jpg");
    VlogWriter writer(life.Library().ClipPath(clip->id));
    writer.Add(0, picture);
    writer.Add(0.5f, picture);
    writer.Finish();
    life.Clips().View(clip, false);
    EXPECT_EQ(life.App(), "Player");
    const auto first = life.Clips().Picture();
    ASSERT_TRUE(first);
    Run(0.7);
    EXPECT_NE(life.Clips().Picture(), first);
    Run(0.5);
    EXPECT_FALSE(life.Clips().Playing());
    EXPECT_EQ(life.Clips().Time(), 1);
    life.Clips().TogglePlayback();
    Run(0.1);
    EXPECT_LT(life.Clips().Time(), 0.2f) << "once more from the start";

    life.Clips().Seek(0.6f);
    life.Clips().TogglePlayback();
    life.Shell().Open("Upload", clip->id);
    life.State().Back();
    EXPECT_EQ(life.App(), "Player");
    EXPECT_TRUE(life.Clips().Selected() == clip && !life.Clips().Playing());
    EXPECT_FLOAT_EQ(life.Clips().Time(), 0.6f) << "where he has left it";
    life.State().DeleteClip(clip);
    life.State().Back();
    EXPECT_EQ(life.App(), "Home") << "past what is gone";
    EXPECT_FALSE(life.Clips().Selected());
}

TEST_F(PhoneInHand, TheStopwatchRunsOnAfterAPause)
{
    Open("Clock");
    for (const auto& [button, seconds] : {std::pair("Start", 3.2), {"Pause", 5.}, {"Start", 2.}}) {
        world.Find(button)->Get<Engine::Ui::Button>()->Submit();
        Run(seconds);
    }
    const auto shown = world.All<Engine::Ui::Label>();
    EXPECT_TRUE(std::ranges::any_of(shown, [](const Engine::Ui::Label* label) { return label->text() == DeviceShell::FormatTime(5); }));
}
