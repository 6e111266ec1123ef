#include "game/character/phone_performance.h"
#include "game/character/standing_idle_variation.h"
#include "tests/character/in_person.h"
#include "tests/test_house.h"

using Engine::Vec3;
using Engine::Animation::Role;
using KelboGame::Character::PhoneMode;
using KelboGame::Character::PhonePerformance;

namespace {

class WithPhone : public InPerson {
public:
    WithPhone()
    {
        phone.phone = Create("Phone", &model);
        Appear();
        Run(0.3);
    }
    Vec3 Bone(Role role) const { return model.PointToLocal(figure.Bone(role)->Position()); }

    PhonePerformance& phone = model.Add<PhonePerformance>();
};

}

TEST(PhonePerformance, ShowsThePhoneOnceTheArmIsUp)
{
    WithPhone world;
    world.phone.SetMode(PhoneMode::UsePhone);
    double shown = 0;
    world.Run(0.5, [&](double t) {
        if (!shown && world.phone.phone->IsActive()) shown = t;
    });
    EXPECT_NEAR(shown, 0.29, 0.02);
    EXPECT_LT(Engine::Distance(world.figure.Bone(Role::RightHand)->Position(), world.phone.RequestedHandPosition()), 0.01f);

    world.phone.WorldMounted = true;
    world.Run(0.5);
    EXPECT_FALSE(world.phone.phone->IsActive());
    EXPECT_EQ(world.phone.PoseWeight(), 0);
}

TEST(PhonePerformance, KnowsItsModes)
{
    WithPhone world;
    world.phone.SetMode(PhoneMode(4));
    world.phone.SetMode(PhoneMode(-1));
    EXPECT_EQ(world.phone.Mode(), PhoneMode::Hidden);
    for (const PhoneMode next : {PhoneMode::SelfieVideo, PhoneMode::RearVideo, PhoneMode::UsePhone}) {
        world.phone.CycleCamera();
        EXPECT_EQ(world.phone.Mode(), next);
    }
    world.phone.TogglePhone();
    EXPECT_EQ(world.phone.Mode(), PhoneMode::Hidden);
}

/// He walks up to a wall with the phone before his face: the hand goes aside, or up in a corner, never into the wall nor
/// to his clothes and hair, and neither it nor the elbow trembles.
TEST(PhonePerformance, FindsRoomForTheHandBeforeAWall)
{
    struct { const char* name; bool right, left; } cases[] = {
        {"a wall", false, false}, {"with one to the right", true, false}, {"a niche", true, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        WithPhone world;
        const float wall = 1.5f, beside = 0.34f;
        world.Solid({0, 1.5f, wall + 0.5f}, {6, 3, 1});
        if (c.right) world.Solid({beside + 0.5f, 1.5f, 0}, {1, 3, 3.2f});
        if (c.left) world.Solid({-beside - 0.5f, 1.5f, 0}, {1, 3, 3.2f});
        const auto hand = [&] { return world.figure.Bone(Role::RightHand)->Position(); };
        world.phone.SetMode(PhoneMode::SelfieVideo);
        world.Run(0.6);
        world.Hold({Engine::Key::W});
        world.Run(3, [&](double) { EXPECT_LT(hand().z, wall - 0.145f); });
        world.Hold({Engine::Key::W}, false);
        world.Run(1);
        EXPECT_GT(world.man.Position().z, wall - 0.4f);
        EXPECT_GT(Engine::Distance(hand(), world.figure.Bone(Role::Head)->Position()), 0.3f);
        EXPECT_LT(world.figure.Bone(Role::RightLowerArm)->Position().z, wall - 0.05f);

        Vec3 before = world.Bone(Role::RightHand), step;
        world.Run(2, [&](double) {
            const Vec3 now = world.Bone(Role::RightHand), next = now - before;
            EXPECT_LT(Length(next), 0.002f);
            EXPECT_LT(Length(next - step), 0.0005f) << "it trembles";
            step = next;
            before = now;
        });
    }
}

TEST(PhonePerformance, FilmsHisFaceAndNoHairWhenHeRunsIntoAWall)
{
    for (const float wall : {1.5f, 3.f, 6.f}) {
        SCOPED_TRACE(wall);
        WithPhone world;
        world.Solid({0, 1.5f, wall + 0.5f}, {6, 3, 1});
        const auto at = [&](Role role) { return world.figure.Bone(role)->Position(); };
        world.phone.SetMode(PhoneMode::SelfieVideo);
        world.Run(0.6);
        world.Hold({Engine::Key::W, Engine::Key::Shift});
        world.Run(3, [&](double) { EXPECT_GT(Engine::Distance(at(Role::RightHand), at(Role::Head)), 0.3f); });
    }
}

TEST(PhonePerformance, ReachesForAPointAsFarAsTheArmGoes)
{
    WithPhone world;
    for (const Vec3 point : {Vec3{0.3f, 1.15f, 0.35f}, Vec3{0.3f, 1.2f, 3}}) {
        world.phone.PlacementTarget = point;
        world.phone.PlacementWeight = 1;
        world.Run(0.5);
        const Vec3 hand = world.figure.Bone(Role::RightHand)->Position(), shoulder = world.figure.Bone(Role::RightUpperArm)->Position();
        if (point.z < 1) EXPECT_LT(Engine::Distance(hand, point), 0.02f);
        else EXPECT_GT(Dot(Normal(hand - shoulder), Normal(point - shoulder)), 0.99f);
    }
}

TEST(PhonePerformance, EveryFingerTouchesThePhoneAndNoneIsInIt)
{
    House world;
    Engine::Object& man = *world.Find("Tavren");
    man.SetActive(true);
    auto& phone = *man.Below<PhonePerformance>();
    auto& figure = *man.Below<Engine::Animation::Figure>();
    figure.always = true;
    phone.SetMode(PhoneMode::UsePhone);
    world.Run(1);
    const Engine::Box body{{0, 0, -0.001f}, {0.0364f, 0.0751f, 0.0053f}};
    for (int finger = 0; finger < 5; finger++) {
        SCOPED_TRACE(finger);
        const auto& last = *figure.Bone(Engine::Animation::Finger(Engine::Animation::RightSide, finger, 2));
        const float away = Engine::Distance(body, phone.phone->PointToLocal(last.Children()[0]->Position()));
        EXPECT_GT(away, 0.004f);
        EXPECT_LT(away, 0.014f);
    }
    EXPECT_LT(phone.ThumbContactError(), 0.006f);
}

TEST(StandingIdleVariation, StopsAtOnceForThePhone)
{
    WithPhone world;
    world.man.Add<KelboGame::Character::StandingIdleVariation>();
    const int layer = world.figure.LayerIndex("Standing idle variation");
    world.Run(1);
    EXPECT_EQ(world.figure.LayerWeight(layer), 1);
    world.phone.SetMode(PhoneMode::UsePhone);
    world.Run(0.1);
    EXPECT_EQ(world.figure.LayerWeight(layer), 0);
}
