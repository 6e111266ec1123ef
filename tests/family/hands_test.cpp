#include "engine/animation/clip.h"
#include "game/family/actions/family_arm_ik.h"
#include "game/family/actions/family_clip_layer.h"
#include "game/family/actions/to_the_mouth.h"
#include "tests/test_world.h"

using namespace Engine;
using namespace KelboGame::Family::Actions;
using Animation::Role;
using Arms = FamilyArmIK;

namespace {

constexpr Arms::Cup Mug{0.041f, 0.046f, 0.094f}, Glass{0.034f, 0.046f, 0.11f};

class HandsTest : public testing::Test {
protected:
    Arms& Somebody(const std::string& model = "tavren_himalayan-tee")
    {
        Object& object = world.Create("Somebody");
        object.SetActive(false);
        auto& made = object.Add<Animation::Figure>();
        made.model = "models/people/" + model;
        made.motions = "motions/person";
        object.SetActive(true);
        figure = made;
        return Arms::On(object);
    }
    Vec3 At(Role role) const { return figure->Bone(role)->Position(); }

    TestWorld world;
    Ref<Animation::Figure> figure;
};

Vec3 Tip(const Hand& hand, int finger)
{
    return hand.Joint(finger, 2).Position() + hand.Joint(finger, 2).Rotation() * Forward * 0.02f;
}

}

TEST(BentArm, MeetsWhatItCanReach)
{
    const Vec3 shoulder{0, 1.4f, 0}, hint{0, 0.9f, -0.2f};
    const auto to = [&](float away) {
        return BentArm::To(shoulder, shoulder + Forward * away, 0.3f, 0.25f, hint);
    };
    const BentArm near = to(0.4f);
    EXPECT_NEAR(Angle(shoulder - near.elbow, near.wrist - near.elbow), 93, 0.5f);
    EXPECT_LT(Distance(near.wrist, shoulder + Forward * 0.4f), 1e-5f);
    EXPECT_LT(near.elbow.y, shoulder.y);

    const BentArm far = to(3);
    EXPECT_LT(Angle(far.wrist - shoulder, Forward), 0.01f);
    EXPECT_GT(Angle(shoulder - far.elbow, far.wrist - far.elbow), 174);
}

TEST_F(HandsTest, ArmsReachAndFollow)
{
    Arms& arms = Somebody();
    world.Step(0.02);
    Vec3 goal = At(Role::RightUpperArm) + Vec3{0.05f, -0.15f, 0.35f};
    arms.Reach(
        Arms::Right, [&] { return goal; }, 0.2f);
    world.Run(0.3);
    EXPECT_LT(Distance(At(Role::RightHand), goal), 0.001f);
    goal += Up * 0.1f;
    world.Step(0.02);
    EXPECT_LT(Distance(At(Role::RightHand), goal), 0.001f);

    goal = At(Role::RightUpperArm) + Vec3{0.5f, 0.4f, 3};    // far away: it points there and doesn't tremble
    Vec3 before = At(Role::RightHand);
    world.Run(0.5, [&](double t) {
        if (t > 0.05) {
            EXPECT_LT(Distance(At(Role::RightHand), before), 0.002f) << t;
        }
        before = At(Role::RightHand);
    });
    EXPECT_LT(Angle(At(Role::RightHand) - At(Role::RightUpperArm), goal - At(Role::RightUpperArm)), 0.1f);
}

TEST_F(HandsTest, AnotherTargetIsReachedWithoutAJump)
{
    Arms& arms = Somebody();
    world.Step(0.02);
    arms.Reach(Arms::Left, At(Role::LeftUpperArm) + Vec3{0, -0.2f, 0.3f}, 0.2f);
    world.Run(0.4);
    arms.Reach(Arms::Left, At(Role::LeftUpperArm) + Vec3{-0.2f, 0.3f, 0.2f}, 0.35f);
    Vec3 before = At(Role::LeftHand);
    world.Run(0.6, [&](double t) {
        EXPECT_LT(Distance(At(Role::LeftHand), before), 0.06f) << t;
        before = At(Role::LeftHand);
    });
}

TEST_F(HandsTest, WhatIsGoneIsLetGo)
{
    Arms& arms = Somebody();
    Object& ball = world.Create("Ball");
    world.Step(0.02);
    const Ref<Object> there = ball;
    ball.SetPosition(At(Role::RightUpperArm) + Vec3{0, -0.1f, 0.4f});
    arms.Reach(
        Arms::Right, [there] { return there->Position(); }, 0.1f);
    arms.Reach(Arms::Left, At(Role::LeftUpperArm) + Vec3{0, -0.1f, 0.4f}, 0.1f);
    world.Run(0.3);
    const Vec3 raised = At(Role::RightHand);
    Destroy(ball);
    world.Step(0.02);
    EXPECT_LT(Distance(At(Role::RightHand), raised), 0.15f);    // it comes down, and doesn't drop
    world.Run(0.5);
    EXPECT_FALSE(arms.Reaching(Arms::Right));
    EXPECT_TRUE(KelboGame::Character::BusyHands::Of(figure->object));    // with the other one: no idle gestures
    EXPECT_EQ(arms.Weight(Arms::Right), 0);
    EXPECT_EQ(arms.Weight(Arms::Left), 1);
}

TEST_F(HandsTest, UpperBodyBowsAndComesBack)
{
    Arms& arms = Somebody();
    figure->motions = "";
    world.Step(0.02);
    const Quat upright = figure->Bone(Role::UpperChest)->Rotation();
    const auto bent = [&] { return Angle(upright, figure->Bone(Role::UpperChest)->Rotation()); };
    arms.BodyBow = 24;
    world.Run(0.1);
    EXPECT_NEAR(bent(), 12, 2.1f);    // 120 degrees a second
    world.Run(0.3);
    EXPECT_NEAR(bent(), 24, 0.1f);
    EXPECT_LT(arms.HeadPoint().y, 1.54f);
    EXPECT_GT(Dot(figure->Bone(Role::UpperChest)->Rotation() * Up, Forward), 0);
    arms.ReleaseAll(0.3f);
    world.Run(0.4);
    EXPECT_NEAR(bent(), 0, 0.1f);
}

TEST_F(HandsTest, ADeepBowBringsTheHandThereAndLeavesTheFeet)
{
    for (const char* person : {"neka", "oskira"}) {
        SCOPED_TRACE(person);
        Arms& arms = Somebody(person);
        world.Step(0.02);
        const Vec3 foot = At(Role::LeftFoot), low = figure->object.Position() + Vec3{0, 0.6f, 0.65f};
        const float bow = arms.BowTo(Arms::Right, low, 0);
        EXPECT_GT(bow, 32);
        EXPECT_EQ(arms.BowTo(Arms::Right, arms.ShoulderPoint(Arms::Right) + Forward * 0.3f, 0), 0);
        arms.BodyBow = bow;
        arms.Reach(Arms::Right, low, 0.3f);
        world.Run(1);
        EXPECT_LT(Distance(At(Role::RightHand), low), 0.02f);
        EXPECT_LT(Distance(At(Role::LeftFoot), foot), 0.01f);
        Destroy(figure->object);
    }
}

TEST_F(HandsTest, AFingerBendsFromItsRest)
{
    Somebody();
    world.Step(0.02);
    const Hand hand(*figure, Animation::RightSide);
    const std::array<Quat, 3> rest{hand.Joint(1, 0).LocalRotation(), hand.Joint(1, 1).LocalRotation(),
                                   hand.Joint(1, 2).LocalRotation()};
    const Vec3 axis = hand.Across(), straight = hand.Joint(1, 0).Rotation() * Forward;
    for (const float degrees : {40.f, -20.f}) {
        hand.PoseFinger(1, rest, axis, degrees);
        EXPECT_NEAR(Angle(hand.Joint(1, 0).Rotation() * Forward, straight), std::fabs(degrees), 0.5f);
        for (const int k : {1, 2})
            EXPECT_NEAR(Angle(hand.Joint(1, k).LocalRotation(), rest[std::size_t(k)]), degrees < 0 ? 0 : k == 1 ? 44 : 32, 0.5f);
    }
}

TEST_F(HandsTest, HandsTakeShapes)
{
    Arms& arms = Somebody();
    world.Step(0.02);
    for (const Arms::Side side : {Arms::Right, Arms::Left}) {
        const Hand hand(*figure, side == Arms::Right ? Animation::RightSide : Animation::LeftSide);
        const auto folded = [&](int finger) { return Distance(Tip(hand, finger), hand.Joint(finger, 0).Position()); };
        arms.SetHand(side, HandPose::Point);
        world.Run(0.4);
        EXPECT_GT(folded(1), 0.08f);
        for (const int finger : {2, 3, 4}) {
            EXPECT_LT(folded(finger), 0.045f);
            EXPECT_GT(Dot(Tip(hand, finger) - hand.Wrist(), hand.PalmNormal()), 0.005f);    // into the palm
        }
        arms.SetHand(side, HandPose::Open, [&] { return arms.PalmFrame(side, Forward, Up); });
        world.Run(0.5);
        EXPECT_LT(Angle(hand.PalmNormal(), Up), 1);
        EXPECT_LT(Angle(hand.Along(), Forward), 1);
        for (int finger = 1; finger < 5; finger++) EXPECT_GT(folded(finger), 0.05f);
    }
}

/// At every frame of taking a cup, drinking and putting it back.
TEST_F(HandsTest, FingersCloseRoundACupWithoutEnteringIt)
{
    struct {
        const char* person;
        Arms::Cup cup;
    } cases[] = {{"tavren_himalayan-tee", Mug}, {"dadi", Mug}, {"dada", Glass}, {"oskira", Glass}};
    for (const auto& [person, cup] : cases) {
        SCOPED_TRACE(person);
        Arms& arms = Somebody(person);
        Object& thing = world.Create("Cup");
        world.Step(0.02);
        const Hand hand(*figure, Animation::RightSide);
        const Vec3 shelf = At(Role::RightUpperArm) + Vec3{-0.1f, -0.25f, 0.75f * arms.ArmLength(Arms::Right)};
        float tilt = 0;
        Vec3 at = shelf;
        const auto turned = [&] { return TiltedCup(arms, tilt); };
        thing.SetPlace({shelf - Up * cup.grip, turned()});
        const auto check = [&](double t) {
            const Quat rotation = thing.Rotation();
            const Vec3 grip = thing.Position() + rotation * Up * cup.grip;
            for (int finger = 0; finger < 5; finger++)
                ASSERT_GT(hand.FingerClearance(finger, {grip, rotation * Up, cup.radius, cup.grip, cup.length - cup.grip}),
                          -0.004f)
                    << finger << " at " << t;
        };
        arms.ReachGrip(
            Arms::Right, [&] { return at; }, turned, cup, 0, 0.35f);
        world.Run(0.5, check);
        const Vec3 stood = thing.Position();
        arms.HoldCylinder(Arms::Right, thing, cup, turned);
        world.Step(0.02);
        EXPECT_LT(Distance(thing.Position(), stood), 0.004f);    // nobody sees when it is taken

        for (float t = 0; t < Sip::Seconds; t += 0.02f) {
            tilt = Sip::At(t).tilt;
            at = Lerp(shelf, CupAtLips(arms, turned(), cup.radius, cup.length - cup.grip), Sip::At(t).raised);
            world.Step(0.02);
            ASSERT_NO_FATAL_FAILURE(check(t));
            const Vec3 axis = thing.Rotation() * Up, grip = thing.Position() + axis * cup.grip;
            ASSERT_NEAR(Distance(grip, hand.PalmCentre()), cup.radius + 0.021f, 1e-4f);
            const auto round = [&](int finger) {
                return SignedAngle(OnPlane(hand.PalmCentre() - grip, axis), OnPlane(Tip(hand, finger) - grip, axis), axis);
            };
            for (int finger = 1; finger < 5; finger++) ASSERT_LT(round(finger) * round(0), 0) << finger;
            ASSERT_GT(std::fabs(round(2) - round(0)), 150);    // all round it
        }
        int knuckle = 0, joint = 0;
        ASSERT_EQ(std::sscanf(arms.GripDebug().c_str(), "thumb-wrap f1[k%d m%d", &knuckle, &joint), 2) << arms.GripDebug();
        EXPECT_GE(std::min(knuckle, joint), int(cup.radius * 1000));
        EXPECT_EQ(arms.Drop(Arms::Right), &thing);
        arms.Release(Arms::Right, 0.35f);
        world.Run(0.5, check);
        EXPECT_EQ(arms.Weight(Arms::Right), 0);
        Destroy(figure->object);
    }
}

TEST_F(HandsTest, ASpoonGoesFromThePlateToTheMouth)
{
    Arms& arms = Somebody();
    world.Step(0.02);
    const Vec3 food = At(Role::UpperChest) + Vec3{0, -0.15f, 0.42f};
    constexpr Cup handle{0.006f, 0.03f, 0.17f};
    Object& thing = world.Create("Spoon");
    Spoon spoon = Spoon::At(arms, food, 0);
    const auto turned = [&] { return spoon.Rotation(); };
    arms.ReachGrip(
        Arms::Right, [&] { return spoon.Grip(); }, turned, handle, 0, 0.3f);
    arms.HoldCylinder(Arms::Right, thing, handle, turned);
    const Hand hand(*figure, Animation::RightSide);
    const auto bowl = [&] { return thing.ToWorld().Point(Up * 0.12f); };
    world.Run(1.9, [&](double t) {
        spoon = Spoon::At(arms, food, float(t));
        if (t < 0.4) return;
        for (const int finger : {0, 1})
            ASSERT_LT(Length(OnPlane(Tip(hand, finger) - thing.Position(), thing.Rotation() * Up)), 0.022f) << t;
        ASSERT_GT((thing.Rotation() * Forward).y, 0.7f) << t;    // or the food would fall out
        const bool dips = t < 0.6, feeds = t > 1.2 && t < 1.4;
        ASSERT_LT(dips ? Distance(bowl(), food) : 0, 0.05f) << t;
        ASSERT_LT(feeds ? Distance(bowl(), arms.MouthPoint()) : 0, 0.02f) << t;
    });
}

TEST_F(HandsTest, ThingsFollowTheirHands)
{
    Arms& arms = Somebody();
    Object &phone = world.Create("Phone"), &tray = world.Create("Tray");
    arms.Hold(Arms::Left, phone, {0, 0.03f, 0});
    arms.HoldBoth(tray, Up * 0.1f);
    world.Step(0.02);
    EXPECT_LT(Distance(phone.Position() + Up * 0.03f, arms.GripPoint(Arms::Left)), 1e-4f);
    EXPECT_LT(Distance(tray.Position(), (arms.GripPoint(Arms::Left) + arms.GripPoint(Arms::Right)) / 2 + Up * 0.1f), 1e-4f);
    EXPECT_EQ(arms.Held(Arms::Left), &phone);
    EXPECT_EQ(arms.Held(Arms::Right), &tray);
    EXPECT_EQ(arms.Drop(Arms::Right), nullptr);
    arms.DestroyProps();
    EXPECT_EQ(arms.Held(Arms::Left), nullptr);
    EXPECT_EQ(world.Find("Phone"), nullptr);
    EXPECT_EQ(world.Find("Tray"), nullptr);
}

TEST_F(HandsTest, ClipsEndInTimeAndFadeOver)
{
    Somebody();
    auto& layer = FamilyClipLayer::On(figure->object);
    const auto clips = Load<Animation::Clips>("motions/people");
    layer.Play(nullptr, 0.2f);
    EXPECT_FALSE(layer.Playing());

    const Animation::Clip* press = clips->Find("interact");    // 2 s
    layer.Play(press, 0.2f, 0.5f, 0, 0.5f);
    world.Run(2.95);
    EXPECT_FALSE(layer.Finished());
    world.Run(0.1);
    EXPECT_TRUE(layer.Finished());

    layer.Play(clips->Find("sit_idle"), 0.1f);
    world.Run(0.5);
    const float seated = At(Role::Hips).y;
    EXPECT_LT(seated, 0.75f);
    layer.Play(clips->Find("Sit"), 0.4f);
    world.Run(0.5, [&](double t) { EXPECT_LT(At(Role::Hips).y, seated + 0.05f) << t; });
    EXPECT_FALSE(layer.Finished());

    layer.Stop(0.3f);
    EXPECT_FALSE(layer.Playing());
    world.Run(0.15);
    EXPECT_GT(layer.Weight(), 0);
    world.Run(0.3);
    EXPECT_EQ(layer.Weight(), 0);
    EXPECT_GT(At(Role::Hips).y, 0.9f);
}
