#include "engine/audio/mixer.h"
#include "engine/data/preferences.h"
#include "engine/data/record.h"
#include "engine/platform/device.h"
#include "engine/ui/label.h"
#include "game/devices/digital_life.h"
#include "game/shell/mobile_device_quality.h"
#include "game/shell/play/mobile_game_settings.h"
#include "tests/temp_folder.h"
#include "tests/ui/fixture/screen_world.h"

using namespace KelboGame::Shell;
using namespace Engine;

namespace {

struct Phone final : KelboGame::Devices::DigitalLife {
    bool open = false;
    bool Ready() const override { return true; }
    bool PhoneOpen() const override { return open; }
    bool LaptopOpen() const override { return false; }
    bool CommerceOpen() const override { return false; }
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
        phone = world->Add<Phone>();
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
    Ref<Phone> phone;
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
    EXPECT_FALSE(s.controls->readDevices);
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
