#include "engine/platform/device.h"
#include "engine/render/picture.h"
#include "game/base/day_light.h"
#include "game/base/mobile_preferences.h"
#include "game/shell/budget/mobile_ground_geometry.h"
#include "game/shell/budget/mobile_render_budget.h"
#include "game/shell/streaming/house_gpu_quality_budget.h"
#include "game/shell/streaming/hide_bands.h"
#include "game/shell/streaming/house_sun_shadow_budget.h"
#include "tests/render/theatre.h"

using namespace KelboGame;
using namespace Engine;
using Shell::MobileRenderBudget, Streaming::HouseGpuQualityBudget;

namespace {

struct Noon final : DayLight {
    bool Ready() const override { return true; }
    bool Transitioning() const override { return false; }
    float Hour() const override { return 12; }
    float NightAmount() const override { return 0; }
    bool LeadsClockOf(const Component&) const override { return false; }
    TimeOfDayMode Mode() const override { return TimeOfDayMode::Day; }
    bool RequestMode(TimeOfDayMode) override { return false; }
    bool GettingDeviceTime() const override { return false; }
    std::optional<std::int64_t> DeviceDate() const override { return {}; }
};

}

TEST(HouseGpuQualityBudget, SavesOnlyOnTheLowestTierAndGivesBack)
{
    TestWorld world;
    DayLight::Instance = world.Add<Noon>();
    Render::Picture& picture = Render::Picture::Of(world);
    picture.SetProfile({.shadowDistance = 60, .cascades = 4});
    auto& budget = world.Add<HouseGpuQualityBudget>();
    budget.singleLowCascade = budget.lowSoftShadows = budget.simpleMatteLighting = true;
    const auto choose = [&](int tier) {
        MobilePreferences::Current().autoGraphics = false;
        MobilePreferences::Current().graphics = tier;
        world.Step(TestWorld::Frame);
    };
    const auto matte = [&] { return picture.globals.Get(HouseGpuQualityBudget::MatteKeyword).value_or(-1).x; };
    choose(0);
    EXPECT_EQ(matte(), 1);
    EXPECT_EQ(picture.globals.Get(HouseGpuQualityBudget::FoliageKeyword)->x, 0);
    EXPECT_EQ(picture.Profile().cascades, 1);
    EXPECT_LT(picture.Profile().shadowSamples, 4);
    choose(2);
    EXPECT_EQ(matte(), 0);
    EXPECT_EQ(picture.Profile(), (Render::RenderProfile{.shadowDistance = 60, .cascades = 4}));

    choose(0);
    Render::RenderProfile others = picture.Profile();
    others.shadowDistance = 40;    // somebody else sets the shadows meanwhile
    picture.SetProfile(others);
    choose(2);
    EXPECT_EQ(picture.Profile().cascades, 1);
    budget.SetEnabled(false);
    EXPECT_EQ(matte(), -1);
}

TEST(MobileRenderBudget, HidesSmallThingsOutdoorsFromADistanceOn)
{
    Theatre stage({});
    const auto add = [&](const char* root, float size, float metres) -> Render::Model& {
        Render::Model& model = stage.Add("square" + std::to_string(int(size * 10)), {{{}, {size, 0, 0}, {0, size, 0}}});
        model.object.name = root;
        model.object.SetPosition({0, 0, metres});
        return model;
    };
    const Render::Model &bollard = add("OUTDOOR - bollard", 0.5f, 40), &wall = add("OUTDOOR - wall", 60, 600),
                        &indoors = add("House", 0.5f, 40);
    Render::Model &off = add("OUTDOOR - gone", 0.5f, 1), &sign = add("OUTDOOR - sign", 0.5f, 40);
    off.hidden = true;
    auto& budget = stage.world.Add<MobileRenderBudget>();
    budget.Initialize({sign});
    budget.SetQuality(0);
    stage.world.Step(TestWorld::Frame);
    EXPECT_EQ(budget.ManagedCount(), 2);
    EXPECT_EQ(budget.HiddenCount(), 1);
    EXPECT_TRUE(bollard.hidden && off.hidden && !wall.hidden && !indoors.hidden && !sign.hidden);
    budget.SetQuality(1);
    stage.world.Step(TestWorld::Frame);
    EXPECT_FALSE(bollard.hidden);
    budget.SetQuality(0);
    stage.world.Step(TestWorld::Frame);
    budget.SetEnabled(false);
    EXPECT_TRUE(!bollard.hidden && off.hidden);
    EXPECT_FALSE(Render::Picture::Of(stage.world).globals.Get(MobileRenderBudget::GrassDistance));
}

TEST(MobileRenderBudget, HidesGrassWhereItHasFadedOut)
{
    Theatre stage({});
    const auto patch = [&](float metres) -> Render::Model& {
        Render::Model& model = stage.Add("patch", {{{}, {2, 0, 0}, {0, 2, 0}}});
        model.object.name = "OUTDOOR - patch";
        model.object.SetPosition({0, 0, metres});
        return model;
    };
    const Render::Model& bush = patch(70);
    Render::Model &grass = patch(70), &nearer = patch(60);
    Render::ModelFile green = *bush.File();
    green.materials[0].name = Streaming::GrassSurface;
    const auto kept = Replace("grass", std::move(green));
    grass.model = nearer.model = "grass";
    auto& budget = stage.world.Add<MobileRenderBudget>();
    budget.Initialize({});
    budget.SetQuality(0);
    stage.world.Step(TestWorld::Frame);
    EXPECT_TRUE(grass.hidden && !nearer.hidden && !bush.hidden);
    budget.SetQuality(1);
    stage.world.Step(TestWorld::Frame);
    EXPECT_FALSE(grass.hidden);
}

TEST(MobileGroundGeometry, ShowsAllPiecesInOneWay)
{
    TestWorld world;
    auto &hill = world.Add<Render::Model>(), &gone = world.Add<Render::Model>();
    auto& ground = world.Add<Shell::MobileGroundGeometry>();
    ground.bindings = {{gone, "pond", "puddle"}, {hill, "hill", "plane"}};
    Destroy(gone.object);
    world.Step(TestWorld::Frame);
    for (const bool simple : {false, true}) {
        ground.SetSimplified(simple);
        EXPECT_EQ(ground.Simplified(), simple);
        EXPECT_EQ(hill.model, simple ? "plane" : "hill");
    }
}

TEST(HouseSunShadowBudget, WhatLiesInTheShadowOfARoofThrowsNone)
{
    const Restore filesCome(Jobs::atOnce, true);
    Render::Hour noon;
    noon.toSun = Up;
    Theatre stage(noon);
    const auto add = [&](const char* name, float size, Vec3 at) -> Render::Model& {
        Render::Model& model = stage.Add(name, {{{}, {0, 0, size}, {size, 0, 0}}});
        model.object.SetPosition(at);
        return model;
    };
    Render::Model& roof = add("roof", 10, {0, 3, 0});
    const Render::Model &chair = add("chair", 1, {4, 1, 4}), &atTheEdge = add("edge", 1, {8.95f, 1, 4}),
                        &onTop = add("top", 1, {4, 4, 4});
    auto& geometry = stage.world.Add<Streaming::HouseShadowGeometry>();
    geometry.surfaces = {{roof, {0, 3, 0}, {0, 3, 10}, {10, 3, 10}, {10, 3, 0}}};
    for (const Render::Model* caster : {&chair, &atTheEdge, &onTop})
        geometry.casters.push_back(const_cast<Render::Model&>(*caster));
    auto& budget = stage.world.Add<Streaming::HouseSunShadowBudget>();
    budget.sun = stage.world.First<Render::Daylight>();
    stage.world.Step(TestWorld::Frame);
    EXPECT_TRUE(budget.Settled());
    EXPECT_TRUE(!chair.castsShadow && atTheEdge.castsShadow && onTop.castsShadow);

    roof.hidden = true;    // the sun comes in
    for (int i = 0; i < 20; i++) stage.world.Step(TestWorld::Frame);
    EXPECT_TRUE(chair.castsShadow);
    roof.hidden = false;
    budget.renderersPerFrame = 1;
    for (int i = 0; i < 40; i++) stage.world.Step(TestWorld::Frame);
    EXPECT_FALSE(chair.castsShadow);
    EXPECT_NEAR(budget.LastPassMilliseconds(), 2 * 1000 * TestWorld::Frame, 0.1) << "three of them";
}
