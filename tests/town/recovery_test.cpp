#include "engine/maths/ground.h"
#include "engine/platform/device.h"
#include "game/town/services/roadside_recovery.h"
#include "game/town/services/vehicle_recovery_cinematic.h"
#include "game/town/vehicle_hud.h"
#include "game/vehicles/brake_hold.h"
#include "game/vehicles/services/vehicle_recovery_planner.h"
#include "game/vehicles/vehicle_lift.h"
#include "tests/full_disk.h"
#include "tests/town/market.h"

using namespace Engine;
using namespace KelboGame::Town;
using KelboGame::Vehicles::CityVehicle;

namespace {

/// The player's car on a wide floor, and a garage at its far end.
struct Roadside : Market {
    CityPoint& garage = Add<CityPoint>();
    RoadsideRecovery* help = town->object.Get<RoadsideRecovery>();
    CityVehicle* car;

    explicit Roadside(const char* model = "tavren-velano")
    {
        garage.kind = CityPointKind::Repair;
        garage.radius = 9;
        garage.object.SetPosition({-60, 0, -60});
        car = &KelboGame::Vehicles::Make(*this, model, {{0, 0.05f, 0}, {}});
        man.SetPosition({-3, 0, 0});
        Open();
        Run(1);
    }
    void Open()
    {
        town->points = {garage};
        town->Own().familyVehicles = {*car};
        town->object.Add<KelboGame::Vehicles::VehicleRecoveryPlanner>();
        town->object.Add<VehicleRecoveryCinematic>();
    }
    void Drive() { ASSERT_TRUE(town->TryEnterVehicle(*car)); }
    std::int32_t& Coins() { return town->Wallet()->data.coins; }
    float Progress() { return town->object.Get<VehicleRecoveryCinematic>()->Progress(); }
};

}

TEST(Recovery, ComesForWhatStandsStill)
{
    struct { const char* name; float kph; const char* says; } cases[] = {{"crawling", 6.9f, "Roadside pickup dispatched"},
                                                                           {"too fast", 7.05f, "Stop your vehicle before requesting recovery."}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Roadside road;
        road.Drive();
        road.car->object.Get<Physics::Body>()->SetVelocity(Forward * (c.kph / 3.6f));
        EXPECT_EQ(road.help->TryRequestRecovery(false), c.says);
    }
}

TEST(Recovery, LeavesTheCarOnClearGround)
{
    Roadside road;
    road.Drive();
    road.help->TryRequestRecovery(false);
    EXPECT_FALSE(road.input.readDevices);
    const float before = road.Progress();
    road.Step(1);
    EXPECT_NEAR((road.Progress() - before) * 10, 0.1f, 0.001f) << "a long frame is no jump";
    road.clock.scale = 0;
    road.Run(1);
    EXPECT_NEAR((road.Progress() - before) * 10, 0.1f, 0.001f);
    road.clock.scale = 1;
    road.Run(9.8);
    EXPECT_TRUE(road.town->RecoveryInProgress());
    road.Run(0.5);
    EXPECT_FALSE(road.town->RecoveryInProgress());
    EXPECT_TRUE(road.input.readDevices);
    EXPECT_NEAR(road.car->object.Position().z, 6, 0.1f);
    EXPECT_NEAR(road.car->object.Position().y, 0, 0.05f) << "it stood there already";
    EXPECT_FALSE(road.car->recoveryHeld);
    EXPECT_FALSE(road.car->object.Get<Physics::Body>()->Kinematic());
}

TEST(Recovery, TheCarStandsUntilSomebodyDrivesAnew)
{
    struct { const char* name; void (*press)(Roadside&, Vec2 pedal, bool down); } ways[] = {
        {"thumb", [](Roadside& road, Vec2 pedal, bool down) {
             road.Use<Input>().FeedTouch(1, down ? PointerStep::Kind::Pressed : PointerStep::Kind::Lifted, pedal);
         }},
        {"key", [](Roadside& road, Vec2, bool down) { road.Hold({Key::W}, down); }},
        {"trigger", [](Roadside& road, Vec2, bool down) { road.Use<Input>().FeedTriggers({0, down ? 1.f : 0}); }}};
    struct { const char* name; bool truck, pressedMeanwhile; } cases[] = {
        {"towed", true, false}, {"towed, and pressed anew on the way", true, true}, {"set down at once", false, false}};
    for (const auto& way : ways)
        for (const auto& c : cases) {
            SCOPED_TRACE(std::string(way.name) + ", " + c.name);
            Roadside road;
            Platform::Device::Of(road).phone = true;
            road.town->object.Add<VehicleHud>();
            road.Drive();
            road.Run(0.1);
            const auto corners = road.Find("Accelerate")->Get<Ui::Box>()->Corners();
            const auto press = [&](bool down) { way.press(road, (corners[0] + corners[2]) * 0.5f, down), road.Run(0.1); };
            press(true);
            EXPECT_EQ(road.input.VehicleMove().y, 1);
            road.town->object.Get<VehicleRecoveryCinematic>()->SetEnabled(c.truck);
            road.help->TryRequestRecovery(false);
            EXPECT_EQ(road.town->RecoveryInProgress(), c.truck);
            road.Run(5);
            if (c.pressedMeanwhile) press(false), press(true);
            road.Run(6);
            EXPECT_FALSE(road.town->RecoveryInProgress());
            EXPECT_EQ(road.input.VehicleMove().y, c.pressedMeanwhile);
            press(false), press(true);
            EXPECT_EQ(road.input.VehicleMove().y, 1);
        }
}

TEST(Recovery, SetsACarFreeThatCannotTakeOff)
{
    Roadside road("tavren-k580");
    road.Drive();
    auto& lift = *road.car->object.Get<KelboGame::Vehicles::VehicleLift>();
    road.Solid({0, 2.6f, 0}, {4, 0.2f, 6});
    EXPECT_FALSE(lift.TryLift()) << "below a low roof";
    EXPECT_TRUE(road.help->TryRecoverFlightLaunch(*road.car));
    EXPECT_GT(Length(road.car->object.Position()), 2);
    road.Run(0.5);
    EXPECT_TRUE(lift.Boosting());
}

TEST(Recovery, KnowsWhomItComesFor)
{
    struct { const char* name; float away, up; const char* whom; } cases[] = {
        {"near", 13.9f, 0, "Tavren Velano"}, {"far", 14, 0, "No owned car nearby"}, {"in the room above", 2, 3.3f, "No owned car nearby"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Roadside road;
        road.man.SetPosition(road.car->object.Position() - Right * c.away + Up * c.up);
        EXPECT_EQ(road.help->RoadsideVehicleName(), c.whom);
    }
    Roadside bikes("raijin-kr10");
    EXPECT_TRUE(bikes.help->RoadsideIsBike());
    EXPECT_EQ(bikes.help->TryRequestRecovery(true), "Bikes don't get damaged. Use the nearby pickup.");
}

TEST(Recovery, SpendsTheFreeTowOnlyWhereSomebodyCanCome)
{
    struct { const char* name; float away; bool garage, comes; } cases[] = {
        {"beside it", 3, true, true}, {"far from it", 20, true, false}, {"nowhere to bring it", 3, false, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Roadside road;
        road.man.SetPosition({-c.away, 0, 0});
        road.garage.SetEnabled(c.garage);
        road.help->WatchGarageTow();
        EXPECT_EQ(road.help->RecoveryInProgress(), c.comes);
        EXPECT_EQ(road.town->Wallet()->data.garageAdUsed, c.comes);
    }
}

TEST(Recovery, TakesWhoeverWaitsBesideItAlong)
{
    Roadside road;
    road.Coins() = 300;
    ASSERT_EQ(road.help->TryRequestRecovery(true), "Service-centre recovery dispatched");
    EXPECT_EQ(road.Coins(), 0);
    EXPECT_FALSE(road.motor.IsEnabled());
    road.Run(15);
    EXPECT_FALSE(road.town->RecoveryInProgress());
    EXPECT_LT(Distance(road.car->object.Position(), road.garage.object.Position()), 1);
    const Vec3 toCar = road.car->object.Position() - road.man.Position();
    EXPECT_LT(Length(toCar), 6);
    EXPECT_GT(Dot(Normal(Flat(toCar)), road.man.Rotation() * Forward), 0.9f) << "he doesn't see it";
    EXPECT_TRUE(road.motor.IsEnabled());
    EXPECT_EQ(road.Coins(), 0);
}

TEST(Recovery, CostsNothingWhenItWasCalledOff)
{
    struct { const char* name; void (*ends)(Roadside&); } cases[] = {
        {"escape", [](Roadside& road) { road.Hold({Key::Escape}); }},
        {"the phone rings", [](Roadside& road) { road.Pause(true), road.Pause(false); }},
        {"the car is gone", [](Roadside& road) { road.car->object.SetActive(false); }}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Roadside road;
        road.Drive();
        road.Coins() = 300;
        const Place stood = road.car->object.WorldPlace();
        ASSERT_EQ(road.help->TryRequestRecovery(true), "Service-centre recovery dispatched");
        road.Run(11);
        c.ends(road);
        road.Run(0.05);
        EXPECT_FALSE(road.town->RecoveryInProgress());
        EXPECT_EQ(road.Coins(), 300);
        EXPECT_LT(Distance(road.car->object.Position(), stood.position), 0.001f);
    }
    Roadside poor;
    poor.Coins() = 299;
    EXPECT_EQ(poor.help->TryRequestRecovery(true), "Garage tow costs 300 coins, or use the one-time rewarded offer.");
}

TEST(Recovery, IsPaidBackOnlyWhenTheGameDiedOnTheWay)
{
    for (const bool arrives : {false, true}) {
        SCOPED_TRACE(arrives ? "the last save was refused" : "killed on the way");
        Roadside road;
        road.Drive();
        road.Coins() = 300;
        ASSERT_EQ(road.help->TryRequestRecovery(true), "Service-centre recovery dispatched");
        if (arrives) {
            {
                const FullDisk full(10);
                road.Run(15);
            }
            ASSERT_FALSE(road.town->RecoveryInProgress());
            ASSERT_TRUE(road.town->Save());
        } else road.Run(5);
        CityWallet next(road.Use<Preferences>(), CityWallet::DefaultKey, 0);
        EXPECT_EQ(next.data.coins, arrives ? 0 : 300);
    }
}

TEST(Recovery, IsOfferedToWhoeverIsStuck)
{
    struct { const char* name; bool gas, handbrake; float roll; bool offered, boards = false, dry = false; } cases[] = {
        {"against a wall", true, false, 0, true}, {"with the handbrake on", true, true, 0, false}, {"parked", false, false, 0, false},
        {"on its side", false, false, 90, true}, {"while somebody gets in", true, false, 90, false, true},
        {"with an empty tank", true, false, 0, false, false, true}, {"on its side, and dry", true, false, 90, true, false, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Roadside road;
        road.Solid({0, 1, 2.6f}, {8, 3, 1});
        road.Drive();
        road.car->object.SetPlace({{0, c.roll > 0 ? 1 : 0.05f, 0}, Turn(c.roll, Forward)});
        road.input.TouchMove = {0, c.gas ? 1.f : 0.f};
        road.input.TouchVehicleHandbrake = c.handbrake;
        if (c.dry) road.car->fuelLevel = 0;
        std::optional<KelboGame::Vehicles::BrakeHold> waits;
        if (c.boards) waits.emplace(*road.car, "boarding");
        road.Run(2.5);
        EXPECT_FALSE(road.town->RecoverySuggested());
        road.Run(3.5);
        EXPECT_EQ(road.town->RecoverySuggested(), c.offered);
    }
}

/// On a post a car trembles faster than one that stands.
TEST(Recovery, IsOfferedToWhoeverGetsNowhere)
{
    Roadside road;
    road.Drive();
    road.input.TouchMove = {0, 1};
    float speed = 1;
    road.Run(6, [&](double) { road.car->object.Get<Physics::Body>()->SetVelocity(Forward * (speed = -speed)); });
    EXPECT_TRUE(road.town->RecoverySuggested());
}

TEST(Recovery, TheCraneSetsDownOnlyWhereItMay)
{
    Roadside road;
    const auto& planner = *road.town->object.Get<KelboGame::Vehicles::VehicleRecoveryPlanner>();
    const auto anywhere = planner.TryCrane(*road.car);
    ASSERT_TRUE(anywhere);
    const Vec3 first = anywhere->destination;
    const auto elsewhere = planner.TryCrane(*road.car, [&](const Place& at) { return Distance(at.position, first) > 3; });
    ASSERT_TRUE(elsewhere);
    EXPECT_GT(Distance(elsewhere->destination, first), 3);
    EXPECT_FALSE(planner.TryCrane(*road.car, [](const Place&) { return false; }));
}

TEST(Recovery, OffersThePhoneOnlyInMud)
{
    Roadside road;
    road.Drive();
    EXPECT_FALSE(road.help->MudRecoverySuggested());
    EXPECT_EQ(road.help->OpenMudRoadside().message, "Roadside assistance is unavailable right now.");
}
