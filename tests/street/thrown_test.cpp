#include "game/street/traffic/traffic_occupant.h"
#include "game/street/traffic/traffic_topple.h"
#include "game/vehicles/city_vehicle.h"
#include "tests/street/road.h"

using namespace Engine;
using namespace KelboGame::Street;

namespace {

/// A scooter that rides north, and a block of a ton that slides into its left side.
struct Hit : Road {
    explicit Hit(float speed) : Road({Way(0, 1, {{0, 0, 0}, {0, 0, 400}}, {1}), Way(1, 2, {{0, 0, 404}, {0, 0, 500}})}, {"Traffic/scooter"})
    {
        scooter.object.SetPosition({0, 0.02f, 40});
        Physics::Body& block = Solid({-3, 0.9f, 40}, {2, 1.2f, 4}).Add<Physics::Body>();
        block.object.Get<Physics::Collider>()->friction = 0;
        block.SetMass(1000), block.SetGravity(false), block.SetVelocity({speed, 0, 0});
        for (double t = 0; t < 2 && !scooter.Collisions(); t += Frame) Run(Frame);
        Destroy(block.object);
    }
    Vec3 Up() const { return scooter.object.Rotation() * Engine::Up; }

    TrafficAgent& scooter = Start(0, 0, 40);
    const TrafficOccupant& rider = *scooter.Driver();
};

}

TEST(ThrownRider, KeepsHisSeatInALightBlow)
{
    Hit road(5);
    EXPECT_EQ(road.scooter.Collisions(), 1);
    EXPECT_EQ((road.Run(0.1), road.scooter.State()), TrafficState::CollisionStop);
    road.Run(6);
    EXPECT_FALSE(road.rider.Fallen());
    EXPECT_GT(road.scooter.Vehicle().SpeedKph(), 8) << "it rides on";
}

TEST(ThrownRider, LiesBesideHisMachineAndIsBackForTheNextRide)
{
    Hit road(6);
    ASSERT_TRUE(road.rider.Fallen());
    EXPECT_TRUE(road.scooter.Wrecked());
    road.Run(5);
    EXPECT_GT(road.Up().x, 0.8f) << "it fell away from the blow";
    EXPECT_LT(Length(road.scooter.object.Get<Physics::Body>()->Velocity()), 0.01f);
    EXPECT_GT(road.rider.WorldPosition().x, road.scooter.object.Position().x - 1);
    EXPECT_LT(road.rider.WorldPosition().y, 0.4f);
    EXPECT_FALSE(road.scooter.Stranded());
    road.Run(8);
    EXPECT_TRUE(road.scooter.Stranded());

    road.scooter.PrepareForPool();
    road.scooter.object.SetActive(false);
    EXPECT_TRUE(road.rider.object.IsUnder(road.scooter.object));
    road.Start(0, 0, 80);
    road.Run(5);
    EXPECT_GT(road.Up().y, 0.99f);
    EXPECT_GT(road.scooter.Vehicle().SpeedKph(), 8);
    EXPECT_GT(road.rider.VoiceHead()->Position().y, 1.2f) << "he sits again";
    EXPECT_EQ(road.Find("Falls"), nullptr);
}

TEST(ThrownRider, FreezesWithHisMachineWhereSomethingIsShown)
{
    Hit road(10);
    road.Run(0.3);
    const auto places = [&] { return std::pair{road.rider.WorldPosition(), road.scooter.object.Position()}; };
    {
        const KelboGame::Town::WorkZone zone(road, 8, {road.rider.WorldPosition()});
        road.Run(0.1);
        const auto [rider, machine] = places();
        EXPECT_GT(rider.y, 0.4f) << "in mid-air";
        road.Run(2);
        EXPECT_EQ(places(), (std::pair{rider, machine}));
    }
    road.Run(3);
    EXPECT_LT(road.rider.WorldPosition().y, 0.4f);
    EXPECT_GT(road.Up().x, 0.8f);
}

TEST(ThrownRider, TakesWhoSatBehindHimAlong)
{
    Road road({Road::Way(0, 1, {{0, 0, 0}, {0, 0, 400}}, {1}), Road::Way(1, 2, {{0, 0, 404}, {0, 0, 500}})}, {"Traffic/scooter"}, 5);
    TrafficAgent& scooter = road.Start(4, 0, 40);
    road.Run(3);
    EXPECT_FALSE(scooter.KnockOff(Right, 5.4f));
    ASSERT_TRUE(scooter.KnockOff(Right, 8));
    road.Run(6);
    std::vector<Vec3> lie;
    scooter.AnyFallen([&](Vec3 at) { return lie.push_back(at), false; });
    ASSERT_EQ(lie.size(), 2u);
    EXPECT_GT(Distance(lie[0], lie[1]), 0.4f) << "side by side";
    for (const Vec3 at : lie) EXPECT_LT(at.y, 0.4f);
    scooter.PrepareForPool();
    EXPECT_FALSE(scooter.AnyFallen([](Vec3) { return true; }));
}
