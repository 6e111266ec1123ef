#include "engine/platform/device.h"
#include "engine/render/picture.h"
#include "game/shell/budget/mobile_frame_budget.h"
#include "tests/test_world.h"

using namespace KelboGame::Shell;
using Engine::Vec2;

namespace {

struct BudgetWorld : TestWorld {
    MobileFrameBudget& budget;
    Engine::Render::Picture& picture = Engine::Render::Picture::Of(*this);

    BudgetWorld(Vec2 screen, int tier) : TestWorld(), budget(Add<MobileFrameBudget>())
    {
        picture.Resize(int(screen.x), int(screen.y));
        budget.Configure(tier, 60);
        Frames(1 / 60., 0.5);
    }
    void Frames(double frame, double seconds)
    {
        for (double t = 0; t < seconds; t += frame) Step(frame);
    }
};

}

TEST(FrameBudget, DrawsCoarserWhileFramesComeLate)
{
    struct { const char* name; Vec2 screen; int tier; float most, next, least; } cases[] = {
        {"a weak phone", {2400, 1080}, 0, 0.5333f, 0.4833f, 0.4f},
        {"upright", {1080, 2400}, 0, 0.5333f, 0.4833f, 0.4f},
        {"a middling one", {2400, 1080}, 1, 0.5333f, 0.4833f, 0.4667f},
        {"a strong one never does", {2400, 1080}, 2, 0.5333f, 0.5333f, 0.5333f},
        {"a small screen", {1280, 720}, 0, 1, 0.95f, 0.75f}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        BudgetWorld world(c.screen, c.tier);
        EXPECT_NEAR(world.picture.Scale(), c.most, 1e-3f);
        const int revision = world.budget.Revision();
        world.Frames(0.019, 2.1);
        EXPECT_NEAR(world.picture.Scale(), c.next, 1e-3f);
        EXPECT_EQ(world.budget.Revision() > revision, c.next < c.most);
        world.Frames(0.025, 30);
        EXPECT_NEAR(world.picture.Scale(), c.least, 1e-3f);
        world.Frames(1 / 60., 24);
        EXPECT_NEAR(world.picture.Scale(), std::min(c.least + 0.025f, c.most), 1e-3f) << "finer again after a good while";
    }
}

TEST(FrameBudget, LeavesSmootherEdgesToThePlayer)
{
    BudgetWorld world({2400, 1080}, 2);
    world.picture.SetProfile({.samples = 2});
    world.Frames(0.025, 10);
    EXPECT_EQ(world.picture.Profile().samples, 2);
}

TEST(FrameBudget, NeverDrawsFinerAgainWhenMemoryWasShort)
{
    BudgetWorld world({2400, 1080}, 0);
    world.budget.ConstrainMemory();
    EXPECT_NEAR(world.picture.Scale(), 0.4f, 1e-3f);
    world.Frames(1 / 60., 60);
    world.budget.Configure(1, 60);
    EXPECT_NEAR(world.picture.Scale(), 0.4667f, 1e-3f);
}

TEST(FrameBudget, TellsWhatItHasMadeOfAPhone)
{
    EXPECT_NEAR(MobileFrameBudget::MinimumScale({2400, 1080}), 0.5333f, 1e-3f);
    BudgetWorld world({2400, 1080}, 0);
    Engine::Platform::Device::Of(world).heat = 3;
    world.Frames(1 / 60., 6);
    world.budget.Report(0.0213f, 0.12f);
    EXPECT_NE(world.log.back().find("[MobileBudget] frameMs=21.3 late=0.12 scale=0.533 size=2400x1080 trafficLimit=0 "
                                    "requestedFPS=60 effectiveFPS=30 thermal=3 allocatedMiB="),
              std::string::npos)
        << world.log.back();
}

TEST(FrameBudget, HalvesThePaceOfAHotPhone)
{
    BudgetWorld world({2400, 1080}, 2);
    int& heat = Engine::Platform::Device::Of(world).heat;
    struct { const char* name; int heat; double seconds; int rate; } steps[] = {
        {"warm", 2, 6, 60},       {"severe", 3, 6, 30},     {"cooler, not cool", 2, 40, 30},
        {"cool for a moment", 1, 20, 30}, {"warm again", 2, 6, 30}, {"cool", 0, 28, 30},
        {"for half a minute", 0, 12, 60}, {"nobody knows", -1, 6, 60}};
    for (const auto& s : steps) {
        heat = s.heat;
        world.Frames(1 / 30., s.seconds);
        EXPECT_EQ(world.clock.targetRate, s.rate) << s.name;
    }
}
