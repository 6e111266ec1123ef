#include "engine/physics/body.h"
#include "game/town/parked_two_wheeler.h"
#include "tests/town/market.h"

using namespace Engine;
using namespace KelboGame::Town;

TEST(ParkedTwoWheelers, GiveWayToCarsAndStandUpAgain)
{
    struct { const char* name; float mass, kph; } cases[] = {{"a scooter", 105, 30}, {"a bicycle", 16, 30}, {"pushed aside", 105, 8}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Market market;
        auto& car = KelboGame::Vehicles::Make(market, "tavren-velano", {{0, 0.05f, 0}, {}});
        market.town->Own().familyVehicles = {car};
        market.town->object.Add<ParkedInTheWay>();
        Object& scooter = market.Create("Scooter");
        scooter.SetPosition({0.3f, 0.5f, 5});
        auto& solid = scooter.Add<Physics::Collider>();
        solid.SetBox({1.8f, 1, 0.6f});
        auto& parked = scooter.Add<ParkedTwoWheeler>();
        auto& row = market.Create("Row").Add<Render::Model>();
        parked.row = row, parked.one = "Market 7", parked.look = "parked scooter 0", parked.yaw = 90, parked.mass = c.mass;
        market.man.SetPosition({-2, 0, 0});
        market.Run(1);
        ASSERT_TRUE(market.town->TryEnterVehicle(car));
        EXPECT_TRUE(solid.IsEnabled());
        for (int step = 0; step < 100; step++) {
            car.object.Get<Physics::Body>()->SetVelocity(Forward * (c.kph / 3.6f));
            market.Run(0.04);
        }
        EXPECT_GT(car.object.Position().z, 5) << "through where it stood";
        EXPECT_GT(car.condition, 0.95f) << "it takes most of the blow along";
        ASSERT_EQ(row.changes.size(), 1u);
        EXPECT_TRUE(row.changes[0].hidden) << "the row shows it no more";

        car.object.SetPosition({0, 0.05f, 90});
        market.Run(9);
        EXPECT_TRUE(row.changes.empty());
        EXPECT_TRUE(solid.IsEnabled());
    }
}
