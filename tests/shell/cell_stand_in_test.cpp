#include "game/shell/streaming/cell_stand_in.h"

#include "engine/data/scene_file.h"
#include "engine/render/camera.h"
#include "engine/render/model.h"
#include "tests/test_world.h"

using namespace Engine;
using KelboGame::Streaming::CellStandIn;

TEST(CellStandIn, GivesWayOnlyToACellThatIsThereAndNear)
{
    const Restore<bool> filesCome{Jobs::atOnce, true};
    const auto files = std::make_shared<SceneFiles>(MADE);
    files->onlyKnown = true;
    TestWorld world(files);
    auto& camera = world.Add<Render::Camera>();
    struct { const char* cell; Vec3 near, far; float yaw; } cases[] = {
        {"scenes/Town/East", {300, 2, -120}, {300, 2, 400}, 180},
        {"scenes/Town/Market", {240, 2, 60}, {240, 2, 600}, 270}};    // its furnished shops are out of sight
    for (const auto& c : cases) {
        SCOPED_TRACE(c.cell);
        camera.object.SetPlace({c.near, Euler(0, c.yaw, 0)});
        auto& coarse = world.Add<Render::Model>();
        coarse.object.Add<CellStandIn>().cell = c.cell;
        const auto hidden = [&] { return world.Run(0.1), coarse.hidden; };

        EXPECT_FALSE(hidden());
        const SceneTask opening = world.scenes.OpenBeside(c.cell);
        while (!opening.Done()) world.Step(1 / 60.);
        EXPECT_TRUE(hidden());
        camera.object.SetPosition(c.far);
        EXPECT_FALSE(hidden());
        camera.object.SetPosition(c.near);
        EXPECT_TRUE(hidden());
        const SceneTask closing = world.scenes.Close(*opening.Opened());
        while (!closing.Done()) world.Step(1 / 60.);
        EXPECT_FALSE(hidden());
    }
}
