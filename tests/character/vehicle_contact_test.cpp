#include "engine/physics/body.h"
#include "game/character/road_vehicle.h"
#include "tests/character/on_foot.h"

using Engine::Key;
using Engine::Vec3;
using KelboGame::Character::CharacterVehicleContact;

namespace {

class Car final : public KelboGame::Character::RoadVehicle {
public:
    float SpeedKph() const override { return 0; }
    bool TwoWheeled() const override { return false; }
    bool Strikes() const override { return !recoveryHeld; }
    bool recoveryHeld = false;
    void Enabled() override { CharacterVehicleContact::Register(*this); }
};

/// A box of a ton that rolls without wheels.
class Street : public OnFoot {
public:
    Street() { Run(0.3); }

    Car& Drive(Vec3 from, Vec3 speed)
    {
        auto& part = Solid(from + Engine::Up * 0.8f, {1.8f, 1.3f, 4});
        part.friction = 0;
        auto& body = part.object.Add<Engine::Physics::Body>();
        body.SetMass(1000);
        body.SetGravity(false);
        body.SetVelocity(speed);
        return part.object.Add<Car>();
    }
    float Speed(const Car& car) const { return Length(car.object.Get<Engine::Physics::Body>()->Velocity()); }
    CharacterVehicleContact& contact = *man.Get<CharacterVehicleContact>();
};

}

TEST(CharacterVehicleContact, KnocksHimAsideAndDrivesOn)
{
    const struct {
        const char* name;
        float from, speed;    // metres to his right, m/s
        double staggers;
    } cases[] = {{"at walking pace", 0, 1.5f, 0.304}, {"in town", 0.2f, 10, 0.705}, {"on the highway", -0.2f, 25, 0.8}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Street world;
        Car& car = world.Drive({c.from, 0, -2.6f}, {0, 0, c.speed});
        double struck = 0, free = 0, fastest = 0;
        bool inside = false;
        world.Run(4 + 4 / c.speed, [&](double t) {
            if (!struck && world.motor.Staggering()) struck = t;
            if (struck && !free && !world.motor.Staggering()) free = t;
            fastest = std::max(fastest, double(world.motor.GroundSpeed()));
            const Vec3 at = car.object.PointToLocal(world.man.Position());
            if (free) inside |= std::fabs(at.x) < 0.9f && std::fabs(at.z) < 2;
        });
        EXPECT_NEAR(world.contact.LastImpactSpeed(), c.speed, 0.01f);
        EXPECT_NEAR(free - struck, c.staggers, 0.02);
        EXPECT_GT(world.Speed(car), c.speed * 0.99f) << "he stopped the car";
        EXPECT_EQ(world.man.Position().x > 0, c.from <= 0) << "he went to the other side";
        EXPECT_FALSE(inside) << "it still stood in him when he could walk again";
        EXPECT_NEAR(world.man.Position().y, 0.01f, 0.02f);
    }
}

TEST(CharacterVehicleContact, OnlyStrikesByDrivingAtHim)
{
    const struct {
        const char* name;
        Vec3 from, speed;
        void (*change)(Street&, Car&);
    } cases[] = {
        {"creeping", {0, 0, -2.4f}, {0, 0, 0.8f}, [](Street&, Car&) {}},
        {"sliding past", {1.2f, 0, -4}, {0, 0, 10}, [](Street&, Car&) {}},
        {"being recovered", {0, 0, -2.4f}, {0, 0, 5}, [](Street&, Car& car) { car.recoveryHeld = true; }},
        {"family", {0, 0, -2.4f}, {0, 0, 5}, [](Street& world, Car& car) {
             world.contact.family = true;
             CharacterVehicleContact::Register(car);
         }}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Street world;
        c.change(world, world.Drive(c.from, c.speed));
        world.Run(2, [&](double) { EXPECT_FALSE(world.motor.Staggering()); });
    }
}

TEST(CharacterVehicleContact, LeavesHimAMomentBetweenTwoStrikes)
{
    Street world;
    world.Drive({0, 0, -2.6f}, {0, 0, 10});
    std::vector<double> strikes;
    bool before = false;
    world.Run(3, [&](double t) {
        const bool now = world.motor.Staggering();
        if (now && !before) strikes.push_back(t);
        if (strikes.size() == 1 && !now && before)    // the next one is there as soon as he can walk again
            world.Drive(world.man.Position() - Vec3{0, 0, 2.3f}, {0, 0, 2});
        before = now;
    });
    ASSERT_EQ(strikes.size(), 2u);
    EXPECT_GE(strikes[1] - strikes[0], 1.1 - TestWorld::Frame);
}

TEST(CharacterVehicleContact, WalksAlongAParkedCarAndStandsOnIt)
{
    Street world;
    Car& car = world.Drive({0.5f, 0, 4}, {});
    car.object.SetRotation(Engine::Turn(20, Engine::Up));
    const Vec3 parked = car.object.Position();
    world.camera.disableMovementRecentering = true;
    world.Hold({Key::W});
    world.Run(8);
    EXPECT_GT(world.man.Position().z, 7) << "he got stuck";
    EXPECT_LT(Engine::Distance(car.object.Position(), parked), 0.01f) << "he pushed it";

    world.Hold({Key::W}, false);
    world.man.SetPosition(parked + Engine::Up * 1.2f);
    world.Run(1);
    EXPECT_TRUE(world.motor.Grounded());
    EXPECT_EQ(world.motor.Motion(), "Idle");
}
