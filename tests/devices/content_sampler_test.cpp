#include "game/devices/creator/vlog_content_sampler.h"

#include "engine/render/camera.h"
#include "tests/family/household.h"

using KelboGame::Devices::VlogContentProfile;
using KelboGame::Devices::VlogContentSampler;
using Engine::Vec3;

namespace {

/// Dadi stands 5 m north of Tavren, who films her.
class Sampled : public Household {
public:
    Sampled()
    {
        man.SetPosition({});
        lens.object.SetPosition({0, 1.5f, 0.4f});
    }
    FamilyNpc& dadi = Member("dadi", Place("home", FamilyActivity::Leisure, {0, 0, 5}));
    Engine::Render::Camera& lens = Add<Engine::Render::Camera>();

    VlogContentProfile Film(float seconds, const std::function<void(float)>& before = {})
    {
        VlogContentSampler sampler(man, lens);
        for (float t = 0; t <= seconds; t += 0.25f) {
            if (before) before(t);
            sampler.Sample(man, lens, t);
        }
        return sampler.Finish();
    }
};

}

TEST(VlogContentSampler, CountsWhoIsSeenNearThePlayer)
{
    const struct { const char* name; void (*arrange)(Sampled&); float people; const char* topic; } cases[] = {
        {"before the lens", [](Sampled&) {}, 0.78f, "Family moments"},
        {"behind a wall", [](Sampled& s) { s.Solid({0, 1, 3}, {3, 2, 0.2f}); }, 0, "Daily vlog"},
        {"behind the lens", [](Sampled& s) { s.lens.object.SetRotation(Engine::Turn(180, Engine::Up)); }, 0, "Daily vlog"},
        {"13 m from him, 3 m from the drone",
         [](Sampled& s) { s.man.SetPosition({0, 0, -8}), s.lens.object.SetPosition({0, 1.5f, 2}); }, 0, "Daily vlog"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Sampled set;
        c.arrange(set);
        const VlogContentProfile shown = set.Film(0.4f);
        EXPECT_NEAR(shown.people, c.people, 1e-5f);
        EXPECT_EQ(shown.topic, c.topic);
        EXPECT_EQ(shown.variety, 0);
        EXPECT_EQ(shown.stability, 1);
    }
}

TEST(VlogContentSampler, TellsAWalkFromADrive)
{
    const struct { const char* name; float speed, seconds, travel; const char* topic; } cases[] = {
        {"13 m on foot", 1.625f, 8, 13, "City exploration"},
        {"12 m on foot", 1.5f, 8, 12, "Daily vlog"},
        {"60 km/h", 60 / 3.6f, 8, 0, "Daily vlog"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Sampled set;
        set.dadi.object.SetPosition({-12, 0, -12});
        const VlogContentProfile shown = set.Film(c.seconds, [&](float t) { set.man.SetPosition({t * c.speed, 0, 0}); });
        EXPECT_NEAR(shown.travel, c.travel, 0.01f);
        EXPECT_EQ(shown.topic, c.topic);
    }
}

TEST(VlogContentSampler, LikesSlowTurns)
{
    Sampled set;
    set.dadi.object.SetPosition({-12, 0, -12});
    const auto turned = [&](float inSecond) {
        return set.Film(12, [&](float t) { set.lens.object.SetRotation(Engine::Turn(inSecond * t, Engine::Up)); });
    };
    EXPECT_NEAR(turned(30).variety, 0.35f, 1e-5f);
    EXPECT_EQ(turned(30).stability, 1);
    EXPECT_LT(turned(360).stability, 0.1f);
}
