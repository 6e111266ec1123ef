#include "game/character/player_controls.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/city_vehicle_state.h"
#include "tests/test_world.h"

using namespace KelboGame::Vehicles;

namespace {

Engine::Asset<VehicleProfile> Model(float massKg, float tank = 60, bool electric = false)
{
    return Engine::Asset<VehicleProfile>({.electric = electric, .massKg = massKg, .tank = tank});
}

}

TEST(VehicleFuel, BurnsByDistanceThrottleAndModel)
{
    const auto light = Model(1250), small = Model(950, 37), heavy = Model(2201, 80), electric = Model(3000, 100, true);
    const struct {
        const char* name;
        Engine::Asset<VehicleProfile> profile;
        float capacity, seconds, speed, throttle, left;
    } cases[] = {
        {"a kilometre at full throttle", {}, 60, 36, 27.78f, 1, 0.9746f},
        {"rolling", light, 60, 36, 27.78f, 0, 1 - (9 * 0.12f * 0.85f + 0.0108f) / 60},
        {"a small tank", small, 37, 36, 27.78f, 1, 1 - 1.5228f / 37},
        {"a heavy car", heavy, 80, 36, 27.78f, 1, 1 - (13 * 0.12f * 1.4f + 0.0108f) / 80},
        {"an electric one", electric, 100, 36, 27.78f, 1, 1 - 20 * 0.12f * 1.4f / 100},
        {"an electric one that waits", electric, 100, 3600, 0, 0, 1},
        {"idling", light, 60, 1000, 0, 0, 1 - 0.3f / 60},
        {"a speed beyond all", light, 60, 1, 1e9f, 0, 1 - (9 * 0.0015f * 12 * 0.85f + 0.0003f) / 60},
        {"the last drop", light, 60, 1e7f, 100, 1, 0},
        {"no number", light, 60, 36, NAN, 1, 1},
    };
    TestWorld world;
    for (const auto& c : cases) {
        auto& vehicle = world.Add<CityVehicle>();
        vehicle.profile = c.profile;
        vehicle.driver = world.Add<KelboGame::Character::PlayerControls>();
        EXPECT_EQ(vehicle.FuelCapacity(), c.capacity) << c.name;
        vehicle.ConsumeFuel(c.seconds, c.speed, c.throttle);
        EXPECT_NEAR(vehicle.fuelLevel, c.left, 0.0001f) << c.name;
        EXPECT_NEAR(vehicle.FuelMissing(), c.capacity * (1 - c.left), 0.01f) << c.name;
        EXPECT_EQ(vehicle.FuelEmpty(), c.left == 0) << c.name;
    }
}

TEST(VehicleFuel, IsSavedAndLoaded)
{
    TestWorld world;
    auto& vehicle = world.Add<CityVehicle>();
    CityVehicleState state;
    vehicle.fuelLevel = 0.25f;
    vehicle.ConsumeFuel(100, 30, 1);
    EXPECT_EQ(vehicle.fuelLevel, 0.25f) << "nobody drives";
    vehicle.SaveFuel(state);
    EXPECT_TRUE(state.hasFuelState);
    vehicle.LoadFuel(nullptr);
    EXPECT_EQ(vehicle.fuelLevel, 1);
    for (const auto& [saved, loaded] : {std::pair{0.25f, 0.25f}, {-1.f, 0.f}, {7.f, 1.f}, {NAN, 1.f}}) {
        state.fuelLevel = saved;
        vehicle.LoadFuel(&state);
        EXPECT_EQ(vehicle.fuelLevel, loaded);
    }
    state = {.fuelLevel = 0.25f};
    vehicle.LoadFuel(&state);
    EXPECT_EQ(vehicle.fuelLevel, 1) << "that level was never saved";
    state.hasFuelState = vehicle.bike = true;
    vehicle.LoadFuel(&state);
    EXPECT_EQ(vehicle.fuelLevel, 1) << "bikes never run dry";
}

TEST(VehicleProfile, GivesTorqueByEngineSpeed)
{
    VehicleProfile profile;
    for (const auto& [rpm, torque] : {std::pair{800.f, 110.f}, {2795.f, 200.f}, {6500.f, 120.f}, {0.f, 110.f}, {9000.f, 106.1f}})
        EXPECT_NEAR(profile.EngineTorque(rpm), torque, 0.05f) << rpm;
    profile.electric = true;
    EXPECT_EQ(profile.EngineTorque(0), 200);
    EXPECT_NEAR(profile.EngineTorque(6500), 100 * 9549.3f / 6500, 0.01f);
}
