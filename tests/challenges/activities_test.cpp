#include "game/challenges/badminton/badminton_court.h"
#include "game/challenges/bonus_receipt.h"
#include "game/challenges/race/circuit_opponent.h"
#include "tests/challenges/at_the_place.h"
#include "tests/shell/test_ads.h"

using namespace Engine;
using namespace KelboGame;

namespace {

constexpr const char *Circuit = "Velora Circuit", *Yard = "South Approach Stunt Run";

/// Takes the car to all coins at once.
void Collect(AtThePlace& town)
{
    for (const Vec3 coin : town.spot->coins) {
        town.car->object.SetPosition(Vec3{coin.x, 0.1f, coin.z} + Vec3{0, 0, -1});
        town.Run(0.04);
        town.car->object.SetPosition(Vec3{coin.x, 0.1f, coin.z});
        town.Run(0.04);
    }
}

}

TEST(Activities, TakeThePlayersOfTheirPlaceAlong)
{
    TestWorld world;
    auto& spot = world.Add<Challenges::ActivityPoint>();
    spot.sportsPlayers = {world.Create("Keeper", &spot.object)};
    const auto& copy = *world.Copy(spot.object).Get<Challenges::ActivityPoint>();
    ASSERT_EQ(copy.sportsPlayers.size(), 1u);
    EXPECT_EQ(copy.sportsPlayers[0].Get(), copy.object.Child("Keeper"));
}

TEST(Activities, WantACarThatCanDrive)
{
    struct { const char* name; float kph, fuel, condition; bool begins; } cases[] = {
        {"a slow one", 7.5f, 1, 1, true}, {"too fast", 9, 1, 1, false}, {"an empty tank", 0, 0, 1, false}, {"nearly a wreck", 0, 1, 0.12f, true}, {"a wreck", 0, 1, 0.11f, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        AtThePlace town(Yard);
        town.car->fuelLevel = c.fuel, town.car->condition = c.condition;
        town.car->object.Get<Physics::Body>()->SetVelocity(Forward * (c.kph / 3.6f));
        EXPECT_EQ(town.director().TryBegin(*town.spot), c.begins);
    }
}

TEST(Activities, GiveEverythingBackHoweverTheyEnd)
{
    struct { const char* name; std::function<void(AtThePlace&)> end; } cases[] = {
        {"Escape", [](AtThePlace& town) { town.Press(Key::Escape); }},
        {"the gamepad", [](AtThePlace& town) { town.Press(Key::PadEast); }},
        {"the phone goes into the pocket", [](AtThePlace& town) { town.Pause(true), town.Pause(false); }},
        {"the place closes", [](AtThePlace& town) { town.spot->object.SetActive(false); }},
        {"the car vanishes", [](AtThePlace& town) { Destroy(Ref(town.car->object)); }},
        {"the rival vanishes", [](AtThePlace& town) { Destroy(Ref(town.First<Challenges::CircuitOpponent>()->object)); }}};
    for (const float seconds : {1.f, 5.f})
        for (const auto& c : cases) {
            SCOPED_TRACE(c.name + std::string(seconds > 3 ? " while they race" : " on the grid"));
            AtThePlace town(Circuit);
            const std::int32_t coins = town.Coins();
            ASSERT_TRUE(town.director().TryBegin(*town.spot));
            town.Run(seconds);
            EXPECT_EQ(town.controls().readDevices, seconds > 3);
            c.end(town);
            town.Run(0.1);
            EXPECT_FALSE(town.director().Busy());
            EXPECT_TRUE(town.controls().readDevices);
            EXPECT_TRUE(town.commerce().player->orbit->IsEnabled());
            EXPECT_FALSE(town.First<Challenges::CircuitOpponent>());
            EXPECT_FALSE(town.commerce().DrivingVehicle() && town.car->ServiceBrake());
            EXPECT_EQ(town.Coins(), coins);
        }
}

TEST(Activities, RacesAreWonByWhoeverIsRoundFirst)
{
    for (const bool wins : {true, false}) {
        SCOPED_TRACE(wins);
        AtThePlace town(Circuit);
        const std::int32_t coins = town.Coins();
        ASSERT_TRUE(town.director().TryBegin(*town.spot));
        town.Run(3.5);
        const std::vector<Vec3>& route = town.spot->route;
        Object& first = wins ? town.car->object : town.First<Challenges::CircuitOpponent>()->object;
        for (std::size_t i = 1; i <= 3 * route.size(); i++) {
            ASSERT_FALSE(town.director().Earned()) << "only the third lap counts";
            const Vec3 gate = route[i % route.size()], way = Normal(gate - route[i - 1 - (i - 1) / route.size() * route.size()]);
            for (const float beyond : {-1.f, 1.f}) first.SetPosition(gate + way * beyond + Up * 0.1f), town.Run(0.02);
        }
        EXPECT_EQ(town.director().Message(), wins ? "First place" : "Second place");
        EXPECT_EQ(town.Coins() - coins, wins ? 1500 : 0);
    }
}

TEST(Activities, RacesEndWithTheCar)
{
    struct { const char* name; float fuel, condition; } cases[] = {{"a wreck", 1, 0.04f}, {"an empty tank", 0, 1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        AtThePlace town(Circuit);
        ASSERT_TRUE(town.director().TryBegin(*town.spot));
        town.Run(4);
        town.car->fuelLevel = c.fuel, town.car->condition = c.condition;
        town.Run(0.1);
        EXPECT_EQ(town.director().Message(), "Race ended");
        town.director().CloseResult();
        EXPECT_FALSE(town.director().Busy());
        EXPECT_TRUE(town.controls().readDevices);
    }
}

TEST(Activities, RacesNeedAFreeGrid)
{
    AtThePlace town(Circuit);
    auto& parked = Vehicles::Make(town, "velora-volt", {town.spot->route[0] + Vec3{1, 0.1f, 2}, {}});
    EXPECT_FALSE(town.director().TryBegin(*town.spot));
    Destroy(Ref(parked.object));
    EXPECT_TRUE(town.director().TryBegin(*town.spot));
}

TEST(Activities, CoinsAreTakenFromTheWayOfACar)
{
    struct { const char* name; Vec3 from, to; int taken; } cases[] = {
        {"past it", {-2.1f, 0, -5}, {-2.1f, 0, 5}, 1}, {"too far past it", {-2.3f, 0, -5}, {-2.3f, 0, 5}, 0},
        {"short of it", {0, 0, -9}, {0, 0, -2.3f}, 0}, {"set down beyond it", {0, 0, -23}, {0, 0, 23}, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        AtThePlace town(Yard);
        town.spot->coins = {Vec3{270, 0.7f, -330}, Vec3{0, -100, 0}};
        const auto put = [&](Vec3 off) { town.car->object.SetPosition(Vec3{270, 0, -330} + off), town.Run(0.01); };
        town.car->object.Get<Physics::Body>()->SetKinematic(true);
        ASSERT_TRUE(town.director().TryBegin(*town.spot));
        for (const Vec3 off : {c.from, c.from, c.to}) put(off);
        EXPECT_EQ(town.director().Message().substr(0, 5), std::to_string(c.taken) + " / 2");
    }
}

TEST(Activities, PayOnce)
{
    AtThePlace town(Yard);
    const std::int32_t coins = town.Coins();
    ASSERT_TRUE(town.director().TryBegin(*town.spot));
    town.Run(0.1);
    Collect(town);
    EXPECT_EQ(town.director().Phase(), "Result");
    EXPECT_EQ(town.director().Earned(), 9000);
    EXPECT_EQ(town.Coins(), coins + 9000);
    EXPECT_TRUE(town.car->ServiceBrake());
    town.director().CloseResult();
    EXPECT_FALSE(town.director().Busy());
    EXPECT_EQ(town.Coins(), coins + 9000);
    EXPECT_FALSE(town.car->ServiceBrake());
    town.car->object.SetPosition(town.spot->object.Position() + Up * 0.1f);
    for (const bool again : {false, true}) {
        town.Run(3);
        town.director().StartNearby();
        EXPECT_EQ(town.director().Busy(), again) << "he has a moment for himself";
    }
}

TEST(Activities, WaitForABankThatRefuses)
{
    AtThePlace town(Yard);
    ASSERT_TRUE(town.director().TryBegin(*town.spot));
    town.spot->reward = 5000;    // the bank pays 10,000 at most
    Collect(town);
    EXPECT_EQ(town.director().Message(), "Invalid activity reward.");
    town.director().CloseResult();
    EXPECT_TRUE(town.director().Busy());
    town.Press(Key::Escape);
    EXPECT_FALSE(town.director().Busy());
}

TEST(Activities, DoubleTheirRewardOnceForAnAdvertisement)
{
    EXPECT_EQ(Challenges::BonusReceipt(std::string(32, '0')), "89ba32c7c4e2c68c448dcd5d7a283ce1");
    AtThePlace town(Yard);
    auto& ads = town.Add<TestAds>();
    const std::int32_t coins = town.Coins();
    town.director().StartNearby();
    ASSERT_TRUE(ads.shows);
    Character::Moment::Of(town).Ask(ads, Character::Busy::Advertisement, [&] { return ads.Busy(); });
    EXPECT_FALSE(town.commerce().TryExitVehicle()) << "it waits for him in his car";
    EXPECT_EQ(ads.shows->placement, "mission_entry_stuntrun");
    EXPECT_FALSE(town.director().Busy());
    ads.End().unavailable();
    ASSERT_TRUE(town.director().Busy());
    Collect(town);
    ASSERT_TRUE(town.director().CanDoubleReward());
    town.director().DoubleReward();
    const auto bonus = ads.End();
    bonus.unavailable();
    EXPECT_TRUE(bonus.grant()) << "already received";
    EXPECT_EQ(town.Coins(), coins + 18000);
    EXPECT_FALSE(town.director().CanDoubleReward());
    town.Run(0.1);
    EXPECT_EQ(town.Find("Challenge result")->Child("Reward")->Get<Ui::Label>()->text(), "+18,000 coins");
}
