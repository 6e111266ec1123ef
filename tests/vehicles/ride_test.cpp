#include "game/vehicles/falls/bike_rider_throw.h"
#include "game/vehicles/riding/bike_ride.h"
#include "game/vehicles/riding/motorcycle_exhaust_pop.h"
#include "game/vehicles/riding/rider_throw.h"
#include "tests/vehicles/driven.h"

using namespace Engine;
using namespace KelboGame::Vehicles;

namespace {

struct Ridden : Driven {
    BikeRide& ride = *car.object.Get<BikeRide>();

    explicit Ridden(const std::string& id = "baraati", Quat slope = {}, float yaw = 0) : Driven(id, "Asphalt", slope, yaw) {}
    float Over(const Ref<Object>& wheel, float ground) const { return wheel->Position().y - ride.wheelRadius - ground; }
    float Nose() const { return -EulerOf(ride.visualRoot->Rotation()).x; }    // degrees up
};

constexpr Vec2 Throttle{0, 1}, Back{0, -1};

}

TEST(BikeRide, AcceleratesAndReversesUpToItsSpeeds)
{
    Ridden bike;
    bike.Go({}, 0.5f);
    float to100 = 0, fastest = 0;
    for (float t = 0; t < 20; t += Driven::Step) {
        bike.Go(Throttle);
        if (to100 == 0 && bike.Kph() >= 100) to100 = t;
        fastest = std::max(fastest, bike.Kph());
    }
    Within("0 to 100 km/h, s", to100, 4.1f, 4.5f);
    Within("top speed, km/h", fastest, 126, 128.1f);
    bike.Go(Back, 9.f);
    Within("backwards, km/h", -bike.Kph(), 9, 11.05f);
}

TEST(BikeRide, HasAGentleBrakeAndAHardOne)
{
    struct { const char* name; Vec2 thumb; bool brake; float least, most; } cases[] = {
        {"handbrake, m from 50 km/h", {}, true, 17, 21}, {"pedal, m", Back, false, 4, 6}};
    for (const auto& c : cases) {
        Ridden bike;
        bike.At(50);
        const float began = bike.At().z;
        while (bike.Kph() > 1) bike.Go(c.thumb, c.brake);
        Within(c.name, bike.At().z - began, c.least, c.most);
    }
}

TEST(BikeRide, StaysLevelWhileItsLooksFollowTheSlope)
{
    for (const float slope : {10.f, -10.f}) {
        Ridden bike("baraati", Turn(-slope, Right));
        bike.Go({0, 0.5f}, 3.f);
        EXPECT_LT(bike.Pitch(), 0.01f);
        EXPECT_NEAR(bike.Nose(), slope, 0.3f);
        for (const auto& wheel : {bike.ride.frontWheel, bike.ride.rearWheel}) {
            const float road = wheel->Position().z * std::tan(slope / DegreesPerRadian);
            EXPECT_NEAR(bike.Over(wheel, road), 0, 0.04f) << slope;
        }
    }
}

TEST(BikeRide, LandsOnItsTyresAndNotInTheGround)
{
    Ridden bike;
    bike.At(25);
    bike.car.object.SetPosition(bike.At() + Up * 0.8f);
    float lowest = 1;
    for (float t = 0; t < 1.5f; t += Driven::Step) {
        bike.Go({});
        for (const auto& wheel : {bike.ride.frontWheel, bike.ride.rearWheel}) lowest = std::min(lowest, bike.Over(wheel, 0));
    }
    Within("lowest tyre, m", lowest, -0.05f, 0.02f);
}

TEST(BikeRide, LiftsItsFrontWheelAboveWalkingPace)
{
    struct { float kph, least, most; } cases[] = {{15, 0, 0.1f}, {29, 13, 17}, {45, 29.9f, 30.1f}};
    for (const auto& c : cases) {
        Ridden bike;
        bike.At(c.kph);
        bike.thumbs.TouchVehicleWheelie = true;
        for (int i = 0; i < 75; i++) {
            bike.body.SetVelocity(bike.Ahead() * (c.kph / 3.6f) + Up * bike.body.Velocity().y);
            bike.Go({});
        }
        Within(std::to_string(c.kph) + " km/h, degrees", bike.Nose(), c.least, c.most);
        EXPECT_NEAR(bike.Over(bike.ride.rearWheel, 0), 0, 0.02f) << c.kph;
        bike.thumbs.TouchVehicleWheelie = false;
        bike.Go({}, 0.8f);
        EXPECT_LT(bike.Nose(), 1);
    }
}

TEST(BikeRide, BurnsItsTyreOnTheSpot)
{
    for (const float steer : {0.f, 1.f}) {
        Ridden bike;
        bike.Go({}, 0.5f);
        const Vec3 start = bike.At();
        bike.Go({steer, 1}, 2.f, true);
        EXPECT_TRUE(bike.ride.Burnout() && bike.ride.Skidding());
        EXPECT_LT(Distance(bike.At(), start), 0.05f);
        EXPECT_EQ(std::fabs(bike.Yaw()) > 90, steer > 0) << "it turns about itself";
        bike.body.SetVelocity(bike.Ahead() * (13 / 3.6f));
        bike.Go(Throttle, true);
        EXPECT_TRUE(bike.ride.Burnout());
        bike.body.SetVelocity(bike.Ahead() * (15 / 3.6f));
        bike.Go(Throttle, true);
        EXPECT_FALSE(bike.ride.Burnout());
    }
}

TEST(BikeRide, StaysWhereItIsParkedAndFallsAsleep)
{
    for (const float yaw : {0.f, 90.f, 200.f}) {
        Ridden bike("baraati", Turn(12.6f, Right), yaw);
        bike.Go({}, 1.f, true);
        const Vec3 held = bike.At();
        bike.Go({}, 10.f, true);
        EXPECT_LT(Distance(bike.At(), held), 0.01f) << "its brake held, " << yaw;
        bike.car.driver = {};
        bike.Go({}, 60.f);
        EXPECT_LT(Distance(bike.At(), held), 0.01f) << yaw;
        EXPECT_TRUE(bike.body.Asleep());
        bike.car.driver = bike.thumbs;
        bike.Go(Throttle, 1.f);
        EXPECT_GT(bike.Kph(), 10) << "and wakes up";
    }
}

TEST(BikeRide, LeansIntoABendAndTurnsRight)
{
    Ridden bike;
    bike.At(50);
    for (int i = 0; i < 100; i++) bike.Go({1, bike.Hold(50)});
    Within("degrees to the right", -bike.ride.Lean(), 38, 42.1f);
    Within("degrees turned", Wrap(bike.Yaw()), 40, 175);
    EXPECT_LT((bike.ride.leanPivot->Rotation() * Right).y, -0.5f) << "its right side comes down";
}

namespace {

/// He flies for two seconds.
class Thrown final : public Component, public RiderThrow {
public:
    bool Throw(Vec3, Vec3, float closing) override { return at = Clock().Now(), hit = closing, active = true; }
    bool Active() const override { return active; }
    bool Settled() const override { return Clock().Now() > at + 2; }
    void Finish() override { active = false, back = Clock().Now(); }

    double at = 0, back = 0;
    float hit = 0;
    bool active = false;
    FIELDS(Thrown)
};
COMPONENT(Thrown)

}

TEST(BikeRide, FallsAgainstAWallAndGetsUpWithItsRider)
{
    for (const float speed : {8.9f, 9.f, 30.f}) {
        Ridden bike;
        Destroy(*bike.car.object.Get<BikeRiderThrow>());
        auto& rider = bike.car.object.Add<Thrown>();
        bike.Solid({0, 2, 20}, {20, 4, 1}, {}, "Wall");
        bike.Go({}, 0.3f);
        while (bike.At().z < 18.3f) {
            bike.body.SetVelocity({0, bike.body.Velocity().y, speed + 0.05f});
            bike.Go({});
        }
        bike.Go({}, 0.1f);
        EXPECT_LT(bike.body.Velocity().z, 1) << "the wall has stopped it";
        ASSERT_EQ(bike.ride.Crashed(), speed >= 9) << speed;
        if (speed < 9) continue;
        EXPECT_NEAR(rider.hit, speed, 0.1f);
        bike.Go({}, 1.4f);
        const Vec3 lies = bike.At();
        for (const float x : {0.375f, -0.375f})
            EXPECT_GT(bike.ride.leanPivot->ToWorld().Point({x, 1.04f, 0.25f}).y, -0.005f) << "bars above the road";
        EXPECT_GT(std::fabs(bike.ride.Lean()), 77);
        bike.Go({}, 0.5f);
        EXPECT_LT(std::fabs(bike.At().y - lies.y), 0.001f) << "it doesn't tremble";
        while (bike.ride.Crashed()) bike.Go({});
        Within("seconds until he sits again", float(rider.back - rider.at), 2.2f, 2.7f);
        EXPECT_EQ(bike.ride.Lean(), 0);
        bike.body.object.SetRotation(Turn(180, Up));
        bike.Go({}, 0.3f);
        const float x = bike.At().x;
        bike.Go(Throttle, 2.f);
        EXPECT_NEAR(bike.At().x, x, 0.05f) << "straight";
        EXPECT_GT(bike.Kph(), 30);
    }
}

TEST(BikeRide, TurnsItsWheelsEvenlyFromPictureToPicture)
{
    Ridden bike;
    bike.At(60);
    const auto turned = [&] { return bike.ride.rearWheel->LocalRotation(); };
    for (int i = 0; i < 90; i++) {
        const Quat before = turned();
        bike.thumbs.TouchMove.y = bike.Hold(60);
        bike.World::Step(1 / 60.);
        const float degrees = bike.Speed() / 60 / bike.ride.wheelRadius * DegreesPerRadian;
        if (i < 3) continue;    // its speed was set by hand
        EXPECT_NEAR(Wrap(EulerOf(Inverse(before) * turned()).x), degrees, 2) << i;
    }
    bike.Go({}, 0.2f, true);
    const Quat locked = turned();
    bike.Go({}, true);
    EXPECT_EQ(turned(), locked) << "its brake held";
}

TEST(MotorcycleExhaustPop, CracksAgainAfterAWhile)
{
    Ridden bike;
    auto& pop = *bike.car.object.Get<MotorcycleExhaustPop>();
    bike.Go({}, 0.1f);
    EXPECT_TRUE(pop.TryPop());
    EXPECT_FALSE(pop.TryPop());
    bike.Go({}, 0.75f);
    EXPECT_NEAR(pop.Charge(), 0.5f, 0.02f);
    bike.Go({}, 0.8f);
    EXPECT_TRUE(pop.TryPop());
    bike.car.driver = {};
    bike.Go({}, 2.f);
    EXPECT_FALSE(pop.Ready()) << "nobody rides it";
}
