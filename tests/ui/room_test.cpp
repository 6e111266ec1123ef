#include "engine/render/board.h"
#include "engine/render/camera.h"
#include "engine/render/picture.h"
#include "engine/ui/control.h"
#include "engine/ui/picture.h"
#include "tests/ui/fixture/screen_world.h"

namespace Engine::Ui {

namespace {

constexpr Vec2 Units{1080, 790};

/// A screen that leans back on a desk, and somebody before it who breathes.
struct Desk {
    ScreenWorld world;
    Render::Camera& eye;
    Canvas& canvas;
    double time = 0;

    explicit Desk(Vec2 size) : world(size), eye(world.Create("Eye").Add<Render::Camera>()), canvas(MakeCanvas())
    {
        Render::Picture::Of(world).Resize(int(size.x), int(size.y));
        eye.fieldOfView = 34;
        Object& screen = world.Create("Screen");
        screen.SetPlace({{10.4f, 4.92f, 0.63f}, Euler(-8, 180, 0)});
        auto& board = screen.Add<Render::Board>();
        board.size = Vec2{0.342f, 0.342f * Units.y / Units.x};
        canvas.LieOn(board, Units);
        Breathe();
    }
    Canvas& MakeCanvas()
    {
        Canvas& made = *world.NewCanvas(Fit::Match(1536, 837, 1)).OnCanvas();
        made.box.Add<Picture>();
        return made;
    }
    void Breathe()
    {
        time += 1 / 60.;
        const float up = 0.004f * float(std::sin(1.1 * time)), aside = 0.002f * float(std::sin(0.71 * time));
        eye.object.SetPlace({{10.4f + aside, 4.98f + up, 1.065f}, Euler(7, 180, 0)});
    }
    void Tap(Box& box, Vec2 beside = {})
    {
        const Vec2 seen = canvas.ToScreen(ScreenWorld::Centre(box) + beside);
        for (const auto kind : {PointerStep::Kind::Pressed, PointerStep::Kind::Lifted}) {
            world.input.FeedTouch(1, kind, seen);
            world.Next();
            Breathe();
        }
    }
};

}

TEST(CanvasInTheRoom, TakesTapsWhereItsSmallestButtonsAreSeen)
{
    for (const Vec2 size : {Vec2{1280, 720}, Vec2{960, 720}, Vec2{2400, 1080}}) {
        Desk desk(size);
        std::string pressed;
        std::vector<Box*> corners;
        for (const Vec2 corner : {Vec2{0, 0}, Vec2{0, 1}, Vec2{1, 1}, Vec2{1, 0}}) {
            Box& box = desk.canvas.box.New("Button").Pin(corner, {}, {2, 2});
            box.Add<Picture>();
            box.Add<Button>().clicked = [&pressed, number = corners.size()] { pressed += std::to_string(number); };
            corners.push_back(&box);
        }
        std::string wanted;
        for (int turn = 0; turn < 30; turn++)
            for (std::size_t i = 0; i < corners.size(); i++) {
                desk.Tap(*corners[i]);
                wanted += std::to_string(i);
            }
        EXPECT_EQ(pressed, wanted) << size.x << " x " << size.y;
    }
}

TEST(CanvasInTheRoom, AFingerMayMissAButtonOnAnySide)
{
    Desk desk({1280, 720});
    desk.canvas.box.Add<Handheld>();
    int pressed = 0;
    Box& button = desk.canvas.box.New("Button").Pin({0.5f, 0.5f}, {}, {60, 40});
    button.Add<Picture>();
    button.Add<Button>().clicked = [&] { pressed++; };
    for (const Vec2 way : {Vec2{-1, 0}, Vec2{1, 0}, Vec2{0, -1}, Vec2{0, 1}}) {
        pressed = 0;
        for (int turn = 0; turn < 30; turn++) desk.Tap(button, {way.x * 36, way.y * 26});
        EXPECT_EQ(pressed, 30) << way.x << ", " << way.y;
    }
}

TEST(CanvasInTheRoom, LiesBehindTheScreensAndShowsToOneSide)
{
    Desk desk({1280, 720});
    int pressed = 0;
    desk.canvas.order = 1000;
    Box& button = desk.canvas.box.New("Button").Fill();
    button.Add<Picture>();
    button.Add<Button>().clicked = [&] { pressed++; };
    desk.Tap(button);
    EXPECT_EQ(pressed, 1);

    Box& before = desk.world.NewCanvas();
    before.Add<Picture>();
    desk.Tap(button);
    EXPECT_EQ(pressed, 1) << "a screen lies before it";

    before.object.SetActive(false);
    const Vec2 seen = desk.canvas.ToScreen(ScreenWorld::Centre(button));
    desk.eye.object.SetPlace({{10.4f, 4.98f, 0.2f}, Euler(7, 0, 0)});
    EXPECT_EQ(desk.world.screens.Hit(seen), nullptr) << "from behind";
}

}
