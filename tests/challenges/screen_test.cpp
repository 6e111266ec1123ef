#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "game/challenges/screen/next_gate.h"
#include "game/challenges/screen/race_countdown.h"
#include "tests/ui/fixture/screen_world.h"

using namespace Engine;
using namespace KelboGame::Challenges;

TEST(Countdown, LightsOneLampMoreWithEachBeat)
{
    ScreenWorld world;
    RaceCountdown countdown;
    countdown.Build(world.NewCanvas());
    struct { const char *phase, *message, *shows; int red, green; } cases[] = {
        {"Countdown", "", "3", 1, 0}, {"Countdown", "3", "3", 1, 0}, {"Countdown", "2", "2", 2, 0}, {"Countdown", "1", "1", 3, 0},
        {"Race", "LAP 1 / 3", "GO!", 0, 3}};
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.phase) + " " + c.message);
        countdown.Follow(c.phase, c.message);
        EXPECT_EQ(world.Find("Start count")->Get<Ui::Label>()->text(), c.shows);
        int red = 0, green = 0;
        for (const char* name : {"Grid light 0", "Grid light 1", "Grid light 2"}) {
            const Colour light = world.Find(name)->Get<Ui::Picture>()->colour();
            red += light.r > 0.9f, green += light.g > 0.9f;
        }
        EXPECT_EQ(red, c.red);
        EXPECT_EQ(green, c.green);
    }
    world.Run(0.5);
    countdown.Animate();
    EXPECT_TRUE(world.Find("Racing countdown")->IsActive());
    world.Run(0.5);
    countdown.Animate();
    EXPECT_FALSE(world.Find("Racing countdown")->IsActive());
}

TEST(NextGate, StaysOnTheScreen)
{
    ScreenWorld world;
    world.screens.Resize({1280, 720}, {{90, 0}, {1280, 720}});
    world.Create("Camera").Add<Render::Camera>();
    Ui::Box& safe = world.NewCanvas().New("Safe area").Fill();
    safe.SetOffsets({90, 0}, {});
    NextGate gate;
    gate.Build(safe);
    struct { const char* name; std::optional<Vec3> at; std::optional<Vec2> shown; } cases[] = {
        {"ahead", Vec3{0, -2, 20}, Vec2{640, 360}}, {"far to the left", Vec3{-200, -2, 20}, Vec2{125, 360}},
        {"high up", Vec3{0, 90, 20}, Vec2{640, 580}}, {"behind him", Vec3{0, -2, -20}, {}}, {"none", {}, {}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        gate.Follow(c.at);
        auto& marker = *world.Find("Next gate")->Get<Ui::Box>();
        ASSERT_EQ(marker.object.IsActive(), c.shown.has_value());
        if (!c.shown) continue;
        EXPECT_NEAR(ScreenWorld::Centre(marker).x, c.shown->x, 1);
        EXPECT_NEAR(ScreenWorld::Centre(marker).y, c.shown->y, 1);
    }
}
