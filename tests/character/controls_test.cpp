#include "game/character/touch_control.h"
#include "game/base/loading.h"
#include "tests/character/on_foot.h"

#include "engine/ui/control.h"
#include "engine/ui/picture.h"

using Engine::Key;
using Engine::PointerStep;
using Engine::Vec2;
using KelboGame::Character::PlayerControls;
using KelboGame::Character::TouchControl;

static void ExpectNear(Vec2 a, Vec2 b)
{
    EXPECT_NEAR(a.x, b.x, 0.001f);
    EXPECT_NEAR(a.y, b.y, 0.001f);
}

TEST(PlayerControls, AddsUpAllDevices)
{
    const struct { const char* name; std::initializer_list<Key> keys; Vec2 touch, triggers, move, vehicle; } cases[] = {
        {"ahead and right", {Key::W, Key::D}, {}, {}, {0.7071f, 0.7071f}, {1, 1}},
        {"left and right", {Key::A, Key::D}, {}, {}, {}, {}},
        {"a key and the stick", {Key::D}, {0.5f, 0}, {}, {1, 0}, {1, 0}},
        {"arrows", {Key::Up, Key::Left}, {}, {}, {-0.7071f, 0.7071f}, {-1, 1}},
        {"both triggers", {}, {}, {1, 1}, {}, {}},
        {"one trigger", {}, {}, {0, 0.6f}, {}, {0, 0.6f}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        TestWorld world;
        auto& controls = world.Add<PlayerControls>();
        controls.TouchMove = c.touch;
        for (const Key key : c.keys) world.Use<Engine::Input>().Feed(key, true);
        world.Use<Engine::Input>().FeedTriggers(c.triggers);
        world.Step(TestWorld::Frame);
        ExpectNear(controls.Move(), c.move);
        ExpectNear(controls.VehicleMove(), c.vehicle);
        controls.readDevices = false;
        ExpectNear(controls.VehicleMove(), {});
    }
}

TEST(PlayerControls, DropsAJumpThatAMenuHasOvertaken)
{
    for (const bool byKey : {false, true}) {
        OnFoot world;
        world.Run(0.5);
        if (byKey) world.Hold({Key::Space});
        else world.input.Jump();
        world.input.ResetInput();    // a menu opens
        world.input.readDevices = false;
        world.Run(0.3);
        world.input.readDevices = true;
        world.Run(0.3);
        EXPECT_TRUE(world.motor.Grounded());
        EXPECT_NE(world.motor.Motion(), "Jump");
    }
}

TEST(PlayerControls, LooksWithTheMouseWhileAButtonIsHeld)
{
    OnFoot world;
    auto& devices = world.Use<Engine::Input>();
    const auto moves = [&](float pixels) {
        devices.FeedMouse(devices.Mouse() + Vec2{pixels, 0});
        devices.Sample();
        return world.input.ConsumeLook().x;
    };
    EXPECT_EQ(moves(100), 0);
    devices.FeedMouse(devices.Mouse() + Vec2{500, 0});
    devices.FeedMouse(PointerStep::MouseLeft, true);
    EXPECT_EQ(moves(500), 0) << "it pressed there, far from where it was";
    EXPECT_FLOAT_EQ(moves(100), 18);
    devices.Feed(Key::Escape, true);
    EXPECT_EQ(moves(100), 0);
    devices.Feed(Key::Escape, false);
    world.input.readDevices = false;
    EXPECT_EQ(moves(100), 0);
    world.input.AllowLockedCameraLook = true;
    EXPECT_FLOAT_EQ(moves(100), 18);
}

/// A floating stick on the left half of the screen, a look pad on the right one.
class TouchScreen : public OnFoot {
public:
    TouchScreen()
    {
        Engine::Ui::Screens::Of(*this).Resize({2400, 1080});
        auto& canvas = Create("Touch controls").Add<Engine::Ui::Canvas>();
        canvas.fit = Engine::Ui::Fit::Pixels(1);
        canvas.box.Fill();
        for (const auto kind : {TouchControl::Kind::Move, TouchControl::Kind::Look}) {
            const bool moves = kind == TouchControl::Kind::Move;
            auto& box = canvas.box.New(moves ? "Move" : "Look").Fill();
            (moves ? box.anchorHigh : box.anchorLow) = Vec2{0.5f, moves ? 1.f : 0.f};
            box.Add<Engine::Ui::Picture>();
            auto& control = box.Add<TouchControl>();
            control.kind = kind;
            control.input = input;
            if (!moves) continue;
            base = box.New("Base").Pin({0, 0}, {50, 50}, {250, 250});
            control.joystick = base;
            stick = control;
            control.Enabled();
        }
        Run(0.2);
    }
    void Touch(int finger, PointerStep::Kind kind, Vec2 at) { Use<Engine::Input>().FeedTouch(finger, kind, at); }

    Engine::Ref<Engine::Ui::Box> base;
    Engine::Ref<TouchControl> stick;
};

TEST(TouchControl, WalksAndRunsByHowFarTheStickIsPushed)
{
    const struct { float push, move, speed; const char* motion; bool button; } cases[] = {
        {0.1f, 0, 0, "Idle"}, {0.5f, 0.419f, 1.14f, "Walk"}, {1, 1, 4.2f, "Run"}, {1.7f, 1, 4.2f, "Run"},
        {0.8f, 0.767f, 1.5f, "Walk"}, {0.8f, 0.767f, 4.2f, "Run", true}, {0.5f, 0.419f, 3.2f, "Run", true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.push << (c.button ? " and the run button" : ""));
        TouchScreen screen;
        screen.input.TouchRun = c.button;
        screen.Touch(1, PointerStep::Kind::Pressed, {500, 400});
        screen.Run(0.1);
        ExpectNear(screen.input.TouchMove, {});
        screen.Touch(1, PointerStep::Kind::Moved, {500, 400 + 100 * c.push});    // 0.4 of the base is its reach
        screen.Run(1.5);
        ExpectNear(screen.input.TouchMove, {0, c.move});
        EXPECT_NEAR(screen.motor.GroundSpeed(), c.speed, 0.01f);
        EXPECT_EQ(screen.motor.Motion(), c.motion);
        screen.Touch(1, PointerStep::Kind::Lifted, {500, 500});
        screen.Run(0.5);
        EXPECT_EQ(screen.motor.Motion(), "Idle");
    }
}

TEST(TouchControl, HoldsOneFingerExceptWhileAMenuIsOpen)
{
    TouchScreen screen;
    const Vec2 home = screen.base->position;
    screen.Touch(1, PointerStep::Kind::Pressed, {10, 10});    // in the corner: the base stays inside
    screen.Touch(2, PointerStep::Kind::Pressed, {700, 400});
    screen.Touch(1, PointerStep::Kind::Moved, {10, 210});
    screen.Run(0.1);
    ExpectNear(screen.input.TouchMove, {0, 1});
    ExpectNear(screen.base->position, {0, 0});
    screen.Touch(2, PointerStep::Kind::Lifted, {700, 400});
    screen.Run(0.1);
    ExpectNear(screen.input.TouchMove, {0, 1});

    screen.input.readDevices = false;
    screen.Run(0.1);
    ExpectNear(screen.input.TouchMove, {});
    ExpectNear(screen.base->position, home);
    screen.input.readDevices = true;
    screen.Run(0.1);
    ExpectNear(screen.input.TouchMove, {0, 1});
    screen.input.ResetInput();    // a phone is taken out
    screen.Run(0.1);
    ExpectNear(screen.input.TouchMove, {0, 1});
    screen.Touch(1, PointerStep::Kind::Lifted, {10, 210});
    screen.Run(0.1);
    ExpectNear(screen.input.TouchMove, {});
    ExpectNear(screen.base->position, home);
}

TEST(TouchControl, TurnsTheCameraWithTheSecondHand)
{
    TouchScreen screen;
    screen.camera.disableMovementRecentering = true;
    screen.Touch(1, PointerStep::Kind::Pressed, {500, 400});
    screen.Touch(2, PointerStep::Kind::Pressed, {1800, 400});
    screen.Run(0.1);
    EXPECT_TRUE(screen.input.TouchLookHeld());
    const float before = screen.camera.Yaw();
    screen.Touch(2, PointerStep::Kind::Moved, {1800 + 270, 400});
    screen.Run(0.1);
    EXPECT_NEAR(Engine::Wrap(screen.camera.Yaw() - before), 50 * 1.15f, 0.1f);    // a quarter of the height
    screen.Touch(2, PointerStep::Kind::Lifted, {2070, 400});
    screen.Run(0.1);
    EXPECT_FALSE(screen.input.TouchLookHeld());
}

TEST(TouchControl, TakesAFingerThatSlidesOffAButtonInFront)
{
    const struct { const char* name; Vec2 at, way; int clicks; bool walks, looks; } cases[] = {
        {"a tap", {1800, 400}, {20, 0}, 1, false, false},
        {"a turn of the view", {1800, 400}, {100, 0}, 0, false, true},
        {"a push of the stick", {500, 400}, {0, 100}, 0, true, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        TouchScreen screen;
        Engine::Ui::Screens::Of(screen).millimetre = 17;
        auto& canvas = screen.Create("Offer").Add<Engine::Ui::Canvas>();
        canvas.fit = Engine::Ui::Fit::Pixels(1);
        canvas.order = 1;
        auto& box = canvas.box.New("Button").Pin({0, 0}, c.at - Vec2{200, 200}, {400, 400});
        box.Add<Engine::Ui::Picture>();
        int clicks = 0;
        box.Add<Engine::Ui::Button>().clicked = [&] { clicks++; };
        screen.camera.disableMovementRecentering = true;
        const float before = screen.camera.Yaw();
        screen.Touch(1, PointerStep::Kind::Pressed, c.at);
        screen.Run(0.05);
        screen.Touch(1, PointerStep::Kind::Moved, c.at + c.way * 0.9f);
        screen.Run(0.05);
        screen.Touch(1, PointerStep::Kind::Moved, c.at + c.way);
        screen.Run(0.1);
        EXPECT_EQ(screen.input.TouchLookHeld(), c.looks);
        EXPECT_EQ(screen.camera.Yaw() != before, c.looks);
        ExpectNear(screen.input.TouchMove, {0, c.walks ? 1.f : 0.f});
        screen.Touch(1, PointerStep::Kind::Lifted, c.at + c.way);
        screen.Run(0.1);
        EXPECT_FALSE(screen.input.TouchLookHeld());
        ExpectNear(screen.input.TouchMove, {});
        EXPECT_EQ(clicks, c.clicks);
    }
}
