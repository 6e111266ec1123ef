#include "engine/physics/body.h"
#include "game/character/turning_deck.h"
#include "tests/character/on_foot.h"

#include <set>

using Engine::Key;
using Engine::Vec3;

/// Runs until he stands on the floor again, and says how high he came.
static float Apex(OnFoot& world)
{
    float highest = 0;
    do {
        world.Step(TestWorld::Frame);
        highest = std::max(highest, world.man.Position().y);
    } while (!world.motor.Grounded());
    return highest;
}

TEST(ThirdPersonMotor, JumpsAsHighAsItsGravitySays)
{
    OnFoot world;
    world.Run(0.5);
    const float floor = world.man.Position().y;
    world.input.Jump();
    EXPECT_NEAR(Apex(world) - floor, 0.945f, 0.005f);
}

TEST(ThirdPersonMotor, RemembersAJumpThatWasPressedJustBeforeLanding)
{
    for (const auto& [before, jumps] : {std::pair(0.10, true), std::pair(0.14, false)}) {
        SCOPED_TRACE(before);
        OnFoot world;
        world.Run(0.5);
        world.input.Jump();
        int frames = 0;
        do world.Step(TestWorld::Frame), frames++;
        while (!world.motor.Grounded());

        const int press = frames - int(std::round(before / TestWorld::Frame));
        world.input.Jump();
        for (int i = 1; i <= frames + 1; i++) {
            if (i == press) world.input.Jump();
            world.Step(TestWorld::Frame);
        }
        EXPECT_EQ(!world.motor.Grounded(), jumps);
    }
}

TEST(ThirdPersonMotor, KeepsItsGaitBetweenTwoBorders)
{
    OnFoot world;
    world.motor.automated = true;
    const struct { const char* name; float speed; const char* motion; } way[] = {
        {"stands", 0.1f, "Idle"}, {"sets off", 0.2f, "Walk"}, {"walks fast", 2.1f, "Walk"}, {"runs", 2.3f, "Run"},
        {"slows down", 1.9f, "Run"}, {"walks", 1.7f, "Walk"}, {"creeps", 0.08f, "Walk"}, {"stands again", 0.03f, "Idle"}};
    for (const auto& part : way) {
        SCOPED_TRACE(part.name);
        world.motor.walkSpeed = part.speed;
        for (int i = 0; i < 60; i++) world.motor.Step({0, 1}, false, false, 1 / 60.f);
        EXPECT_EQ(world.motor.Motion(), part.motion);
    }
}

/// Ten steps of 0.28 x 0.165 m, climbed as people do: the slope over their edges carries the capsule.
static void AddStairs(OnFoot& world, bool asSlope)
{
    for (int i = 0; i < 10; i++) {
        const float top = 0.165f * float(i + 1);
        if (!asSlope) world.Solid({0, top / 2, 2 + 0.28f * float(i)}, {2, top, 0.28f});
    }
    const float length = std::hypot(2.8f, 1.65f), slope = std::atan2(1.65f, 2.8f);
    if (asSlope)
        world.Solid({0, 0.825f - 0.08f * std::cos(slope), 3 + 0.08f * std::sin(slope)}, {2, 0.16f, length},
                    -slope * Engine::DegreesPerRadian);
    world.Solid({0, 1.55f, 7.4f}, {2, 0.2f, 6});
}

TEST(ThirdPersonMotor, ClimbsAndDescendsStairsWithoutFalling)
{
    for (const bool slope : {true, false})
        for (const bool runs : {false, true})
            for (const double frame : {1 / 144., 1 / 60., 1 / 30., 1 / 12.}) {
                SCOPED_TRACE(testing::Message() << (slope ? "slope" : "steps") << (runs ? ", running" : ", walking") << ", frame of " << frame);
                OnFoot world;
                AddStairs(world, slope);
                world.Run(0.2);
                std::set<std::string> motions;
                const auto walk = [&](Key key, auto there) {
                    world.Hold({key});
                    for (double t = 0; t < 8 && !there(); t += frame) {
                        world.Step(frame);
                        motions.insert(world.motor.Motion());
                    }
                    world.Hold({key}, false);
                };
                if (runs) world.Hold({Key::Shift});
                walk(Key::W, [&] { return world.man.Position().z > 6; });
                EXPECT_NEAR(world.man.Position().y, 1.66f, 0.02f);
                world.Run(0.5);
                world.camera.SetHeading(0, 8);
                walk(Key::S, [&] { return world.man.Position().z < 0.5f; });
                EXPECT_NEAR(world.man.Position().y, 0.01f, 0.02f);
                EXPECT_FALSE(motions.contains("Fall"));
                EXPECT_FALSE(motions.contains("Jump"));
            }
}

TEST(ThirdPersonMotor, GoesStraightWhileTheCameraComesRound)
{
    for (const Key key : {Key::D, Key::A, Key::S, Key::W}) {
        OnFoot world;
        world.Run(0.2);
        world.Hold({key});
        world.Run(1);
        const Vec3 begins = world.man.Position();
        world.Run(3);
        const Vec3 way = Normal(world.man.Position() - begins);
        EXPECT_NEAR(Engine::Length(world.man.Position() - begins), 4.5f, 0.05f);
        EXPECT_GT(Dot(way, world.man.Rotation() * Engine::Forward), 0.999f);
        EXPECT_NEAR(Engine::Wrap(world.camera.Yaw() - Heading(way)), 0, 3) << "the camera is behind him by now";
    }
}

TEST(ThirdPersonMotor, TurnsWithThePlayersOwnLooking)
{
    OnFoot world;
    world.Run(0.2);
    world.Hold({Key::W});
    world.Run(1);
    world.input.AddLook({90 / 1.15f, 0});    // at the usual sensitivity
    world.Run(1);
    EXPECT_NEAR(Heading(world.man.Rotation() * Engine::Forward), 90, 1);
}

class Turntable final : public KelboGame::Character::TurningDeck {
public:
    void PhysicsStep() override
    {
        const Engine::Quat turn = Engine::Turn(90 * Clock().Delta(), Engine::Up);
        object.Get<Engine::Physics::Body>()->MoveTo({object.Position(), turn * object.Rotation()});
    }
    bool Supports(const Engine::Physics::Collider&) const override { return true; }
};

TEST(ThirdPersonMotor, RidesATurningPlatform)
{
    OnFoot world;
    Engine::Object& platform = world.Solid({0, 0.1f, 0}, {6, 0.2f, 6}).object;
    platform.Add<Engine::Physics::Body>().SetKinematic(true);
    platform.Add<Turntable>();
    world.man.SetPosition({2, 0.25f, 0});
    world.Run(0.2);
    const Vec3 begins = platform.PointToLocal(world.man.Position());
    const float faces = Heading(world.man.Rotation() * Engine::Forward), turned = Heading(platform.Rotation() * Engine::Forward);
    world.Run(1);
    EXPECT_LT(Engine::Distance(platform.PointToLocal(world.man.Position()), begins), 0.02f);
    EXPECT_GT(std::fabs(Engine::Wrap(Heading(platform.Rotation() * Engine::Forward) - turned)), 80);
    EXPECT_NEAR(Engine::Wrap(Heading(world.man.Rotation() * Engine::Forward) - faces), 90, 3);
}

TEST(ThirdPersonMotor, StaggersAfterAStrikeAndThenObeysAgain)
{
    OnFoot world;
    world.Run(0.3);
    world.Hold({Key::W});
    world.Run(0.5);
    world.motor.ApplyVehicleImpact({1, 0.5f, 0}, 12);
    const Vec3 struck = world.man.Position();
    world.Run(0.75, [&](double) {
        EXPECT_TRUE(world.motor.Staggering());
        EXPECT_EQ(world.motor.Motion(), "Fall");
    });
    EXPECT_GT(world.man.Position().x - struck.x, 2);
    EXPECT_LT(world.man.Position().z - struck.z, 0.1f);
    world.Run(1);
    EXPECT_EQ(world.motor.Motion(), "Walk");
}

TEST(ThirdPersonMotor, ComesBackFromTheAbyss)
{
    OnFoot world;
    world.man.SetPosition({150, 0, 0});    // beyond the floor
    world.Run(3);
    EXPECT_NEAR(Engine::Length(world.man.Position()), 0, 0.05f);
    EXPECT_EQ(world.motor.Motion(), "Idle");
}
