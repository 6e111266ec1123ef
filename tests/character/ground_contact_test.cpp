#include "engine/animation/figures.h"
#include "engine/data/asset.h"
#include "game/character/character_ground_contact.h"
#include "tests/character/on_foot.h"

using Engine::Animation::Role;
using Engine::Animation::Side;
using KelboGame::Character::CharacterGroundContact;

TEST(CharacterGroundContact, SetsFeetOnTheTreadsUnderARamp)
{
    OnFoot world;
    Engine::Animation::Figures::Of(world);
    const float run = 0.28f, rise = 0.165f;
    for (int i = 0; i < 10; i++) {
        auto& tread = world.Solid({0, rise * float(i) - 0.05f, 1 + run * (float(i) + 0.5f)}, {2, 0.1f, run});
        tread.object.layer = CharacterGroundContact::TreadLayer;
        tread.SetTrigger(true);
    }
    const float slope = std::atan2(rise, run);
    world.Solid({0, rise * 5 - 0.08f * std::cos(slope), 1 + run * 5 + 0.08f * std::sin(slope)},
                {2, 0.16f, std::hypot(run, rise) * 10}, -slope * Engine::DegreesPerRadian);

    Engine::Object& model = world.Create("Model", &world.man);
    model.SetActive(false);
    model.SetLocalPosition({0, -0.01f, 0});
    auto& figure = model.Add<Engine::Animation::Figure>();
    figure.model = "models/people/tavren_himalayan-tee";
    figure.motions = "motions/person";
    model.Add<CharacterGroundContact>();
    model.SetActive(true);
    world.motor.animator = figure;

    for (const float z : {1.7f, 2.1f, 2.5f, 2.9f}) {
        SCOPED_TRACE(z);
        world.man.SetPosition({0, rise * (z - 1) / run + 0.05f, z});
        world.Run(4);    // feet that stand take their time
        ASSERT_EQ(world.motor.Motion(), "Idle");
        for (const Side side : {Engine::Animation::LeftSide, Engine::Animation::RightSide}) {
            const Engine::Vec3 ankle = figure.Bone(Role::LeftFoot + side)->Position();
            const float sole = ankle.y - figure.AnkleHeight(side), step = sole / rise;
            EXPECT_NEAR(step, std::round(step), 0.08f) << "it stands on a tread";
            EXPECT_LT(std::fabs(sole - world.man.Position().y), 0.4f);
        }
    }
}
