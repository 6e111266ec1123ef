#include "tests/physics/test_space.h"
#include "tests/physics/capsule_person.h"

namespace {

class Fuse final : public Component, public Listener {
public:
    void JointBroken(Joint& joint) override { broken += !joint.Holds(); }
    int broken = 0;
};

/// A car with a door of 15 kg in front of it, which hangs on its left edge and opens with a positive turn.
struct Door : TestSpace {
    Door()
    {
        space.gravity = {};
        hinge.anchor = {-0.5f, 0, 0}, hinge.axis = Up;
        hinge.low = -3, hinge.high = 72;
        hinge.Join(car);
        door.SetDamping(0, 0);
    }

    Body& car = AddBody({}, 1250, [](Collider& c) { c.SetBox({1.8f, 1, 4}); });
    Body& door = AddBody({0, 0, 2}, 15, [](Collider& c) { c.SetBox({1, 0.8f, 0.1f}); });
    Hinge& hinge = door.object.Add<Hinge>();
    Fuse& fuse = door.object.Add<Fuse>();
};

}

TEST(LimbJoint, CountsTwistsAgainstTheTurn)
{
    TestSpace world;
    world.space.gravity = {};
    CapsulePerson person(world, {}, {});
    const CapsulePerson::Limb& shin = person.limbs[9];
    const Vec3 knee = shin.body->object.ToWorld().Point(shin.joint->anchor);
    const Place straight = shin.body->object.WorldPlace();
    const Quat bend = Turn(60, Right);    // the foot goes back
    person.limbs[7].body->SetKinematic(true);    // so that the thigh doesn't come along
    shin.body->object.SetPlace({knee + bend * (straight.position - knee), bend * straight.rotation});
    EXPECT_LT(shin.body->Centre().z, -0.1f);
    EXPECT_NEAR(shin.joint->Twist(), 60, 0.1f);
}

TEST(LimbJoint, LetsNobodyFallToPieces)
{
    for (int side = 0; side < 12; side++) {
        SCOPED_TRACE(side);
        TestSpace world;
        world.AddBox({0, -0.1f, 100}, {16, 0.2f, 320});    // a road, into which nobody may sink
        world.AddBox({0, 2, 4}, {8, 4, 1});
        CapsulePerson person(world, {{0, 0.5f, 0}, Turn(float(side) * 30, Up)}, {0, 2.9f, side % 2 ? 16.75f : 8});
        float gap = 0, forwards = 0;
        const auto look = [&] {
            gap = std::max(gap, person.Gap());
            for (const std::size_t hinged : {5, 6, 9, 10})
                forwards = std::max(forwards, -person.limbs[hinged].joint->Twist());
        };
        world.Steps(275, look);
        EXPECT_LT(gap, 0.04f);
        EXPECT_LT(forwards, 8.5f);    // degrees, for a moment
        EXPECT_LT(person.Speed(), 0.7f);
        world.Steps(225, look);
        EXPECT_LT(person.Gap(), 0.01f);
        EXPECT_TRUE(person.Asleep());
        for (std::size_t i = 0; i < person.limbs.size(); i++)
            EXPECT_GT(person.limbs[i].body->Centre().y, CapsuleLimbs[i].radius - 0.01f);
    }
}

TEST(LimbJoint, FreezesInMidFallAndGoesOn)
{
    TestSpace world;
    world.AddFloor();
    const CapsulePerson person(world, {{0, 1, 0}, {}}, {0, 0, 6});
    const auto freeze = [&](bool on) {
        for (const auto& limb : person.limbs) {
            limb.body->SetVelocity({}), limb.body->SetSpin({});
            limb.body->SetKinematic(on);
        }
    };
    world.Steps(20);
    freeze(true);
    world.Steps(2);
    const Vec3 head = person.limbs[2].body->Centre(), foot = person.limbs[10].body->Centre();
    world.Steps(100);
    EXPECT_EQ(person.limbs[2].body->Centre(), head);
    EXPECT_EQ(person.limbs[10].body->Centre(), foot);
    freeze(false);
    world.Steps(400);
    EXPECT_LT(person.limbs[2].body->Centre().y, 0.4f);
    EXPECT_LT(person.Gap(), 0.01f);
}

TEST(Hinge, OpensWithinItsLimitsAndReturns)
{
    Door door;
    EXPECT_TRUE(door.hinge.Holds());
    door.Steps(100, [&] { door.door.Twist(Up * 5); });
    EXPECT_NEAR(door.hinge.Angle(), 72, 1);
    door.Steps(100, [&] { door.door.Twist(Up * -5); });
    EXPECT_NEAR(door.hinge.Angle(), -3, 1);    // and through the car, in which it stands
    door.hinge.spring = {550, 28}, door.hinge.rest = 24;
    door.Steps(200, [&] { door.door.Twist(Up * 55); });
    EXPECT_NEAR(door.hinge.Angle(), 24 + 55 / 550.f * DegreesPerRadian, 0.5f);
}

TEST(Hinge, BreaksOnceByItsLoad)
{
    Door door;
    door.hinge.breakForce = 80000, door.hinge.breakTorque = 16000;
    door.car.SetKinematic(true);
    door.door.Push(Right * 70000);
    door.Steps(5);
    EXPECT_TRUE(door.hinge.Holds());
    door.door.Push(Right * 90000);
    door.Steps(5);
    EXPECT_FALSE(door.hinge.Holds());
    EXPECT_EQ(door.fuse.broken, 1);
    door.door.SetVelocity(Forward);
    door.Steps(50);
    EXPECT_NEAR(door.door.Centre().z, 3, 0.05f);
}

TEST(Hinge, ComesAlongWithItsCar)
{
    Door door;
    const auto apart = [&] { return Distance(door.car.object.PointToLocal(door.door.object.Position()), {0, 0, 2}); };
    const Quat turn = Turn(90, Up);
    door.car.object.SetPlace({{300, 5, 0}, turn});
    EXPECT_LT(Distance(door.door.Centre(), {302, 5, 0}), 0.001f);
    door.car.MoveTo({{-20, 0, 7}, {}});
    EXPECT_LT(Distance(door.door.Centre(), {-20, 0, 9}), 0.001f);
    door.Steps(5);
    EXPECT_LT(apart(), 0.01f);
    EXPECT_LT(Length(door.door.Velocity()), 0.01f);

    door.Steps(200);
    ASSERT_TRUE(door.door.Asleep());
    door.car.SetKinematic(true);    // carried by the game
    door.Steps(100);
    Vec3 place = door.car.object.Position();
    door.Steps(100, [&] { door.car.MoveTo({place += Up * 0.02f, {}}); });
    EXPECT_LT(apart(), 0.05f);
    Destroy(door.car.object);
    door.Steps(2);
    EXPECT_FALSE(door.hinge.Holds());
    EXPECT_EQ(door.fuse.broken, 0);
}

TEST(Hinge, IsHungOnAMovingCarWhereOneSeesIt)
{
    TestSpace world;
    world.space.gravity = {};
    Body& car = world.AddBody({}, 1250, [](Collider& c) { c.SetBox({1.8f, 1, 4}); });
    car.SetVelocity(Forward * 30);
    for (int i = 0; i < 7; i++) world.Step(1 / 144.);    // drawn between two steps
    const Vec3 seen = car.object.Position() + Vec3{0, 0.6f, 1};
    ASSERT_GT(Distance(car.object.Position(), car.Centre()), 0.1f);
    Body& bonnet = world.AddBody(seen, 15, [](Collider& c) { c.SetBox({1.6f, 0.05f, 1}); });
    Hinge& hinge = bonnet.object.Add<Hinge>();
    hinge.anchor = {0, 0, -0.5f}, hinge.low = -72, hinge.high = 3;
    hinge.Join(car);
    bonnet.SetVelocity(car.Velocity());
    EXPECT_EQ(bonnet.object.Position(), seen);
    for (int i = 0; i < 200; i++) {
        world.Step(1 / 144.);
        EXPECT_LT(Distance(bonnet.object.Position() - car.object.Position(), {0, 0.6f, 1}), 0.005f);
    }
    EXPECT_NEAR(car.Velocity().z, 30, 0.01f);
}
