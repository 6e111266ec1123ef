#include "engine/ui/picture.h"
#include "game/ui/popup_button_feedback.h"
#include "tests/ui/fixture/screen_world.h"

using Engine::Ui::Box;

TEST(PopupButtonFeedback, GivesWayUnderTheFingerAndBreathesWithoutOne)
{
    ScreenWorld world;
    Box& button = world.NewCanvas().New("Get App").Pin({0, 0}, {100, 100}, {200, 60});
    button.scale = Engine::Vec2{2, 1};
    button.Add<Engine::Ui::Picture>();
    auto& feedback = button.Add<KelboGame::PopupButtonFeedback>();
    const auto scale = [&] { return button.scale->x / 2; };

    const Engine::Vec2 middle = world.Centre(button);
    EXPECT_EQ(middle, Engine::Vec2(300, 130));
    world.Press({150, 110});
    EXPECT_LT(scale(), 1);
    EXPECT_GT(scale(), 0.95f);
    world.Next(10);
    EXPECT_EQ(scale(), 0.95f);
    EXPECT_LT(Length(world.Centre(button) - middle), 0.01f);
    world.Move({900, 600});    // off the button
    world.Next(10);
    EXPECT_EQ(scale(), 1);
    world.Lift({900, 600});

    feedback.pulse = true;
    float most = 0;
    for (int i = 0; i < 40; i++) {
        world.Next();
        most = std::max(most, scale());
    }
    EXPECT_NEAR(most, 1.035f, 0.001f);
    feedback.SetEnabled(false);
    EXPECT_EQ(button.scale(), (Engine::Vec2{2, 1}));
}
