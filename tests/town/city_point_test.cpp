#include "game/town/city_point.h"

#include "engine/data/preferences.h"
#include "game/town/city_wallet.h"
#include "game/vehicles/services/fuel_station.h"
#include "tests/temp_folder.h"
#include "tests/test_world.h"

using namespace KelboGame::Town;
using Engine::Vec3;

namespace {

struct Forecourt final : KelboGame::Vehicles::FuelStation {
    bool Contains(Vec3 position) const override { return position.x < 0; }
};

}

TEST(CityPoint, HoldsWhoStandsWithin)
{
    TestWorld world;
    auto& point = world.Add<CityPoint>();
    point.kind = CityPointKind::Fuel;
    EXPECT_TRUE(point.Contains({2.9f, 0, 0}));
    EXPECT_FALSE(point.Contains({3, 0, 0}));
    point.object.Add<Forecourt>();
    EXPECT_TRUE(point.Contains({-90, 0, 0}));
    point.kind = CityPointKind::Cars;
    EXPECT_FALSE(point.Contains({-90, 0, 0}));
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
