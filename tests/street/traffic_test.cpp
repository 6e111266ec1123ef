#include "engine/render/camera.h"
#include "game/character/pavement_walker.h"
#include "game/street/traffic/traffic_appearance.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/damage/vehicle_damage.h"
#include "game/vehicles/lights/vehicle_lights.h"
#include "tests/street/road.h"

#include <set>

using namespace Engine;
using namespace KelboGame;
using namespace KelboGame::Street;

namespace {

const char* const Cars[] = {"Traffic/saloon", "Traffic/minivan", "Traffic/rickshaw", "Traffic/scooter", "Traffic/cycle"};

std::vector<Road::Lane> Straight() { return {Road::Way(0, 1, {{0, 0, 0}, {0, 0, 400}}, {1}), Road::Way(1, 2, {{0, 0, 404}, {0, 0, 500}})}; }

/// Two streets that cross at the origin, both straight on.
std::vector<Road::Lane> Crossing()
{
    return {Road::Way(0, 1, {{0, 0, -100}, {0, 0, -4}}, {1}), Road::Way(1, 2, {{0, 0, 4}, {0, 0, 300}}, {4}),
            Road::Way(3, 1, {{-100, 0, 0}, {-4, 0, 0}}, {3}), Road::Way(1, 4, {{4, 0, 0}, {300, 0, 0}}, {5}),
            Road::Way(2, 5, {{0, 0, 304}, {0, 0, 400}}),      Road::Way(4, 6, {{304, 0, 0}, {400, 0, 0}})};
}

/// Crosses the road without a look at it.
class Walker final : public Character::PavementWalker {
public:
    float HopLift() const override { return 0; }
    bool OnMesh() const override { return true; }
    Vec3 Velocity() const override { return way; }
    void PhysicsStep() override { object.SetPosition(object.Position() + way * Clock().Delta()); }
    Vec3 way;
    FIELDS(Walker)
};

float Speed(const TrafficAgent& agent) { return agent.Vehicle().SpeedKph() / 3.6f; }

}

TEST(Traffic, DrivesAloneAtItsOwnPace)
{
    for (const char* car : Cars) {
        SCOPED_TRACE(car);
        Road road(Straight(), {car});
        TrafficAgent& agent = road.Start(0, 0, 10);
        road.Run(20);
        const float top = agent.Vehicle().profile->topSpeedKph / 3.6f * 0.9f;
        EXPECT_NEAR(Speed(agent), agent.TargetSpeed(), 1.2f);
        EXPECT_GT(agent.TargetSpeed(), std::min(top, 9 * 0.6f) - 0.01f);
        EXPECT_NEAR(agent.object.Position().x, 0, 0.15f);
        EXPECT_EQ(agent.Collisions(), 0);
    }
}

TEST(Traffic, StopsForThePlayerAndAsksForTheRoad)
{
    for (const char* car : Cars) {
        SCOPED_TRACE(car);
        Road road(Straight(), {car});
        road.Create("Camera").Add<Render::Camera>().object.SetPosition({5, 2, 110});
        road.traffic.hornClip = Load<Audio::Clip>("sounds/vehicles/horn");
        road.player.SetPosition({0, 0, 120});
        road.Solid({0, 0.9f, 120}, {0.5f, 1.8f, 0.5f}, &road.player);
        TrafficAgent& agent = road.Start(0, 0, 10);
        float nearest = 1000;
        road.Run(45, [&](double) { nearest = std::min(nearest, 119.75f - agent.object.Position().z - agent.length / 2); });
        EXPECT_LT(Speed(agent), 0.1f);
        EXPECT_GT(nearest, 0.7f);
        EXPECT_LT(nearest, 5.f);
        EXPECT_GT(agent.HornsPlayed(), 0);
        EXPECT_EQ(agent.Collisions(), 0);
        ASSERT_GT(road.ears.heard.size(), 1u);
        EXPECT_EQ(road.ears.heard[0].second, StreetVoiceEvent::DriverBlocked);
        EXPECT_GE(road.ears.heard[1].first - road.ears.heard[0].first, 12);
        road.player.SetPosition({8, 0, 120});
        road.Run(4);
        EXPECT_GT(Speed(agent), 1) << "he has stepped aside";
    }
}

TEST(Traffic, StopsBeforeWhatAppearsFarEnoughAhead)
{
    for (const char* car : Cars) {
        SCOPED_TRACE(car);
        Road road(Straight(), {car});
        TrafficAgent& agent = road.Start(0, 0, 10);
        road.Run(15);
        const float metres = agent.length / 2 + agent.Vehicle().StopsWithin();
        road.Solid(agent.object.Position() + Vec3{0, 1, metres + 0.5f}, {2, 2, 1});
        road.Run(10);
        EXPECT_LT(Speed(agent), 0.1f);
        EXPECT_EQ(agent.Collisions(), 0);
    }
}

TEST(Traffic, KeepsItsDistanceToWhoIsSlower)
{
    Road road(Straight(), {"Traffic/saloon", "Traffic/cycle"}, 2);
    TrafficAgent &saloon = road.Start(0, 0, 10), &cycle = road.Start(1, 0, 60);
    float least = 1000;
    road.Run(40, [&](double) {
        least = std::min(least, Distance(saloon.object.Position(), cycle.object.Position()) - (saloon.length + cycle.length) / 2);
    });
    EXPECT_GT(least, 2);
    EXPECT_EQ(saloon.State(), TrafficState::Following);
    EXPECT_NEAR(Speed(saloon), Speed(cycle), 0.8f);
}

TEST(Traffic, WhoWaitsFirstCrossesFirst)
{
    Road road(Crossing(), {"Traffic/saloon"}, 2);
    TrafficAgent &first = road.Start(0, 0, 50), &second = road.Start(1, 2, 44);
    float fastest = 0, axle = 0;
    bool waited = false;
    road.Run(30, [&](double) {
        if (first.State() == TrafficState::Turning) fastest = std::max(fastest, first.TargetSpeed());
        EXPECT_FALSE(first.LaneIndex() == 0 && second.LaneIndex() == 3) << "the other one went first";
        if (second.State() != TrafficState::GivingWay || Speed(second) > 0.1f) return;
        waited = true, axle = -4 - (second.object.Position().x + second.wheelbase / 2);
    });
    EXPECT_NEAR(fastest, 4.2f, 0.01f);
    EXPECT_EQ(first.JunctionsCrossed(), 1);
    EXPECT_EQ(second.JunctionsCrossed(), 1);
    if (waited) {
        EXPECT_NEAR(axle, 6, 1.2f);
    }
    EXPECT_EQ(first.Collisions() + second.Collisions(), 0);
}

TEST(Traffic, WhoStandsBehindAnotherLeavesTheJunctionFree)
{
    Road road(Crossing(), {"Traffic/saloon"}, 3);
    TrafficAgent &first = road.Start(0, 0, 91), &behind = road.Start(1, 0, 85), &across = road.Start(2, 2, 91);
    EXPECT_FALSE(road.traffic.Reserve(1, behind));
    EXPECT_TRUE(road.traffic.Reserve(1, across));
    road.traffic.Release(across);
    EXPECT_TRUE(road.traffic.Reserve(1, first));
}

TEST(Traffic, TellsWithItsLampsWhatItDoes)
{
    using KelboGame::Vehicles::VehicleSignal;
    const std::vector<Road::Lane> corner{Road::Way(0, 1, {{0, 0, -100}, {0, 0, -4}}, {1}), Road::Way(1, 2, {{4, 0, 0}, {300, 0, 0}})};
    int indicated = 0, brakings = 0;
    for (int i = 0; i < 5; i++) {
        Road road(corner, {"Traffic/saloon"}, i + 1);
        TrafficAgent& agent = road.Start(i, 0, 20);
        auto& lamps = *agent.Vehicle().object.Get<KelboGame::Vehicles::VehicleLights>();
        const bool signals = agent.SignalsThisTurn();
        bool right = false, early = false, braked = false;
        road.Run(25, [&](double) {
            const bool brakes = std::ranges::any_of(lamps.lamps, [](const auto& l) { return l.brakeOnly && l.Lit; });
            brakings += brakes && !std::exchange(braked, brakes);
            braked = brakes;
            if (lamps.Signal == VehicleSignal::Off) return;
            EXPECT_EQ(lamps.Signal, VehicleSignal::Right);
            right = true, early |= agent.LaneIndex() == 0 && agent.object.Position().z < -30;
        });
        EXPECT_EQ(right, signals);
        EXPECT_FALSE(early);
        EXPECT_EQ(agent.LaneIndex(), 1);
        EXPECT_EQ(lamps.Signal, VehicleSignal::Off) << "the corner lies behind it";
        indicated += signals;
    }
    EXPECT_GT(indicated, 1);
    EXPECT_GE(brakings, 5);
    EXPECT_LT(brakings, 5 * 5) << "they flicker";
}

TEST(Traffic, OfTwoHeadOnOneBacksUp)
{
    Road road({Road::Way(0, 1, {{0, 0, 0}, {0, 0, 100}}, {1}), Road::Way(1, 0, {{0, 0, 100}, {0, 0, 0}}, {0})}, {"Traffic/saloon"}, 2);
    TrafficAgent &one = road.Start(0, 0, 30), &other = road.Start(1, 1, 30);
    road.Run(16);
    EXPECT_EQ(one.Repositions() + other.Repositions(), 1);
}

TEST(Traffic, DrivesRoundWhatIsParked)
{
    struct { const char* car; float from, x = -0.7f, yaw = 0; } cases[] = {
        {"Traffic/saloon", 30}, {"Traffic/scooter", 30}, {"Traffic/minivan", 72.6f}, {"Traffic/saloon", 72.8f}, {"Traffic/saloon", 74.1f},
        {"Traffic/saloon", 30, 0, 90}, {"Traffic/minivan", 30, 2.2f, 90}, {"Traffic/saloon", 30, 2.2f, 70}};
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.car) + " from " + std::to_string(c.from) + ", parked at " + std::to_string(c.x) + " " + std::to_string(c.yaw));
        Road road({Road::Way(0, 1, {{0, 0, 0}, {0, 0, 200}}, {2}), Road::Way(1, 0, {{4.5f, 0, 200}, {4.5f, 0, 0}}, {0}), Road::Way(1, 2, {{0, 0, 204}, {0, 0, 300}})}, {c.car, "Traffic/saloon"}, 3);
        auto& parked = KelboGame::Vehicles::Make(road, "tavren-velano", {{c.x, 0.1f, 80}, Turn(c.yaw, Up)});
        road.Run(0.5);
        const Place stood = parked.object.WorldPlace();
        TrafficAgent &agent = road.Start(0, 0, c.from), &oncoming = road.Start(1, 1, 105), &next = road.Start(2, 0, c.from - 7);
        road.Run(50);
        EXPECT_GT(agent.object.Position().z, 100);
        EXPECT_GT(next.object.Position().z, 100);
        EXPECT_EQ(oncoming.JunctionsCrossed(), 1);
        EXPECT_EQ(agent.Collisions() + oncoming.Collisions() + next.Collisions(), 0);
        EXPECT_LT(Distance(parked.object.Position(), stood.position), 0.05f) << "it was pushed";
        EXPECT_LT(Angle(parked.object.Rotation(), stood.rotation), 1) << "it was pushed";
    }
}

TEST(Traffic, DrivesOnPastWhatItsNosePointsAt)
{
    struct { const char* name; float from, wall; bool post; } cases[] = {
        {"between two parked cars", 71, 9, false}, {"over the kerb, past a lamp post", 30, 2.3f, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Road road(Straight(), {"Traffic/saloon"});
        KelboGame::Vehicles::Make(road, "tavren-velano", {{0, 0.1f, 80}, {}});
        if (c.post) road.Solid({-3.5f, 1, 76}, {0.2f, 2, 0.2f});
        else KelboGame::Vehicles::Make(road, "tavren-velano", {{4.4f, 0.1f, 80}, Turn(180, Up)});
        road.Solid({c.wall, 1, 80}, {0.5f, 2, 12});
        road.Run(0.5);
        TrafficAgent& agent = road.Start(0, 0, c.from);
        road.Run(40);
        EXPECT_GT(agent.object.Position().z, 100);
        EXPECT_EQ(agent.Collisions(), 0);
    }
}

TEST(Traffic, PassesOnWhenSomebodyGetsInMeanwhile)
{
    Road road(Straight(), {"Traffic/saloon"});
    auto& parked = KelboGame::Vehicles::Make(road, "tavren-velano", {{-0.7f, 0.1f, 80}, {}});
    TrafficAgent& agent = road.Start(0, 0, 30);
    auto& player = road.player.Add<Character::PlayerControls>();
    road.Run(40, [&](double) {
        if (agent.object.Position().z > 73) parked.driver = player;
    });
    EXPECT_TRUE(parked.driver);
    EXPECT_GT(agent.object.Position().z, 100);
    EXPECT_EQ(agent.Collisions(), 0);
}

TEST(Traffic, DrivesRoundWhatWasLeftInAJunction)
{
    struct { Vec3 at; float yaw; } cases[] = {{{0, 0.1f, 0}, 0}, {{0, 0.1f, 0}, 90}, {{0, 0.1f, 0}, 45}, {{-2.2f, 0.1f, 2.2f}, 0}, {{-2.2f, 0.1f, 0}, 90}};
    for (const auto& c : cases) {
        SCOPED_TRACE(std::to_string(c.at.x) + " " + std::to_string(c.yaw));
        Road road({Road::Way(0, 1, {{-2.2f, 0, -100}, {-2.2f, 0, -6.5f}}, {1}), Road::Way(1, 2, {{-2.2f, 0, 3.5f}, {-2.2f, 0, 300}}),
                   Road::Way(3, 1, {{-100, 0, 2.2f}, {-6.5f, 0, 2.2f}}, {3}), Road::Way(1, 4, {{3.5f, 0, 2.2f}, {300, 0, 2.2f}})},
                  {"Traffic/saloon"}, 2);
        Vehicles::CityVehicle& parked = Vehicles::Make(road, "tavren-velano", {c.at, Turn(c.yaw, Up)});
        road.Run(0.5);
        const Vec3 stood = parked.object.Position();
        TrafficAgent &first = road.Start(0, 0, 60), &second = road.Start(1, 2, 44);
        road.Run(50);
        EXPECT_EQ(first.JunctionsCrossed(), 1);
        EXPECT_EQ(second.JunctionsCrossed(), 1);
        EXPECT_EQ(first.Collisions() + second.Collisions(), 0);
        EXPECT_LT(Distance(parked.object.Position(), stood), 0.05f) << "it was pushed";
    }
}

TEST(Traffic, WaitsForWhoeverCrossesTheRoadItTurnsInto)
{
    const std::vector<Road::Lane> corner{Road::Way(0, 1, {{0, 0, -100}, {0, 0, -4}}, {1}), Road::Way(1, 2, {{4, 0, 0}, {300, 0, 0}})};
    for (const float side : {-1.f, 1.f}) {
        SCOPED_TRACE(side);
        Road road(corner, {"Traffic/saloon"});
        road.player.SetPosition({8, 0, 2.8f * side});
        road.Solid({8, 0.9f, 2.8f * side}, {0.5f, 1.8f, 0.5f}, &road.player);
        TrafficAgent& agent = road.Start(0, 0, 60);
        const auto* hull = agent.object.Get<Physics::Collider>();
        float nearest = 9;
        road.Run(40, [&](double) {
            const Vec3 here = road.player.Position();
            if (agent.State() == TrafficState::Turning || here.z != 2.8f * side) road.player.SetPosition(here - Forward * (side * 0.9f / 60));
            nearest = std::min(nearest, Distance(hull->Closest(here + Up), here + Up));
        });
        EXPECT_GT(nearest, 0.6f);
        EXPECT_EQ(agent.Collisions(), 0);
        EXPECT_EQ(agent.JunctionsCrossed(), 1);
    }
}

TEST(Traffic, HootsAtThePlayerBehindACorner)
{
    Road road({Road::Way(0, 1, {{0, 0, -100}, {0, 0, -4}}, {1}), Road::Way(1, 2, {{4, 0, 0}, {300, 0, 0}})}, {"Traffic/saloon"});
    road.Create("Camera").Add<Render::Camera>().object.SetPosition({5, 2, 10});
    road.traffic.hornClip = Load<Audio::Clip>("sounds/vehicles/horn");
    road.player.SetPosition({8, 0, 0});
    road.Solid({8, 0.9f, 0}, {0.5f, 1.8f, 0.5f}, &road.player);
    TrafficAgent& agent = road.Start(0, 0, 60);
    road.Run(40);
    EXPECT_EQ(agent.JunctionsCrossed(), 0);
    EXPECT_GT(agent.HornsPlayed(), 0);
    EXPECT_GT(agent.DriverLinesPlayed(), 0);
    road.player.SetPosition({8, 0, 9});
    road.Run(12);
    EXPECT_EQ(agent.JunctionsCrossed(), 1) << "he has gone";
    EXPECT_GT(agent.DistanceTravelled(), 40);
}

/// Its glass, lids and bumpers break as those of the player's cars do, and a wreck stays where it is.
TEST(Traffic, ACarIsWreckedPieceByPiece)
{
    using Kind = Vehicles::VehicleImpactKind;
    const Restore filesCome{Jobs::atOnce, true};    // however busy the machine is
    for (const char* model : {"Traffic/saloon", "Traffic/minivan"}) {
        SCOPED_TRACE(model);
        Road road(Straight(), {model});
        TrafficAgent& agent = road.Start(0, 0, 10);
        auto& damage = *agent.object.Get<Vehicles::VehicleDamage>();
        road.Run(1);
        for (int i = 0; i < 3; i++) {
            const Vec3 nose = agent.object.ToWorld().Point({0, 0.6f, agent.length / 2});
            damage.Impact(nose, agent.object.Rotation() * -Forward, 20);
            road.Run(0.5);
        }
        EXPECT_GT(damage.Damaged(Kind::Glass), 0);
        EXPECT_EQ(damage.Damaged(Kind::Bumper), 1);
        EXPECT_GT(damage.LooseParts() + damage.MissingParts(), 1);
        ASSERT_TRUE(agent.Wrecked());
        { const KelboGame::Town::WorkZone tow(road, 14, {agent.object.Position()}); }
        EXPECT_TRUE(agent.Vehicle().ServiceBrake()) << "it would roll away when somebody pushes it";
        damage.Repair();
        road.Run(0.1);
        EXPECT_EQ(damage.LooseParts() + damage.MissingParts() + damage.Damaged(Kind::Glass), 0);
    }
}

TEST(Traffic, LetsWhoeverStepsOnTheRoadCross)
{
    struct { float start, zebra, from; } cases[] = {{88, -7, 3.3f}, {20, -30, 9.25f}};    // he drives up to a junction; at full speed
    for (auto [start, zebra, from] : cases)
        for (const float side : {-1.f, 1.f}) {
            SCOPED_TRACE(start * side);
            Road road(Crossing(), {"Traffic/saloon"});
            TrafficAgent& agent = road.Start(0, 0, start);
            Object& body = road.Solid({from * side, 0.9f, zebra}, {0.5f, 1.8f, 0.5f});
            body.Get<Physics::Collider>()->SetTrigger(true);
            body.Add<Walker>().way = Right * (-1.4f * side);
            const auto* hull = agent.object.Get<Physics::Collider>();
            float nearest = 9;
            road.Run(25, [&](double) { nearest = std::min(nearest, Distance(hull->Closest(body.Position()), body.Position())); });
            EXPECT_GT(nearest, 0.5f);
            EXPECT_EQ(agent.JunctionsCrossed(), 1);
        }
}

TEST(Traffic, StandsStillWhereSomethingIsShown)
{
    Road road(Straight(), {"Traffic/saloon"}, 2);
    TrafficAgent &inside = road.Start(0, 0, 60), &behind = road.Start(1, 0, 10);
    road.Run(1);
    {
        const KelboGame::Town::WorkZone zone(road, 14, {inside.object.Position()});
        const Vec3 at = inside.object.Position();
        road.Run(12);
        EXPECT_TRUE(inside.CinematicHeld());
        EXPECT_LT(Distance(inside.object.Position(), at), 0.05f);
        EXPECT_LT(Speed(behind), 0.2f);
        EXPECT_FALSE(behind.CinematicHeld()) << "it waits before the zone";
    }
    road.Run(5);
    EXPECT_FALSE(inside.CinematicHeld());
    EXPECT_GT(Speed(inside), 3);
}

TEST(Traffic, StopsWhoRollsThereLater)
{
    Road road(Straight(), {"Traffic/saloon"});
    TrafficAgent& agent = road.Start(0, 0, 10);
    const KelboGame::Town::WorkZone zone(road, 14, {{0, 0, 200}});
    road.Run(3);
    EXPECT_FALSE(agent.CinematicHeld());
    agent.object.SetPosition({0, 0.09f, 190});
    road.Run(0.1);
    EXPECT_TRUE(agent.CinematicHeld());
    EXPECT_EQ(agent.State(), TrafficState::CinematicHold);
}

TEST(Traffic, DrivesOnWhileNobodyHearsIt)
{
    std::vector<float> ways;    // with and without physics
    for (const float gain : {1.f, 0.12f}) {
        SCOPED_TRACE(gain);
        Road road({Road::Way(0, 1, {{0, 0, -100}, {0, 0, -4}}, {1}), Road::Way(1, 2, {{4, 0, 0}, {300, 0, 0}}, {2}), Road::Way(2, 3, {{304, 0, 0}, {400, 0, 0}})}, {"Traffic/saloon"}, 2);
        road.walls.gain = gain;
        road.player.SetPosition({0, 0, 200});
        TrafficAgent &first = road.Start(0, 0, 30), &second = road.Start(1, 0, 10);
        road.Run(24, [&](double) {
            EXPECT_GT(Distance(first.object.Position(), second.object.Position()), 4.5f);
            EXPECT_NEAR(first.object.Position().y, 0.05f, 0.15f);
        });
        EXPECT_EQ(first.object.Get<Physics::Body>()->Kinematic(), gain < 1);
        EXPECT_EQ(first.JunctionsCrossed(), 1);
        EXPECT_NEAR(first.object.Position().z, 0, 0.3f);
        ways.push_back(first.object.Position().x);
        const float speed = first.Speed(), at = first.object.Position().x;
        road.walls.gain = 1;
        road.Run(2);
        EXPECT_FALSE(first.object.Get<Physics::Body>()->Kinematic());
        EXPECT_NEAR(first.object.Position().x - at, 2 * speed, 3) << "it neither jumps nor stalls";
        EXPECT_EQ(first.Collisions(), 0);
    }
    EXPECT_NEAR(ways[0], ways[1], 25);
}

TEST(Traffic, NobodyJoinsAQueue)
{
    Road road(Crossing(), {"Traffic/saloon"}, 12);
    road.Solid({0, 0.5f, -3}, {4, 1, 1}), road.Solid({-3, 0.5f, 0}, {1, 1, 4});    // nobody gets over the junction
    road.player.SetPosition({60, 0, 60});
    const auto waitBefore = [&] {
        return std::ranges::count_if(road.traffic.Agents(), [](const auto& one) { return one->object.InPlay() && one->LaneIndex() % 2 == 0 && one->LaneIndex() < 4; });
    };
    for (int i = 0; i < 2; i++) road.Start(i, 2 * i, 85);
    road.Run(6);
    road.traffic.spawnEnabled = true;
    road.Run(10);
    EXPECT_EQ(waitBefore(), 2);
    EXPECT_GT(road.traffic.ActiveCount(), 3) << "they come elsewhere";
}

TEST(Traffic, TurnsToWhereNobodyQueues)
{
    Road road({Road::Way(0, 1, {{0, 0, -100}, {0, 0, -4}}, {1, 2}), Road::Way(1, 2, {{0, 0, 4}, {0, 0, 40}}), Road::Way(1, 3, {{4, 0, 0}, {40, 0, 0}})}, {"Traffic/saloon"});
    SeededRandom chance(1);
    const auto goes = [&] {
        std::set<int> exits;
        for (int i = 0; i < 20; i++) exits.insert(road.traffic.ChooseExit(0, chance));
        return exits;
    };
    EXPECT_EQ(goes(), (std::set{1, 2}));
    road.Start(0, 1, 30);    // a dead end
    road.Run(3);
    EXPECT_EQ(goes(), std::set{2});
}

TEST(Traffic, FillsTheRoadsOutOfSight)
{
    struct { const char* name; Vec3 player; int wanted; } places[] = {{"the gate", {7, 0, -13}, 16}, {"the market", {290, 0, 128}, 28}};
    for (const auto& place : places) {
        SCOPED_TRACE(place.name);
        Road road(Straight(), {"Traffic/saloon"}, 0);
        Object& town = road.Create("Town");
        town.SetActive(false);
        auto& traffic = town.Add<CityTraffic>();
        traffic.player = road.player, traffic.population = 28;
        traffic.carTemplates = {Cars[0], Cars[1], Cars[2]}, traffic.bikeTemplates = {Cars[3], Cars[4]};
        road.player.SetPosition(place.player);
        Object& eye = road.Create("Camera");
        eye.SetPlace({place.player + Up * 2, Turn(90, Up)});
        const Render::Camera& camera = eye.Add<Render::Camera>();
        town.SetActive(true);

        std::vector<const TrafficAgent*> known;
        const auto look = [&](double) {
            for (const auto& agent : traffic.Agents()) {
                if (!agent->object.InPlay() || std::ranges::count(known, agent.Get())) continue;
                known.push_back(agent.Get());
                EXPECT_GT(Distance(agent->object.Position(), place.player), 25);
                EXPECT_FALSE(camera.Sees().MayShow({agent->object.Position() + Up, One * 0.5f})) << agent->object.name;
            }
        };
        while (!traffic.Ready()) road.Run(0.1, look), std::this_thread::yield();    // workers read the models
        road.Run(8, look);
        EXPECT_EQ(traffic.TargetPopulation(), place.wanted);
        EXPECT_GE(traffic.ActiveCount(), place.wanted * 3 / 4);
        EXPECT_TRUE(traffic.Ready());
        for (std::size_t i = 0; i < traffic.Agents().size(); i++)
            EXPECT_EQ(traffic.Agents()[i]->Vehicle().TwoWheeled(), i % 5 == 4) << i;
    }
}

TEST(Traffic, PassengersFollowFromTheVehiclesNumber)
{
    struct { const char* name; bool scooter, bike; int seats, number, passengers; } cases[] = {
        {"a full car", false, false, 3, 9, 3}, {"two seats", false, false, 2, 9, 2}, {"thirteen is three", false, false, 3, 13, 1},
        {"on a scooter", true, true, 2, 4, 1}, {"on a motorcycle", false, true, 1, 4, 0}, {"a bicycle", false, true, 0, 9, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        TestWorld world;
        auto& seating = world.Add<TrafficSeating>();
        seating.scooter = c.scooter;
        seating.passengers.resize(std::size_t(c.seats));
        EXPECT_EQ(seating.PassengerCount(c.number, c.bike), c.passengers);
    }
    TestWorld world;
    auto& appearance = world.Add<TrafficAppearance>();
    for (const auto& [number, paint] : {std::pair{0, 0}, {1, 3}, {2, 6}, {7, 5}, {8, 1}, {16, 2}}) {
        appearance.Apply(number);
        EXPECT_EQ(appearance.Paint(), paint) << number;
    }
}
