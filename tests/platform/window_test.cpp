#include "engine/platform/clipboard.h"
#include "engine/platform/window.h"
#include "tests/test_world.h"

#include <SDL2/SDL.h>

using namespace Engine;
using Platform::Window;

namespace {

class Witness final : public Component {
public:
    std::vector<std::string> seen;
    void Paused(bool on) override { seen.push_back(on ? "paused" : "back"); }
    void Focused(bool on) override { seen.push_back(on ? "focused" : "unfocused"); }
};

void Push(std::uint32_t type, const std::function<void(SDL_Event&)>& fill)
{
    SDL_Event event{};
    event.type = type;
    fill(event);
    SDL_PushEvent(&event);
}

}

TEST(Window, TellsTheWorldWhatPlayersDo)
{
    if (!std::getenv("DISPLAY")) GTEST_SKIP() << "there is no display";
    Window window("Test", {640, 360});
    TestWorld world;
    Input& input = world.Use<Input>();
    auto& witness = world.Add<Witness>();
    window.Listen(world);
    world.Step(0.01);
    witness.seen.clear();
    EXPECT_FALSE(SDL_IsScreenSaverEnabled()) << "a phone stays awake, also where nobody touches it";

    const auto key = [](int code) { return [code](SDL_Event& e) { e.key.keysym.scancode = SDL_Scancode(code); }; };
    Push(SDL_KEYDOWN, key(SDL_SCANCODE_W));
    Push(SDL_KEYDOWN, key(SDL_SCANCODE_F3));
    Push(SDL_MOUSEMOTION, [](SDL_Event& e) { e.motion.x = 100, e.motion.y = 60; });
    Push(SDL_FINGERDOWN, [](SDL_Event& e) { e.tfinger.fingerId = 77, e.tfinger.x = 0.5f, e.tfinger.y = 0.25f; });
    Push(SDL_FINGERDOWN, [](SDL_Event& e) { e.tfinger.fingerId = 78; });
    Push(SDL_FINGERUP, [](SDL_Event& e) { e.tfinger.fingerId = 77; });
    Push(SDL_FINGERDOWN, [](SDL_Event& e) { e.tfinger.fingerId = 79; });
    window.Listen(world);
    world.Step(0.01);
    EXPECT_TRUE(input.Held(Key::W));
    EXPECT_EQ(window.TakeFunctionKey(), 3);
    EXPECT_EQ(window.TakeFunctionKey(), 0);
    EXPECT_EQ(input.Mouse(), (Vec2{100, 300})) << "y grows upwards";
    std::vector<std::pair<int, Vec2>> touches;
    for (const PointerStep& step : input.Steps())
        if (step.id > 0 && step.kind == PointerStep::Kind::Pressed) touches.emplace_back(step.id, step.at);
    ASSERT_EQ(touches.size(), 3u);
    EXPECT_EQ(touches[0], (std::pair<int, Vec2>{1, {320, 270}}));
    EXPECT_EQ(touches[1].first, 2);
    EXPECT_EQ(touches[2].first, 1) << "the number of a lifted finger is free again";

    for (const auto change : {SDL_WINDOWEVENT_FOCUS_LOST, SDL_WINDOWEVENT_MINIMIZED, SDL_WINDOWEVENT_RESTORED,
                              SDL_WINDOWEVENT_FOCUS_GAINED})
        Push(SDL_WINDOWEVENT, [change](SDL_Event& e) { e.window.event = std::uint8_t(change); });
    window.Listen(world);
    world.Step(0.01);
    EXPECT_EQ(witness.seen, (std::vector<std::string>{"unfocused", "paused", "back", "focused"}));
    EXPECT_FALSE(input.Held(Key::W));
    Push(SDL_QUIT, [](SDL_Event&) {});
    window.Listen(world);
    EXPECT_TRUE(window.Closed());
}

TEST(Window, TurnsToTheNextPadWhenOneGoes)
{
    if (!std::getenv("DISPLAY")) GTEST_SKIP() << "there is no display";
    Window window("Test", {640, 360});
    TestWorld world;
    const auto connect = [] { return SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX, SDL_CONTROLLER_BUTTON_MAX, 0); };
    const int first = connect(), second = connect();
    ASSERT_TRUE(first >= 0 && second >= 0) << SDL_GetError();
    window.Listen(world);
    SDL_JoystickDetachVirtual(first);
    window.Listen(world);
    SDL_Joystick* left = SDL_JoystickOpen(0);
    SDL_JoystickSetVirtualAxis(left, SDL_CONTROLLER_AXIS_LEFTX, SDL_JOYSTICK_AXIS_MAX);
    window.Listen(world);
    SDL_JoystickClose(left);
    world.Step(0.01);
    EXPECT_EQ(world.Use<Input>().Stick(), (Vec2{1, 0}));
}

TEST(Clipboard, HoldsWhatWasCopied)
{
    if (!std::getenv("DISPLAY")) GTEST_SKIP() << "there is no display";
    const Window window("Test", {640, 360});
    SDL_SetClipboardText("नमस्ते 12");
    EXPECT_EQ(Platform::Clipboard::Text(), "नमस्ते 12");
    SDL_SetClipboardText("");
    EXPECT_EQ(Platform::Clipboard::Text(), "");
}
