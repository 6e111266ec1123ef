#include "engine/audio/mixer.h"
#include "engine/data/preferences.h"
#include "engine/data/record.h"
#include "engine/platform/device.h"
#include "engine/render/grading.h"
#include "engine/render/picture.h"
#include "engine/ui/label.h"
#include "game/base/advertisements.h"
#include "game/base/mobile_device_quality.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/members/family_npc.h"
#include "game/family/speech/family_dialogue_voice.h"
#include "game/shell/settings/mobile_game_settings.h"
#include "game/town/city_showroom_lighting.h"
#include "tests/shell/test_phone.h"
#include "tests/temp_folder.h"
#include "tests/ui/fixture/screen_world.h"

using namespace KelboGame;
using namespace KelboGame::Shell;
using namespace Engine;

namespace {

struct Advertisements final : KelboGame::Ads::Advertisements {
    bool busy = false, law = false;
    int prepared = 0, asked = 0;
    bool Supported() const override { return true; }
    bool Busy() const override { return busy; }
    void Watch(Reward) override {}
    void Offer(Reward) override {}
    void PrepareAtStartup() override { prepared++; }
    bool PrivacyOptionsRequired() const override { return law; }
    void ShowPrivacyOptions() override { asked++; }
};
struct Pauses final : KelboGame::Ads::BetweenParts {
    int told = 0;
    void AfterSettingsApplied() override { told++; }
};

/// A player who has the settings before him.
struct SettingsWorld {
    explicit SettingsWorld(int memoryMb = 8192, Vec2 size = {1280, 720})
    {
        Platform::Device::given = {.phone = true, .memoryMb = memoryMb, .cores = 8, .gpu = "Adreno (TM) 640", .appVersion = ""};
        MobileDeviceQuality::Reset();
        world.emplace(size);
        world->Use<Preferences>(folder / "store");
        controls = world->Add<KelboGame::Character::PlayerControls>();
        phone = world->Add<TestPhone>();
        ads = world->Add<Advertisements>();
        Object& place = world->Create("Settings");
        settings = place.Add<MobileGameSettings>();
        settings->player = controls;
        world->Next();
    }
    ~SettingsWorld()
    {
        world.reset();
        Platform::Device::given = {};
        MobileDeviceQuality::Reset();
    }
    Ui::Box& Box(const std::string& name)
    {
        Object* found = nullptr;
        for (Ui::Box* box : world->All<Ui::Box>())
            if (box->object.name == name && box->object.InPlay()) found = &box->object;
        if (!found) throw std::runtime_error("nothing on the screen is called " + name);
        return *found->Get<Ui::Box>();
    }
    void Tap(const std::string& name) { world->Tap(Box(name)), world->Run(0.3); }
    std::string Saved() { return world->Use<Preferences>(folder / "store").Text(MobilePreferences::Key); }

    TempFolder folder;
    std::optional<ScreenWorld> world;
    Ref<KelboGame::Character::PlayerControls> controls;
    Ref<TestPhone> phone;
    Ref<Advertisements> ads;
    Ref<MobileGameSettings> settings;
};

}

TEST(Settings, HoldTheGameWhileTheyAreOpen)
{
    SettingsWorld s;
    s.world->Type(Key::Escape);
    EXPECT_TRUE(MobileGameSettings::IsOpen);
    EXPECT_EQ(s.world->clock.scale, 0);
    EXPECT_TRUE(Audio::Mixer::Of(*s.world).paused);
    EXPECT_FALSE(s.settings->GameControlsEnabled());
    s.world->Type(Key::Escape);
    EXPECT_FALSE(MobileGameSettings::IsOpen);
    EXPECT_EQ(s.world->clock.scale, 1);
    EXPECT_FALSE(Audio::Mixer::Of(*s.world).paused);
    EXPECT_TRUE(s.controls->readDevices);

    s.phone->open = true;
    EXPECT_FALSE(s.settings->Open());
    s.phone->open = false;
    s.world->Next();
    s.Tap("Game settings");
    EXPECT_TRUE(MobileGameSettings::IsOpen);
    s.settings->SetEnabled(false);    // whoever removes them gives the game back
    EXPECT_EQ(s.world->clock.scale, 1);
    EXPECT_TRUE(s.controls->readDevices);
}

TEST(Settings, CountWhenTheyAreClosed)
{
    SettingsWorld s;
    const std::string before = s.Saved();
    s.settings->Open();
    s.Tap("Invert vertical look");
    s.Tap("Invert vertical look");
    s.Tap("Resume");    // by now it says "Apply"
    EXPECT_EQ(s.Saved(), before) << "back and forth is no change";

    s.settings->Open();
    s.Tap("Display");
    s.Tap("60 FPS");
    EXPECT_EQ(s.world->clock.targetRate, MobileDeviceQuality::RecommendedFrameRate(MobileDeviceQuality::Recommended()));
    s.Tap("Audio");
    s.Tap("Master volume slider");    // its middle
    s.settings->Close();
    EXPECT_EQ(s.world->clock.targetRate, 60);
    EXPECT_NEAR(Audio::Mixer::Of(*s.world).volume, 0.5f, 0.01f);
    MobilePreferences::Values saved;
    ASSERT_TRUE(Read(s.Saved(), saved));
    EXPECT_EQ(saved.frameRate, 60);
}

TEST(Settings, WarnOnWeakPhones)
{
    SettingsWorld s(3000);
    s.settings->Open();
    s.Tap("Display");
    s.Tap("Low");
    EXPECT_THROW(s.Box("Performance warning"), std::runtime_error);
    s.Tap("High");
    s.Box("Performance warning");
    s.world->Type(Key::Escape);
    EXPECT_THROW(s.Box("Performance warning"), std::runtime_error);
    EXPECT_TRUE(MobileGameSettings::IsOpen);
    s.Tap("60 FPS");
    s.Tap("Set Best Settings for You");
    EXPECT_TRUE(MobileGameSettings::IsOpen);
    const MobilePreferences::Values& now = MobilePreferences::Current();
    EXPECT_TRUE(now.autoGraphics && now.frameRate == 30 && !now.msaa2x);
}

TEST(Settings, MarkTheirButtonsForKeysAndNeverForFingers)
{
    for (const bool keys : {false, true}) {
        SCOPED_TRACE(keys);
        SettingsWorld s(3000);
        const auto marked = [&](const char* name) {
            const auto* rim = s.Box(name).object.Above<Ui::Button>()->target->object.Get<Ui::Outline>();
            return rim && rim->colour->a > 0;
        };
        s.settings->Open();
        s.Tap("Display");
        if (keys) s.world->Type(Key::Down);
        s.Tap("Balanced");
        EXPECT_EQ(marked("Keep selected settings"), keys);
        s.Tap("Keep selected settings");
        EXPECT_EQ(marked("Display"), keys);
    }
}

TEST(Settings, LeaveRoomForAds)
{
    SettingsWorld s;
    auto& pauses = s.world->Add<Pauses>();
    s.world->Run(0.9);
    EXPECT_EQ(s.ads->prepared, 0) << "first he sees the game";
    s.world->Run(0.3);
    EXPECT_EQ(s.ads->prepared, 1);

    s.ads->busy = true;
    EXPECT_FALSE(s.settings->Open());
    s.ads->busy = false;
    ASSERT_TRUE(s.settings->Open());
    s.world->Run(0.3);
    EXPECT_THROW(s.Box("Ad privacy"), std::runtime_error);
    s.ads->law = true;
    s.world->Run(0.3);
    s.Tap("Ad privacy");
    EXPECT_EQ(s.ads->asked, 1);

    s.Tap("Invert vertical look");
    s.Tap("Close settings");    // applies it, but isn't the button that says so
    EXPECT_EQ(pauses.told, 0);
    s.settings->Open();
    for (int i = 0; i < 2; i++) s.Tap("Invert vertical look");
    s.Tap("Resume");            // nothing has changed
    EXPECT_EQ(pauses.told, 0);
    s.settings->Open();
    s.Tap("Invert vertical look");
    s.Tap("Resume");
    EXPECT_EQ(pauses.told, 1);
}

TEST(Settings, FitNarrowScreens)
{
    SettingsWorld s(8192, {700, 500});
    s.settings->Open();
    s.world->Run(1);
    Ui::Box& panel = s.Box("Settings panel");
    const Vec2 size = panel.Corners()[2] - panel.Corners()[0];
    EXPECT_LE(size.x, 700);
    EXPECT_LE(size.y, 500);
    EXPECT_NEAR(size.x / size.y, 760.f / 526, 0.01f);
}

TEST(Settings, ShadowsSuitTheTierAndThePlace)
{
    SettingsWorld s;
    s.world->Add<KelboGame::Family::FamilyLife>().permittedArea = {{}, One * 10};
    auto& showroom = s.world->Add<KelboGame::Town::CityShowroomLighting>();
    showroom.interior = {{}, One * 10};
    showroom.object.SetPosition({60, 0, 0});
    const auto& now = Render::Picture::Of(*s.world).Profile();
    enum { House = 0, Outdoors = 20, Showroom = 60 };
    struct {
        const char* name;
        int graphics, place;
        float distance;
        int cascades, map;
        float strength;
    } cases[] = {{"low, outdoors", 0, Outdoors, 8, 1, 512, 1},
                 {"low, showroom", 0, Showroom, 28, 1, 512, 1},
                 {"low, house", 0, House, 32, 1, 1024, 0.65f},
                 {"balanced, house", 1, House, 32, 2, 1024, 0.65f},
                 {"balanced, showroom", 1, Showroom, 28, 1, 1024, 1},
                 {"balanced, outdoors", 1, Outdoors, 24, 1, 1024, 1},
                 {"high, outdoors", 2, Outdoors, 40, 2, 2048, 1},
                 {"high, house", 2, House, 40, 2, 2048, 0.65f}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        auto& wanted = MobilePreferences::Current();
        wanted.graphics = c.graphics, wanted.autoGraphics = false;
        s.settings->Apply();
        s.controls->object.SetPosition({float(c.place), 0, 0});
        s.world->Run(0.25);
        EXPECT_EQ(now.shadowDistance, c.distance);
        EXPECT_EQ(now.cascades, c.cascades);
        EXPECT_EQ(now.shadowMap, c.map);
        EXPECT_EQ(now.shadowStrength, c.strength);
    }
}

TEST(Settings, PutBackWhatTheyFoundInTheRendering)
{
    SettingsWorld s;
    Destroy(Ref<Object>(s.settings->object));
    s.world->Next();
    Render::Picture& picture = Render::Picture::Of(*s.world);
    Render::RenderProfile before = picture.Profile();
    before.shadowDistance = 77;
    picture.SetProfile(before);
    picture.globals.Clear();
    auto& room = s.world->Add<Render::Grading>();
    room.exposure = 0.5f;
    MobilePreferences::Current().brightness = -0.35f;

    const Restore told(Log::development, true);
    Object& again = s.world->Create("Settings");
    again.Add<MobileGameSettings>().player = s.controls;
    s.world->Next();
    for (const char* line : {"[MobileRenderer] Forward fallback api=OpenGL", "[MobileAntiAliasing] msaa=2 fxaa=off",
                             "[MobileViewDistance] quality=1 far=120 fogStart=48 fogEnd=120"})
        EXPECT_TRUE(std::ranges::any_of(s.world->log, [&](auto& l) { return l.find(line) != l.npos; })) << line;
    EXPECT_NE(picture.Profile(), before);
    EXPECT_TRUE(picture.globals.Get(MobileGameSettings::SurfaceBudget));
    EXPECT_NEAR(room.exposure.value, 0.15f, 1e-6f);
    Destroy(Ref<Object>(again));
    s.world->Next();
    EXPECT_EQ(picture.Profile(), before);
    EXPECT_FALSE(picture.globals.Get(MobileGameSettings::SurfaceBudget));
    EXPECT_EQ(room.exposure.value, 0.5f);
    EXPECT_EQ(Render::Grading::At(*s.world, {}).warmth, 0);
}
