#include "game/shell/streaming/cell_stand_in.h"

#include "engine/data/scene_file.h"
#include "engine/render/camera.h"
#include "engine/render/model.h"
#include "tests/test_world.h"

using namespace Engine;
using KelboGame::Streaming::CellStandIn;

TEST(CellStandIn, GivesWayOnlyToACellThatIsThereAndNear)
{
    Assets::folder = CONTENT;
    const Restore<bool> filesCome{Jobs::atOnce, true};
    const auto files = std::make_shared<SceneFiles>(MADE);
    files->onlyKnown = true;
    TestWorld world(files);
    auto& camera = world.Add<Render::Camera>();
    camera.object.SetPlace({{300, 2, -120}, Euler(0, 180, 0)});
    auto& coarse = world.Add<Render::Model>();
    coarse.object.Add<CellStandIn>().cell = "scenes/Town/East";
    const auto hidden = [&] { return world.Run(0.1), coarse.hidden; };

    EXPECT_FALSE(hidden());
    const SceneTask opening = world.scenes.OpenBeside("scenes/Town/East");
    while (!opening.Done()) world.Step(1 / 60.);
    EXPECT_TRUE(hidden());
    camera.object.SetPosition({300, 2, 400});
    EXPECT_FALSE(hidden());
    camera.object.SetPosition({300, 2, -120});
    EXPECT_TRUE(hidden());
    const SceneTask closing = world.scenes.Close(*opening.Opened());
    while (!closing.Done()) world.Step(1 / 60.);
    EXPECT_FALSE(hidden());
}
