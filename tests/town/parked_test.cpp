#include "engine/physics/body.h"
#include "game/town/parked_two_wheeler.h"
#include "tests/town/market.h"

using namespace Engine;
using namespace KelboGame::Town;

namespace {

/// A row of one, which stands there.
struct Row {
    Row(Market& market, Vec3 at, float mass) : scooter(market.Create("Scooter"))
    {
        scooter.SetPosition(at);
        solid.SetBox({1.8f, 1, 0.6f});
        auto& parked = scooter.Add<ParkedTwoWheeler>();
        parked.row = shown, parked.one = "Market 7", parked.look = "parked scooter 0", parked.yaw = 90, parked.mass = mass;
    }
    Object& scooter;
    Physics::Collider& solid = scooter.Add<Physics::Collider>();
    Render::Model& shown = scooter.world.Create("Row").Add<Render::Model>();
};

}

TEST(ParkedTwoWheelers, GiveWayToCarsAndStandUpAgain)
{
    struct { const char* name; float mass, kph; } cases[] = {{"a scooter", 105, 30}, {"a bicycle", 16, 30}, {"pushed aside", 105, 8}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Market market;
        auto& car = KelboGame::Vehicles::Make(market, "tavren-velano", {{0, 0.05f, 0}, {}});
        market.town->Own().familyVehicles = {car};
        market.town->object.Add<ParkedInTheWay>();
        const Row row(market, {0.3f, 0.5f, 5}, c.mass);
        market.man.SetPosition({-2, 0, 0});
        market.Run(1);
        ASSERT_TRUE(market.town->TryEnterVehicle(car));
        EXPECT_TRUE(row.solid.IsEnabled());
        for (int step = 0; step < 100; step++) {
            car.object.Get<Physics::Body>()->SetVelocity(Forward * (c.kph / 3.6f));
            market.Run(0.04);
        }
        EXPECT_GT(car.object.Position().z, 5) << "through where it stood";
        EXPECT_GT(car.condition, 0.95f) << "it takes most of the blow along";
        ASSERT_EQ(row.shown.changes.size(), 1u);
        EXPECT_TRUE(row.shown.changes[0].hidden) << "the row shows it no more";

        car.object.SetPosition({0, 0.05f, 90});
        market.Run(9);
        EXPECT_TRUE(row.shown.changes.empty());
        EXPECT_TRUE(row.solid.IsEnabled());
    }
}

TEST(ParkedTwoWheelers, StayAwayWhereACarWasLeft)
{
    Market market;
    auto& car = KelboGame::Vehicles::Make(market, "tavren-velano", {{-20, 0.05f, 0}, {}});
    car.offerId = "family-trekker";
    market.town->Wallet()->VehicleState("family-trekker") = {.id = "family-trekker", .hasPosition = true, .position = {30, 0.05f, 8}};
    ASSERT_TRUE(market.town->Wallet()->EquipEyewear("none")) << "saves the record";
    auto& again = market.Add<CityCommerce>();    // the next start of the game
    again.player = market.motor;
    again.Own().familyVehicles = {car};
    market.Run(0.1);
    const Row row(market, {30.4f, 0.5f, 8}, 105);    // the street comes later
    market.Run(9);
    EXPECT_NEAR(Distance(car.object.Position(), {30, 0, 8}), 0, 0.2f);
    EXPECT_FALSE(row.solid.IsEnabled());
    EXPECT_EQ(row.shown.changes.size(), 1u);
    car.object.SetPosition({30, 0.05f, 80});
    market.Run(9);
    EXPECT_TRUE(row.solid.IsEnabled());
}
