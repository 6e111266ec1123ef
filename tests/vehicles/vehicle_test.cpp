#include "engine/render/camera.h"
#include "game/character/orbit_camera.h"
#include "game/vehicles/brake_hold.h"
#include "game/vehicles/vehicle_cabin.h"
#include "tests/vehicles/driven.h"

using namespace Engine;
using namespace KelboGame::Vehicles;

TEST(CityVehicle, BrakesBeforeItTurnsBack)
{
    Driven car("family-trekker");
    car.Go({}, 1.f);
    car.body.SetVelocity({0, 0, -3});
    car.Go({0, 1});
    EXPECT_TRUE(car.car.Braking());
    while (car.car.Braking()) car.Go({0, 1});
    Within("m/s backwards at which it drives", -car.Speed(), -0.01f, 0.5f);
    EXPECT_EQ(car.car.GearLabel(), "1");
    while (car.Speed() > -1) car.Go({0, -1});
    EXPECT_EQ(car.car.GearLabel(), "R");
    car.car.driver = {};
    EXPECT_EQ(car.car.GearLabel(), "P");
}

TEST(CityVehicle, RunsDry)
{
    Driven car("family-trekker");
    car.At(50);
    car.car.fuelLevel = 0;
    car.Go({0, 1}, 25.f);
    EXPECT_LT(car.Kph(), 0.1f);
    EXPECT_EQ(car.car.EngineRpm(), 0);
}

TEST(CityVehicle, IsSlowerWhenItIsDamaged)
{
    float before = 0;
    for (const float condition : {0.f, 0.5f, 1.f}) {
        Driven car("family-trekker");
        car.car.condition = condition;
        car.Go({0, 1}, 4.f);
        EXPECT_GT(car.Kph(), 1.2f * before) << condition;
        before = car.Kph();
    }
}

TEST(CityVehicle, StaysWhereSomebodyHoldsIt)
{
    Driven car("family-trekker");
    {
        const BrakeHold boarding(car.car, "boarding");
        std::optional<BrakeHold> pump(std::in_place, car.car, "fuel pump");
        pump.reset();
        car.Go({0, 1}, 2.f);
        EXPECT_LT(car.Kph(), 0.1f) << "the other one still holds it";
    }
    car.Go({0, 1}, 2.f);
    EXPECT_GT(car.Kph(), 5);
}

TEST(CityVehicle, IsDrivenByTheTrafficWithoutFuelOrDirt)
{
    Driven car("tavren-velano");
    car.car.driver = {};
    car.car.SetTrafficInput({0, 0.6f});
    car.Run(5);
    EXPECT_GT(car.Kph(), 20);
    EXPECT_EQ(car.car.fuelLevel, 1);
    EXPECT_EQ(car.car.dirt, 0);
    car.car.SetTrafficInput({0, 0});
    const BrakeHold light(car.car, "red light");
    car.Run(6);
    EXPECT_TRUE(car.body.Asleep()) << "who waits costs nothing";
}

TEST(CityVehicle, PushesASlowerOneAheadAndDentsBoth)
{
    Driven car("tavren-velano");
    CityVehicle& ahead = Make(car, "velora-volt", {car.At() + car.Ahead() * 12, {}});
    const auto pace = [&] { return ahead.SpeedKph(); };
    float faster = 0;
    for (double end = car.clock.Now() + 8; car.clock.Now() < end;) {
        ahead.SetTrafficInput({0, pace() < 29 ? 0.4f : 0});
        car.Go({0, 1});
        if (ahead.condition < 1) faster = std::max(faster, car.Kph() - pace());
    }
    EXPECT_LT(ahead.condition, 1);
    EXPECT_LT(car.car.condition, 1);
    EXPECT_LT(faster, 15) << "km/h, once they have met";
}

TEST(VehicleCabin, TurnsItsWheelAndTheHandsOnIt)
{
    Driven car("family-trekker");
    const VehicleCabin& cabin = *car.car.object.Get<VehicleCabin>();
    const auto height = [&](bool left) { return car.car.object.PointToLocal(cabin.WheelGrip(left)).y; };
    EXPECT_NEAR(height(true), height(false), 0.001f);
    car.Go({1, 0}, 2.f);
    EXPECT_NEAR(cabin.WheelAngle(), -cabin.steeringLock, 0.1f) << "clockwise for the driver";
    EXPECT_GT(height(true), height(false) + 0.25f) << "the left hand goes up";
    for (const bool left : {true, false})
        EXPECT_NEAR(Distance(cabin.WheelGrip(left), car.car.object.ToWorld().Point(cabin.steeringCenter)), cabin.steeringRadius, 0.01f);
}

TEST(VehicleCabin, ShowsHowFastItGoes)
{
    const struct {
        const char* name;
        std::size_t dials;
    } vehicles[] = {{"tavren-velano", 2}, {"baraati", 2}, {"varnok-2000", 1}, {"tavren-atv", 2}};
    for (const auto& [name, dials] : vehicles) {
        SCOPED_TRACE(name);
        Driven car(name);
        const VehicleCabin& cabin = *car.car.object.Below<VehicleCabin>(true);
        ASSERT_EQ(cabin.needles.size(), dials);
        const auto turned = [&](std::size_t needle) {    // degrees clockwise for the driver
            const Vec3 hand = cabin.needles[needle]->LocalRotation() * Right;
            return std::atan2(-Dot(hand, Normal(Cross(cabin.needleAxis, Right))), hand.x) * DegreesPerRadian;
        };
        EXPECT_NEAR(turned(0), 0, 1);
        car.At(car.profile.topSpeedKph / 2);
        EXPECT_NEAR(turned(0), 120, 10) << "half way from lower left to lower right";
        EXPECT_TRUE(dials < 2 || std::fabs(turned(1)) > 20) << "beyond half a turn it is below 0";
    }
}

TEST(OrbitCamera, FollowsACarAsFarBehindWhateverTheFramesTake)
{
    float nearest = 99, farthest = 0;
    for (const std::vector<double>& lengths : {std::vector{1 / 60.}, {1 / 30.}, {1 / 60., 1 / 60., 1 / 60., 1 / 30.}}) {
        Driven car("family-trekker");
        auto& camera = car.Create("Main camera").Add<KelboGame::Character::OrbitCamera>();
        camera.target = car.car.object;
        car.At(100);
        car.thumbs.TouchMove = {};
        for (std::size_t i = 0; i < 600; i++) {
            car.thumbs.TouchMove.y = car.Hold(100);
            car.World::Step(lengths[i % lengths.size()]);
            if (i < 400) continue;
            const float behind = car.At().z - camera.object.Position().z;
            nearest = std::min(nearest, behind), farthest = std::max(farthest, behind);
        }
    }
    EXPECT_LT(farthest - nearest, 0.04f);
}

/// Without a record of its own a model drives by the defaults.
TEST(VehicleProfile, DrivesByItsDefaults)
{
    TestWorld world;
    auto& floor = world.Create("Asphalt").Add<Physics::Collider>();
    floor.SetBox({100, 2, 8000}, {0, -1, 0});
    Object& object = world.Create("Car");
    object.SetActive(false);
    object.Add<Physics::Collider>().SetBox({1.7f, 1.1f, 3.9f}, {0, 0.78f, 0});
    auto& car = object.Add<CityVehicle>();
    car.profile = Asset<VehicleProfile>(VehicleProfile{});
    for (int i = 0; i < 4; i++) {
        Object& hub = world.Create("Hub", &object);
        hub.SetLocalPosition({i % 2 ? 0.75f : -0.75f, 0.31f, i < 2 ? 1.25f : -1.25f});
        car.wheels.push_back(hub.Add<Physics::Wheel>());
    }
    object.SetPosition({0, 0.02f, -3900});
    object.SetActive(true);
    car.driver = world.Add<KelboGame::Character::PlayerControls>();
    car.driver->TouchMove = {0, 1};
    float to100 = 0, fastest = 0;
    world.Run(60, [&](double t) {
        if (to100 == 0 && car.SpeedKph() >= 100) to100 = float(t);
        fastest = std::max(fastest, car.SpeedKph());
    });
    Within("0 to 100 km/h, s", to100, 8.2f, 9.2f);
    Within("top speed, km/h", fastest, 170, 180);
}
