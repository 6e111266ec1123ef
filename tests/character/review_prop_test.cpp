#include "game/character/motion_review_prop.h"
#include "tests/character/in_person.h"

TEST(MotionReviewProp, BringsASeatForWhoSits)
{
    InPerson world;
    world.Appear();
    world.motor.SetEnabled(false);
    Engine::Object& stool = world.Create("Stool");
    auto& prop = world.Add<KelboGame::Character::MotionReviewProp>();
    prop.animator = world.figure;
    prop.seat = stool;
    const struct { const char* state; bool there; } steps[] = {{"Idle", false}, {"Sit", true}, {"Walk", false}};
    for (const auto& s : steps) {
        world.figure.Fade(s.state, 0.3f);
        world.Run(0.1);
        EXPECT_TRUE(stool.IsActive() || !s.there) << s.state << " has begun";
        world.Run(0.5);
        EXPECT_EQ(stool.IsActive(), s.there) << s.state;
    }
}
