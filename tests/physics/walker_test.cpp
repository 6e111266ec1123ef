#include "tests/physics/test_space.h"

namespace {

constexpr float frame = 1 / 60.f;

/// Pushed down by 2 m/s, as people are.
Vec3 Walk(Vec3 velocity, float seconds = frame) { return (velocity - Up * 2) * seconds; }

}

TEST(Walker, StandsWithoutCreeping)
{
    struct { const char* name; std::function<void(TestSpace&)> ground; } cases[] = {
        {"floor", [](TestSpace& w) { w.AddFloor(); }},
        {"ramp of 30 degrees", [](TestSpace& w) { w.AddBox({0, 0, 0}, {20, 1, 20}, Turn(30, Right)); }},
        {"edge of a step", [](TestSpace& w) { w.AddFloor(); w.AddBox({0, 0, 2.15f}, {4, 0.34f, 4}); }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        TestSpace world;
        c.ground(world);
        Walker& walker = world.AddWalker({0, 1, 0});
        for (int i = 0; i < 100; i++) walker.Move({0, -0.04f, 0});
        const Vec3 start = walker.object.Position();
        for (int i = 0; i < 3 * 60 * 60; i++) {
            walker.Move({0, i % 2 ? -0.03f : -0.05f, 0});
            ASSERT_TRUE(walker.Grounded());
        }
        EXPECT_LT(Distance(walker.object.Position(), start), 0.001f);
    }
}

TEST(Walker, ClimbsWhatItsLimitsAllow)
{
    struct { const char* name; float kerb, slope, speed; bool climbs; } cases[] = {
        {"kerb as high as a step", 0.3f, 0, 1.5f, true}, {"the same in small moves", 0.3f, 0, 0.3f, true},
        {"higher than a step", 0.35f, 0, 1.5f, false}, {"slope within the limit", 0, 44, 1.5f, true},
        {"too steep", 0, 47, 1.5f, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        TestSpace world;
        world.AddFloor();
        if (c.kerb > 0) world.AddBox({0, c.kerb / 2, 3}, {9, c.kerb, 4});
        else world.AddBox(Vec3{0, 0, 1} + Turn(-c.slope, Right) * Vec3{0, -0.5f, 4}, {9, 1, 8}, Turn(-c.slope, Right));
        Walker& walker = world.AddWalker({0, 0.02f, 0});
        for (float t = 0; t < 3 / c.speed; t += frame) walker.Move(Walk({0, 0, c.speed}));
        EXPECT_EQ(walker.object.Position().y > 0.25f, c.climbs) << walker.object.Position().y;
        EXPECT_TRUE(walker.Grounded());
    }
}

TEST(Walker, KeepsTheGroundUpAndDownStairs)
{
    for (const float speed : {1.5f, 4.2f}) {
        SCOPED_TRACE(speed);
        TestSpace world;
        world.AddFloor();
        for (int i = 0; i < 12; i++) world.AddBox({0, i * 0.17f - 0.4f, 3.14f + i * 0.28f}, {3, 1.14f, 0.28f});
        world.AddBox({0, 1.54f, 9.36f}, {6, 1, 6});
        Walker& walker = world.AddWalker({0, 0.02f, 1});
        int air = 0, longest = 0;
        const auto go = [&](float way) {
            for (float t = 0; t < 8 / speed; t += frame) {
                walker.Move(Walk({0, 0, way * speed}));
                air = walker.Grounded() ? 0 : air + 1;
                longest = std::max(longest, air);
            }
        };
        go(1);
        EXPECT_NEAR(walker.object.Position().y, 2.05f, 0.01f);
        EXPECT_NEAR(walker.object.Position().z, 9, 0.1f);
        EXPECT_EQ(longest, 0);
        go(-1);
        EXPECT_NEAR(walker.object.Position().y, 0.01f, 0.01f);
        EXPECT_LT(longest * frame, 0.1f);
    }
}

/// The edge of the floor above looks out of the wall over a ramp.
TEST(Walker, SlidesPastWhatLooksOutOfTheWall)
{
    for (const float depth : {0.005f, 0.02f, 0.1f}) {
        SCOPED_TRACE(depth);
        TestSpace world;
        world.AddFloor();
        const Quat slope = Turn(-32, Right);
        world.AddBox(Vec3{0, 0, 1} + slope * Vec3{0, -0.5f, 4}, {4, 1, 8}, slope);
        world.AddBox({-2.5f, 3, 4}, {1, 8, 12});                                     // the wall ends at x = -2
        world.AddBox({-2 + depth / 2, 3, 4.5f}, {depth, 0.25f, 3});                  // the slab in it
        world.AddBox({-2 + depth / 2, 0, 2.2f}, {depth, 8, 0.1f});                   // and a post
        Walker& walker = world.AddWalker({-1.6f, 0.02f, 0});
        for (float t = 0; t < 5; t += frame) walker.Move(Walk(Turn(-20, Up) * Vec3{0, 0, 1.5f}));
        EXPECT_GT(walker.object.Position().z, 5.5f);
    }
}

TEST(Walker, GetsOutOfEveryCornerOnTheWayItCame)
{
    TestSpace world;
    world.AddFloor();
    world.AddBox({0, 1, 2}, {4, 2, 0.2f});
    world.AddBox({2, 1, 0}, {0.2f, 2, 4}, Turn(20, Up));
    Walker& walker = world.AddWalker({0, 0.02f, 0});
    for (int i = 0; i < 200; i++) walker.Move(Walk({3, 0, 3}));
    const Vec3 corner = walker.object.Position();
    for (int i = 0; i < 50; i++) walker.Move(Walk({3, 0, 3}));
    EXPECT_LT(Distance(walker.object.Position(), corner), 0.002f);
    const Sides sides = walker.Move(Walk({3, 0, 3}));
    EXPECT_TRUE(sides.side && sides.below && !sides.above);
    for (int i = 0; i < 30; i++) walker.Move(Walk({-2, 0, -2}));
    EXPECT_GT(Distance(walker.object.Position(), corner), 1.3f);
}

/// Two who passed through each other collide again while one still stands in the other, in a door of 0.8 m.
TEST(Walker, IsNeverLockedInByWhoStandsInTheSameDoorway)
{
    struct { const char* name; Vec3 other; float way; } cases[] = {
        {"away from him", {0.05f, 0, 0.3f}, -1}, {"away, from one side", {-0.1f, 0, -0.4f}, 1},
        {"both in the middle, ahead", {0, 0, 0}, 1}, {"both in the middle, back", {0, 0, 0}, -1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        TestSpace world;
        world.AddFloor();
        for (const float side : {-2.4f, 2.4f}) world.AddBox({side, 1, 0}, {4, 2, 0.2f});
        Walker &player = world.AddWalker({0, 0.01f, 0}), &relative = world.AddWalker(c.other + Up * 0.01f);
        for (int i = 0; i < 60; i++) player.Move(Walk({0.3f, 0, c.way * 1.5f})), relative.Move(Walk({}));
        EXPECT_GT(player.object.Position().z * c.way, 1);
        EXPECT_LT(Distance(relative.object.Position(), c.other), 0.02f) << "people don't push each other";
    }
}

TEST(Walker, PassesOnlyWhomItIgnores)
{
    TestSpace world;
    world.AddFloor();
    Collider& chair = world.AddBox({0, 0.5f, 2}, One);
    Walker& walker = world.AddWalker({0, 0.02f, 0});
    const auto reach = [&](float speed) {
        for (int i = 0; i < 120; i++) walker.Move(Walk({0, 0, speed}));
        return walker.object.Position().z;
    };
    EXPECT_NEAR(reach(2), 1.5f - 0.31f, 0.002f);
    world.space.Ignore(walker, chair);
    walker.SetEnabled(false);
    walker.Move({0, 0, -1});
    EXPECT_NEAR(walker.object.Position().z, 1.19f, 0.002f);
    chair.SetEnabled(false);
    chair.SetEnabled(true);
    walker.SetEnabled(true);
    EXPECT_TRUE(world.space.Ignored(chair, walker));
    EXPECT_EQ(world.space.Sweep(Volume::Ball({0, 0.5f, 0}, 0.2f), Forward, 5, {AllLayers, false, [&](const Collider& c) { return &c != &walker; }}).collider, &chair);
    EXPECT_GT(reach(2), 4);
    world.space.Ignore(walker, chair, false);
    EXPECT_NEAR(reach(-2), 2.5f + 0.31f, 0.002f);
}

TEST(Walker, FeelsEachColliderOnceInEveryMove)
{
    TestSpace world;
    Collider &floor = world.AddFloor(), &wall = world.AddBox({0, 1, 1}, {4, 2, 1});
    Walker& walker = world.AddWalker({0, 0.02f, 0});
    Ears& ears = walker.object.Add<Ears>();
    for (int i = 0; i < 30; i++) walker.Move(Walk({1, 0, 1}));
    ears.bumps.clear();
    walker.Move(Walk({1, 0, 1}));
    ASSERT_EQ(ears.bumps.size(), 2u);
    EXPECT_EQ(ears.bumps[0], &wall);
    EXPECT_EQ(ears.bumps[1], &floor);
}

/// A ball in the way leaves as fast as the walker goes, however rarely he moves.
TEST(Walker, KicksAtItsOwnPaceAtAnyFrameRate)
{
    for (const int rate : {10, 30, 60, 120}) {
        SCOPED_TRACE(rate);
        TestSpace world;
        world.AddFloor();
        Walker& walker = world.AddWalker({0, 0.02f, 0});
        Body& ball = world.AddBall({0, 0.11f, 1.5f}, 0.11f);
        float fastest = 0;
        for (int i = 0; i < rate * 2; i++) {
            world.Step(1. / rate);
            walker.Move(Walk({0, 0, i < rate / 5 ? 4.f : 1.5f}, 1.f / float(rate)));    // he has come running
            fastest = std::max(fastest, Length(ball.Velocity()));
        }
        EXPECT_GT(fastest, 1);
        EXPECT_LT(fastest, 2.5f);
        EXPECT_GT(ball.object.Position().z, walker.object.Position().z);
    }
}

/// As a driver's seat does for whoever sits in it when the game ends.
TEST(Walker, DoesNotComeBackWhenItIsPutElsewhereAtItsEnd)
{
    struct Seat final : Engine::Component {
        Engine::Ref<Walker> sits;
        void Disabled() override
        {
            sits->SetEnabled(true);
            sits->object.SetPosition({5, 0, 0});
        }
    };
    TestSpace world;
    world.AddFloor();
    Engine::Object& all = world.Create("All");
    Walker& walker = world.AddWalker({0, 1, 0});
    walker.object.SetParent(&all);
    all.Add<Seat>().sits = walker;
    world.Step(frame);
    walker.SetEnabled(false);
    Destroy(Engine::Ref(all));
    for (int i = 0; i < 3; i++) world.Step(frame);
    EXPECT_TRUE(world.space.Free(Volume::Ball({5, 1, 0}, 0.2f), {AllLayers}));
}
