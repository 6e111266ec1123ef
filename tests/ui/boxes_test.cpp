#include "engine/ui/column.h"
#include "engine/ui/label.h"
#include "tests/ui/fixture/screen_world.h"

namespace Engine::Ui {

TEST(Canvas, FitsItsUnitsToTheScreen)
{
    struct { const char* name; Fit fit; Vec2 screen; float scale; Vec2 units; } cases[] = {
        {"half way between width and height", Fit::Match(1280, 720, 0.5f), {2400, 1080}, 1.677f, {1431, 644}},
        {"by height alone", Fit::Match(1536, 864, 1), {2400, 1080}, 1.25f, {1920, 864}},
        {"all of it stays visible", Fit::Expand(1280, 720), {2400, 1080}, 1.5f, {1600, 720}},
        {"upright", Fit::Expand(1280, 720), {1080, 2400}, 0.84375f, {1280, 2844}},
        {"set by code", Fit::Pixels(0.65f), {650, 650}, 0.65f, {1000, 1000}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        ScreenWorld world;
        Box& root = world.NewCanvas(c.fit);
        EXPECT_EQ(root.Size() * root.OnCanvas()->Scale(), (Vec2{1280, 720}));
        world.screens.Resize(c.screen);    // rotated: the next line knows
        EXPECT_NEAR(root.OnCanvas()->Scale(), c.scale, 0.001f);
        EXPECT_NEAR(root.Size().x, c.units.x, 1);
        EXPECT_NEAR(root.Size().y, c.units.y, 1);
    }
}

TEST(Box, StandsWhereItsRawNumbersSay)
{
    struct { const char* name; void (*place)(Box&); Area pixels; } cases[] = {
        {"lower right corner", [](Box& b) { b.Pin({1, 0}, {-24, 30}, {64, 64}); }, {{2290, 37.5f}, {2370, 117.5f}}},
        {"built at the top left, then anchored anew", [](Box& b) {
             b.Pin({0, 1}, {7, -9}, {64, 64});
             b.pivot = b.anchorLow = b.anchorHigh = Vec2{1, 0};
             b.position = Vec2{-24, 30};
         }, {{2290, 37.5f}, {2370, 117.5f}}},
        {"stretched with an inset", [](Box& b) { b.Fill(8); }, {{10, 10}, {2390, 1070}}},
        {"offsets hold with any pivot", [](Box& b) {
             b.pivot = Vec2{0.3f, 0.9f};
             b.Fill(8);
         }, {{10, 10}, {2390, 1070}}},
        {"scaled about its pivot", [](Box& b) {
             b.Pin({0, 0}, {80, 80}, {80, 80});
             b.scale = Vec2{2, 0.5f};
         }, {{100, 100}, {300, 150}}},
        {"turned about its pivot", [](Box& b) {
             b.Pin({0, 0}, {80, 80}, {80, 40});
             b.turn = 90;
         }, {{50, 100}, {100, 200}}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        ScreenWorld world({2400, 1080});
        Box& box = world.NewCanvas(Fit::Match(1536, 864, 1)).New("Box");
        c.place(box);
        const auto corners = box.Corners();
        const Area found = Area{corners[0], corners[0]}.With(corners[1]).With(corners[2]).With(corners[3]);
        EXPECT_LT(Length(found.low - c.pixels.low), 0.01f) << found.low.x << ' ' << found.low.y;
        EXPECT_LT(Length(found.high - c.pixels.high), 0.01f) << found.high.x << ' ' << found.high.y;
    }
}

TEST(Box, FollowsItsParentsInTheSameLine)
{
    ScreenWorld world;
    Box& outer = world.NewCanvas().New("Outer").Pin({0, 0}, {100, 100}, {200, 200});
    Box& inner = outer.New("Inner").Fill(10);
    EXPECT_EQ(inner.Corners()[0], (Vec2{110, 110}));
    outer.position = Vec2{300, 50};
    outer.extra = Vec2{400, 100};
    EXPECT_EQ(inner.Corners()[0], (Vec2{310, 60}));
    EXPECT_EQ(inner.Size(), (Vec2{380, 80}));
    Vec2 local;
    ASSERT_TRUE(inner.ToLocal({500, 100}, local));
    EXPECT_EQ(local, (Vec2{0, 0}));
    outer.scale = Vec2{0, 1};
    EXPECT_FALSE(inner.ToLocal({500, 100}, local));
}

TEST(Column, KnowsItsHeightAsSoonAsRowsChange)
{
    ScreenWorld world;
    Box& content = world.NewCanvas().New("Content").Pin({0, 1}, {}, {300, 10});
    auto& column = content.Add<Column>();
    column.spacing = 8;
    column.grows = true;
    Box& first = content.New("First");
    first.Add<RowHeight>().least = 60.f;
    Box& second = content.New("Second");
    auto& text = second.Add<Label>();
    text.text = "One line";
    const float line = text.Wanted(300).y;
    EXPECT_EQ(content.Size(), (Vec2{300, 60 + 8 + line}));

    text.text = "A text that is much too long for a single line of this width";
    EXPECT_GT(second.Size().y, line);
    EXPECT_EQ(content.Size().y, 68 + second.Size().y);
    EXPECT_EQ(second.Corners()[1].y, 720 - 68);
    first.object.SetActive(false);
    EXPECT_EQ(second.Corners()[1].y, 720);
    Destroy(second.object);
    EXPECT_EQ(content.Size().y, 0);
}

}
