#include "game/family/screen/comic_graphics.h"
#include "tests/ui/fixture/screen_world.h"

using namespace Engine::Ui;
using KelboGame::Family::ComicReplyRibbon;

TEST(ComicReplyRibbon, IsPressedOnlyInsideItsBentEdges)
{
    ScreenWorld world;
    Box& row = world.NewCanvas().New("Row").Pin({0, 0}, {100, 100}, {380, 56});
    auto& ribbon = row.Add<ComicReplyRibbon>();
    ribbon.Configure(2, 20);
    struct { float x, y; bool hit; } cases[] = {{290, 128, true}, {108, 128, false}, {120, 128, true},
                                                {475, 128, false}, {290, 90, false}};
    for (const auto& c : cases) EXPECT_EQ(world.screens.Hit({c.x, c.y}) == &ribbon, c.hit) << c.x;
}
