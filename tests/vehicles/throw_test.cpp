#include "engine/render/camera.h"
#include "game/character/orbit_camera.h"
#include "game/vehicles/falls/bike_rider_throw.h"
#include "game/vehicles/falls/traffic_rider_fall.h"
#include "game/vehicles/riding/bike_ride.h"
#include "tests/vehicles/seat.h"

using namespace Engine;
using namespace KelboGame::Vehicles;
using Animation::Role;

namespace {

/// Tavren on the Baraati, and a wall ahead of him.
struct Rider : Seat {
    KelboGame::Character::OrbitCamera& camera = Add<KelboGame::Character::OrbitCamera>();
    Render::Camera& lens = Add<Render::Camera>();
    BikeRiderThrow& thrower = *car.object.Get<BikeRiderThrow>();
    BikeRide& ride = *car.object.Get<BikeRide>();
    const Place before = man.WorldPlace();

    Rider() : Seat("baraati")
    {
        car.driver = man.Get<KelboGame::Character::PlayerControls>();
        camera.input = car.driver, camera.target = car.object;
        pose.Enter(cabin, true);
        Solid({0, 1, 20}, {20, 2, 1}, {}, "Wall");
        Run(0.3);
    }
    void RideInto(float speed)    // m/s
    {
        while (body.Velocity().z >= 0 && !ride.Crashed() && At().z < 18.65f) {
            body.SetVelocity({0, body.Velocity().y, speed + 0.03f});
            World::Step(Step);
        }
    }
    const TrafficRiderFall* Fall() const { return model.Get<TrafficRiderFall>(); }
    Vec3 Launch() const { return Find("Falls")->Child("Hips")->Get<Physics::Body>()->Velocity(); }
    float Height(Role role) const { return figure.Bone(role)->Position().y; }
};

}

TEST(BikeRiderThrow, ThrowsHimByTheBlowAndSeatsHimAgain)
{
    const struct {
        float speed, rises;    // m/s
        int view;
    } cases[] = {{9, 2.86f, 0}, {14, 3.56f, 1}, {30, 5, 2}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.speed);
        Rider rider;
        while (rider.camera.VehicleView() != c.view) rider.camera.CycleVehicleView();
        rider.Run(0.1);
        const Vec3 eye = rider.camera.object.Position();
        ASSERT_TRUE(rider.thrower.Throw(Forward * c.speed, -Forward, c.speed));
        EXPECT_FALSE(rider.thrower.Throw(Forward * c.speed, -Forward, c.speed)) << "he flies already";
        const Vec3 launch = rider.Launch();
        EXPECT_LT(Length(launch), 17.1f);
        if (c.speed < 17) {
            EXPECT_NEAR(launch.y, c.rises, 0.02f);
        }
        EXPECT_NE(rider.camera.target, Ref(rider.car.object));
        rider.Run(0.02);
        EXPECT_LT(Distance(rider.camera.object.Position(), eye), 0.6f) << "the view doesn't jump";
        EXPECT_GT(rider.figure.Bone(Role::Head)->LocalScale().x, 0.9f) << "his own view has hidden it";
        rider.Run(1.5);
        EXPECT_LT(Distance(rider.camera.target->Position(), rider.Fall()->Centre() - Up * 0.4f), 1) << "the camera follows him";
        rider.thrower.Finish();
        EXPECT_EQ(rider.camera.target, Ref(rider.car.object));
        rider.Run(0.3);
        EXPECT_EQ(rider.camera.VehicleView(), c.view);
        for (const bool left : {true, false}) EXPECT_LT(rider.Misses(left), 0.06f);
    }
}

TEST(BikeRiderThrow, TakesItsTime)
{
    for (const float speed : {8.9f, 9.f, 12.f, 25.f}) {
        SCOPED_TRACE(speed);
        Rider rider;
        rider.RideInto(speed);
        ASSERT_EQ(rider.thrower.Active(), speed >= 9);
        if (speed < 9) continue;
        const double thrown = rider.clock.Now();
        while (rider.thrower.Active()) rider.Run(0.02);
        Within("seconds until he sits again", float(rider.clock.Now() - thrown), 2.15f, 6.15f);
        EXPECT_GT(rider.Height(Role::Head), 1.2f);
        EXPECT_FALSE(rider.ride.Crashed());
    }
}

TEST(BikeRiderThrow, LeavesHimWholeWhenHisMotorcycleGoes)
{
    Rider rider;
    rider.thrower.Throw(Forward * 12, -Forward, 12);
    rider.Run(0.7);
    Destroy(rider.car.object);
    rider.Run(0.5);
    EXPECT_FALSE(rider.pose.Seated());
    EXPECT_EQ(rider.model.Parent(), &rider.man);
    EXPECT_LT(Distance(rider.man.Position(), rider.before.position), 0.1f);
    EXPECT_LT(Distance(rider.model.Position(), rider.man.Position()), 0.05f);
    EXPECT_GT(rider.Height(Role::Head), 1.4f);
    EXPECT_EQ(rider.Find("Falls"), nullptr);
}
