#include "engine/particles/emitter.h"
#include "tests/test_world.h"

using namespace Engine;
using namespace Engine::Particles;

TEST(Emitter, ParticlesEndWhereTheFormulaSays)
{
    for (const double rate : {60., 24.}) {
        TestWorld world;
        auto& shells = world.Add<Emitter>();
        shells.gravity = 1;
        shells.Emit({.velocity = {0, 27, 0}, .life = 2.1f});
        double seen = 0;
        float height = 0;
        while (shells.Count()) {
            height = shells.All()[0].position.y, seen = world.clock.Now();
            world.Step(1 / rate);
        }
        EXPECT_NEAR(height, 35.07f, 0.01f) << rate;
        EXPECT_GE(seen, 2.0999) << rate;    // what bursts there begins in this frame
        EXPECT_LT(seen, 2.1 + 1 / rate) << rate;
    }
}

TEST(Emitter, AirCarriesThemEquallyFarAtEveryFrameRate)
{
    for (const double rate : {60., 24.}) {
        TestWorld world;
        auto& stars = world.Add<Emitter>();
        stars.gravity = 0.5f, stars.drag = 2;
        stars.Emit({.velocity = {40, 0, 0}, .life = 1});
        Vec3 last;
        while (stars.Count()) last = stars.All()[0].position, world.Step(1 / rate);
        EXPECT_NEAR(last.x, 20 * (1 - std::exp(-2.f)), 0.01f) << rate;
        EXPECT_NEAR(last.y, -2.4525f * (1 - (1 - std::exp(-2.f)) / 2), 0.01f) << rate;
    }
}

TEST(Emitter, ARowFillsFromOneEndToTheOther)
{
    TestWorld world;
    auto& row = world.Add<Emitter>();
    row.form = Emitter::Row, row.radius = 3, row.duration = 1, row.rate = 10, row.life = 9, row.loops = false;
    row.Play();
    world.Run(1.5);
    ASSERT_EQ(row.Count(), 10);
    for (int i = 1; i < 10; i++)
        EXPECT_NEAR(row.All()[std::size_t(i)].position.z - row.All()[std::size_t(i) - 1].position.z, 0.3f, 0.06f);
}

TEST(Emitter, LimitsHold)
{
    TestWorld world;
    auto& sparks = world.Add<Emitter>();
    sparks.most = 384;
    sparks.Emit(500);
    EXPECT_EQ(sparks.Count(), 384);

    auto& prints = world.Add<Emitter>();
    prints.most = 24, prints.ring = true;
    for (int i = 0; i < 25; i++) {
        prints.Emit({.position = {float(i), 0, 0}, .life = 99});
        world.Step(TestWorld::Frame);
    }
    EXPECT_EQ(prints.Count(), 24);
    for (const Particle& print : prints.All()) EXPECT_GT(print.position.x, 0);
}

TEST(Emitter, StepsByHandAndThenWaits)
{
    TestWorld world;
    auto& chain = world.Add<Emitter>();
    chain.rate = 100, chain.life = 10;
    for (int i = 1; i <= 50; i++) {
        chain.Step(0.02f);
        ASSERT_EQ(chain.Count(), i * 2);
    }
    const Vec3 first = chain.All()[0].position;
    world.Run(10 * TestWorld::Frame);
    EXPECT_EQ(chain.Count(), 100);
    EXPECT_EQ(chain.All()[0].position, first);
    EXPECT_TRUE(chain.IsPaused() && !chain.IsPlaying());
    chain.Play();
    world.Run(0.5);
    EXPECT_NEAR(chain.Count(), 150, 2);
}

TEST(Emitter, PlaysUntilTheLastParticleHasGone)
{
    struct {
        const char* name;
        bool loops;
        float stop;    // after so many seconds; 99: never
        float ends;    // 99: never
    } cases[] = {{"one round", false, 99, 1.5f}, {"stopped early", false, 0.3f, 0.8f}, {"for ever", true, 99, 99}, {"for ever, stopped", true, 2, 2.5f}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        TestWorld world;
        Object& cracker = world.Create("Cracker");
        auto& fire = world.Create("Fire", &cracker).Add<Emitter>();
        fire.loops = c.loops, fire.duration = 1, fire.rate = 50, fire.life = 0.5f, fire.endsObject = true;
        const Ref<Emitter> alive(fire);
        fire.Play();
        bool stopped = false;
        float ended = 99;
        world.Run(4, [&](double t) {
            if (t >= c.stop && !std::exchange(stopped, true)) alive->Stop();
            if (!alive) ended = std::min(ended, float(t));
            else EXPECT_TRUE(alive->IsPlaying());
        });
        EXPECT_NEAR(ended, c.ends, 0.06f);
    }
}

TEST(Emitter, LeavesParticlesBehindUnlessTheyAreLocal)
{
    TestWorld world;
    for (const bool local : {false, true}) {
        auto& dust = world.Add<Emitter>();
        dust.local = local, dust.life = 9, dust.rate = 60;
        dust.Play();
        world.Run(1, [&](double t) { dust.object.SetPosition({float(t) * 10, 0, 0}); });
        EXPECT_NEAR(dust.Bounds().half.x, local ? 1 : 5.9f, 1.1f);
        if (local) continue;
        std::vector<float> spots;    // without holes between two frames
        for (const Particle& p : dust.All()) spots.push_back(p.position.x);
        std::sort(spots.begin(), spots.end());
        for (std::size_t i = 1; i < spots.size(); i++) EXPECT_LT(spots[i] - spots[i - 1], 0.35f);
    }
}

/// Others ask for the peak of a number and press it down by its factor.
TEST(Emitter, NumbersTellTheirPeak)
{
    Amount speed(3, 6);
    speed.factor *= 5 / speed.Peak();
    EXPECT_FLOAT_EQ(speed.At(0, 1), 5);
    EXPECT_FLOAT_EQ(speed.At(0, 0), 2.5f);
    Amount size;
    size.upper.keys = {{0, 1}, {0.5f, 4}, {1, 2}};
    EXPECT_FLOAT_EQ(size.Peak(), 4);
}
