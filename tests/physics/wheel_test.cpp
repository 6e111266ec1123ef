#include "tests/physics/test_space.h"
#include "tools/vehicle_yard/box_car.h"

namespace {

/// A car that rolls on a plain without end.
struct Drive : TestSpace {
    explicit Drive(float kph = 0)
    {
        AddBox({0, -0.5f, 0}, {4000, 1, 4000});
        Steps(25);
        car.body.SetVelocity(Forward * (kph / 3.6f));
        Steps(25, [&] { Hold(kph, 0); });    // until the wheels turn
    }
    void Hold(float kph, float steer) { car.Drive(Hold01((kph / 3.6f - car.Speed()) * 2 + 0.1f), steer); }
    float Most(int steps, const std::function<void(int)>& drive)    // degrees that it slides
    {
        float most = 0;
        for (int i = 0; i < steps; i++) drive(i), Steps(1), most = std::max(most, std::fabs(car.Slide()));
        return most;
    }

    BoxCar car{*this, {{0, 0.02f, 0}, {}}};
};

}

TEST(Wheel, HoldsOnASlopeSleepsAndWakes)
{
    for (const float heading : {0.f, 90.f, 200.f}) {
        SCOPED_TRACE(heading);
        TestSpace world;
        const Quat slope = Turn(-15, Right);
        Collider& ground = world.AddBox(slope * Vec3{0, -0.5f, 0}, {60, 1, 60}, slope);
        BoxCar car(world, {slope * Vec3{0, 0.02f, 0}, slope * Turn(heading, Up)});
        car.Drive(0, 0, 2200);
        world.Steps(50);
        world.Steps(100, [&] { EXPECT_TRUE(Length(car.body.Velocity()) < 0.03f && Length(car.body.Spin()) < 0.02f); });
        EXPECT_TRUE(car.body.Asleep());
        EXPECT_NEAR(car.wheels[0]->Ground().slip, 0, 0.001f);
        const Vec3 rest = car.body.object.Position();
        world.Steps(3000, [&] {
            if (car.body.Asleep()) car.body.Wake();    // the tyres alone must hold it
        });
        EXPECT_LT(Distance(car.body.object.Position(), rest), 0.0002f);

        car.wheels[2]->motor = 100;
        world.Steps(200);
        EXPECT_FALSE(car.body.Asleep());
        car.wheels[2]->motor = 0;
        world.Steps(200);
        ASSERT_TRUE(car.body.Asleep());
        ground.SetEnabled(false);
        world.Steps(10);
        EXPECT_LT(car.body.Velocity().y, -1);
        EXPECT_FALSE(car.wheels[0]->Ground());
    }
}

TEST(Wheel, DrivesAsACarDoes)
{
    Drive start;
    int steps = 0;
    for (; start.car.Speed() < 100 / 3.6f && steps < 1000; steps++) start.car.Drive(1, 0), start.Steps(1);
    EXPECT_NEAR(float(steps) * Clocks::StepLength, 8.5f, 1.5f);

    Drive curve(60);
    curve.Steps(200, [&] { curve.Hold(60, 2.2f); });
    EXPECT_NEAR(curve.car.body.Spin().y * curve.car.Speed(), 0.4f * 9.81f, 0.4f);
    for (const Physics::Wheel* wheel : curve.car.wheels) EXPECT_LT(std::fabs(wheel->Ground().sideSlip), 0.25f);

    Drive slalom(100);
    float steer = 0;
    const auto buttons = [&](int i) {
        const float side = i < 25 ? 1 : i < 75 ? -1 : i < 125 ? 1 : i < 150 ? -1 : 0;
        slalom.car.Drive(0.3f, steer = Towards(steer, side * 6, 60 * Clocks::StepLength));
    };
    EXPECT_LT(slalom.Most(300, buttons), 12);

    Drive slide(60);
    steer = 0;
    const auto handbrake = [&](int i) {
        const float wish = i < 30 ? 8 : Engine::Hold(slide.car.Slide(), -20, 20);    // then against it
        steer = Towards(steer, wish, 60 * Clocks::StepLength);
        slide.car.Drive(0, steer, 0, i > 10 && i < 30 ? 3200 : 0);
    };
    EXPECT_GT(slide.Most(60, handbrake), 2);
    slide.Steps(100, [&] { slide.Hold(50, 0); });
    EXPECT_LT(std::fabs(slide.car.Slide()), 0.5f);
}

TEST(Wheel, TellsWhatItDoesOnTheGround)
{
    Drive road(50);
    for (const Physics::Wheel* wheel : road.car.wheels) {
        const Footing ground = wheel->Ground();
        ASSERT_TRUE(ground);
        EXPECT_NEAR(wheel->Rpm() * wheel->radius * 3.14159f / 30, road.car.Speed(), 0.1f);
        EXPECT_LT(Distance(ground.ahead, Forward) + Distance(ground.right, Right) + Distance(ground.normal, Up), 0.02f);
        const Vec3 point = wheel->object.PointToLocal(ground.point);
        EXPECT_NEAR((-point.y - wheel->radius) / wheel->drop, 0.56f, 0.05f);
        EXPECT_NEAR(ground.load, 1250 * 9.81f / 4, 400);
        EXPECT_NEAR(wheel->Pose().position.y, wheel->radius, 0.01f);
    }
    road.car.Drive(0, 0, 9000);
    road.Steps(15);
    EXPECT_FLOAT_EQ(road.car.wheels[0]->Ground().slip, -1);
    EXPECT_EQ(road.car.wheels[0]->Rpm(), 0);

    // People and what the car ignores lie on the road and don't lift it.
    Drive strewn(20);
    Collider& panel = strewn.AddBox(strewn.car.body.object.Position() + Forward * 6, {3, 0.4f, 1});
    strewn.space.Ignore(panel, *strewn.car.body.Colliders()[0]);
    strewn.AddWalker(strewn.car.body.object.Position() + Vec3{0.8f, 0, 12}, 0.2f, 0.5f);
    strewn.AddBox(strewn.car.body.object.Position() + Forward * 8, {3, 0.4f, 1}).SetTrigger(true);
    strewn.Steps(80, [&] {
        strewn.Hold(20, 0);
        EXPECT_LT(strewn.car.body.object.Position().y, 0.02f);
    });
}

TEST(Wheel, IsDrawnWithItsBody)
{
    Drive road(90);
    const Physics::Wheel& wheel = *road.car.wheels[0];
    Vec3 before = wheel.Pose().position - road.car.body.object.Position();
    Quat turn = wheel.Pose().rotation;
    for (int i = 0; i < 100; i++) {
        road.Step(1 / 144.);
        const Place pose = wheel.Pose();
        const Vec3 now = pose.position - road.car.body.object.Position();
        EXPECT_LT(Distance(now, before), 0.002f);
        EXPECT_NEAR(Angle(turn, pose.rotation), 25 / 0.31f * DegreesPerRadian / 144, 3);
        before = now, turn = pose.rotation;
    }
}

TEST(Wheel, CarriesOnWhateverMovesBelowIt)
{
    TestSpace world;
    world.AddFloor();
    Body& bed = world.AddBody({0, 0.5f, 0}, 2000, [](Collider& c) { c.SetBox({4, 0.2f, 8}); });
    bed.SetKinematic(true);
    BoxCar car(world, {{0, 0.62f, 0}, {}});
    car.Drive(0, 0, 3200);
    world.Steps(200);
    ASSERT_TRUE(car.body.Asleep());
    Vec3 place = bed.object.Position();
    world.Steps(200, [&] { bed.MoveTo({place += Vec3{0, 0.005f, 0.02f}, {}}); });
    EXPECT_NEAR(car.body.object.Position().z, 4, 0.1f);
    EXPECT_NEAR(car.body.object.Position().y, 1.6f, 0.03f);
}

TEST(Wheel, EndsItsWayAboveTheGround)
{
    for (const float high : {1.f, 2.f, 4.f}) {
        Drive fall;
        fall.car.body.object.SetPosition({0, high, 0});
        float lowest = 1, up = 0;
        fall.Steps(200, [&] {
            const float y = fall.car.body.object.Position().y;
            lowest = std::min(lowest, y);
            if (lowest < 0) up = std::max(up, y);
        });
        EXPECT_GT(lowest, -0.13f);
        EXPECT_LT(up, 0.15f);
    }
}
