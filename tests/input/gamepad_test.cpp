#include "engine/input/input.h"
#include "tests/test_world.h"

using Engine::Input;
using Engine::PointerStep;

TEST(Gamepad, RestsAndLetsGoWithTheFocus)
{
    TestWorld world;
    auto& input = world.Use<Input>();
    input.FeedStick({0.1f, 0});        // worn, and at rest
    input.FeedLookStick({0, -0.95f});
    input.FeedTriggers({0, 0.5f});
    input.FeedMouse(PointerStep::MouseRight, true);
    world.Step(0.02);
    EXPECT_EQ(input.Stick(), Engine::Vec2());
    EXPECT_EQ(input.LookStick(), Engine::Vec2(0, -1));
    EXPECT_EQ(input.Triggers(), Engine::Vec2(0, 0.5f));
    EXPECT_TRUE(input.MouseHeld());
    input.LoseFocus();
    world.Step(0.02);
    EXPECT_EQ(input.LookStick(), Engine::Vec2());
    EXPECT_EQ(input.Triggers(), Engine::Vec2());
    EXPECT_FALSE(input.MouseHeld());
}
