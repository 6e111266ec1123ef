#include "game/shell/light/lightmap_stacking.h"
#include "tests/test_world.h"

#include <gtest/gtest.h>

using namespace KelboGame::Shell;
using Engine::Asset, Engine::Render::Lightmap, Engine::Render::Lightmaps, Engine::Render::Model, Engine::Render::LightPicture;

namespace {

Textures Some(int count)
{
    Textures made;
    for (int i = 0; i < count; i++) made.emplace_back(LightPicture{});
    return made;
}

Textures Joined(Textures a, const Textures& b)
{
    a.insert(a.end(), b.begin(), b.end());
    return a;
}

/// A house whose three floors have lightmaps, and a garden that has its own.
struct Floors {
    Floors()
    {
        for (const auto& colour : garden) maps.push_back({colour, {}});
        ground.exteriorColors = garden;
        ground.interiorColors = groundColours, ground.interiorDirections = Some(2);
        ground.bindings.assign(SupplementalGroundLightmaps::Bindings, {model, 1, {0.5f, 0.25f}, {0.1f, 0.2f}});
        basement.baseColors = Joined(garden, groundColours);
        basement.basementColors = basementColours, basement.basementDirections = Some(3);
        basement.bindings = {{model, 2}};
        upper.baseColors = Joined(basement.baseColors, basementColours);
        upper.upperColors = Some(3), upper.upperDirections = Some(3);
        upper.bindings = {{model, 0}};
    }
    TestWorld world;
    Model& model = world.Add<Model>();
    SupplementalGroundLightmaps& ground = world.Add<SupplementalGroundLightmaps>();
    SupplementalBasementLightmaps& basement = world.Add<SupplementalBasementLightmaps>();
    SupplementalUpperLightmaps& upper = world.Add<SupplementalUpperLightmaps>();
    Textures garden = Some(3), groundColours = Some(2), basementColours = Some(3);
    std::vector<Lightmap>& maps = Lightmaps::Of(world).maps;
};

}

TEST(LightmapStacking, HasEachFloorOnceWhoeverComesFirst)
{
    Floors house;
    EXPECT_TRUE(house.upper.Apply());
    EXPECT_EQ(house.maps.size(), 11u);
    EXPECT_EQ(house.model.lightmap, 8);
    EXPECT_TRUE(house.ground.Apply() && house.basement.Apply() && house.upper.Apply());
    EXPECT_EQ(house.maps.size(), 11u);
    EXPECT_TRUE(house.ground.Apply());
    EXPECT_EQ(house.model.lightmap, 4);
    EXPECT_EQ(house.model.lightmapScale.y, 0.25f);
}

TEST(LightmapStacking, LeavesWhatItWasNotMadeFor)
{
    struct {
        const char* name;
        void (*spoil)(Floors&);
    } cases[] = {{"another garden", [](Floors& f) { f.maps[1].colour = Some(1)[0]; }},
                 {"a lightmap too many", [](Floors& f) { f.maps.push_back(f.maps[0]); }},
                 {"a model too few", [](Floors& f) { f.ground.bindings.pop_back(); }},
                 {"a direction too few", [](Floors& f) { f.ground.interiorDirections.pop_back(); }}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Floors house;
        c.spoil(house);
        const std::size_t before = house.maps.size();
        EXPECT_FALSE(house.upper.Apply() || house.ground.Apply());
        EXPECT_EQ(house.maps.size(), before);
        EXPECT_EQ(house.model.lightmap, -1);
    }
}

TEST(LightmapStacking, StopsAtTheFirstModelThatHasNone)
{
    Floors house;
    Model& last = house.world.Add<Model>();
    house.ground.bindings[1].map = 2;
    house.ground.bindings.back().renderer = last;
    EXPECT_FALSE(house.ground.Apply());
    EXPECT_EQ(house.model.lightmap, 4);
    EXPECT_EQ(last.lightmap, -1);
}

TEST(LightmapStacking, CountsAsSoonAsItIsConfigured)
{
    Floors house;
    house.ground.Configure(house.garden, house.groundColours, Some(2), house.ground.bindings);
    EXPECT_EQ(house.maps.size(), 5u);
    house.basement.Configure(house.basement.baseColors, house.basementColours, Some(3), {{house.model, 2}});
    EXPECT_EQ(house.maps.size(), 8u);
    EXPECT_EQ(house.model.lightmap, 7);
    house.upper.Configure(house.upper.baseColors, Some(3), Some(3), {{house.model, 2}});
    EXPECT_EQ(house.maps.size(), 11u);
    EXPECT_EQ(house.model.lightmap, 10);
}
