#include "film_set.h"

#include "engine/physics/body.h"
#include "game/character/third_person_motor.h"
#include "game/character/touch_layer.h"

using Engine::Vec3;

namespace {

void ExpectNear(Vec3 a, Vec3 b) { EXPECT_LT(Engine::Distance(a, b), 0.01f) << a.x << " " << a.y << " " << a.z; }

}

TEST(Tripod, StandsOnlyOnClearLevelGround)
{
    const std::string refusal = "Not enough clear, level ground for the tripod.";
    struct { const char* name; void (*build)(FilmSet&); bool stands; } cases[] = {
        {"on the floor", [](FilmSet&) {}, true},
        {"on a ramp of 10 degrees", [](FilmSet& set) { set.Box({0, 0, 1.6f}, {4, 0.2f, 2}, -10); }, false},
        {"with one foot on a kerb of 5 cm", [](FilmSet& set) { set.Box({-1.15f, 0, 0.9f}, {2, 0.1f, 3}); }, false},
        {"on something that drives",
         [](FilmSet& set) { set.Box({0, 0.01f, 0.9f}, {3, 0.02f, 1.4f}).object.Add<Engine::Physics::Body>().SetKinematic(true); }, false},
        {"before a wall", [](FilmSet& set) { set.Box({0, 1, 1.4f}, {3, 2, 0.2f}); }, false},
        {"beyond a lamp that hangs between", [](FilmSet& set) { set.Box({0.05f, 1.4f, 0.45f}, {0.1f, 0.1f, 0.1f}); }, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        FilmSet set;
        c.build(set);
        set.OpenCamera();
        EXPECT_EQ(set.tripod.TryPlace(), c.stands);
        EXPECT_EQ(set.life.Toast(), c.stands ? "" : refusal);
    }
}

TEST(Tripod, HoldsThePhoneUntilItIsTakenBack)
{
    FilmSet set;
    const auto bone = [&](Engine::Animation::Role role) { return set.figure.Bone(role)->Position(); };
    const auto filmsHim = [&](double) {
        EXPECT_GT(Engine::Distance(set.camera.Lens()->object.Position(), bone(Engine::Animation::Role::Head)), 0.3f) << "not his shirt from within";
    };
    set.OpenCamera();
    ASSERT_TRUE(set.tripod.TryPlace());
    set.Run(0.7, filmsHim);
    EXPECT_LT(Engine::Distance(bone(Engine::Animation::Role::RightHand), set.tripod.Mount()->Position()), 0.4f);
    EXPECT_FALSE(set.phone.WorldMounted);
    set.Run(0.1);
    EXPECT_TRUE(set.phone.WorldMounted) << "it has left his hand";
    set.life.State().ClosePhone();
    EXPECT_TRUE(set.life.PhoneOpen()) << "not in the middle of it";
    set.Run(0.5, filmsHim);
    ASSERT_TRUE(set.tripod.Mounted());
    ExpectNear(set.tripod.Stand()->Position(), {0.12f, 0, 0.82f});
    ExpectNear(set.camera.Lens()->object.Position(), {0.12f, 1.375f, 0.805f});
    ExpectNear(set.camera.Lens()->object.Rotation() * Engine::Forward, -Engine::Forward);

    set.life.State().ClosePhone();
    set.man.SetPosition({0.12f, 0, -0.2f});
    set.Run(0.1);
    EXPECT_FALSE(set.tripod.TryPickup());
    EXPECT_EQ(set.life.Toast(), "Move closer to take the phone.");
    set.life.TogglePhone();
    EXPECT_EQ(set.life.App(), "Camera");
    EXPECT_TRUE(set.camera.Selfie());
    set.man.SetPosition({0.12f, 0, 0.05f});
    set.Run(0.1);
    ASSERT_TRUE(set.tripod.TryPickup());
    set.Run(1, filmsHim);
    EXPECT_FALSE(set.tripod.Mounted());
    EXPECT_FALSE(set.phone.WorldMounted);
    EXPECT_FALSE(set.tripod.Stand()->IsActive());
}

TEST(Tripod, IsSetUpWithAThumbOnTheStick)
{
    FilmSet set;
    set.OpenCamera();
    ASSERT_TRUE(set.tripod.TryPlace());
    set.Use<Engine::Input>().Feed(Engine::Key::S, true);
    set.Run(1.3);
    EXPECT_TRUE(set.tripod.Mounted());
    set.Run(1);
    EXPECT_GT(set.motor.GroundSpeed(), 0.5f) << "he walks about before it";
}

TEST(Tripod, LetsAThumbWalkOnThatCameDownMeanwhile)
{
    FilmSet set;
    Engine::Object& thumbs = set.Create("Thumbs");
    thumbs.SetActive(false);    // until it knows whom they steer
    thumbs.Add<KelboGame::Character::TouchLayer>().input = set.man.Get<KelboGame::Character::PlayerControls>();
    thumbs.SetActive(true);
    set.OpenCamera();
    ASSERT_TRUE(set.tripod.TryPlace());
    set.Run(1);
    auto& input = set.Use<Engine::Input>();
    input.FeedTouch(1, Engine::PointerStep::Kind::Pressed, {230, 216});
    input.FeedTouch(1, Engine::PointerStep::Kind::Moved, {230, 120});
    set.Run(0.1);
    EXPECT_TRUE(set.tripod.Busy());
    EXPECT_LT(set.motor.GroundSpeed(), 0.01f);
    set.Run(1);
    EXPECT_TRUE(set.tripod.Mounted());
    EXPECT_GT(set.motor.GroundSpeed(), 0.5f);
}

TEST(Tripod, IsForgottenWhenSomethingPushesHimAway)
{
    FilmSet set;
    set.OpenCamera();
    ASSERT_TRUE(set.tripod.TryPlace());
    set.Run(0.9);
    set.man.SetPosition({-0.4f, 0, 0});
    set.Run(0.1);
    EXPECT_FALSE(set.tripod.Busy());
    EXPECT_FALSE(set.phone.WorldMounted);
    set.Run(1);
    EXPECT_FALSE(set.tripod.Mounted());
    EXPECT_TRUE(set.phone.phone->IsActive()) << "the phone is in his hand";
}

TEST(Tripod, ComesAlongWhenHeLeavesForGood)
{
    FilmSet set;
    set.OpenCamera();
    ASSERT_TRUE(set.tripod.TryPlace());
    set.Run(1.3);
    ASSERT_TRUE(set.camera.StartRecording(false));
    set.man.SetPosition({0, 0, -120});
    set.Run(0.1);
    EXPECT_TRUE(set.tripod.Mounted()) << "it films";
    set.camera.StopRecording();
    set.Run(0.1);
    EXPECT_FALSE(set.tripod.Mounted());
    EXPECT_FALSE(set.phone.WorldMounted) << "it is with him";
}
