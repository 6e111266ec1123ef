#include "engine/animation/figure.h"

#include "engine/animation/figures.h"
#include "engine/data/asset.h"
#include "tests/test_world.h"

using namespace Engine;
using namespace Engine::Animation;

namespace {

class Poser : public Component {
public:
    std::function<void(Figure&)> act;
    int calls = 0;

    void Pose(int) override
    {
        calls++;
        if (act) act(*object.Get<Figure>());
    }
};

class LaterPoser final : public Poser {
public:
    static constexpr int Order = 1;
};

class Late final : public Component {
public:
    std::function<void(Figure&)> act;
    void LateFrame() override { act(*object.Get<Figure>()); }
};

class FigureTest : public testing::Test {
protected:
    Figure& Person(std::function<void(Figure&)> pose = nullptr, const char* motions = "motions/person",
                   const char* model = "motions/people")
    {
        Object& object = world.Create("Person");
        object.SetActive(false);    // so that it starts with what stands below
        auto& figure = object.Add<Figure>();
        figure.model = model;
        figure.motions = motions;
        object.Add<Poser>().act = std::move(pose);
        object.SetActive(true);
        return figure;
    }

    static std::vector<Quat> Turns(const Figure& figure)
    {
        std::vector<Quat> turns;
        const auto add = [&](const auto& self, const Object& bone) -> void {
            turns.push_back(bone.LocalRotation());
            for (const auto& child : bone.Children()) self(self, *child);
        };
        add(add, *figure.Bone(Role::Hips));
        return turns;
    }
    static float Furthest(const std::vector<Quat>& a, const std::vector<Quat>& b)    // degrees
    {
        float worst = 0;
        for (std::size_t i = 0; i < a.size(); i++) worst = std::max(worst, Angle(a[i], b[i]));
        return worst;
    }

    TestWorld world;
};

Vec3 At(const Figure& figure, Role role) { return figure.Bone(role)->Position(); }

}

TEST_F(FigureTest, RestsWhileItsSceneTakesItApart)
{
    Figure& figure = Person();
    auto& poser = *figure.object.Get<Poser>();
    world.Run(0.1);
    const int before = poser.calls;
    Destroy(Ref<Object>(figure.Bone(Role::LeftToes)));
    world.Run(0.1);
    EXPECT_EQ(poser.calls, before);
}

TEST_F(FigureTest, HandsLieFlatWithoutATurn)
{
    Figure& figure = Person([](Figure& f) {
        for (const int side : {0, 1}) f.goals.hand[side] = {{side ? 0.2f : -0.2f, 1.2f, 0.35f}, {}, 1, 1};
    });
    world.Step(0.02);
    for (const Side side : {LeftSide, RightSide}) {
        const Vec3 wrist = At(figure, Role::LeftHand + side), middle = At(figure, Finger(side, 2, 0));
        const Vec3 across = At(figure, Finger(side, 4, 0)) - At(figure, Finger(side, 1, 0));
        EXPECT_LT(Angle(middle - wrist, Forward), 5);
        EXPECT_LT(Angle(Cross(middle - wrist, side ? across : -across), Up), 5);
        EXPECT_LT(Angle(figure.Bone(Role::LeftHand + side)->Rotation(), {}), 0.1f);
    }
}

TEST_F(FigureTest, GoalsDoNotPileUp)
{
    const Vec3 chair{101, 0.55f, 49.8f};
    Vec3 resting;
    Figure& figure = Person([&](Figure& f) {
        f.goals.body.position += chair - At(f, Role::Hips);
        resting = At(f, Role::LeftHand) + (chair - At(f, Role::Hips));
        f.goals.hand[LeftSide] = {resting + Up * 0.08f, {}, 1, 0};
    });
    figure.object.SetPlace({{101, 0, 50}, Turn(30, Up)});
    for (int i = 0; i < 300; i++) {
        world.Step(0.02);
        ASSERT_LT(Distance(At(figure, Role::Hips), chair), 1e-4f);
        ASSERT_NEAR(Distance(At(figure, Role::LeftHand), resting), 0.08f, 1e-3f);
    }
}

TEST_F(FigureTest, ArmsNeitherStretchNorStopShort)
{
    float nearer = 0;
    Vec3 goal;
    Figure& figure = Person(
        [&](Figure& f) {
            f.goals.body.position += Forward * nearer;
            f.goals.hand[LeftSide] = {goal, {}, 1, 0};
        },
        "");
    const Vec3 shoulder = At(figure, Role::LeftUpperArm);
    const float upper = Distance(shoulder, At(figure, Role::LeftLowerArm));
    const float lower = Distance(At(figure, Role::LeftLowerArm), At(figure, Role::LeftHand));
    goal = shoulder + Forward * (upper + lower + 0.1f);
    world.Step(0.02);
    const Vec3 a = At(figure, Role::LeftUpperArm), b = At(figure, Role::LeftLowerArm), c = At(figure, Role::LeftHand);
    EXPECT_NEAR(Distance(a, b), upper, 1e-4f);
    EXPECT_NEAR(Distance(b, c), lower, 1e-4f);
    EXPECT_GT(Angle(a - b, c - b), 170);
    nearer = 0.18f;
    world.Step(0.02);
    EXPECT_LT(Distance(At(figure, Role::LeftHand), goal), 1e-3f);
}

TEST_F(FigureTest, TheLaterHookWinsAndNothingOutlastsThePass)
{
    const Vec3 goal{0.3f, 1.2f, 0.35f};
    Figure& figure = Person([](Figure& f) { f.goals.hand[RightSide].positionWeight = 0; });
    Figure& plain = Person();
    auto& later = figure.object.Add<LaterPoser>();
    later.act = [&](Figure& f) { f.goals.hand[RightSide] = {goal, {}, 1, 1}; };
    world.Step(0.02);
    EXPECT_LT(Distance(At(figure, Role::RightHand), goal), 1e-3f);
    Destroy(later);
    world.Step(0.02);
    EXPECT_EQ(Turns(figure), Turns(plain));    // to the last bit
}

TEST_F(FigureTest, LeaningLeavesTheFeetAndLiftingTakesThemAlong)
{
    float rise = 0;
    Figure& figure = Person([&](Figure& f) {
        f.goals.body.rotation = Turn(12, Right) * f.goals.body.rotation;
        f.goals.body.position += Up * rise;
    });
    Figure& plain = Person();
    for (const float up : {0.f, 0.13f}) {
        rise = up;
        world.Step(0);
        for (const Role foot : {Role::LeftFoot, Role::RightFoot})
            EXPECT_LT(Distance(At(figure, foot), At(plain, foot) + Up * rise), 1e-3f);
    }
}

TEST_F(FigureTest, GazeIsHeldByItsClamp)
{
    float clamp = 0;
    Figure& figure = Person([&](Figure& f) { f.goals.look = {At(f, Role::Head) + Right * 3, 1, 0, 1, 0, clamp}; }, "");
    const struct {
        float clamp, degrees;
    } cases[] = {{0.5f, 90}, {0.65f, 63}, {1, 0}};
    for (const auto& c : cases) {
        clamp = c.clamp;
        world.Step(0.02);
        EXPECT_NEAR(Angle(figure.Bone(Role::Head)->Rotation() * Forward, Forward), c.degrees, 0.5f);
    }
}

TEST_F(FigureTest, WhoLeansForwardAndLooksAsideKeepsHisEyesLevel)
{
    Figure& figure = Person(
        [](Figure& f) {
            f.goals.SetBone(Role::Spine, Turn(35, Right));
            f.goals.look = {At(f, Role::Head) + Vec3{2, 0, 2}, 1, 0, 1, 0, 0.5f};
        },
        "");
    world.Step(0.02);
    EXPECT_NEAR((figure.Bone(Role::Head)->Rotation() * Right).y, 0, 0.1f);
}

TEST_F(FigureTest, SitsInTheCallingLine)
{
    Figure& figure = Person(nullptr, "motions/seated");
    figure.Play("LaptopSit", 0, 1);
    figure.Evaluate(0);
    EXPECT_NEAR(At(figure, Role::Hips).y, 0.65f * figure.BodySize() / 0.954f, 0.005f);
    EXPECT_EQ(figure.object.Get<Poser>()->calls, 1);
}

TEST_F(FigureTest, LateWritesLastOneFrame)
{
    Figure& figure = Person();
    Figure& plain = Person();
    float smallest = 1, worst = 0;
    figure.object.Add<Late>().act = [&](Figure& f) {
        Object &thigh = *f.Bone(Role::LeftUpperLeg), &head = *f.Bone(Role::Head);
        smallest = std::min(smallest, head.LocalScale().x);
        head.SetLocalScale(One * 0.001f);
        thigh.SetLocalRotation(thigh.LocalRotation() * Turn(10, Right));
        const float way = Angle(thigh.LocalRotation(), plain.Bone(Role::LeftUpperLeg)->LocalRotation());
        worst = std::max(worst, std::fabs(way - 10));
    };
    const struct {
        const char* name;
        float from, time;
    } cases[] = {{"near", 1, 1}, {"far", 30, 1}, {"unseen", INFINITY, 1}, {"time stands still", 1, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        world.clock.scale = c.time;
        for (int i = 0; i < 100; i++) {
            figure.Seen(c.from), plain.Seen(c.from);
            world.Step(0.02);
        }
        EXPECT_LT(worst, 0.01f);
        EXPECT_EQ(smallest, 1);
    }
}

TEST_F(FigureTest, FromAfarOnePoseServesThreeFramesAndHooksMissNoTime)
{
    const struct {
        const char* name;
        float from;
        int poses;
    } cases[] = {{"near", 11, 60}, {"far", 13, 20}, {"unseen", INFINITY, 0}, {"back again", 11, 60}};
    float passed = 0;
    Figure& figure = Person([&](Figure& f) { passed += f.Passed(); });
    int& calls = figure.object.Get<Poser>()->calls;
    world.Step(0.02);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        calls = 0, passed = 0;
        for (int i = 0; i < 60; i++) {
            figure.Seen(c.from);
            world.Step(0.02);
        }
        EXPECT_EQ(calls, c.poses);
        EXPECT_NEAR(passed, c.poses ? 1.2f : 0, 0.05f);
    }
}

TEST_F(FigureTest, AFadeInsideAFadeDoesNotJump)
{
    Figure& figure = Person();
    world.Step(0.02);
    figure.Fade("Walk", 0.2f);
    for (int i = 0; i < 5; i++) world.Step(0.02);
    const auto before = Turns(figure);
    figure.Fade("SitDown", 0.12f);
    figure.Evaluate(0);
    EXPECT_LT(Furthest(Turns(figure), before), 0.1f);
    EXPECT_EQ(figure.Now().state, "Walk");
    EXPECT_EQ(figure.Next().state, "SitDown");
}

TEST_F(FigureTest, WalkAndRunKeepStep)
{
    Figure& figure = Person();
    figure.Play("Walk", 0, 2.25f);
    const float length = figure.ClipLength("Run");
    figure.Fade("Run", 0.12f, 0, 0.25f * length);
    EXPECT_NEAR(figure.Next().share, 0.25, 1e-4);
    figure.SetNumber("GaitRate", 1.5f);
    for (int i = 0; i < 35; i++) world.Step(length / 35);
    EXPECT_NEAR(figure.Now().share, 1.75, 1e-3);
    EXPECT_NEAR(figure.Pace("Walk"), 1.45f, 0.01f);
}

TEST_F(FigureTest, AMissingStateIsToldOnce)
{
    Figure& figure = Person();
    for (int i = 0; i < 3; i++) figure.Fade("Nowhere", 0.2f);
    EXPECT_FALSE(figure.Fading());
    EXPECT_EQ(world.log.size(), 1u);
    EXPECT_TRUE(figure.Has("Base Layer.Walk"));
    EXPECT_FALSE(figure.Has("Walk", 1));
}

TEST_F(FigureTest, ALayerKeepsToItsBones)
{
    Figure& figure = Person();
    Figure& plain = Person();
    const int layer = figure.LayerIndex("Standing idle variation");
    figure.Play("Shoulder ease", layer, 0.4f);
    world.Step(0);
    EXPECT_EQ(Turns(figure), Turns(plain));    // its weight is 0
    figure.SetLayerWeight(layer, 1);
    world.Step(0);
    const auto apart = [&](Role role) {
        return Angle(figure.Bone(role)->LocalRotation(), plain.Bone(role)->LocalRotation());
    };
    EXPECT_EQ(apart(Role::LeftUpperLeg), 0);
    EXPECT_GT(apart(Role::RightClavicle) + apart(Role::RightUpperArm), 2);
}

TEST_F(FigureTest, ACopyBringsItsBonesAndWhatHangsOnThem)
{
    Figure& figure = Person();
    world.Create("Phone", figure.Bone(Role::RightHand));
    Object& copy = world.Copy(figure.object);
    world.Step(0.02);
    auto& twin = *copy.Get<Figure>();
    ASSERT_TRUE(twin.Bone(Role::RightHand));
    EXPECT_NE(twin.Bone(Role::RightHand), figure.Bone(Role::RightHand));
    EXPECT_TRUE(twin.Bone(Role::RightHand)->Child("Phone"));
    EXPECT_EQ(copy.Children().size(), 1u);    // no second skeleton
}

TEST_F(FigureTest, ChangedMotionsStartAfresh)
{
    Figure& figure = Person();
    figure.SetNumber("GaitRate", 2);
    figure.Play("Walk");
    figure.motions = "motions/person";
    EXPECT_EQ(figure.Now().state, "Walk");
    figure.motions = "motions/seated";
    EXPECT_EQ(figure.Now().state, "LaptopSit");
    figure.motions = "motions/person";
    EXPECT_EQ(figure.Now().state, "Idle");
    EXPECT_EQ(figure.Number("GaitRate"), 1);
}

TEST_F(FigureTest, SkinsFollowTheBones)
{
    Figure& figure = Person(nullptr, "");
    world.Step(0.02);
    for (const Affine& joint : figure.Joints()) EXPECT_LT(Distance(joint.Point({1, 2, 3}), {1, 2, 3}), 1e-4f);
    figure.Bone(Role::Head)->SetLocalRotation(Turn(90, Up));    // after the animation
    const Vec3 head = figure.object.PointToLocal(At(figure, Role::Head));
    const auto turned = figure.Joints()[std::size_t(5)].Point(head + Forward);
    EXPECT_LT(Distance(turned, head + Right), 1e-4f);
}

/// Runs a walk of one length in place and gives how far apart the ankles get.
static float Stride(World& world, Figure& figure, float rate)
{
    figure.SetNumber("GaitRate", rate);
    figure.Play("Walk");
    float widest = 0;
    for (const double from = figure.Now().share; figure.Now().share < from + 1; world.Step(0.02)) {
        const Vec3 way = At(figure, Role::LeftFoot) - At(figure, Role::RightFoot);
        widest = std::max(widest, std::fabs(way.z));
    }
    return widest;
}

TEST_F(FigureTest, SlowWalkersTakeShortSteps)
{
    Figure& figure = Person();
    EXPECT_LT(Stride(world, figure, 0.55f), 0.75f * Stride(world, figure, 1));
}

TEST_F(FigureTest, FeetStayWhileTheBodyTurnsAndThenStepAfterIt)
{
    Figure& figure = Person();
    world.Step(0.02);
    const Vec3 before = At(figure, Role::LeftFoot);
    for (int i = 0; i < 15; i++) {
        figure.object.SetRotation(Turn(float(i) * 2, Up));
        world.Step(0.02);
        EXPECT_LT(Distance(At(figure, Role::LeftFoot), before), 0.005f);
    }
    for (int i = 0; i < 100; i++) world.Step(0.02);
    const Vec3 beside = figure.object.PointToLocal(At(figure, Role::LeftFoot));
    EXPECT_LT(Distance(beside, before), 0.03f);
}

TEST_F(FigureTest, EachFootFindsItsGround)
{
    Figure& figure = Person();
    figure.StandOn([](Vec3 from) { return Ground{from.x < 0 ? 0.15f : 0, Up}; });
    for (int i = 0; i < 60; i++) world.Step(0.02);
    EXPECT_NEAR(At(figure, Role::LeftFoot).y, 0.15f + figure.AnkleHeight(LeftSide), 0.01f);
    EXPECT_NEAR(At(figure, Role::RightFoot).y, figure.AnkleHeight(RightSide), 0.01f);
}

TEST_F(FigureTest, HandsStayOutOfTheBodyUnlessTheyMustGoThere)
{
    float weight = 0;
    Figure& figure = Person([&](Figure& f) { f.goals.hand[RightSide] = {At(f, Role::Hips), {}, weight, 0}; },
                            "motions/person", "models/people/dadi");
    const struct {
        float weight, nearest, furthest;
    } cases[] = {{0.9f, 0.12f, 0.4f}, {1, 0, 0.001f}};
    for (const auto& c : cases) {
        weight = c.weight;
        for (int i = 0; i < 60; i++) world.Step(0.02);
        const float away = Distance(At(figure, Role::RightHand), At(figure, Role::Hips));
        EXPECT_GE(away, c.nearest);
        EXPECT_LE(away, c.furthest);
    }
}

TEST_F(FigureTest, TheDogPlaysItsOwnClips)
{
    Object& object = world.Create("Pibo");
    object.SetActive(false);
    auto& dog = object.Add<Figure>();
    dog.model = "motions/pibo";
    dog.motions = "motions/dog";
    object.Add<Poser>();
    object.SetActive(true);
    dog.Play("Walk", 0, 0.3f);
    world.Step(0.02);
    EXPECT_FALSE(dog.IsPerson());
    EXPECT_EQ(object.Get<Poser>()->calls, 0);
    EXPECT_NEAR(dog.Pace("Walk"), 0.4f, 0.001f);
    EXPECT_EQ(dog.Bone(Role::LeftHand), nullptr);
    EXPECT_TRUE(world.log.empty()) << world.log[0];
}
