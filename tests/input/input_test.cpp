#include "engine/input/input.h"
#include "tests/test_world.h"

using namespace Engine;

namespace {

struct InputWorld : TestWorld {
    Input& input = Use<Input>();
    void Next() { Step(Frame); }
};

}

TEST(Input, KeepsATapThatWasShorterThanAFrame)
{
    InputWorld world;
    Input& input = world.input;
    input.Feed(Key::E, true);
    input.Feed(Key::E, false);
    world.Next();
    EXPECT_TRUE(input.Pressed(Key::E));
    EXPECT_FALSE(input.Held(Key::E));
    world.Next();
    EXPECT_FALSE(input.Pressed(Key::E));
}

TEST(Input, GivesAKeyToWhoeverTakesItFirst)
{
    InputWorld world;
    world.input.Feed(Key::Escape, true);
    world.Next();
    EXPECT_TRUE(world.input.Take(Key::Escape));
    EXPECT_FALSE(world.input.Take(Key::Escape));
    EXPECT_FALSE(world.input.Pressed(Key::Escape));
}

TEST(Input, LetsGoOfEverythingWithTheFocus)
{
    InputWorld world;
    world.input.Feed(Key::W, true);
    world.Next();
    ASSERT_TRUE(world.input.Held(Key::W));
    world.input.LoseFocus();
    world.Next();
    EXPECT_FALSE(world.input.Held(Key::W));
    world.Next();
    EXPECT_FALSE(world.input.Held(Key::W) || world.input.Pressed(Key::W));
}

TEST(Input, CountsWhatWasLetGoOnceItIsPressedAnew)
{
    struct { const char* name; void (*feed)(Input&, bool down); bool (*reads)(const Input&); } cases[] = {
        {"a key", [](Input& i, bool down) { i.Feed(Key::W, down); }, [](const Input& i) { return i.Held(Key::W); }},
        {"a stick", [](Input& i, bool down) { i.FeedStick({0, down ? 0.9f : 0.1f}); }, [](const Input& i) { return i.Stick().y > 0; }},
        {"a trigger", [](Input& i, bool down) { i.FeedTriggers({0, down ? 0.9f : 0.02f}); }, [](const Input& i) { return i.Triggers().y > 0.5f; }}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        InputWorld world;
        const auto reads = [&](bool down) { return c.feed(world.input, down), world.Next(), c.reads(world.input); };
        EXPECT_TRUE(reads(true));
        world.input.LetGo();
        EXPECT_FALSE(reads(true)) << "a thumb trembles";
        EXPECT_FALSE(reads(false));
        EXPECT_TRUE(reads(true));
    }
}

TEST(Input, ReadsAWornStickAsStill)
{
    InputWorld world;
    struct { Vec2 thrown, read; } cases[] = {{{0.1f, -0.05f}, {0, 0}}, {{0, 0.525f}, {0, 0.5f}},
                                                {{-0.95f, 0}, {-1, 0}}, {{0.8f, 0.8f}, {0.7071f, 0.7071f}}};
    for (const auto& c : cases) {
        world.input.FeedStick(c.thrown);
        world.Next();
        EXPECT_LT(Length(world.input.Stick() - c.read), 0.001f) << c.thrown.x << ' ' << c.thrown.y;
    }
}

TEST(Input, KeepsTouchesAndMouseApart)
{
    InputWorld world;
    world.input.FeedTouch(1, PointerStep::Kind::Pressed, {10, 20});
    world.Next();
    EXPECT_EQ(world.input.Steps().size(), 1u);
    EXPECT_EQ(world.input.Steps()[0].id, 1);
    EXPECT_EQ(world.input.MouseMoved(), Vec2());
    world.input.FeedMouse({5, 7});
    world.Next();
    EXPECT_EQ(world.input.MouseMoved(), (Vec2{5, 7}));
}
