#include "engine/navigation/navigation.h"
#include "game/character/companion_follow.h"
#include "tests/test_house.h"

using KelboGame::Character::CompanionFollow;

TEST(CompanionFollow, ComesRoundCornersAndStopsAtAPoliteDistance)
{
    House house;
    Engine::Object& leader = house.Create("Leader");
    leader.SetPosition({9.4f, 0.5f, 4.4f});    // in the living room
    Engine::Object& friend_ = house.Create("Friend");
    friend_.SetPosition({7.2f, 0.52f, 14});    // in the corridor
    auto& follow = friend_.Add<CompanionFollow>();
    friend_.Get<Engine::Physics::Walker>()->SetCapsule(0.25f, 1.7f, {0, 0.85f, 0});
    follow.target = leader;
    const auto away = [&] { return Engine::Distance(friend_.Position(), leader.Position()); };

    house.Run(1);
    EXPECT_EQ(friend_.Get<KelboGame::Character::ThirdPersonMotor>()->Motion(), "Run");
    house.Run(14);
    EXPECT_NEAR(away(), follow.stopDistance, 0.1f);
    EXPECT_FALSE(follow.Following());

    leader.SetPosition(leader.Position() + Engine::Vec3{0, 0, -0.4f});    // not far enough to bother
    house.Run(1);
    EXPECT_FALSE(follow.Following());
}
