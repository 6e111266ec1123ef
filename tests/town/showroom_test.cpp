#include "engine/render/camera.h"
#include "game/town/city_showroom_floor_detail.h"
#include "game/town/city_showroom_lighting.h"
#include "game/town/city_showroom_turntable.h"
#include "game/town/shopkeeper_greeting.h"
#include "tests/character/on_foot.h"

using namespace Engine;
using namespace KelboGame::Town;

TEST(Showroom, APlatformTakesAlongWhoStandsOnIt)
{
    OnFoot world;
    auto& table = world.Add<CityShowroomTurntable>();
    auto& disc = table.object.Add<Physics::Collider>();
    disc.SetBox({5, 0.1f, 5}, {0, 0.05f, 0});
    table.object.Get<Physics::Body>()->SetKinematic(true);
    table.ridingSurface = disc;
    world.man.SetPosition({1.5f, 0.12f, 0});
    world.Run(0.5);
    const Vec3 began = world.man.Position();
    world.Run(20);
    EXPECT_NEAR(Distance(world.man.Position(), {-began.x, began.y, -began.z}), 0, 0.1f) << "half way round";
    world.Run(20);
    EXPECT_NEAR(Distance(world.man.Position(), began), 0, 0.1f);
}

TEST(Showroom, ShadowsReachFartherAMetreBeforeTheDoor)
{
    TestWorld world;
    auto& room = world.Add<CityShowroomLighting>();
    room.interior = {{0, 3, 0}, {10, 3, 8}};
    room.object.SetPosition({100, 0, 0});
    EXPECT_TRUE(CityShowroomLighting::NeedsExtendedShadows(world, {110.9f, 0, 0}));
    EXPECT_FALSE(CityShowroomLighting::NeedsExtendedShadows(world, {111.1f, 0, 0}));
}

TEST(Showroom, KeepsItsCarsInFullDetailForWhoIsInside)
{
    TestWorld world;
    auto& camera = world.Create("Eye").Add<Render::Camera>();
    Object& hall = world.Create("Hall");
    hall.SetPosition({100, 0, 0});
    auto& coarse = hall.Add<Render::Model>();
    coarse.beyond = 20;
    auto& floor = hall.Add<CityShowroomFloorDetail>();
    floor.groundFloor.cars = {coarse};
    struct { const char* from; Vec3 feet; float beyond; } cases[] = {
        {"across the street", {100, 0, -40}, 20}, {"among them", {104, 0, 2}, 100}, {"at the window", {100, 0, -15.2f}, 60},
        {"above the roof", {100, 9, 0}, 20}, {"among them again", {96, 0, 2}, 100}};
    for (const auto& c : cases) {
        camera.object.SetPosition(c.feet + Up * 1.5f);
        world.Run(0.2);
        EXPECT_NEAR(coarse.beyond, c.beyond, 0.5f) << c.from;
    }
    floor.SetEnabled(false);
    EXPECT_EQ(coarse.beyond, 20);
}

TEST(Showroom, GreetsWhoStepsUpToTheCounter)
{
    struct { const char* name; std::vector<std::pair<float, Vec3>> way; int greetings; bool nearby; } cases[] = {
        {"before the counter", {{5, {0, 0, 2.6f}}}, 1, true},
        {"too far away", {{5, {0, 0, 2.7f}}}, 0, false},
        {"behind it", {{5, {0, 0, -1}}}, 0, false},
        {"a step back", {{1, {0, 0, 2.6f}}, {5, {0, 0, 3.2f}}}, 1, true},
        {"gone and back at once", {{0.5f, {0, 0, 2}}, {0.5f, {0, 0, 4}}, {2, {0, 0, 2}}}, 1, true},
        {"gone and back later", {{0.5f, {0, 0, 2}}, {3, {0, 0, 4}}, {2, {0, 0, 2}}}, 2, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        TestWorld world;
        auto& keeper = world.Add<ShopkeeperGreeting>();
        Object& visitor = world.Create("Visitor");
        visitor.SetPosition({0, 0, 20});
        keeper.SetVisitor(&visitor);
        for (const auto& [seconds, place] : c.way) visitor.SetPosition(place), world.Run(seconds);
        EXPECT_EQ(keeper.GreetingCount(), c.greetings);
        EXPECT_EQ(keeper.VisitorNearby(), c.nearby);
    }
}
