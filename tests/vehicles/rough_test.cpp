#include "tests/vehicles/driven.h"

using namespace Engine;

/// What each car must do where there is no even road.
class OnRoughGround : public EachCar {};
INSTANTIATE_TEST_SUITE_P(Cars, OnRoughGround, testing::ValuesIn(Cars), CarName);

TEST_P(OnRoughGround, ClimbsRampsAndStandsStillOnThem)
{
    Driven up(id, "Asphalt", Turn(-15, Right));
    up.Go({}, 0.3f);
    up.Go({0, 1}, 5.f);
    Within("up 15 degrees from rest: km/h after 5 s", up.Kph(), 15, 100);

    for (const float yaw : {0.f, 90.f}) {
        Driven car(id, "Asphalt", Turn(-12.6f, Right), yaw);
        car.car.driver = {};
        car.Run(3);
        EXPECT_TRUE(car.body.Asleep());
        const Vec3 start = car.At();
        car.Run(60);
        EXPECT_LT(Distance(start, car.At()), 0.001f);
        car.car.driver = car.thumbs;
        car.Go({0, 1}, 0.5f);
        EXPECT_FALSE(car.body.Asleep()) << "the throttle wakes it";
    }
}

TEST_P(OnRoughGround, TakesKerbsAndJumps)
{
    for (const float yaw : {0.f, 25.f}) {
        Driven car(id);
        car.At(30);
        const float rest = car.At().y;
        car.Solid({0, 0.075f - 0.5f, car.At().z + 56}, {400, 1.15f, 100});
        car.body.MoveTo({car.At(), Turn(yaw, Up)});
        car.body.SetVelocity(Turn(yaw, Up) * Vec3{0, 0, 30 / 3.6f});
        Worst most;
        float high = 0, slowest = 99;
        for (int i = 0; i < 150; i++) {
            car.Go({0, car.Hold(30)}), most.See(car);
            high = std::max(high, car.At().y - rest - 0.15f), slowest = std::min(slowest, car.Kph());
        }
        Within("kerb of 0.15 m at 30 km/h: hops, m", high, -0.05f, 0.35f);
        Within("  slowest, km/h", slowest, 18, 40);
        Within("  pitches or leans, degrees", std::max(most.pitch, most.lean), 0, 14);
        Within("  turned aside, degrees", std::fabs(Wrap(car.Yaw() - yaw)), 0, 8);
    }
    Driven car(id);
    car.At(60);
    const Quat slope = Turn(-10, Right);
    car.Solid(Vec3{0, 0, car.At().z + 10} + slope * Vec3{0, -0.5f, 3}, {20, 1, 6}, slope);
    float flight = 0;
    for (int i = 0; i < 250; i++) {
        car.Go({0, car.Hold(60)});
        if (car.car.GroundedWheels() == 0) flight += Driven::Step;
    }
    Within("a jump: flies, s", flight, 0.2f, 2);
    Within("  afterwards out of level, degrees", std::max(car.Lean(), car.Pitch()), 0, 3);
}

TEST_P(OnRoughGround, WearsOutAgainstWalls)
{
    const struct { float speed, condition; } cases[] = {{3, 1}, {8, 0.91f}, {16, 0.766f}};
    for (const auto& c : cases) {
        Driven car(id);
        car.At(c.speed * 3.6f);
        const auto& hull = *car.car.object.Get<Physics::Collider>();
        car.Solid({0, 2, car.At().z + hull.Centre().z + hull.Size().z / 2 + 0.5f + c.speed * 0.1f}, {40, 6, 1});
        car.body.SetVelocity({0, 0, c.speed});
        float back = 0;
        for (int i = 0; i < 150; i++) car.Go({0, i < 30 ? 0.05f : 0.f}), back = std::max(back, -car.Speed());
        Within("condition after " + std::to_string(c.speed) + " m/s", car.car.condition, c.condition - 0.006f, c.condition + 0.006f);
        Within("  thrown back, m/s", back, 0, 4);
    }
}
