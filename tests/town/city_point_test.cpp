#include "game/town/city_point.h"

#include "engine/data/preferences.h"
#include "game/town/city_wallet.h"
#include "game/vehicles/services/fuel_station.h"
#include "tests/temp_folder.h"
#include "tests/test_world.h"

using namespace KelboGame::Town;
using Engine::Vec3;

TEST(CityPoint, HoldsWhoStandsWithin)
{
    TestWorld world;
    auto& point = world.Add<CityPoint>();
    point.kind = CityPointKind::Fuel;
    EXPECT_TRUE(point.Contains({2.9f, 0, 0}));
    EXPECT_FALSE(point.Contains({3, 0, 0}));
    auto& forecourt = world.Add<Engine::Physics::Collider>();
    forecourt.object.SetPosition({172, -0.25f, 152.5f});    // its top lies at 0.05
    forecourt.SetBox({24, 0.6f, 27});
    auto& station = point.object.Add<KelboGame::Vehicles::FuelStation>();
    station.forecourt = forecourt;
    struct { Vec3 at; bool inside; } cases[] = {{{160.2f, 0, 152}, false}, {{160.3f, 0, 152}, true}, {{172, 2.95f, 152}, true},
                                                {{172, 3.15f, 152}, false}, {{172, -0.65f, 152}, false}};
    for (const auto& c : cases) EXPECT_EQ(point.Contains(c.at), c.inside) << c.at.x << " " << c.at.y;
    point.kind = CityPointKind::Cars;
    EXPECT_FALSE(point.Contains({172, 0, 152}));
}

TEST(CityPoint, HandsOutWhatIsNoLongerOnSale)
{
    const TempFolder folder;
    Engine::Preferences store(folder / "");
    CityWallet wallet(store, "Wallet", 1000);
    TestWorld world;
    auto& point = world.Add<CityPoint>();
    point.offers = {{.id = "new"}};
    point.collectionOnlyVehicles = {{.id = "old"}, {.id = "older"}};
    ASSERT_TRUE(wallet.Buy("older", 5, true));
    const auto available = point.AvailableOffers(wallet);
    ASSERT_EQ(available.size(), 2u);
    EXPECT_EQ(available[1]->id, "older");
    EXPECT_TRUE(point.IsCollectionOnly(*available[1]));
    EXPECT_FALSE(point.IsCollectionOnly(*available[0]));
}

TEST(CityOffer, SellsNoVehicleThatCantBeLoaded)
{
    TestWorld world;
    const CityOffer offer{.deliveryResource = "Deliveries/none", .deliveryModelName = "Cart"};
    EXPECT_TRUE(offer.HasVehicle());
    EXPECT_EQ(offer.LoadVehicle(world), nullptr);
    EXPECT_EQ(offer.ModelName(world), "Cart");
    const CityOffer broken{.vehicleTemplate = "none", .deliveryResource = "Deliveries/none"};
    EXPECT_EQ(broken.LoadVehicle(world), nullptr);
    EXPECT_FALSE(broken.Profile(world));
}
