#include "engine/render/camera.h"
#include "engine/render/made_model.h"
#include "engine/render/model.h"
#include "game/vehicles/brake_hold.h"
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
        car.lights.Struck({}, c.strength);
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

TEST(RoadLight, LiesOnTheGroundAndPassesWhatStandsThere)
{
    const auto ramp = [](float z) { return std::clamp((z - 8) * 0.2f, 0.f, 2.f); };
    const auto kerb = [](float z) { return z < 9 ? 0 : 0.12f; };
    const auto flat = [](float) { return 0.f; };
    const struct {
        const char* name;
        float (*ground)(float z);
        void (*build)(Driven& car);
        float ends;    // metres ahead of the car's middle
    } cases[] = {
        {"a ramp", ramp, [](Driven& car) { car.Solid({0, 0.96f, 13.1f}, {10, 0.1f, 10.2f}, Engine::Turn(-11.31f, Engine::Right)), car.Solid({0, 1.95f, 38}, {10, 0.1f, 40}); }, 100},
        {"a kerb", kerb, [](Driven& car) { car.Solid({0, 0.06f, 59}, {10, 0.12f, 100}); }, 100},
        {"a wall", flat, [](Driven& car) { car.Solid({0, 1, 12}, {10, 2, 0.3f}); }, 12},
        {"somebody ahead", flat,
         [](Driven& car) { car.Solid({0, 0.7f, 12}, {1.7f, 1, 4}).object.Add<Engine::Physics::Body>().SetKinematic(true); }, 10},
        {"a lamp post", flat, [](Driven& car) { car.Solid({0, 2, 6}, {0.2f, 4, 0.2f}); }, 100}};
    for (const auto& c : cases) {
        Lit car(1);
        car.Create("Camera").Add<Engine::Render::Camera>().object.SetPosition({0, 3, -6});
        c.build(car);
        car.At(1, 0.5f);
        const auto* light = car.Find("Light on the road");
        ASSERT_TRUE(light) << c.name;
        const Engine::Render::Mesh& mesh = *light->Get<Engine::Render::MadeModel>()->mesh;
        float farthest = 0;
        for (std::size_t i = 0; i < mesh.positions.size(); i++) {
            if (!mesh.colours[i][3]) continue;
            const Engine::Vec3 at = mesh.positions[i];
            farthest = std::max(farthest, at.z);
            EXPECT_NEAR(at.y, c.ground(at.z), 0.1f) << c.name << " at " << at.z;
        }
        EXPECT_NEAR(farthest, std::min(c.ends, 27.8f), 1.5f) << c.name;
    }
}
