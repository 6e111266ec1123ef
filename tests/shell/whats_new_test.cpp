#include "engine/audio/mixer.h"
#include "engine/data/preferences.h"
#include "engine/platform/device.h"
#include "engine/ui/label.h"
#include "game/base/loading.h"
#include "game/shell/settings/mobile_whats_new.h"
#include "tests/shell/test_phone.h"
#include "tests/temp_folder.h"
#include "tests/ui/fixture/screen_world.h"

using namespace KelboGame;
using namespace KelboGame::Shell;
using namespace Engine;

namespace {

/// A player who has just started version 12.
struct Reader {
    explicit Reader(const std::string& seen = "11", Vec2 size = {1280, 720})
    {
        Platform::Device::given = {.appVersion = "12"};
        world.emplace(size);
        world->Use<Preferences>(folder / "store").Set(MobileWhatsNew::SeenVersionKey, seen);
        controls = world->Add<KelboGame::Character::PlayerControls>();
        phone = world->Add<TestPhone>();
        news = world->Add<MobileWhatsNew>();
        news->Initialize(controls, nullptr);
    }
    ~Reader() { world.reset(), Platform::Device::given = {}; }

    bool Reads(const std::string& text)
    {
        const auto labels = world->All<Ui::Label>();
        return std::ranges::any_of(labels, [&](const Ui::Label* label) { return label->text() == text; });
    }
    void Tap(const std::string& name) { world->Tap(*world->Find(name)->Get<Ui::Box>()), world->Run(0.3); }
    std::string Seen() { return world->Made<Preferences>()->Text(MobileWhatsNew::SeenVersionKey); }

    const Restore<bool> picturesCome{Jobs::atOnce, true};
    TempFolder folder;
    std::optional<ScreenWorld> world;
    Ref<KelboGame::Character::PlayerControls> controls;
    Ref<TestPhone> phone;
    Ref<MobileWhatsNew> news;
};

}

TEST(WhatsNew, WaitsUntilThePlayerIsFree)
{
    Reader r;
    const struct { const char* name; bool& busy; bool when; } cases[] = {
        {"the game loads", Loading, true}, {"a screen has the player", r.controls->readDevices, false},
        {"he looks at his phone", r.phone->open, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const Restore busy(c.busy, c.when);
        r.world->Run(1);
        EXPECT_FALSE(MobileWhatsNew::IsOpen);
    }
    r.world->Run(0.3);
    EXPECT_TRUE(MobileWhatsNew::IsOpen);
}

TEST(WhatsNew, HoldsTheGameAndComesOnce)
{
    Reader r;
    r.controls->AllowLockedCameraLook = true;
    r.world->clock.scale = 0.5f;
    r.world->Run(1);
    EXPECT_EQ(r.world->clock.scale, 0);
    EXPECT_TRUE(Audio::Mixer::Of(*r.world).paused);
    EXPECT_FALSE(r.controls->readDevices);
    for (const char* tag : {"CODEWREN APP", "VELORA MOTORS", "EXHAUST POP", "CAR AND BIKE SHOPPING", "IN-GAME VIDEOS"}) {
        EXPECT_TRUE(r.Reads(tag)) << tag;
        EXPECT_EQ(r.Seen(), "11");
        r.Tap("Next");
    }
    EXPECT_FALSE(MobileWhatsNew::IsOpen);
    EXPECT_EQ(r.Seen(), "12");
    EXPECT_EQ(r.world->clock.scale, 0.5f);
    EXPECT_FALSE(Audio::Mixer::Of(*r.world).paused);
    EXPECT_TRUE(r.controls->readDevices && r.controls->AllowLockedCameraLook);
    r.world->Run(1);
    EXPECT_FALSE(MobileWhatsNew::IsOpen);

    Reader again("12");
    again.world->Run(1);
    EXPECT_FALSE(MobileWhatsNew::IsOpen);
}

TEST(WhatsNew, GoesBackAndIsSkipped)
{
    Reader r;
    r.world->Run(1);
    r.world->Type(Key::Enter);
    r.world->Run(0.3);
    EXPECT_TRUE(r.Reads("02  /  05"));
    r.world->Type(Key::PadEast);
    r.world->Run(0.3);
    EXPECT_TRUE(r.Reads("01  /  05"));
    r.world->Type(Key::Escape);
    EXPECT_FALSE(MobileWhatsNew::IsOpen);
    EXPECT_EQ(r.Seen(), "12");

    Reader gone;    // whoever switches it off gives the game back, and it comes again next time
    gone.world->Run(1);
    gone.news->SetEnabled(false);
    EXPECT_EQ(gone.world->clock.scale, 1);
    EXPECT_EQ(gone.Seen(), "11");
}

TEST(WhatsNew, FitsSmallScreens)
{
    for (const Vec2 size : {Vec2{640, 360}, Vec2{1024, 768}, Vec2{2400, 1080}}) {
        Reader r("11", size);
        r.world->Run(1);
        const auto corners = r.world->Find("Update card")->Get<Ui::Box>()->Corners();
        EXPECT_GT(corners[0].x, 0);
        EXPECT_GT(corners[0].y, 0);
        EXPECT_LT(corners[2].x, size.x);
        EXPECT_LT(corners[2].y, size.y);
    }
}
