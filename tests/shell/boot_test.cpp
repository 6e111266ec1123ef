#include "engine/audio/mixer.h"
#include "engine/data/preferences.h"
#include "engine/platform/device.h"
#include "engine/render/picture.h"
#include "game/shell/boot/mobile_boot.h"
#include "game/base/mobile_play_update.h"
#include "game/shell/boot/mobile_startup_gate.h"
#include "game/base/preparing.h"
#include "tests/temp_folder.h"
#include "tests/ui/fixture/screen_world.h"

using namespace Engine;
using namespace KelboGame;
using namespace KelboGame::Shell;

namespace {

/// Somebody whom the loading screen waits for.
struct Household final : Component, Preparing {
    double at = 1;    // seconds
    bool Ready() const override { return Clock().Unscaled() >= at; }
};

/// The scene that is played: a camera and a household.
struct Town final : SceneSource {
    bool there = true, whole = true;

    std::string PathOf(const std::string& name) const override { return there ? "scenes/" + name : ""; }
    Build Read(const std::string&, std::atomic<float>&) const override
    {
        return [this](Scene& scene) {
            if (!whole) throw std::runtime_error("half a town");
            scene.Create("Camera").Add<Render::Camera>();
            scene.Create("Household").Add<Household>();
        };
    }
};

struct BootWorld : ScreenWorld {
    explicit BootWorld(std::shared_ptr<const SceneSource> town) : ScreenWorld({1280, 720}, std::move(town))
    {
        Create("Boot").Add<MobileBoot>();
    }
    std::string Status() { return Find("Loading city")->Get<Ui::Label>()->text; }
};

}

TEST(MobileBoot, StaysUntilEverybodyIsReady)
{
    BootWorld world(std::make_shared<Town>());
    std::string told, last;
    float rail = 0;
    double came = 0;
    world.Run(12, [&](double t) {
        Object* boot = world.Find("Boot");
        EXPECT_EQ(Loading, bool(boot)) << t;
        EXPECT_EQ(Audio::Mixer::Of(world).paused, bool(boot)) << t;
        if (!boot) {
            if (!came) came = t;
            return;
        }
        if (t == 0) return;
        const float now = world.Find("Loading progress")->Get<Ui::Box>()->anchorHigh->x;
        EXPECT_GE(now, rail);
        rail = now;
        const bool waits = world.Status() == "Preparing graphics", shows = world.Status() == "Ready";
        if (waits || shows) {
            EXPECT_EQ(Render::Picture::Of(world).hurries, waits) << "else he sees bare rooms";
        }
        if (world.Status() != last) told += (last = world.Status()) + ", ";
    });
    EXPECT_EQ(told, "Loading city, Preparing city, Preparing nearby views, Preparing graphics, Ready, ");
    EXPECT_EQ(rail, 1);
    EXPECT_NEAR(came, 1 + 2 + 0.4, 0.4);    // the household, a steady window, the fade
    EXPECT_EQ(world.Find("Camera")->Rotation(), Quat());
    const double parts = MobileBoot::UpdateCheckSeconds + MobileBoot::SceneLoadSeconds + MobileBoot::CityReadySeconds +
                         MobileBoot::GraphicsSeconds + MobileBoot::SettleSeconds;
    EXPECT_NEAR(parts, came - 0.4, 0.2) << "all of its time is accounted for";
    EXPECT_NEAR(MobileBoot::CityReadySeconds, 1, 0.2);
    EXPECT_NEAR(MobileBoot::FamilyReadySeconds, 0, 0.1) << "there is none";
}

TEST(MobileBoot, SaysWhenTheTownIsMissing)
{
    for (const bool there : {false, true}) {
        SCOPED_TRACE(there);
        auto town = std::make_shared<Town>();
        town->there = there;
        town->whole = false;
        BootWorld world(town);
        world.Run(3);
        EXPECT_EQ(world.Status(), "City data missing. Please reinstall this build.");
        EXPECT_TRUE(Loading);
    }
}

TEST(MobileBoot, StartsPhonesAsTheirMemoryAllows)
{
    struct { const char* name; Platform::Facts device; int rate, halvings; } cases[] = {
        {"desktop", {.memoryMb = 3000, .cores = 8}, 60, 0},
        {"small phone", {.phone = true, .memoryMb = 3000, .cores = 8}, 30, 2},
        {"usual phone", {.phone = true, .memoryMb = 8192, .cores = 8}, 30, 1},
        {"strong phone", {.phone = true, .memoryMb = 12288, .cores = 8, .gpu = "Adreno (TM) 740"}, 60, 1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Platform::Device::given = c.device;
        BootWorld world(std::make_shared<Town>());
        world.Run(0.3);
        EXPECT_EQ(world.clock.targetRate, c.rate);
        EXPECT_EQ(Render::Picture::Of(world).Profile().textureLimit, c.halvings);
        Platform::Device::given = {};
    }
}

TEST(MobileBoot, DoesNotWaitForWhoIsSwitchedOff)
{
    BootWorld world(std::make_shared<Town>());
    world.Run(0.2);
    auto& household = *world.First<Household>();
    household.at = 1e9;
    world.Run(4);
    EXPECT_EQ(world.Status(), "Preparing city");
    household.SetEnabled(false);
    world.Run(4);
    EXPECT_FALSE(Loading);
}

namespace {

/// A phone that starts the game, with what it has been told before.
struct PhoneStart {
    PhoneStart(const Platform::Facts& phone, int remembered)
    {
        Platform::Device::given = phone;
        world.emplace(std::make_shared<Town>());
        world->Use<Preferences>(folder / "store").Set(MobilePlayUpdate::RequiredVersionKey, remembered);
    }
    ~PhoneStart() { world.reset(), Platform::Device::given = {}; }

    TempFolder folder;
    std::optional<BootWorld> world;
};

}

TEST(MobileBoot, HoldsBackOldVersions)
{
    using Store = Platform::Facts::Store;
    struct { const char* name; int installed, remembered, newest; Store store; const char* app; bool held; int kept; } cases[] = {
        {"remembered, store silent", 100, 120, 0, Store::Silent, MobilePlayUpdate::ProductionPackage, true, 120},
        {"remembered, store fails", 100, 120, 0, Store::Fails, MobilePlayUpdate::ProductionPackage, true, 120},
        {"remembered, store knows none", 100, 120, 0, Store::Answers, MobilePlayUpdate::ProductionPackage, true, 120},
        {"the store has a newer one", 100, 0, 130, Store::Answers, MobilePlayUpdate::ProductionPackage, true, 130},
        {"up to date", 120, 120, 120, Store::Answers, MobilePlayUpdate::ProductionPackage, false, 120},
        {"unreadable version", 0, 120, 130, Store::Answers, MobilePlayUpdate::ProductionPackage, false, 120},
        {"another edition", 100, 120, 130, Store::Answers, "com.kelbo.trial", false, 120}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        PhoneStart start({.phone = true, .android = true, .appId = c.app, .installedVersion = c.installed,
                          .newestVersion = c.newest, .store = c.store}, c.remembered);
        start.world->Run(9);
        EXPECT_EQ(bool(start.world->Find("NEW VERSION AVAILABLE")), c.held);
        EXPECT_EQ(bool(start.world->Find("Household")), !c.held);
        EXPECT_EQ(start.world->Made<Preferences>()->Number(MobilePlayUpdate::RequiredVersionKey), c.kept);
    }
}

TEST(MobileBoot, AsksAgainWhenThePlayerComesBack)
{
    PhoneStart start({.phone = true, .android = true, .installedVersion = 100, .newestVersion = 120}, 0);
    BootWorld& world = *start.world;
    world.Run(1);
    EXPECT_EQ(world.Status(), "Update required");
    world.Tap(*world.Find("Update now")->Get<Ui::Box>());
    EXPECT_NE(world.log.back().find("market://details?id=com.kelbo.radizadav.game"), std::string::npos);

    const auto comeBack = [&] { world.Focus(false), world.Run(1), world.Focus(true), world.Run(0.1); };
    comeBack();
    EXPECT_EQ(world.Status(), "Checking for updates…");
    EXPECT_TRUE(world.Find("Required update"));
    world.Run(1);
    EXPECT_EQ(world.Status(), "Update required");

    Platform::Device::Of(world).installedVersion = 120;
    comeBack();
    world.Run(1);
    EXPECT_FALSE(world.Find("Required update"));
    EXPECT_TRUE(world.Find("Household"));
}

TEST(MobileBoot, GoesOnWithThePictureThatTheGameAppearedWith)
{
    for (const int view : {3, 0}) {
        LoadingViews::ReadFirst(view);
        BootWorld world(std::make_shared<Town>());
        world.Run(0.1);
        EXPECT_TRUE(world.Find("Game scenery")->Get<Ui::TextureView>()->texture());
        const auto labels = world.All<Ui::Label>();
        EXPECT_TRUE(std::ranges::any_of(labels, [&](auto* l) { return l->text() == LoadingViews::Chapter(view); }));
    }
}

TEST(MobileBoot, BlendsFromPictureToPicture)
{
    auto town = std::make_shared<Town>();
    town->there = false;
    BootWorld world(town);
    const auto view = [&](const char* name) { return world.Find(name)->Get<Ui::TextureView>(); };
    world.Run(4.9);
    const TextureRef first = view("Game scenery")->texture;
    const TextureRef second = view("Next location")->texture;
    ASSERT_TRUE(first && second);
    EXPECT_EQ(view("Next location")->colour->a, 0);
    world.Run(0.6);
    EXPECT_NEAR(view("Next location")->colour->a, 0.5f, 0.05f);
    const float before = view("Next location")->part->low.x;
    world.Run(0.6);
    EXPECT_EQ(view("Game scenery")->texture(), second);
    EXPECT_EQ(view("Next location")->colour->a, 0);
    EXPECT_NEAR(view("Game scenery")->part->low.x, before, 0.01f);    // it moves on where it was
}

TEST(MobileStartupGate, OpensWhenFramesComeEvenly)
{
    struct { const char* name; float delta; bool uploading; double opens; bool expired; } cases[] = {
        {"steady", 1 / 60.f, false, 2, false},
        {"a stutter now and then", 1 / 40.f, false, 8, true},
        {"textures always on their way", 1 / 60.f, true, 8, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        MobileStartupGate gate;
        double t = 0;
        while (t < 20 && !gate.Observe(c.delta, 60, true, c.uploading, true, 0)) t += c.delta;
        EXPECT_NEAR(t, c.opens, 0.1);
        EXPECT_EQ(gate.WarmupExpired(), c.expired);
    }
}

TEST(MobileBoot, TakesOneSpeakerAFrameBeforeTheSceneOpens)
{
    const TempFolder files;
    const Restore made(Assets::made, files / "");
    const std::vector<std::string> speakers{"one", "two", "three"};
    for (const std::string& speaker : speakers)
        Files::Replace(files / ("voices/" + speaker + ".json"), R"({"actorId": ")" + speaker + R"(", "sourceNotes": "", "lines": []})");
    BootWorld world(std::make_shared<Town>());
    world.First<MobileBoot>()->voices = speakers;
    const auto& known = Shelf<Family::FamilyVoiceBank>::Of().known;
    std::size_t taken = 0;
    for (int frame = 0; frame < 1000 && !world.First<Household>(); frame++) {
        world.Step(1 / 60.);
        EXPECT_LE(known.size(), taken + 1);
        taken = known.size();
    }
    EXPECT_EQ(taken, speakers.size());
}

TEST(MobileStartupGate, StartsAnewWhenSomethingChanges)
{
    MobileStartupGate gate;
    const auto observe = [&](double seconds, bool focused, int revision, bool initialized = true) {
        bool opened = false;
        for (double t = 0; t < seconds; t += 1 / 60.)
            opened |= gate.Observe(1 / 60.f, 60, initialized, false, focused, revision);
        return opened;
    };
    EXPECT_FALSE(observe(1.9, true, 0));
    EXPECT_FALSE(observe(5, false, 0));    // without focus time stands still
    EXPECT_NEAR(gate.WarmupSeconds(), 1.9f, 0.05f);
    EXPECT_FALSE(observe(1.9, true, 0));
    EXPECT_FALSE(observe(1.9, true, 1));
    EXPECT_FALSE(observe(0.1, true, 1, false));
    EXPECT_EQ(gate.WarmupSeconds(), 0);
    EXPECT_TRUE(observe(2.1, true, 1));
}
