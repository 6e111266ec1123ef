#include "engine/render/model.h"
#include "game/vehicles/lights/road_light.h"
#include "game/vehicles/lights/vehicle_lights.h"
#include "tests/vehicles/driven.h"

using namespace KelboGame::Vehicles;

namespace {

/// A car on the road at night or by day, and what its lamps do.
class Lit : public Driven {
public:
    explicit Lit(float night = 0) : Driven("tavren-velano") { At(night); }

    void At(float night, float seconds = Step) { lights.LocalNightAmount = night, Run(seconds); }
    bool Burns(bool (*which)(const VehicleLamp&), bool right = false) const
    {
        const auto found = std::ranges::find_if(lights.lamps, [&](const VehicleLamp& l) { return which(l) && l.right == right; });
        EXPECT_TRUE(found != lights.lamps.end());
        return found->Lit;
    }

    VehicleLights& lights = *car.object.Get<VehicleLights>();
};

bool Head(const VehicleLamp& l) { return l.front && !l.daytimeRunning && !l.indicator; }
bool Day(const VehicleLamp& l) { return l.daytimeRunning; }
bool Brake(const VehicleLamp& l) { return l.brakeOnly; }
bool Reverse(const VehicleLamp& l) { return l.reverseOnly; }
bool Turn(const VehicleLamp& l) { return l.indicator && !l.front; }

}

TEST(VehicleLights, HeadlightsFollowTheNightUntilTheDriverSwitchesThem)
{
    Lit car;
    const struct {
        const char* name;
        float night;
        bool on;
    } day[] = {{"noon", 0, false}, {"dusk begins", 0.1f, false}, {"dusk", 0.18f, true}, {"dawn", 0.1f, true}, {"morning", 0.07f, false}};
    for (const auto& c : day) {
        car.At(c.night);
        EXPECT_EQ(car.lights.Headlights, c.on) << c.name;
        EXPECT_EQ(car.Burns(Head), c.on) << c.name;
    }
    car.At(1);
    car.car.driver = {};
    car.At(1);
    EXPECT_FALSE(car.lights.Headlights) << "nobody is in it";
    car.lights.ToggleHeadlights();
    car.At(0);
    EXPECT_TRUE(car.Burns(Head)) << "somebody left them on";
}

TEST(VehicleLights, TellWhatTheDriverDoes)
{
    Lit car;
    EXPECT_TRUE(car.Burns(Day) && car.Burns(Day, true));
    EXPECT_FALSE(car.Burns(Brake) || car.Burns(Reverse));

    car.lights.SetSignal(VehicleSignal::Left);
    bool blinked = false, wrong = false;
    car.Run(0.8, [&](double) { blinked |= car.Burns(Turn), wrong |= car.Burns(Turn, true); });
    EXPECT_TRUE(blinked && !wrong);
    EXPECT_FALSE(car.Burns(Day)) << "it makes way for the indicator";
    EXPECT_TRUE(car.Burns(Day, true));
    car.lights.SetSignal(VehicleSignal::Hazard);
    car.lights.SetSignal(VehicleSignal::Hazard);
    EXPECT_EQ(car.lights.Signal, VehicleSignal::Off) << "the same once more ends it";

    car.Go({0, -1}, 1.f);
    EXPECT_TRUE(car.Burns(Reverse));
    car.Go({0, 1});
    EXPECT_TRUE(car.Burns(Brake)) << "against its way";
}

TEST(VehicleLights, AHardBlowSetsOffTheHazardLights)
{
    const struct {
        float strength;
        double seconds;
        bool blinks;
    } cases[] = {{0.3f, 0.8, false}, {0.4f, 0.8, true}, {0.4f, 7.2, true}, {0.4f, 9, false}};
    for (const auto& c : cases) {
        Lit car;
        car.lights.Struck(c.strength);
        EXPECT_EQ(car.lights.ImpactPulse, c.strength);
        car.Run(c.seconds - 0.8);
        bool blinked = false;
        car.Run(0.8, [&](double) { blinked |= car.Burns(Turn) && car.Burns(Turn, true); });
        EXPECT_EQ(blinked, c.blinks) << c.strength << " after " << c.seconds;
    }
}

TEST(VehicleLights, DamagedLampsFlickerAndThenStayDark)
{
    int lit = 0;
    for (int i = 0; i < 1000; i++) {
        lit += LampRules::Works(0.5f, i * 0.013, 2);
        EXPECT_TRUE(LampRules::Works(0.2f, i * 0.013, 2));
        EXPECT_FALSE(LampRules::Works(0.9f, i * 0.013, 2));
    }
    EXPECT_GT(lit, 400);
    EXPECT_LT(lit, 900);
}

TEST(VehicleLights, SharedGlassShinesAsTheBrighterLamp)
{
    TestWorld world;
    auto& glass = world.Add<Engine::Render::Model>();
    Engine::Object& car = world.Create("Car");
    car.SetActive(false);
    car.Add<CityVehicle>();
    car.Add<VehicleLights>().lamps = {{.surfaces = {glass}, .emissionOnlySurface = true},
                                      {.surfaces = {glass}, .brakeOnly = true, .emissionOnlySurface = true}};
    car.SetActive(true);
    EXPECT_TRUE(glass.hidden);
    car.Get<VehicleLights>()->ToggleHeadlights();
    world.Step(TestWorld::Frame);
    EXPECT_FALSE(glass.hidden);
    const float tail = glass.values.Get("_EmissionColor")->x;
    BrakeHold hold(*car.Get<CityVehicle>(), "test");
    world.Step(TestWorld::Frame);
    EXPECT_GT(glass.values.Get("_EmissionColor")->x, tail);
    car.SetActive(false);
    EXPECT_TRUE(glass.hidden);
}

TEST(RoadLight, HasSixPlacesForTheTraffic)
{
    TestWorld world;
    RoadLight& road = RoadLight::Of(world);
    int first = road.Take(true);
    for (int i = 1; i < RoadLight::ForTraffic; i++) EXPECT_GE(road.Take(true), 0);
    EXPECT_EQ(road.Take(true), -1);
    EXPECT_GE(road.Take(false), 0) << "the player's own";
    road.Give(first);
    EXPECT_EQ(road.Take(true), first);
}
