#include "engine/platform/device.h"
#include "game/character/moment.h"
#include "game/town/vehicle_hud.h"
#include "game/town/vehicle_speedometer.h"
#include "tests/town/yard.h"

using namespace Engine;
using KelboGame::Character::Busy;
using KelboGame::Character::Moment;
using KelboGame::Town::VehicleHud;

namespace {

/// He sits in the car, with a phone's screen before him.
struct AtTheWheel : Yard {
    VehicleHud* hud;
    bool settings = false;

    AtTheWheel()
    {
        Platform::Device::Of(*this).phone = true;
        hud = &town->object.Add<VehicleHud>();
        Run(0.1);
        Moment::Of(*this).Ask(*hud, Busy::Settings, [this] { return settings; });
        town->TryEnterVehicle(car);
        Run(0.1);
    }
    void Touch(int finger, const char* pedal, PointerStep::Kind kind)
    {
        const auto corners = Find(pedal)->Get<Ui::Box>()->Corners();
        Use<Input>().FeedTouch(finger, kind, (corners[0] + corners[2]) * 0.5f);
        Run(0.04);
    }
    void Press(int finger, const char* pedal) { Touch(finger, pedal, PointerStep::Kind::Pressed); }
    void Lift(int finger, const char* where) { Touch(finger, where, PointerStep::Kind::Lifted); }
    Vec2 Drives() const { return input.VehicleMove(); }
};

}

TEST(VehicleHud, TwoThumbsDrive)
{
    AtTheWheel world;
    ASSERT_TRUE(world.hud->Shows());
    world.Press(1, "Steer left");
    EXPECT_EQ(world.Drives(), Vec2(-1, 0));
    world.Press(2, "Accelerate");
    EXPECT_EQ(world.Drives(), Vec2(-1, 1));
    world.Press(3, "Steer right");
    EXPECT_EQ(world.Drives(), Vec2(0, 1)) << "both ways at once is straight on";
    world.Press(4, "Accelerate");
    world.Lift(4, "Accelerate");
    EXPECT_EQ(world.Drives(), Vec2(0, 1)) << "a second finger changes nothing";
    world.Touch(2, "Handbrake", PointerStep::Kind::Moved);
    EXPECT_EQ(world.Drives(), Vec2(0, 1)) << "nor does one that slides off";
    world.Lift(2, "Handbrake");
    EXPECT_EQ(world.Drives(), Vec2(0, 0));
    EXPECT_FALSE(world.input.VehicleHandbrake());
}

TEST(VehicleHud, AThumbSlidesFromOneArrowOrPedalToTheOther)
{
    struct { const char *from, *to; Vec2 before, after; } cases[] = {
        {"Steer left", "Steer right", {-1, 0}, {1, 0}}, {"Accelerate", "Brake / reverse", {0, 1}, {0, -1}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.from);
        AtTheWheel world;
        world.Press(1, c.from);
        EXPECT_EQ(world.Drives(), c.before);
        world.Touch(1, c.to, PointerStep::Kind::Moved);
        EXPECT_EQ(world.Drives(), c.after);
        world.Touch(1, c.from, PointerStep::Kind::Moved);
        EXPECT_EQ(world.Drives(), c.before);
        world.Touch(1, c.to, PointerStep::Kind::Moved);
        world.Lift(1, c.to);
        EXPECT_EQ(world.Drives(), Vec2());
    }
}

TEST(VehicleHud, AThumbOnThePedalRestsBehindAnotherScreen)
{
    AtTheWheel world;
    world.Press(1, "Accelerate");
    world.settings = true;
    world.Run(0.1);
    EXPECT_FALSE(world.hud->Shows());
    EXPECT_EQ(world.Drives(), Vec2());
    world.settings = false;
    world.Run(0.1);
    EXPECT_TRUE(world.hud->Shows());
    EXPECT_EQ(world.Drives(), Vec2(0, 1)) << "it still lies there";
    world.Lift(1, "Accelerate");
    EXPECT_EQ(world.Drives(), Vec2());
}

TEST(VehicleHud, AThumbMayLieOnThePedalBeforeTheRaceBegins)
{
    AtTheWheel world;
    {
        const KelboGame::Character::TakenOver countdown(world.input, KelboGame::Character::TakenOver::Input);
        world.Press(1, "Accelerate");
        EXPECT_EQ(world.Drives(), Vec2());
    }
    world.Run(0.1);
    EXPECT_EQ(world.Drives(), Vec2(0, 1));
}

TEST(VehicleHud, TheThumbsWalkAgainAfterwards)
{
    Yard yard;
    Object& stick = yard.Create("Stick");
    yard.input.touchRoot = stick;
    auto& hud = yard.town->object.Add<VehicleHud>();
    yard.town->TryEnterVehicle(yard.car);
    yard.Run(0.1);
    EXPECT_TRUE(hud.Shows());
    EXPECT_FALSE(stick.IsActive());
    yard.town->TryExitVehicle();
    yard.Run(0.1);
    EXPECT_FALSE(hud.Shows());
    EXPECT_TRUE(stick.IsActive());
}

TEST(VehicleSpeedometer, StaysWithinItsScale)
{
    TestWorld world;
    auto& dial = world.Add<KelboGame::Town::VehicleSpeedometer>();
    struct { float kph, rpm, redline, most, speed, engine; } cases[] = {
        {80, 3000, 6000, 160, 0.5f, 0.5f}, {200, 9000, 6000, 160, 1, 1}, {-5, 0, 6000, 160, 0, 0}, {1, 1, 0, 0, 1, 1}};
    for (const auto& c : cases) {
        dial.SetValues(c.kph, c.rpm, c.redline, c.most);
        EXPECT_FLOAT_EQ(dial.Speed(), c.speed);
        EXPECT_FLOAT_EQ(dial.Rpm(), c.engine);
    }
}
