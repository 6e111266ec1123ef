#include "engine/data/files.h"
#include "engine/maths/ground.h"
#include "engine/render/picture.h"
#include "game/vehicles/bodywork/vehicle_fuel_port.h"
#include "game/vehicles/services/fuel_station.h"
#include "tests/review/track.h"

using namespace Engine;
using namespace KelboGame::Review;

TEST(Reports, CountWholeSteps)
{
    struct { float seconds; int steps; } cases[] = {{0, 0}, {0.18f, 10}, {0.45f, 23}, {0.46f, 23}, {1, 50}};
    for (const auto& c : cases) EXPECT_EQ(FleetDrivingValidation::Steps(c.seconds), c.steps) << c.seconds;
}

TEST(Reports, HaveShortNumbers)
{
    struct { float value; const char* text; } cases[] = {{3, "3"}, {2.5f, "2.5"}, {1.23456f, "1.235"}, {-0.0004f, "0"}, {12345.5f, "12345.5"}, {-2, "-2"}};
    for (const auto& c : cases) EXPECT_EQ(F(c.value), c.text);
    EXPECT_EQ(Row("a car", 1.5f, 4, true, false), "a car,1.5,4,True,False");
}

TEST(Reports, FindWhenASpeedWasReached)
{
    EXPECT_NEAR(FleetDrivingValidation::Crossing(58, 62, 60, 5), 4.99f, 0.0001f);
    EXPECT_NEAR(FleetDrivingValidation::Crossing(99.2f, 100.4f, 100, 8.24f), 8.2333f, 0.0001f);
    std::vector<float> times;
    for (int i = 150; i > 0; i--) times.push_back(float(i));
    EXPECT_EQ(FleetDrivingValidation::Percentile95(times), 143);
}

TEST(TestTrack, HasOneCarOutAtATime)
{
    Track track;
    const auto waiting = [&] {
        return std::ranges::count_if(track.review.lineup->Children(), [](const auto& car) { return car->IsActive(); });
    };
    const int cars = int(track.review.cars.size());
    EXPECT_EQ(waiting(), cars - 1);
    track.review.Select(-1);
    EXPECT_EQ(track.review.Selected, cars - 1);
    track.review.Select(cars);
    EXPECT_EQ(track.review.Selected, 0);
    track.Run(0.05);
    EXPECT_EQ(waiting(), cars - 1);
    EXPECT_EQ(track.All<KelboGame::Vehicles::CityVehicle>().size(), 1u);
}

TEST(TestTrack, FillsCarsUpFromEitherSide)
{
    struct { const char* car; float x; } cases[] = {{"tavren-velano", -16.6f}, {"tavren-porvanta", -23.4f}};
    Track track;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.car);
        track.Select(c.car);
        track.review.ParkForFuel();
        EXPECT_NEAR(track.At().x, c.x, 0.1f);
        const Vec3 port = track.review.Car->object.Get<KelboGame::Vehicles::VehicleFuelPort>()->Port();
        EXPECT_NEAR(GroundDistance(port, track.review.station->nozzleHome), 2.55f, 0.05f);
        track.Run(0.5);
        track.review.Car->fuelLevel = 1 - 0.005f / track.review.Car->FuelCapacity();
        EXPECT_FALSE(track.review.StartFuel());
        EXPECT_EQ(track.review.Status, "Tank full");
        track.review.Car->fuelLevel = 0.1f;
        const std::int32_t coins = track.review.Wallet->data.coins;
        ASSERT_TRUE(track.review.StartFuel()) << track.review.Status;
        track.Run(12.2);
        EXPECT_FALSE(track.review.Service->Running());
        EXPECT_EQ(coins - track.review.Wallet->data.coins, 1000);
        EXPECT_NEAR(track.review.Car->FuelAmount(), 0.1f * track.review.Car->FuelCapacity() + 10, 0.05f);
    }
}

TEST(TestTrack, IsDrivenByThumbs)
{
    using P = FleetDrivingReview;
    struct { const char* name; std::vector<int> pedals; Vec2 move; } cases[] = {
        {"gas", {P::Gas}, {0, 1}}, {"gas and reverse", {P::Gas, P::Reverse}, {0, 0}}, {"two on gas", {P::Gas, P::Gas}, {0, 1}}, {"left", {P::Left}, {-1, 0}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Track track(true);
        int finger = 1;
        for (const int pedal : c.pedals) {
            const Vec2 at = track.review.Pedal(pedal).Centre();
            track.Use<Input>().FeedTouch(finger++, PointerStep::Kind::Pressed, {at.x, track.review.UiHeight() - at.y});
        }
        track.Run(0.05);
        EXPECT_EQ(track.review.Controls->TouchMove, c.move);
    }
}

/// The quad has neither bonnet nor windscreen.
TEST(TestTrack, IsGivenBackWhenARunFails)
{
    Track track;
    track.review.cars = {"tavren-velano", "tavren-atv"};
    track.runs.pedalCars.clear();
    track.clock.scale = 0.5f;
    track.runs.RunCrashChecks(0, 2);
    EXPECT_FALSE(track.review.Testing) << "there are only two";
    track.runs.RunCrashChecks(0, 1);
    EXPECT_TRUE(track.review.Testing);
    for (int i = 0; i < 4000 && track.review.Testing; i++) track.Step(TestWorld::Frame);
    EXPECT_FALSE(track.review.Testing);
    EXPECT_EQ(track.clock.scale, 0.5f);
    const std::string report = Files::Read(track.folder / "fleet-crashes.csv").value_or("");
    EXPECT_EQ(std::ranges::count(report, '\n'), 2);
    EXPECT_TRUE(std::ranges::any_of(track.log, [](const std::string& line) { return line.find("Missing crash geometry for tavren-atv") != line.npos; }));
}

TEST(TestTrack, CanBeLeftInTheMiddleOfARun)
{
    Track track;
    track.runs.RunHandling(0, -1);
    track.Run(1);
    ASSERT_TRUE(track.review.Testing);
    track.runs.RunCrashChecks(0, 0);    // refused
    const SceneTask other = track.scenes.Open("WeatherReview");
    while (!other.Done()) track.Step(TestWorld::Frame);
    track.Run(0.1);
    EXPECT_EQ(track.clock.scale, 1);
    EXPECT_TRUE(track.All<KelboGame::Vehicles::CityVehicle>().empty());
}
