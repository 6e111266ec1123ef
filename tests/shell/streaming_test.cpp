#include "engine/platform/device.h"
#include "game/base/mobile_device_quality.h"
#include "game/base/loading.h"
#include "game/shell/streaming/arrival.h"
#include "game/shell/streaming/world_stream_controller.h"
#include "tests/test_house.h"

using namespace Engine;
using KelboGame::Streaming::WorldStreamController;

namespace {

struct Cells final : SceneSource {
    std::string PathOf(const std::string& name) const override { return name.starts_with("Lost") ? "" : name; }
    Build Read(const std::string& path, std::atomic<float>&) const override
    {
        return [path](Scene& scene) {
            if (path == "Ruin") throw std::runtime_error("half a cell");
            scene.Create(path);
        };
    }
};

/// A player at the origin who looks along z, and cells 20 m wide at given places.
struct StreamWorld : TestWorld {
    struct At {
        const char* path;
        float x, z = 0;
    };
    explicit StreamWorld(std::initializer_list<At> places) : TestWorld(std::make_shared<Cells>())
    {
        controller = &player.Add<WorldStreamController>();    // not in play before all is set
        controller->player = player;
        controller->view = Add<Render::Camera>();
        controller->view->farthest = 120;
        for (const At& at : places) {
            controller->cells.emplace_back().scenePath = at.path;
            controller->cells.back().bounds = {{at.x, 0, at.z}, {10, 5, 10}};
        }
        player.SetActive(true);
    }
    bool There(int cell) const { return controller->cells[std::size_t(cell)].Loaded(); }
    void Move(float x) { Move(x, x); }
    void Move(float x, float eye)
    {
        player.SetPosition({x, 0, 0});
        controller->view->object.SetPosition({eye, 0, 0});
    }
    Object& player = Sleeping();
    WorldStreamController* controller;

private:
    Object& Sleeping()
    {
        Object& object = Create("Player");
        object.SetActive(false);
        return object;
    }
};

}

TEST(WorldStreaming, LoadsWhatIsNearAndUnloadsWhatWasLeftLongAgo)
{
    StreamWorld world({{"Near", 259}, {"Far", 261}});    // their edges lie 249 and 251 m away
    world.Run(1);
    EXPECT_EQ(world.controller->LoadDistance(), 250);
    EXPECT_TRUE(world.There(0));
    EXPECT_FALSE(world.There(1));
    EXPECT_TRUE(world.controller->Ready());

    world.Move(-96);    // 345 m
    world.Run(7.5);
    EXPECT_TRUE(world.There(0)) << "he may turn round";
    world.Run(1);
    EXPECT_FALSE(world.There(0));
    EXPECT_EQ(world.controller->cells[0].unloads, 1);
    EXPECT_EQ(world.log, std::vector<std::string>{});
}

TEST(WorldStreaming, LooksAheadOfARunnerButNotOfAJump)
{
    struct { const char* name; float speed; bool there; } cases[] = {{"drives", 50, true}, {"was put there", 500, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        StreamWorld world({{"Ahead", 340}});
        world.Step(0.25);
        world.Move(c.speed / 4);
        world.Step(0.25);
        EXPECT_EQ(world.controller->cells[0].wanted, c.there || c.speed / 4 > 80);
        EXPECT_FALSE(c.there && world.controller->Ready());
    }
}

TEST(WorldStreaming, TheNearestComesFirstAndOneAtATime)
{
    StreamWorld world({{"C", 200}, {"A", 100}, {"B", 150}});
    std::string order;
    for (int i = 0; i < 60; i++) {
        world.Step(TestWorld::Frame);
        for (const auto& cell : world.controller->cells)
            if (cell.Loaded() && order.find(cell.scenePath) == order.npos) order += cell.scenePath;
        const bool seen = order.find('A') != order.npos;    // B and C lie beyond the camera's reach
        EXPECT_TRUE(i < 3 || world.controller->VisibleReady() == seen) << i;
    }
    EXPECT_EQ(order, "ABC");
}

TEST(WorldStreaming, TriesAgainLaterAndLetsThePlayerIn)
{
    StreamWorld world({{"Ruin", 0}, {"Lost", 50}, {"House", 100}});
    world.Run(3);
    EXPECT_TRUE(world.There(2));
    EXPECT_EQ(world.controller->cells[0].failures, 1);
    EXPECT_FALSE(world.controller->Ready());
    EXPECT_TRUE(world.controller->VisibleReady());
    world.Run(5);
    EXPECT_EQ(world.controller->cells[0].failures, 2);
    world.Run(6);
    EXPECT_EQ(world.controller->cells[0].failures, 2) << "now it waits ten seconds";
    EXPECT_EQ(std::count(world.log.begin(), world.log.end(), "[WorldStreaming] Cell omitted from the test build: Lost"), 2);
}

TEST(WorldStreaming, SwitchesOffWhenItsCellsMakeNoSense)
{
    for (const auto& paths : {std::pair{"Same", "Same"}, std::pair{"House", ""}}) {
        StreamWorld world({{paths.first, 0}, {paths.second, 9}});
        EXPECT_EQ(world.controller->LastError(), "Invalid or duplicate streaming cell path.");
        EXPECT_FALSE(world.controller->IsEnabled());
    }
    StreamWorld world({});
    EXPECT_EQ(world.controller->LastError(), "Missing streaming scene configuration.");
}

TEST(WorldStreaming, AWeakPhoneKeepsOnlyTheRoomsThatMayComeIntoView)
{
    struct Restore {
        ~Restore() { Platform::Device::given = {}, KelboGame::MobileDeviceQuality::Reset(); }
    } restore;
    Platform::Device::given.android = Platform::Device::given.phone = true;
    Platform::Device::given.memoryMb = 3000;
    StreamWorld world({{"scenes/HouseContent/Upper", 0, -60}});
    world.Run(1);
    EXPECT_FALSE(world.There(0)) << "50 m behind him";
    world.controller->view->object.SetRotation(Turn(90, Up));
    world.Run(1);
    EXPECT_FALSE(world.There(0));
    world.controller->view->object.SetRotation(Turn(120, Up));
    world.Run(1);
    EXPECT_TRUE(world.There(0)) << "a quick turn would show it";
    world.controller->view->object.SetRotation({});
    world.Run(1);
    EXPECT_TRUE(world.There(0));
    world.Run(2);
    EXPECT_FALSE(world.There(0));
}

TEST(WorldStreaming, TakesItsCellsAlongWhenItGoes)
{
    StreamWorld world({{"A", 0}, {"B", 50}});
    world.Step(0);
    world.Step(0);
    EXPECT_EQ(world.controller->LoadedCount(), 1);
    Destroy(world.player);    // the second is on its way
    world.Run(1);
    EXPECT_EQ(world.scenes.All().size(), 1u);
}

TEST(Arrival, HidesTheTownUntilItStandsThere)
{
    struct { const char* name; float to, looks, lookedBefore; bool hidden, there; } cases[] = {
        {"walks", 40, 40, 0, false, false},       {"was put there", 600, 600, 0, true, true},
        {"only looks there", 0, 600, 0, false, true}, {"has seen it already", 600, 600, 590, false, true},
        {"nobody builds it", 1200, 1200, 0, true, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        StreamWorld world({{"Market", 600}, {"Lost", 1200}});
        auto& arrival = world.Add<KelboGame::Streaming::Arrival>();
        arrival.player = world.player;
        world.Run(0.5);
        world.Move(0, c.lookedBefore);
        world.Run(0.5);
        world.Move(c.to, c.looks);
        world.Step(TestWorld::Frame);
        EXPECT_EQ(arrival.Covers(), c.hidden);
        EXPECT_EQ(KelboGame::Loading, c.hidden) << "he stands still";
        for (int i = 0; i < 600 && arrival.Covers(); i++) world.Step(TestWorld::Frame);
        if (!c.hidden) world.Run(0.5);
        EXPECT_EQ(world.There(0), c.there);
        EXPECT_FALSE(arrival.Covers() || KelboGame::Loading);
    }
}

/// Whose frames are long drives as fast as others, and must find the town's houses as early.
TEST(WorldStreaming, BringsTheTownBeforeAFastCarAtAnyRate)
{
    const Restore scope(Jobs::atOnce, true);    // the car drives faster here than in the game, and machines may be busy
    for (const auto& [rate, speed] : {std::pair(60., 60.f), {20., 60.f}, {12., 30.f}}) {    // m/s
        House town;
        auto& stream = *town.First<WorldStreamController>();
        Object& car = town.Create("Car");
        car.SetPosition({0, 0, -1500});
        stream.player = car;
        stream.view->object.SetPosition(car.Position());
        const auto nearest = [&] {
            float metres = INFINITY;
            for (const auto& cell : stream.cells)
                if (!cell.Loaded()) metres = std::min(metres, stream.HorizontalDistance(cell.bounds, car.Position()));
            return metres;
        };
        float closest = INFINITY;
        for (; car.Position().z < 0; closest = std::min(closest, nearest())) {
            car.SetPosition(car.Position() + Forward * (speed * town.clock.Delta()));
            stream.view->object.SetPosition(car.Position() - Forward * 6);
            town.Step(1 / rate);
        }
        EXPECT_GT(closest, 150) << "metres, at " << rate << " frames a second";
    }
}
