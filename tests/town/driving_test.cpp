#include "engine/data/asset.h"
#include "game/base/phone_notices.h"
#include "game/vehicles/damage/vehicle_damage.h"
#include "tests/full_disk.h"
#include "tests/shell/test_ads.h"
#include "tests/town/market.h"
#include "tests/town/yard.h"

#include <filesystem>
#include <fstream>
#include <unistd.h>

using namespace Engine;
using KelboGame::Town::CityCommerce;

TEST(Driving, OneGetsIntoWhatStandsNearAndIsOnesOwn)
{
    struct { const char* name; Vec3 at; float speed; bool own, enters; } cases[] = {
        {"beside it", {3.4f, 0, 0}, 0, true, true}, {"too far away", {3.6f, 0, 0}, 0, true, false},
        {"rolling slowly", {3, 0, 0}, 7, true, true}, {"rolling on", {3, 0, 0}, 7.5f, true, false},
        {"somebody else's", {3, 0, 0}, 0, false, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Yard yard(c.at);
        yard.Roll(c.speed);
        if (!c.own) yard.town->Own().familyVehicles.clear();
        EXPECT_EQ(yard.town->TryEnterVehicle(yard.car), c.enters);
        EXPECT_EQ(yard.town->DrivingVehicle() == &yard.car, c.enters);
    }
}

TEST(Driving, OneKeyLeadsInAndOutAndEverythingComesBack)
{
    Yard yard;
    yard.camera.distance = 1.5f;
    yard.Press(Key::E);
    ASSERT_EQ(yard.town->DrivingVehicle(), &yard.car);
    EXPECT_EQ(yard.car.driver.Get(), &yard.input);
    EXPECT_EQ(yard.camera.target.Get(), &yard.car.object);
    EXPECT_FALSE(yard.motor.IsEnabled());

    yard.Roll(7.5f);
    yard.Press(Key::E);
    EXPECT_TRUE(yard.town->DrivingVehicle()) << "it must stop first";
    yard.Roll(7);
    yard.Press(Key::E);
    EXPECT_FALSE(yard.town->DrivingVehicle());
    EXPECT_FALSE(yard.car.driver);
    EXPECT_EQ(yard.camera.target.Get(), &yard.man);
    EXPECT_EQ(yard.camera.distance, 1.5f);
    EXPECT_TRUE(yard.motor.Live());
    EXPECT_NEAR(yard.man.Position().x, -2.2f, 0.1f) << "to the left of the car";
    EXPECT_NEAR(Heading(yard.man.Rotation() * Forward), 30, 1) << "facing as when he got in";
}

TEST(Driving, WithAWallBehindItOneLooksOverTheCar)
{
    for (const bool wall : {false, true}) {
        SCOPED_TRACE(wall);
        Yard yard;
        if (wall) yard.Solid({0, 2, -2.8f}, {12, 4, 1});
        ASSERT_TRUE(yard.town->TryEnterVehicle(yard.car));
        yard.Run(3);
        EXPECT_EQ(yard.eye.Position().z < -2.3f, !wall);
        if (wall) {
            EXPECT_GT(yard.eye.Position().y, 2) << "its roof is at 1.7";
        }
    }
}

TEST(Driving, OneGetsOutWhereThereIsRoom)
{
    struct { const char* name; std::vector<Vec3> walls; std::optional<Vec3> lands; } cases[] = {
        {"a wall to its left", {{-2, 1, 0}}, Vec3{2.2f, 0, 0}},
        {"walls on both sides", {{-2, 1, 0}, {2, 1, 0}}, Vec3{0, 0, -3.2f}},
        {"only ahead", {{-2, 1, 0}, {2, 1, 0}, {0, 1, -3.2f}}, Vec3{0, 0, 3.2f}},
        {"nowhere", {{-2, 1, 0}, {2, 1, 0}, {0, 1, -3.2f}, {0, 1, 3.2f}}, {}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Yard yard;
        ASSERT_TRUE(yard.town->TryEnterVehicle(yard.car));
        for (const Vec3 wall : c.walls) yard.Solid(wall, {1, 8, 1});    // higher than one looks for ground
        EXPECT_EQ(yard.town->TryExitVehicle(), c.lands.has_value());
        if (c.lands) {
            EXPECT_NEAR(Distance(yard.man.Position(), *c.lands), 0, 0.15f);
        }
    }
}

TEST(Driving, BetweenLowWallsOneClimbsOutRatherThanStay)
{
    Yard yard;
    ASSERT_TRUE(yard.town->TryEnterVehicle(yard.car));
    for (const float side : {-1.f, 1.f}) {
        yard.Solid({side * 1.5f, 0.5f, 0}, {0.2f, 1, 5.5f});
        yard.Solid({0, 0.5f, side * 2.65f}, {3, 1, 0.2f});
    }
    EXPECT_TRUE(yard.town->TryExitVehicle());
}

TEST(Driving, OneClimbsNoFartherThanOneMust)
{
    struct { const char* name; float stands; Vec3 at, size; } cases[] = {
        {"a broad wall to its left", 0, {-2.2f, 0.5f, 0}, {1.2f, 1, 5.5f}},
        {"no terrace to its left", 2.8f, {2, 1.4f, 0}, {7, 2.8f, 12}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Yard yard;
        ASSERT_TRUE(yard.town->TryEnterVehicle(yard.car));
        yard.car.object.SetPosition({0, c.stands, 0});
        yard.Solid(c.at, c.size);
        for (const float side : {-1.f, 1.f}) yard.Solid({0, c.stands + 0.5f, side * 2.65f}, {3, 1, 0.2f});
        yard.Solid({1.5f, c.stands + 0.5f, 0}, {0.2f, 1, 5.5f});
        ASSERT_TRUE(yard.town->TryExitVehicle());
        EXPECT_NEAR(yard.man.Position().y, c.stands, 0.2f);
    }
}

TEST(Driving, OneGetsOutOfACarOnItsRoofAndInAgain)
{
    struct { const char* name; float roll; std::vector<Vec3> walls; } cases[] = {
        {"on its roof", 180, {}}, {"on its side", 90, {}}, {"on its roof, room only behind it", 180, {{-2, 1, 0}, {2, 1, 0}}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Yard yard;
        ASSERT_TRUE(yard.town->TryEnterVehicle(yard.car));
        yard.car.object.SetPlace({{0, c.roll > 90 ? 1.75f : 1, 0}, Turn(c.roll, Forward)});
        yard.Run(2);
        for (const Vec3 wall : c.walls) yard.Solid(wall, {1, 8, 1});
        ASSERT_TRUE(yard.town->TryExitVehicle());
        EXPECT_LT(yard.man.Position().y, 0.2f);
        EXPECT_TRUE(yard.town->TryEnterVehicle(yard.car));
    }
}

TEST(Driving, InAGarageOneGetsOutOnItsOwnFloor)
{
    Yard yard;
    yard.Solid({0, 2.4f, 0}, {20, 0.3f, 20});    // the floor above
    ASSERT_TRUE(yard.town->TryEnterVehicle(yard.car));
    ASSERT_TRUE(yard.town->TryExitVehicle());
    EXPECT_LT(yard.man.Position().y, 0.2f);
}

TEST(Driving, SomeCarsWantAnAdvertisementFirst)
{
    KelboGame::Town::CityWallet::StartDrivingSession();
    for (const bool shown : {false, true}) {
        SCOPED_TRACE(shown);
        Yard yard;
        auto& ads = yard.Add<TestAds>();
        yard.car.offerId = "family-ridgeback";
        ASSERT_FALSE(yard.town->TryEnterVehicle(yard.car));
        ASSERT_TRUE(ads.shows);
        const auto reward = ads.End();
        EXPECT_EQ(reward.placement, "vehicle_family_ridgeback");
        if (shown && reward.grant()) reward.completed();
        if (!shown) reward.unavailable();
        EXPECT_TRUE(yard.town->DrivingVehicle());
        ASSERT_TRUE(yard.town->TryExitVehicle());
        yard.man.SetPosition({3, 0, 0});
        EXPECT_EQ(yard.town->TryEnterVehicle(yard.car), shown) << "a pass lasts, a favour doesn't";
    }
}

TEST(Driving, WhoseCarVanishesStandsWhereHeGotIn)
{
    Yard yard;
    ASSERT_TRUE(yard.town->TryEnterVehicle(yard.car));
    yard.car.object.SetPosition({40, 0, 0});
    yard.Run(0.1);
    Destroy(Ref<Object>(yard.car.object));
    yard.Run(0.1);
    EXPECT_TRUE(yard.motor.Live());
    EXPECT_NEAR(Distance(yard.man.Position(), {3, 0, 0}), 0, 0.1f);
}

TEST(Driving, AFailedSaveStopsNoDrive)
{
    Yard yard;
    const std::string store = yard.folder / "store";
    std::filesystem::remove_all(store);
    std::ofstream(store) << "a file where the folder was";
    ASSERT_TRUE(yard.town->TryEnterVehicle(yard.car));
    yard.Run(1);
    EXPECT_TRUE(yard.town->DrivingVehicle());
    std::filesystem::remove(store);
    yard.Run(20);
    EXPECT_NE(yard.Use<Preferences>(store).Text(yard.town->saveKey), "") << "the next period saves";
}

TEST(Driving, CarsWaitWhereTheyWereLeft)
{
    struct { const char* name; Vec3 left; float wall; Vec3 found; } cases[] = {    // wall: metres of it in the car
        {"in the market", {30, 0, 8}, 0, {30, 0, 8}}, {"where a wall is now", {30, 0, 8}, 1, {}},
        {"pressed against a wall", {30, 0, 8}, 0.04f, {30, 0, 8}}, {"where there is no ground any more", {300, 0, 8}, 0, {}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Yard yard;
        auto& state = yard.town->Wallet()->VehicleState("family-trekker");
        state = {.id = "family-trekker", .condition = 0.5f, .hasPosition = true, .position = c.left, .yaw = 90};
        state.hasFuelState = true;
        state.fuelLevel = 0.25f;
        ASSERT_TRUE(yard.town->Wallet()->EquipEyewear("none")) << "saves the record";
        const Box hull = yard.car.HullBox();
        if (c.wall > 0) yard.Solid({30.5f + hull.centre.z + hull.half.z - c.wall, 1, 8}, {1, 1, 1});

        auto& again = yard.Add<CityCommerce>();    // the next start of the game
        again.player = yard.motor;
        again.Own().familyVehicles = {yard.car};
        yard.Run(0.1);
        EXPECT_EQ(yard.car.condition, 0.5f);
        EXPECT_EQ(yard.car.fuelLevel, 0.25f);
        EXPECT_LE(Distance(yard.car.object.Position(), c.found), 0.04f) << "where a wall may push it";
        const float looks = c.found == Vec3{} ? 0 : 90;
        EXPECT_NEAR(Heading(yard.car.object.Rotation() * Forward), looks, 0.1f);
        again.Save();
        EXPECT_NEAR(again.Wallet()->VehicleState("family-trekker").yaw, looks, 0.1f);
    }
}

TEST(Driving, CarsWaitOnSlopesAndNeverInsideAnother)
{
    struct { const char* name; float slope; bool blocked, taken; Vec3 found; } cases[] = {
        {"on the ramp", 12, false, false, {30, 1.5f, 8}},
        {"where a wall is now", 0, true, false, {}},
        {"where a wall is now, and at home another car", 0, true, true, {-12, 0, 0}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Yard yard;
        yard.Solid({30, 1, 8}, {4, 1, 10}, c.slope);
        auto& state = yard.town->Wallet()->VehicleState("family-trekker");
        state = {.id = "family-trekker", .hasPosition = true, .position = {30, 1.5f, 8}};
        ASSERT_TRUE(yard.town->Wallet()->EquipEyewear("none")) << "saves the record";
        if (c.blocked) yard.Solid({30, 2.5f, 8}, {1, 1, 1});
        if (c.taken) yard.Solid({0, 1, 2}, {1, 1, 1});

        auto& again = yard.Add<CityCommerce>();
        again.player = yard.motor;
        again.Own().familyVehicles = {yard.car};
        again.Own().homePurchaseParking = {{{0, 0, 1}, {}}, {{-12, 0, 0}, {}}};
        yard.Run(0.1);
        EXPECT_NEAR(Distance(yard.car.object.Position(), c.found), 0, 0.01f);
        EXPECT_NEAR(Dot(yard.car.object.Rotation() * Up, Turn(c.slope, Right) * Up), 1, 0.001f);
    }
}

TEST(Driving, ACarWithALooseBonnetWaitsThereToo)
{
    Market market;
    auto& car = KelboGame::Vehicles::Make(market, "tavren-velano", {{-20, 0.05f, 0}, {}});
    car.offerId = "family-trekker";
    auto& state = market.town->Wallet()->VehicleState("family-trekker");
    state = {.id = "family-trekker", .hasPosition = true, .position = {30, 0.05f, 8}};
    state.parts = {{"bonnet", 0.5f, {0, 0.8f, 1.8f}}};
    ASSERT_TRUE(market.town->Wallet()->EquipEyewear("none")) << "saves the record";

    auto& again = market.Add<CityCommerce>();
    again.player = market.motor;
    again.Own().familyVehicles = {car};
    market.Run(1);
    ASSERT_EQ(car.object.Get<KelboGame::Vehicles::VehicleDamage>()->LooseParts(), 1);
    EXPECT_NEAR(Distance(car.object.Position(), {30, 0, 8}), 0, 0.2f);
}

namespace {

struct Told final : Component, KelboGame::PhoneNotices {
    std::vector<std::string> texts;
    bool Ready() const override { return true; }
    void Notify(const std::string& text) override { texts.push_back(text); }
};

}

TEST(Driving, TellsOnceThatNothingCanBeSaved)
{
    Yard yard;
    const auto& told = yard.Add<Told>();
    ASSERT_TRUE(yard.town->TryEnterVehicle(yard.car));
    const FullDisk full(10);
    for (int i = 0; i < 5000 && told.texts.empty(); i++) yard.Run(1), usleep(5000);    // a worker writes
    yard.Run(25);
    yard.town->TryExitVehicle();
    EXPECT_EQ(told.texts, std::vector<std::string>{"Your game can't be saved. This device is full or write-protected."});
}
