#include "engine/data/preferences.h"
#include "engine/data/record.h"
#include "engine/platform/device.h"
#include "game/base/mobile_device_quality.h"
#include "game/base/mobile_preferences.h"
#include "game/shell/budget/mobile_memory_policy.h"
#include "tests/temp_folder.h"
#include "tests/test_world.h"

using namespace KelboGame;
using Engine::Platform::Device, Engine::Platform::Facts;

namespace {

/// A run of the game on some phone.
struct Launch : TestWorld {
    Engine::Preferences& store;

    Launch(const std::string& folder, const Facts& device) : TestWorld(), store(Use<Engine::Preferences>(folder))
    {
        Device::given = device;
    }
    ~Launch() { Device::given = {}; }
};

Facts Phone(int memoryMb, const char* gpu)
{
    Facts facts;
    facts.phone = facts.android = true;
    facts.memoryMb = memoryMb;
    facts.cores = 8;
    facts.gpu = gpu;
    return facts;
}

const Facts Weak = Phone(4096, "Adreno (TM) 610"), Middle = Phone(8192, ""), Strong = Phone(12288, "Adreno (TM) 740");

}

TEST(MobileDeviceQuality, SortsDevicesIntoTiers)
{
    struct { const char* name; int memoryMb, cores; const char* gpu; bool phone; int tier; } cases[] = {
        {"a desktop, whatever it has", 2048, 2, "", false, 1},
        {"the largest of its class", 6656, 8, "Adreno (TM) 740", true, 0},
        {"one megabyte more", 6657, 8, "", true, 1},
        {"weak graphics", 8192, 8, "Mali-G57 MC2", true, 0},
        {"strong graphics", 12288, 8, "Adreno (TM) 740", true, 2},
        {"too few cores for them", 12288, 5, "Adreno (TM) 740", true, 0},
        {"neither weak nor strong", 12288, 8, "Adreno (TM) 660", true, 1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(MobileDeviceQuality::Classify(c.memoryMb, c.cores, c.gpu, c.phone), c.tier);
    }
}

TEST(MobileDeviceQuality, KnowsTheMostBasicPhones)
{
    struct { int memoryMb; const char* gpu; bool android, basic; } cases[] = {
        {4096, "Adreno (TM) 610", true, true}, {3072, "Adreno (TM) 610", true, false},
        {8192, "Mali-G57 MC2", true, false}, {4096, "Mali-G57 MC5", true, false}, {4096, "Adreno (TM) 610", false, false}};
    for (const auto& c : cases)
        EXPECT_EQ(MobileDeviceQuality::UseBasicHardwareProfile(c.memoryMb, c.gpu, c.android), c.basic) << c.gpu;
}

TEST(MobileDeviceQuality, LimitsWhatIsKeptAndNothingThatIsChosen)
{
    using KelboGame::Shell::MobileMemoryPolicy;
    struct { int memoryMb; bool phone; int graphics; bool entry; int chunks; } cases[] = {
        {0, true, 1, false, 2}, {6144, true, 0, false, 2}, {6145, true, 1, false, 2}, {4096, false, 1, false, 2},
        {6657, true, 1, false, 8}, {8192, true, 1, true, 2}};
    for (const auto& c : cases) {
        EXPECT_EQ(MobilePreferences::DefaultGraphics(c.memoryMb, c.phone), c.graphics) << c.memoryMb;
        EXPECT_EQ(MobileMemoryPolicy::ShaderChunkLimit(c.memoryMb, c.entry), c.chunks) << c.memoryMb;
    }
    for (const int tier : {0, 1, 2}) {
        EXPECT_EQ(MobileDeviceQuality::GraphicsLimit(tier, true), 2);
        EXPECT_EQ(MobileDeviceQuality::FrameRateLimit(tier, true), 60);
    }
}

TEST(MobilePreferences, StartAsTheDeviceNeedsThem)
{
    struct { const char* name; const Facts& device; int graphics, frameRate; bool smooth; } cases[] = {
        {"weak", Weak, 0, 30, false}, {"middle", Middle, 1, 30, true}, {"strong", Strong, 2, 60, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const TempFolder folder;
        Launch run(folder / "", c.device);
        const auto& values = MobilePreferences::Current();
        EXPECT_EQ(MobilePreferences::EffectiveGraphics(), c.graphics);
        EXPECT_EQ(values.frameRate, c.frameRate);
        EXPECT_EQ(values.msaa2x, c.smooth);
        EXPECT_EQ(values.look, 1.15f);
        EXPECT_EQ(run.store.Text(MobilePreferences::Key), "");    // nothing is written before something changes
    }
}

TEST(MobilePreferences, RepairWhatWasStored)
{
    struct { const char* name; const char* stored; const Facts& device; const char* read; bool rewritten; } cases[] = {
        {"beyond all limits", R"({"look":3,"cameraDistance":0.5,"graphics":7,"frameRate":45,"displayVersion":1})", Middle,
         R"({"look":2.5,"drivingLook":1.1,"cameraDistance":0.8,"volume":1,"brightness":0,"invertY":false,"autoFollow":true,)"
         R"("autoGraphics":false,"graphics":2,"frameRate":30,"msaa2x":false,"displayVersion":1})", false},
        {"no number at all", R"({"look":1e999,"brightness":-1e999,"graphics":-1,"frameRate":60,"displayVersion":1})", Middle,
         R"({"look":1.15,"drivingLook":1.1,"cameraDistance":1,"volume":1,"brightness":0,"invertY":false,"autoFollow":true,)"
         R"("autoGraphics":false,"graphics":0,"frameRate":60,"msaa2x":false,"displayVersion":1})", false},
        {"old, on a weak phone", R"({"look":2,"graphics":2,"frameRate":60})", Weak,
         R"({"look":2,"drivingLook":1.1,"cameraDistance":1,"volume":1,"brightness":0,"invertY":false,"autoFollow":true,)"
         R"("autoGraphics":true,"graphics":0,"frameRate":30,"msaa2x":false,"displayVersion":1})", true},
        {"old, on a strong one", R"({"graphics":1,"frameRate":30})", Strong,
         R"({"look":1.15,"drivingLook":1.1,"cameraDistance":1,"volume":1,"brightness":0,"invertY":false,"autoFollow":true,)"
         R"("autoGraphics":false,"graphics":1,"frameRate":30,"msaa2x":true,"displayVersion":1})", true},
        {"unreadable", "{\"look\":", Strong,
         R"({"look":1.15,"drivingLook":1.1,"cameraDistance":1,"volume":1,"brightness":0,"invertY":false,"autoFollow":true,)"
         R"("autoGraphics":true,"graphics":2,"frameRate":60,"msaa2x":true,"displayVersion":1})", false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const TempFolder folder;
        Launch run(folder / "", c.device);
        run.store.Set(MobilePreferences::Key, c.stored);
        EXPECT_EQ(Engine::Write(MobilePreferences::Current()), c.read);
        EXPECT_EQ(run.store.Text(MobilePreferences::Key), c.rewritten ? c.read : c.stored);
    }
}

TEST(MobilePreferences, AreTheDevicesOwnWhenTheirFileCantBeRead)
{
    const TempFolder folder;
    const std::string file = folder / "KelboGame%2eMobileSettings%2ev1.entry";
    std::filesystem::create_directories(file);    // reading a folder fails
    Launch run(folder / "", Strong);
    EXPECT_EQ(MobilePreferences::Current().frameRate, 60);
    MobilePreferences::Current().volume = 0.25f;
    MobilePreferences::Save();
    EXPECT_EQ(MobilePreferences::Current().volume, 0.25f) << "until the game ends";
    EXPECT_TRUE(std::filesystem::is_directory(file));
}

TEST(MobilePreferences, AreThereInTheNextRun)
{
    const TempFolder folder;
    {
        Launch run(folder / "", Strong);
        MobilePreferences::Current().volume = 0.25f;
        MobilePreferences::Current().look = 9;
        MobilePreferences::Save();
    }
    Launch run(folder / "", Strong);
    EXPECT_EQ(MobilePreferences::Current().volume, 0.25f);
    EXPECT_EQ(MobilePreferences::Current().look, 2.5f);
    MobilePreferences::UseRecommendedDisplay();
    EXPECT_FALSE(MobilePreferences::Current().msaa2x);
    EXPECT_EQ(MobilePreferences::Current().volume, 0.25f);
    MobilePreferences::Defaults();
    EXPECT_EQ(MobilePreferences::Current().volume, 1);
}
