#include "engine/data/dates.h"
#include "engine/data/preferences.h"
#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "engine/platform/device.h"
#include "game/character/third_person_motor.h"
#include "game/shell/light/day_night_cycle.h"
#include "game/shell/settings/mobile_game_settings.h"
#include "tests/full_disk.h"
#include "tests/temp_folder.h"
#include "tests/ui/fixture/screen_world.h"

using namespace KelboGame;
using namespace KelboGame::Shell;
using namespace Engine;

namespace {

std::int64_t wall;    // what the device's clock shows
int told;             // of changes
void CountChange() { told++; }

/// The game's own scene at some time of the day.
struct Town {
    explicit Town(double hour)
    {
        wall = Dates::AtHour(Dates::TestDay, hour);
        Dates::machine = [] { return wall; };
        Platform::Device::given.dataFolder = folder / "data";
        Platform::Device::given.appVersion.clear();    // no news
        auto files = std::make_shared<SceneFiles>(MADE);
        files->onlyKnown = true;
        world.emplace(Vec2{1280, 720}, files);
        world->Use<Preferences>(folder / "store");
        Physics::Space::Of(*world);
        world->scenes.Open("HouseRefinementV9");
        cycle = nullptr;
        for (int i = 0; i < 600 && !(cycle && cycle->Ready()); i++) {
            world->Next();
            cycle = world->First<DayNightCycle>();
        }
    }
    ~Town()
    {
        world.reset();
        Dates::machine = nullptr;
        Platform::Device::given = {};
    }
    float Lit() { return world->First<Render::Daylight>()->hour; }

    const Restore<bool> filesCome{Jobs::atOnce, true};    // however busy the machine is
    TempFolder folder;
    std::optional<ScreenWorld> world;
    Ref<DayNightCycle> cycle;
};

}

TEST(DayNightCycle, KnowsHowDarkItIs)
{
    struct { float hour, night; } cases[] = {{4.98f, 1}, {5.75f, 0.5f}, {6.5f, 0}, {12, 0},       {17, 0},
                                             {18, 0.5f}, {19, 1},       {24, 1},   {-6, 0.5f}, {NAN, 0}};
    for (const auto& c : cases) EXPECT_NEAR(DayNightCycle::NightAt(c.hour), c.night, 1e-3f) << c.hour;
}

TEST(DayNightCycle, FindsNoonAndNightOfAnyDay)
{
    struct { double minutes; bool night; double at; } cases[] = {
        {0, false, 720}, {1439, true, 1320}, {1440, false, 2160}, {4000, true, 4200}, {-5, true, 1320}, {NAN, false, 720}};
    for (const auto& c : cases) EXPECT_EQ(DayNightCycle::SelectHour(c.minutes, c.night), c.at) << c.minutes;
}

TEST(DayNightCycle, FollowsTheDevicesClockOrThePlayersWish)
{
    Town town(18);
    ASSERT_TRUE(town.cycle && town.cycle->Ready());
    EXPECT_NEAR(town.Lit(), 18, 0.01f);
    EXPECT_NEAR(town.cycle->family->Hour(), 18, 0.01f);
    wall += Dates::Second * 3600;
    town.world->Run(1.5);
    EXPECT_NEAR(town.Lit(), 19, 0.01f);

    told = 0;
    town.cycle->Changed.Add<&CountChange>();
    auto& settings = *town.world->First<MobileGameSettings>();
    ASSERT_TRUE(settings.Open());
    EXPECT_FALSE(town.cycle->RequestMode(TimeOfDayMode::Day));
    settings.Close();

    const auto& controls = *settings.player;
    ASSERT_TRUE(town.cycle->RequestTime(false));
    EXPECT_FALSE(town.cycle->RequestTime(true)) << "one after the other";
    EXPECT_FALSE(controls.readDevices);
    town.world->Run(0.7);
    EXPECT_TRUE(controls.readDevices);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(town.Lit(), 12);
    EXPECT_EQ(town.world->Made<Preferences>()->Number(DayNightCycle::ModePreferenceKey), 1);

    ASSERT_TRUE(town.cycle->RequestMode(TimeOfDayMode::DeviceTime));
    town.world->Run(0.3);
    EXPECT_TRUE(town.cycle->GettingDeviceTime());
    town.world->Run(0.7);
    EXPECT_FALSE(controls.readDevices);
    town.world->Run(0.25);
    EXPECT_TRUE(controls.readDevices);
    EXPECT_EQ(told, 3);
    EXPECT_NEAR(town.Lit(), 19, 0.01f);
    {
        const FullDisk full(1);
        ASSERT_TRUE(town.cycle->RequestMode(TimeOfDayMode::Day));
        town.world->Run(0.7);
    }
    EXPECT_EQ(told, 4) << "it counts, though it can't be kept";

    ASSERT_TRUE(town.cycle->RequestMode(TimeOfDayMode::Night));
    town.world->Run(0.1);
    town.cycle->SetEnabled(false);    // in the middle of it
    EXPECT_TRUE(controls.readDevices);
    EXPECT_EQ(town.world->Made<Preferences>()->Number(DayNightCycle::ModePreferenceKey), 0);
}
