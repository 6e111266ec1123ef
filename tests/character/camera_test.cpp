#include "engine/physics/space.h"
#include "engine/render/model.h"
#include "game/character/pavement_walker.h"
#include "game/character/posts.h"
#include "game/character/road_vehicle.h"
#include "tests/character/in_person.h"

using Engine::Key;
using Engine::Vec3;

namespace {

struct Cart final : KelboGame::Character::RoadVehicle {
    float SpeedKph() const override { return 0; }
    bool TwoWheeled() const override { return false; }
    bool Strikes() const override { return false; }
};

/// Nobody bumps into strangers, who are no solid.
struct Stranger final : KelboGame::Character::PavementWalker {
    float HopLift() const override { return 0; }
    bool OnMesh() const override { return true; }
    Vec3 Velocity() const override { return {}; }
};

}

static float Away(OnFoot& world) { return Engine::Distance(world.eye.Position(), world.man.Position() + Engine::Up * 1.33f); }

TEST(OrbitCamera, FallsBackWithSpeed)
{
    OnFoot world;
    world.Run(1);
    EXPECT_NEAR(Away(world), 1.75f, 0.02f);
    world.Hold({Key::W});
    world.Run(4);
    EXPECT_NEAR(Away(world), 2.0f, 0.08f);    // it glides behind him
    world.Hold({Key::Shift});
    world.Run(4);
    EXPECT_NEAR(Away(world), 2.45f, 0.2f);
}

TEST(OrbitCamera, ComesNearerAtOnceAndBackGently)
{
    OnFoot world;
    world.Run(1);
    auto& wall = world.Solid({0, 1.5f, -1}, {4, 3, 0.2f});
    world.Step(TestWorld::Frame);
    EXPECT_LT(Away(world), 0.9f);
    EXPECT_GT(world.eye.Position().z, -0.9f + 0.1f) << "nothing of the near plane is in the wall";
    wall.SetEnabled(false);
    world.Step(TestWorld::Frame);
    EXPECT_LT(Away(world), 1.1f);
    world.Run(2);
    EXPECT_NEAR(Away(world), 1.75f, 0.02f);
}

TEST(OrbitCamera, NeverSeesTheInsideOfAWall)
{
    OnFoot world;    // a room of 3 x 3 m with a pillar, where he runs about
    for (const float side : {-1.f, 1.f}) {
        world.Solid({side * 1.6f, 1.3f, 0}, {0.2f, 2.6f, 3.4f});
        world.Solid({0, 1.3f, side * 1.6f}, {3.4f, 2.6f, 0.2f});
    }
    world.Solid({0.8f, 1.3f, 0.8f}, {0.3f, 2.6f, 0.3f});
    world.Solid({0, 2.7f, 0}, {3.4f, 0.2f, 3.4f});
    const auto& space = Engine::Physics::Space::Of(world);
    const auto solid = [&](const Engine::Physics::Collider& other) { return &other.object != &world.man; };
    world.Run(0.1);
    world.Run(20, [&](double t) {
        if (std::fmod(t, 0.4) < 1 / 60.) {
            world.Hold({Key::W, Key::A, Key::S, Key::D, Key::Shift}, false);
            world.Hold({std::array{Key::W, Key::A, Key::S, Key::D}[Engine::Dice.Below(4)], Key::Shift});
        }
        world.input.AddLook({Engine::Dice.Between(-8, 8), Engine::Dice.Between(-9, 9)});
        ASSERT_TRUE(space.Free(Engine::Physics::Volume::Ball(world.eye.Position(), 0.1f), {Engine::Physics::VisibleLayers, false, solid}))
            << "after " << t << " s";
    });
}

TEST(OrbitCamera, PassesAPostAndComesRoundIt)
{
    OnFoot world;
    world.Run(1);
    world.Solid({0, 1.5f, -0.9f}, {0.3f, 3, 0.3f}).object.layer = KelboGame::Character::PostLayer;
    world.Step(TestWorld::Frame);
    EXPECT_NEAR(Away(world), 1.75f, 0.05f);
    const auto hidden = [&] {
        const Vec3 head = world.man.Position() + Engine::Up * 1.33f, way = world.eye.Position() - head;
        return KelboGame::Character::PostBefore(world, head, Normal(way), Length(way));
    };
    EXPECT_TRUE(hidden());
    world.Run(3);
    EXPECT_FALSE(hidden());
}

TEST(OrbitCamera, HidesABodyThatIsTooNear)
{
    OnFoot world;
    auto& shown = world.Create("Body", &world.man).Add<Engine::Render::Model>();
    auto& hat = world.Create("Hat", &world.man).Add<Engine::Render::Model>();
    hat.hidden = true;    // by somebody else
    world.Run(0.5);
    EXPECT_FALSE(shown.hidden);
    auto& wall = world.Solid({0, 1.5f, -0.8f}, {4, 3, 0.2f});
    world.Run(0.1);
    EXPECT_TRUE(shown.hidden && world.camera.IsTargetHidden());
    wall.SetEnabled(false);
    world.Run(2);
    EXPECT_FALSE(shown.hidden || world.camera.IsTargetHidden());
    EXPECT_TRUE(hat.hidden);
}

TEST(OrbitCamera, LeavesTheViewToThePlayerForAWhile)
{
    OnFoot world;
    world.Run(0.2);
    world.Hold({Key::W});
    world.Run(1);
    world.input.AddLook({0, -40 / 1.15f});
    world.Run(1.1);
    EXPECT_NEAR(world.camera.Pitch(), 48, 1);
    world.Run(3);
    EXPECT_LT(world.camera.Pitch(), 12);
}

TEST(OrbitCamera, ShowsASightUntilHeWalksOrLooksRound)
{
    for (const bool walks : {true, false}) {
        SCOPED_TRACE(walks);
        OnFoot world;
        world.Run(0.5);
        world.camera.Show({.yaw = 90, .pitch = -50, .farther = 2});
        world.Run(0.2);
        EXPECT_GT(world.camera.Pitch(), -20) << "it doesn't fling the view about";
        world.Run(4);
        EXPECT_NEAR(world.camera.Pitch(), -50, 0.1f);
        EXPECT_NEAR(world.camera.Yaw(), 90, 0.1f);
        if (walks) world.Hold({Key::W});
        else world.input.AddLook({0, -40 / 1.15f});
        world.Run(4);
        EXPECT_FALSE(world.camera.Shows());
        EXPECT_GT(world.camera.Pitch(), walks ? 0 : -12);
        EXPECT_LT(Away(world), 2.2f);
    }
}

TEST(OrbitCamera, LooksForRoomWhenAWallPressesItIntoHisBack)
{
    OnFoot world;
    world.Solid({0, 1.5f, -0.5f}, {20, 3, 0.2f});
    world.Run(0.1);
    EXPECT_TRUE(world.camera.IsTargetHidden());
    world.Run(2);
    EXPECT_GT(Away(world), 0.9f);
    EXPECT_FALSE(world.camera.IsTargetHidden());
    world.input.AddLook({-world.camera.Yaw() / 1.15f, 0});    // he wants to see it all the same
    world.Run(1);
    EXPECT_GT(world.eye.Position().y, 2) << "it looks over his head";
    EXPECT_FALSE(world.camera.IsTargetHidden());
}

TEST(OrbitCamera, LooksHimInTheFaceInACorner)
{
    OnFoot world;
    world.Solid({0, 1.5f, -0.5f}, {20, 3, 0.2f});
    for (const float side : {-0.9f, 0.9f}) world.Solid({side, 1.5f, 0}, {0.2f, 3, 2});
    world.Run(2);
    EXPECT_FALSE(world.camera.IsTargetHidden());
}

TEST(OrbitCamera, StaysBelowTheLintelOfTheDoorBehindHim)
{
    OnFoot world;
    world.Solid({0, 1.5f, -0.95f}, {20, 3, 0.2f});      // it would look over his head
    world.Solid({0, 2.3f, -0.35f}, {20, 0.8f, 0.1f});    // from beyond this
    world.Run(0.1);
    world.Run(2, [&](double t) {
        world.input.AddLook({std::fmod(t, 0.04) < 0.02 ? 0.02f : -0.02f, 0});    // he wants to see it
        const Vec3 head = world.man.Position() + Engine::Up * 1.75f, way = world.eye.Position() - head;
        const auto hides = [&](const Engine::Physics::Collider& other) { return &other.object != &world.man; };
        ASSERT_FALSE(Engine::Physics::Space::Of(world).Ray(head, Normal(way), Length(way), {Engine::Physics::VisibleLayers, false, hides}))
            << "after " << t << " s";
    });
}

TEST(OrbitCamera, LooksPastHisShoulderWhereItIsNarrow)
{
    OnFoot world;
    world.Solid({0, 1.5f, -1.35f}, {20, 3, 0.2f});
    world.Solid({0.5f, 1.5f, 0}, {0.2f, 3, 6});
    world.Run(2);
    const Vec3 eye = world.eye.Position();
    EXPECT_LT(eye.x, -0.3f) << "there is no room at his right";
    EXPECT_NEAR(world.camera.Yaw(), 0, 0.1f);
    EXPECT_FALSE(world.camera.IsTargetHidden());
}

TEST(OrbitCamera, LetsPeoplePassWithoutAJump)
{
    OnFoot world;
    Engine::Object& aunt = world.Create("Aunt");
    aunt.SetPosition({-3, 0, -1});
    aunt.Add<Engine::Physics::Walker>().SetCapsule(0.25f, 1.6f, {0, 0.8f, 0});
    auto& body = world.Create("Body", &aunt).Add<Engine::Render::Model>();
    world.Run(0.5);
    float before = Away(world);
    bool vanished = false;
    world.Run(4, [&](double t) {    // behind his back, then through the camera
        aunt.SetPosition(t < 2 ? Vec3{float(t) * 3 - 3, 0, -1} : Vec3{3 - float(t - 2) * 3, 0, -1.7f});
        EXPECT_LT(std::fabs(Away(world) - before), 0.2f);
        before = Away(world);
        const bool within = Engine::Length(Vec3{world.eye.Position().x - aunt.Position().x, 0, world.eye.Position().z - aunt.Position().z}) < 0.2f;
        vanished |= within && t > 2.1;
        EXPECT_TRUE(body.hidden || !within || t < 2.1);
    });
    EXPECT_TRUE(vanished);
    EXPECT_FALSE(body.hidden);
}

TEST(OrbitCamera, SeesNoStrangerFromWithin)
{
    OnFoot world;
    world.Run(0.5);
    Engine::Object& stranger = world.Create("Stranger");
    stranger.Add<Stranger>();
    auto& girth = stranger.Add<Engine::Physics::Collider>();
    girth.SetCapsule(0.26f, 1.6f, {0, 0.85f, 0});
    girth.SetTrigger(true);
    const auto& body = world.Create("Body", &stranger).Add<Engine::Render::Model>();
    world.Run(0.1, [&](double) { stranger.SetPosition(world.eye.Position() - Engine::Up * 1.2f); });
    EXPECT_TRUE(body.hidden);
    stranger.SetPosition({3, 0, 3});
    world.Run(0.1);
    EXPECT_FALSE(body.hidden);
}

TEST(OrbitCamera, ShowsFromTheCabinWhomItHidBehindTheCar)
{
    OnFoot world;
    world.camera.target = world.Add<Cart>().object;
    world.Run(0.5);
    Engine::Object& aunt = world.Create("Aunt");
    aunt.Add<Engine::Physics::Walker>().SetCapsule(0.25f, 1.6f, {0, 0.8f, 0});
    const auto& body = world.Create("Body", &aunt).Add<Engine::Render::Model>();
    const auto stand = [&](double) { aunt.SetPosition(world.eye.Position() - Engine::Up * 1.2f); };
    world.Run(0.2, stand);
    EXPECT_TRUE(body.hidden);
    world.camera.CycleVehicleView(), world.camera.CycleVehicleView();
    world.Run(0.2);
    ASSERT_TRUE(world.camera.InCabin());
    EXPECT_FALSE(body.hidden);
}

TEST(OrbitCamera, ShowsNoHeadFromWithinUnlessSomebodyFilmsIt)
{
    InPerson world;
    world.Appear();
    const Engine::Object& head = *world.figure.Bone(Engine::Animation::Role::Head);
    world.camera.target = world.Add<Cart>().object;
    world.Run(0.1);
    world.camera.CycleVehicleView(), world.camera.CycleVehicleView();
    world.Run(0.1);
    EXPECT_LT(head.LocalScale().x, 0.01f);
    EXPECT_NEAR(Engine::Distance(world.eye.Position(), head.Position()), 0.106f, 0.01f);

    auto& phone = world.Add<Engine::Render::Camera>();
    phone.target = std::make_shared<Engine::Texture>(Engine::Texture::Kind::Live, 8, 8);
    world.Run(0.1);
    EXPECT_EQ(head.LocalScale().x, 1);

    phone.SetEnabled(false);
    world.Run(0.1);
    EXPECT_LT(head.LocalScale().x, 0.01f);
    world.camera.CycleVehicleView();
    world.Run(0.1);
    EXPECT_EQ(head.LocalScale().x, 1);
}

TEST(OrbitCamera, KeepsOffOpenDoorsThatStopNobody)
{
    for (const bool leaf : {false, true}) {
        SCOPED_TRACE(leaf);
        OnFoot world;
        world.Run(1);
        auto& door = world.Solid({0, 1, -1}, {1, 2, 0.08f});
        door.SetTrigger(true);
        if (leaf) door.object.layer = KelboGame::Character::OrbitCamera::LeafLayer;
        world.Step(TestWorld::Frame);
        EXPECT_EQ(world.eye.Position().z > -1, leaf);
        world.camera.disableMovementRecentering = true;
        world.Hold({Engine::Key::S});
        world.Run(2);
        EXPECT_LT(world.man.Position().z, -1.5f) << "it stopped him";
    }
}
