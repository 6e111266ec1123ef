#include "game/challenges/activity_point.h"
#include "game/challenges/race/circuit_opponent.h"
#include "game/vehicles/city_vehicle.h"
#include "tests/test_house.h"

using namespace Engine;
using namespace KelboGame;
using Challenges::CircuitOpponent;
using Challenges::CircuitProgress;

namespace {

const std::vector<Vec3> Square{{0, 0, 0}, {40, 0, 0}, {40, 0, 40}, {0, 0, 40}};

/// The Velora Circuit as it lies in the town, with the rival's car on the line.
struct Circuit : House {
    Circuit()
    {
        const SceneTask street = scenes.OpenBeside("Town/Front");
        while (!street.Done()) Step(0);
        for (auto* point : All<Challenges::ActivityPoint>())
            if (point->kind == Challenges::ActivityKind::Circuit) spot = point;
        const std::vector<Vec3>& route = spot->route;
        car = &Vehicles::Make(*this, spot->opponentPrefab, {route[0] + Up * 0.1f, Look(route[1] - route[0])});
        progress.emplace(route, spot->gateWidth, route[0]);
        rival = &car->object.Add<CircuitOpponent>();
        rival->maxSpeed = spot->opponentKph;
        rival->Race(*progress);
    }
    void Drive(double seconds)
    {
        Run(seconds, [this](double) { progress->Sample(car->object.Position()); });
    }

    Challenges::ActivityPoint* spot = nullptr;
    Vehicles::CityVehicle* car = nullptr;
    CircuitOpponent* rival = nullptr;
    std::optional<CircuitProgress> progress;
};

}

TEST(Gates, ArePassedInOrderBetweenTheirPosts)
{
    struct { const char* name; std::vector<Vec3> way; int gates; } cases[] = {
        {"through the next one", {{39, 0, 0}, {41, 0, 0}}, 1}, {"up to its plane", {{39, 0, 0}, {40, 0, 0}}, 1},
        {"beside its middle", {{39, 0, 5}, {41, 0, 5}}, 1}, {"beside its post", {{39, 0, 5.1f}, {41, 0, 5.1f}}, 0},
        {"over it", {{39, 3.1f, 0}, {41, 3.1f, 0}}, 0}, {"from behind", {{41, 0, 0}, {39, 0, 0}}, 0},
        {"from behind, and again", {{41, 0, 0}, {39, 0, 0}, {41, 0, 0}}, 1},
        {"the one after it first", {{20, 0, 0}, {20, 0, 39}, {20, 0, 41}}, 0},
        {"set down beyond it", {{39, 0, 0}, {89, 0, 0}, {90, 0, 0}}, 0},
        {"a whole lap", {{41, 0, 0}, {40, 0, 41}, {-1, 0, 40}, {0, 0, -1}}, 4}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        CircuitProgress progress(Square, 5, c.way[0]);
        if (c.gates == 4) progress = CircuitProgress(Square, 5, {});
        for (const Vec3 at : c.way) progress.Sample(at);
        EXPECT_EQ(progress.GatesPassed(), c.gates);
        EXPECT_EQ(progress.CompletedLaps(), c.gates / 4);
    }
}

TEST(Gates, CountThreeLaps)
{
    CircuitProgress progress(Square, 5, {});
    for (int i = 0; i < 20; i++)
        for (const Vec3 at : {Vec3{41, 0, 0}, {40, 0, 41}, {-1, 0, 40}, {0, 0, -1}}) progress.Sample(at);
    EXPECT_TRUE(progress.Finished());
    EXPECT_EQ(progress.GatesPassed(), 12);
}

TEST(Rival, RacesOnTheRoad)
{
    Circuit world;
    double seconds = 0;
    for (; seconds < 120 && !world.progress->Finished(); seconds += 0.5) {
        world.Drive(0.5);
        const Vec3 at = world.car->object.Position() - Vec3{-84, 0, -135};    // its bends have a radius of 27 m
        const Vec3 bend{Hold(at.x, -35, 35), 0, Hold(at.z, -5, 5)};
        EXPECT_NEAR(Distance(at, bend), 27, 5) << seconds;
    }
    EXPECT_NEAR(seconds, 80, 6) << "who drives well wins, and who dawdles doesn't";
    world.Run(5);
    EXPECT_LT(world.car->SpeedKph(), 1) << "it stops behind the line";
}

TEST(Rival, OvertakesWhoeverStandsInItsWay)
{
    for (const float aside : {-1.5f, 0.f, 1.5f}) {
        SCOPED_TRACE(aside);
        Circuit world;
        const Place line = world.car->object.WorldPlace();
        auto& other = Vehicles::Make(world, "family-trekker", {line.position + line.rotation * Vec3{aside, 0, 14}, line.rotation});
        world.Drive(12);
        EXPECT_GE(world.progress->GatesPassed(), 2);
        EXPECT_EQ(other.condition, 1);
    }
}

TEST(Rival, BacksOutWhenItWasPushedAgainstAWall)
{
    Circuit world;
    const Place line = world.car->object.WorldPlace();
    world.car->object.SetPlace({line.position, line.rotation * Turn(-70, Up)});
    Object& wall = world.Create("Wall");
    wall.SetPlace({world.car->object.ToWorld().Point({0, 1, 3.2f}), world.car->object.Rotation()});
    wall.Add<Physics::Collider>().SetBox({8, 2, 1});
    world.Drive(30);
    EXPECT_GE(world.progress->GatesPassed(), 2);
}
