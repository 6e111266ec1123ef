#include "game/shell/light/mobile_baked_lighting.h"
#include "tests/test_world.h"

#include <gtest/gtest.h>

using namespace KelboGame::Shell;
using Engine::Render::LightPicture, Engine::Render::Lightmaps, Engine::Render::Model;

TEST(MobileBakedLighting, ReplacesAllOrNothing)
{
    const auto some = [](int count) {
        Textures made;
        for (int i = 0; i < count; i++) made.emplace_back(LightPicture{});
        return made;
    };
    TestWorld world;
    auto& maps = Lightmaps::Of(world).maps;
    for (const auto& colour : some(3)) maps.push_back({colour, {}});
    auto& model = world.Add<Model>();
    auto& baked = world.Add<MobileBakedLighting>();
    baked.colors = baked.directions = some(2);
    baked.bindings = {{model, 1}, {model, 2}};
    EXPECT_FALSE(baked.Apply());
    EXPECT_EQ(maps.size(), 3u);
    EXPECT_EQ(model.lightmap, -1);
    baked.bindings.pop_back();
    EXPECT_TRUE(baked.Apply());
    EXPECT_EQ(maps.size(), 2u);
    EXPECT_EQ(model.lightmap, 1);
}
