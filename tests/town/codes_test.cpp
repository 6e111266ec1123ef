#include "engine/maths/ground.h"
#include "game/vehicles/services/vehicle_recovery_planner.h"
#include "tests/town/market.h"

using namespace Engine;
using namespace KelboGame::Town;

namespace {

struct Road : Market {
    explicit Road(float yaw = 0)
    {
        town->object.Add<KelboGame::Vehicles::VehicleRecoveryPlanner>();
        man.SetPlace({{-60, 0, 0}, Turn(yaw, Up)});
        Run(0.1);
    }
    const KelboGame::Vehicles::CityVehicle* Called()
    {
        return town->Own().Nearest(man.Position(), [](const auto&) { return true; });
    }
};

}

TEST(VehicleCodes, BringACarToWhereThereIsRoom)
{
    struct { const char* name; std::vector<Box> things; std::optional<Vec3> lands; float traffic; } cases[] = {
        {"an open road", {}, Vec3{0, 0, 3.35f}},
        {"a post ahead", {{{0, 1, 3}, {0.1f, 1, 0.1f}}}, Vec3{2.37f, 0, 2.37f}},
        {"a car that comes along the road", {}, Vec3{2.37f, 0, 2.37f}, 24},
        {"one that can still stop", {}, Vec3{0, 0, 3.35f}, 34},
        {"a hole ahead on the right, too", {{{0, 1, 3}, {0.1f, 1, 0.1f}}, {{4, 1, 4}, {1, 1, 1}}}, Vec3{-2.37f, 0, 2.37f}},
        {"a narrow lane", {{{2.5f, 1, 0}, {0.2f, 1, 20}}, {{-2.5f, 1, 0}, {0.2f, 1, 20}}, {{0, 1, 3}, {2, 1, 0.1f}}, {{0, 1, -3}, {2, 1, 0.1f}}}, {}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Road road(90);
        const auto there = [&](Vec3 at) { return Vec3{-60, 0, 0} + Turn(90, Up) * at; };
        for (const Box& thing : c.things) road.Solid(there(thing.centre), {thing.half.z * 2, thing.half.y * 2, thing.half.x * 2});
        if (c.traffic) {
            auto& car = KelboGame::Vehicles::Make(road, "tavren-velano", {there({0, 0, c.traffic}), Turn(-90, Up)});
            car.object.Get<Physics::Body>()->SetVelocity(there({0, 0, -10}) - there({}));
        }
        const auto answer = road.town->Own().TrySpawnCodeVehicle("86498649");
        ASSERT_EQ(answer.delivered, c.lands.has_value()) << answer.message;
        if (!c.lands) {
            EXPECT_EQ(answer.message, "No clear space nearby. Try again on a wider road.");
            continue;
        }
        EXPECT_EQ(answer.message, "Rocket Roadster is ready to drive.");
        EXPECT_LT(GroundDistance(road.Called()->object.Position(), there(*c.lands)), 0.01f);
        EXPECT_NEAR(Heading(road.Called()->object.Rotation() * Forward), 90, 0.1f);
    }
}

TEST(VehicleCodes, BringTheSameCarAgain)
{
    Road road;
    ASSERT_TRUE(road.town->Own().TrySpawnCodeVehicle("86498649").delivered);
    road.Run(1);
    const auto* car = road.Called();
    EXPECT_TRUE(road.town->Own().Has(*car));
    EXPECT_EQ(road.town->Own().TrySpawnCodeVehicle("86498649").message, "Rocket Roadster is already nearby.");

    road.Called()->object.SetRotation(Turn(90, Forward));
    EXPECT_EQ(road.town->Own().TrySpawnCodeVehicle("86498649").message, "Rocket Roadster is ready to drive.") << "lying";
    EXPECT_FALSE(car->Tipped());

    road.man.SetPosition({-20, 0, 30});
    road.Run(0.1);
    EXPECT_EQ(road.town->Own().TrySpawnCodeVehicle("86498649").message, "Rocket Roadster is ready to drive.");
    EXPECT_EQ(road.All<KelboGame::Vehicles::CityVehicle>(), std::vector{const_cast<KelboGame::Vehicles::CityVehicle*>(car)});
    EXPECT_NEAR(car->object.Position().z, 33.35f, 0.1f);
}

TEST(VehicleCodes, MakeAMotorcycleAnewEachTime)
{
    Road road;
    ASSERT_EQ(road.town->Own().TrySpawnCodeVehicle("71537153").message, "Varnok 2000cc is ready to ride.");
    road.Run(2);
    EXPECT_LT(Distance(road.Called()->object.Position(), {-60, 0, 2.65f}), 0.05f) << "it stands there";
    road.Called()->object.Get<KelboGame::Vehicles::CityVehicle>()->dirt = 0.5f;
    EXPECT_EQ(road.town->Own().TrySpawnCodeVehicleById("varnok_2000").message, "Varnok 2000cc is already nearby.");
    road.man.SetPosition({-20, 0, 30});
    road.Run(0.1);
    ASSERT_TRUE(road.town->Own().TrySpawnCodeVehicle("71537153").delivered);
    road.Run(0.1);
    ASSERT_EQ(road.All<KelboGame::Vehicles::CityVehicle>().size(), 1u);
    EXPECT_EQ(road.Called()->dirt, 0.5f);
    for (const char* id : {"raijin_hx", "raijin_kr10", "baraati"}) EXPECT_TRUE(road.town->Own().TrySpawnCodeVehicleById(id).delivered) << id;
}

TEST(VehicleCodes, OneRideOfTheCatalogueAtATime)
{
    Road road;
    ASSERT_TRUE(road.town->Own().TrySpawnCodeVehicleById("tavren_velano").delivered);
    road.Run(0.5);
    EXPECT_EQ(road.Called()->offerId, "code-tavren-velano");
    road.Called()->object.Get<Physics::Body>()->SetVelocity({0, 0, 3});
    EXPECT_EQ(road.town->Own().TrySpawnCodeVehicleById("velora_volt").message, "Park the car you called before calling another.");
    road.Called()->object.Get<Physics::Body>()->SetVelocity({});
    ASSERT_TRUE(road.town->Own().TrySpawnCodeVehicleById("velora_volt").delivered);
    road.Run(0.1);
    ASSERT_EQ(road.All<KelboGame::Vehicles::CityVehicle>().size(), 1u);
    EXPECT_EQ(road.Called()->offerId, "code-velora-volt");
    EXPECT_EQ(road.town->Own().TrySpawnCodeVehicleById("hovercraft").message, "Update Kelbo Ji to get this vehicle.");
}

TEST(VehicleCodes, AreKnownByTheirIdsAndMayBeSwitchedOff)
{
    for (const char* id : {"varnok_2000", "tavren_velano"}) EXPECT_TRUE(OwnVehicles::KnowsCodeVehicle(id)) << id;
    EXPECT_FALSE(OwnVehicles::KnowsCodeVehicle("unheard_of"));
    EXPECT_TRUE(VehicleDelivery::IsVehicleCode("71537153"));
    VehicleDelivery::LegacyDialCodes = false;
    EXPECT_FALSE(VehicleDelivery::IsVehicleCode("71537153"));
    VehicleDelivery::LegacyDialCodes = true;
}
