#include "engine/animation/motion_set.h"
#include "game/character/standing_idle_variation.h"
#include "tests/character/in_person.h"

using Engine::Animation::MotionSet;
using KelboGame::Character::StandingIdleVariation;

namespace {

struct Idler : InPerson {
    Idler() { Appear(); }
    StandingIdleVariation& Begin() { return man.Add<StandingIdleVariation>(); }
    float Weight() const { return figure.LayerWeight(figure.LayerIndex("Standing idle variation")); }
};

}

TEST(StandingIdleVariation, BeginsWithARestAfterSomeSteps)
{
    Idler world;
    const auto& idle = world.Begin();
    for (int i = 0; i < 600 && idle.CurrentGesture() == 0; i++) world.Step(TestWorld::Frame);
    ASSERT_NE(idle.CurrentGesture(), 0);
    world.Hold({Engine::Key::W});
    world.Run(0.5);
    EXPECT_EQ(world.Weight(), 0);
    world.Hold({Engine::Key::W}, false);
    for (int i = 0; i < 120 && world.Weight() == 0; i++) world.Step(TestWorld::Frame);
    EXPECT_GT(world.Weight(), 0);
    EXPECT_EQ(idle.CurrentGesture(), 0);
}

/// Whoever has no gestures stands now this way, now that.
TEST(StandingIdleVariation, ChangesTheStyleOfALayerWithoutRests)
{
    Idler world;
    const auto usual = Engine::Load<MotionSet>("motions/person");
    MotionSet plain = *usual;
    plain.numbers.push_back("IdleStyle");
    plain.layers[1].states = {{.name = "Relaxed variation", .clip = "Rest"}};
    plain.Check();
    const auto kept = Engine::Replace("motions/plain", std::move(plain));
    world.figure.motions = "motions/plain";
    const auto& idle = world.Begin();
    std::vector<double> changes;
    float style = 0;
    world.Run(60, [&](double t) {
        if (std::exchange(style, world.figure.Number("IdleStyle")) != style) changes.push_back(t);
        EXPECT_EQ(idle.CurrentGesture(), 0);
    });
    ASSERT_GE(changes.size(), 4u);
    for (std::size_t i = 1; i < changes.size(); i++) {
        EXPECT_GE(changes[i] - changes[i - 1], 8.9);
        EXPECT_LE(changes[i] - changes[i - 1], 15.1);
    }
}
