#include "game/review/weather_cheat_preview.h"
#include "tests/review/track.h"

using namespace Engine;
using namespace KelboGame::WeatherReview;

struct WeatherScene : ReviewScene {
    WeatherScene() : ReviewScene("WeatherReview") {}

    WeatherCheatPreview& weather = *First<WeatherCheatPreview>();
    const Render::Daylight& light = *weather.daylight;
};

TEST(Weather, ComesAndGoesWithAllItsParts)
{
    WeatherScene scene;
    struct { int preset; bool rains, whirls; int limit; } cases[] = {{1, true, false, 304}, {3, true, true, 358}, {2, true, false, 304}, {4, true, false, 304}, {-1, true, false, 304}, {0, false, false, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.preset);
        scene.weather.SelectPreset(c.preset);
        scene.Run(0.5);
        EXPECT_EQ(scene.weather.rain->Count() > 0, c.rains);
        EXPECT_EQ(scene.weather.rainAudio->Playing(), c.rains);
        EXPECT_EQ(scene.weather.CycloneVisible(), c.whirls);
        EXPECT_EQ(scene.weather.ParticleLimit(), c.limit);
        EXPECT_LE(scene.weather.ActiveParticles(), 358);
    }
}

TEST(Weather, StrikesAtTheSameTimesInEveryRun)
{
    WeatherScene scene;
    scene.weather.SelectPreset(2);
    const double start = scene.clock.Now();
    std::vector<double> strikes;
    bool before = false;
    for (int i = 0; i < 27 * 60; i++) {
        scene.Step(TestWorld::Frame);
        const bool now = scene.weather.LightningVisible();
        if (now && !before) strikes.push_back(scene.clock.Now() - start);
        if (now && strikes.size() == 1) {
            EXPECT_NEAR(scene.weather.bolt->points.front().x, -10.9f, 0.05f);
            EXPECT_NEAR(scene.weather.bolt->points.back().x, -5, 0.05f);
        }
        before = now;
    }
    ASSERT_EQ(strikes.size(), 3u);
    EXPECT_NEAR(strikes[0], 2.5, 0.05);
    EXPECT_NEAR(strikes[1], 15.9, 0.05);
    EXPECT_NEAR(strikes[2], 26.3, 0.05);

    scene.weather.SelectPreset(1);    // in the middle of it
    EXPECT_FALSE(scene.weather.LightningVisible());
    scene.Run(1);
    EXPECT_FALSE(scene.weather.thunderAudio->Playing());
}

TEST(Weather, LeavesTheSceneAsItWas)
{
    WeatherScene scene;
    const Render::Hour before = scene.light.Now();
    scene.weather.SelectPreset(3);
    scene.Run(3);
    EXPECT_NE(scene.light.Now().fogEnd, before.fogEnd);
    EXPECT_TRUE(scene.weather.road->values.Get("_BaseColor"));
    scene.weather.SetEnabled(false);
    const Render::Hour after = scene.light.Now();
    EXPECT_EQ(after.fogEnd, before.fogEnd);
    EXPECT_TRUE(Alike(after.sunLight, before.sunLight));
    EXPECT_TRUE(Alike(after.outdoorsAbove, before.outdoorsAbove));
    EXPECT_FALSE(scene.weather.road->values.Get("_BaseColor"));
}
