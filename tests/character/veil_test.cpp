#include "game/character/veil.h"

#include "engine/render/model.h"
#include "tests/test_world.h"

using Engine::Render::Model;
using KelboGame::Character::Veil;

TEST(Veil, GivesBackWhatItFoundInWhateverOrderSeveralEnd)
{
    for (const bool firstEndsFirst : {true, false}) {
        TestWorld world;
        auto &shirt = world.Create("Shirt").Add<Model>(), &cap = world.Create("Cap").Add<Model>();
        cap.hidden = true;
        Veil camera, talk;
        camera.Cover({&shirt, &cap});
        talk.Cover({&shirt});
        (firstEndsFirst ? camera : talk).Lift();
        EXPECT_TRUE(shirt.hidden);
        (firstEndsFirst ? talk : camera).Lift();
        EXPECT_FALSE(shirt.hidden);
        EXPECT_TRUE(cap.hidden);
    }
}
