#include "engine/render/distance_bands.h"

#include <gtest/gtest.h>

using namespace Engine;
using namespace Engine::Render;

class Bands : public testing::Test {
protected:
    Bands()
    {
        bands.changed = [this](std::size_t place, int band) { calls.emplace_back(place, band); };
        bands.SetDistances(std::array{35.f, 65.f, 75.f, 220.f, 550.f});
    }
    std::vector<std::pair<std::size_t, int>> Measure(Vec3 eye = {})
    {
        calls.clear();
        bands.Measure({&eye, 1});
        return calls;
    }
    using Calls = std::vector<std::pair<std::size_t, int>>;

    DistanceBands bands;
    Calls calls;
};

TEST_F(Bands, TellOfEachChangeOnce)
{
    bands.Publish({{40, 0, 0}, {0, 0, 600}});
    EXPECT_EQ(Measure(), (Calls{{0, 1}, {1, 5}}));
    EXPECT_TRUE(Measure().empty());
    bands.Move(0, {30, 0, 0});
    EXPECT_EQ(Measure(), (Calls{{0, 0}}));
    EXPECT_EQ(Measure({0, 0, 400}), (Calls{{0, 4}, {1, 3}}));    // the eye moves too
    EXPECT_EQ(bands.Band(1), 3);
}

TEST_F(Bands, FollowOtherDistances)
{
    bands.Publish({{40, 0, 0}, {200, 0, 0}});
    Measure();
    bands.SetDistances(std::array{55.f, 100.f});
    EXPECT_EQ(Measure(), (Calls{{0, 0}, {1, 2}}));
    EXPECT_EQ(Measure({1e6f, 0, 0}), (Calls{{0, 2}}));    // the last band has no end
}

TEST_F(Bands, PublishingAnewForgetsWhoHadTheNumber)
{
    bands.Publish({{40, 0, 0}, {100, 0, 0}});
    Measure();
    bands.Publish({{100, 0, 0}});
    EXPECT_EQ(bands.Band(0), 0);
    EXPECT_EQ(Measure(), (Calls{{0, 3}}));
    bands.Publish({});
    EXPECT_TRUE(Measure().empty());
}

TEST_F(Bands, TheNearestOfSeveralEyesCounts)
{
    bands.Publish({{40, 0, 0}, {0, 0, 600}});
    const Vec3 eyes[] = {{0, 0, 1000}, {30, 0, 0}, {0, 0, 540}};
    bands.Measure(eyes);
    EXPECT_EQ(calls, (Calls{{0, 0}, {1, 1}}));
}
