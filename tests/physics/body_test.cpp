#include "tests/physics/test_space.h"

namespace {

constexpr float dt = Clocks::StepLength;

/// Pushes its body sideways in every step.
class Wind final : public Component {
public:
    void PhysicsStep() override { object.Get<Body>()->Push({8, 0, 0}, By::Acceleration); }
};

/// Remembers where its object is drawn.
class Eye final : public Component {
public:
    void Frame() override { seen.push_back(object.Position().z); }
    std::vector<float> seen;
};

}

TEST(Body, FliesAsTheFormulaSays)
{
    for (const Vec3 from : {Vec3{0, 1, 0}, Vec3{500, 1, -400}}) {
        TestSpace world;
        Body& ball = world.AddBall(from, 0.11f);
        ball.object.Add<Wind>();
        ball.SetDamping(0, 0);
        const Vec3 target = from + Vec3{6, 2, 14}, acceleration{8, -9.81f, 0};
        const float seconds = 34 * dt;
        ball.SetVelocity((target - from) / seconds - acceleration * ((seconds + dt) / 2));
        ball.SetSpin({18, 0, 16});
        world.Steps(34);
        EXPECT_LT(Distance(ball.Centre(), target), 0.001f);
        EXPECT_LT(Distance(ball.Spin(), {18, 0, 16}), 0.001f);
    }
}

TEST(Body, TellsOfEachTouchOnceWithTheSpeedBeforeIt)
{
    TestSpace world;
    world.space.gravity = {};
    Collider& wall = world.AddBox({0, 0, 5}, {40, 10, 0.2f});
    wall.friction = 0;
    Ears& wallEars = wall.object.Add<Ears>();
    Body& crate = world.AddBody({0, 0, 1}, 1250, [](Collider& c) { c.SetBox({1.7f, 1.1f, 3.9f}), c.friction = 0; });
    Ears& ears = crate.object.Add<Ears>();
    crate.SetVelocity({2, 0, 9});
    world.Steps(30);
    ASSERT_EQ(ears.touches, 1);
    EXPECT_EQ(ears.other.Get(), &wall);
    EXPECT_NEAR(ears.velocity.z, -9, 0.2f);
    EXPECT_NEAR(ears.normal.z, -1, 0.01f);
    EXPECT_EQ(wallEars.touches, 1);
    EXPECT_NEAR(wallEars.velocity.z, 9, 0.2f);
    EXPECT_NEAR(wallEars.normal.z, 1, 0.01f);
    world.Steps(100, [&] { crate.Push({0, 0, 5}, By::Acceleration); });    // slides along it
    EXPECT_GT(crate.Centre().x, 3);
    EXPECT_EQ(ears.touches, 1);
}

TEST(Body, BouncesAtAnySpeedAndPassesThroughNothing)
{
    for (const float speed : {5.f, 12.f, 20.f, 30.f})
        for (const float radius : {0.025f, 0.11f})
            for (const float start : {0.f, 0.07f, 0.21f}) {
                SCOPED_TRACE(testing::Message() << speed << " m/s, radius " << radius << ", from " << start);
                TestSpace world;
                world.space.gravity = {};
                world.AddBox({0, 0, 10}, {9, 9, 0.1f});
                Body& ball = world.AddBall({0, 0, start}, radius);
                ball.Colliders()[0]->bounce = 0.5f;
                Ears& ears = ball.object.Add<Ears>();
                ball.SetVelocity({0, 0, speed});
                world.Steps(int(10 / speed / dt) + 10);
                EXPECT_NEAR(ball.Velocity().z, -speed / 2, speed * 0.025f);
                EXPECT_EQ(ears.touches, 1);
            }

    TestSpace world;
    world.space.gravity = {};
    world.AddBox({0, 0, 20}, {9, 9, 1});
    Body& car = world.AddBody({0, 0, 0}, 1250, [](Collider& c) { c.SetBox({1.8f, 1.2f, 4}); });
    car.SetVelocity({0, 0, 37});
    float deepest = 0;
    world.Steps(100, [&] { deepest = std::max(deepest, car.Centre().z + 2 - 19.5f); });
    EXPECT_LT(deepest, 0.021f);
    EXPECT_GT(deepest, -0.1f);
}

TEST(Body, HitsASlowerOneAheadInsteadOfHangingOnBehindIt)
{
    TestSpace world;
    world.space.gravity = {};
    const auto car = [&](float z, float speed) -> Body& {
        Body& body = world.AddBody({0, 0, z}, 1250, [](Collider& c) { c.SetBox({1.8f, 1.2f, 4}); });
        body.SetVelocity({0, 0, speed});
        return body;
    };
    Body &ahead = car(10, 8), &behind = car(0, 20);
    Ears& ears = ahead.object.Add<Ears>();
    world.Steps(100, [&] { behind.Push({0, 0, 4}, By::Acceleration); });
    EXPECT_EQ(ears.touches, 1);
    EXPECT_NEAR(ears.velocity.z, 14, 1) << "as fast as they met";
    EXPECT_GT(ahead.Velocity().z, 13) << "pushed on";
    EXPECT_LT(behind.Velocity().z - ahead.Velocity().z, 1);
}

TEST(Body, BallThatBouncesFourTimesTellsOfFour)
{
    TestSpace world;
    world.AddFloor();
    Body& ball = world.AddBall({0, 2, 0}, 0.11f);
    ball.Colliders()[0]->bounce = 0.7f;
    Ears& ears = ball.object.Add<Ears>();
    int turns = 0;
    float before = 0;
    world.Steps(170, [&] {
        turns += before < -0.5f && ball.Velocity().y > 0.5f;
        before = ball.Velocity().y;
    });
    EXPECT_GE(turns, 4);
    EXPECT_EQ(ears.touches, turns);
}

TEST(Body, RollsOverTheSeamsOfAMesh)
{
    TestSpace world;
    world.Create("Ground").Add<Collider>().SetMesh(Square(40));
    Body& ball = world.AddBall({0.3f, 0.11f, -9}, 0.11f);
    ball.SetVelocity({0.5f, 0, 8});
    ball.SetSpin({8 / 0.11f, 0, 0});
    float highest = 0;
    world.Steps(100, [&] { highest = std::max(highest, ball.Centre().y - 0.11f); });
    EXPECT_GT(ball.Centre().z, 5);
    EXPECT_LT(highest, 0.005f);
}

TEST(Body, ComesToRestAndSleepsUntilItsGroundGoes)
{
    TestSpace world;
    Collider& table = world.AddBox({0, 1, 0}, {2, 0.1f, 2});
    world.AddFloor();
    Body& crate = world.AddBody({0, 1.4f, 0}, 20, [](Collider& c) { c.SetBox({0.5f, 0.5f, 0.5f}); });
    world.Steps(150);
    EXPECT_TRUE(crate.Asleep());
    const Vec3 rest = crate.object.Position();
    EXPECT_NEAR(rest.y, 1.3f, 0.005f);
    world.Steps(3000);
    EXPECT_EQ(crate.object.Position(), rest);
    table.SetEnabled(false);
    world.Steps(100);
    EXPECT_NEAR(crate.object.Position().y, 0.25f, 0.01f);
}

TEST(Body, IsDrawnBetweenItsStepsAndIsWhereTheyLeftIt)
{
    TestSpace world;
    world.space.gravity = {};
    Body& ball = world.AddBall({}, 0.1f);
    Eye& eye = ball.object.Add<Eye>();
    ball.SetVelocity({0, 0, 6});
    for (int i = 0; i < 240; i++) {
        world.Step(1 / 120.);
        const Hit hit = world.space.Ray({0, 5, ball.Centre().z}, -Up, 9, {AllLayers});
        ASSERT_TRUE(hit);    // queries know the true place
    }
    for (std::size_t i = 10; i < eye.seen.size(); i++) EXPECT_NEAR(eye.seen[i] - eye.seen[i - 1], 0.05f, 0.001f);

    const float before = ball.Centre().z;
    ball.object.SetPosition({0, 0, -50});    // a jump is not drawn on its way, and keeps the speed
    EXPECT_TRUE(world.space.Ray({0, 5, -50}, -Up, 9, {AllLayers}));
    EXPECT_FALSE(world.space.Ray({0, 5, before}, -Up, 9, {AllLayers}));
    world.Step(1 / 120.);
    EXPECT_NEAR(eye.seen.back(), -50, 0.13f);
    EXPECT_NEAR(ball.Velocity().z, 6, 1e-4f);
}

TEST(Body, ChangesItsKindWithinAFrame)
{
    TestSpace world;
    Body& ball = world.AddBall({}, 0.1f);
    world.Steps(10);
    ball.SetVelocity({});
    ball.SetKinematic(true);
    ball.object.SetPosition({5, 5, 5});
    ball.SetKinematic(false);
    ball.SetVelocity({0, 0, 10});
    world.Steps(1);
    EXPECT_LT(Distance(ball.Centre(), Vec3{5, 5, 5} + Vec3{0, -9.81f * dt * dt, 10 * dt}), 1e-4f);
}

TEST(Body, CarriesWhatRestsOnItWhenTheGameMovesIt)
{
    TestSpace world;
    Body& lift = world.AddBody({0, 0, 0}, 100, [](Collider& c) { c.SetBox({3, 0.2f, 3}); });
    lift.SetKinematic(true);
    Body& crate = world.AddBody({0, 0.36f, 0}, 10, [](Collider& c) { c.SetBox({0.5f, 0.5f, 0.5f}); });
    world.Steps(20);
    Vec3 place;
    world.Steps(100, [&] { lift.MoveTo({place = place + Vec3{0.01f, 0.01f, 0}, {}}); });
    EXPECT_LT(Distance(lift.Centre(), place), 1e-4f);
    EXPECT_NEAR(crate.Centre().x, 1, 0.05f);
    EXPECT_NEAR(crate.Centre().y, 1.35f, 0.02f);
    EXPECT_NEAR(lift.Velocity().x, 0.5f, 1e-3f);
}

TEST(Body, IsOneWithAllCollidersBelowIt)
{
    TestSpace world;
    world.space.gravity = {};
    Object& table = world.Create("Table");
    Body& body = table.Add<Body>();
    body.SetMass(30);
    for (const float side : {-1.f, 1.f}) {
        Object& leg = world.Create("Leg", &table);
        leg.SetLocalPosition({side, 0, 0});
        leg.Add<Collider>().SetBox({0.1f, 1, 0.1f});
    }
    EXPECT_EQ(body.Colliders().size(), 2u);
    EXPECT_LT(Distance(body.Centre(), {}), 1e-5f);
    body.SetSpin({0, 3.14159265f, 0});
    body.SetDamping(0, 0);
    world.Steps(25);    // a quarter of a turn
    const Hit hit = world.space.Ray({0, 0, -5}, Forward, 9, {AllLayers});
    EXPECT_EQ(hit.body, &body);
    EXPECT_NEAR(hit.distance, 3.95f, 0.01f);
    table.Children()[0]->SetActive(false);
    EXPECT_LT(Length(body.Centre()) - 1, 0.001f);
    EXPECT_EQ(body.Colliders().size(), 1u);
    EXPECT_EQ(body.Colliders(true).size(), 2u);
    Destroy(body);
    world.Steps(1);
    EXPECT_EQ(table.Children()[1]->Get<Collider>()->Body(), nullptr);
    EXPECT_TRUE(world.space.Ray(table.Children()[1]->Position() + Up * 3, -Up, 9, {AllLayers}));
}

TEST(Body, TriggersHearOfItInEveryStep)
{
    TestSpace world;
    world.space.gravity = {};
    Collider& trigger = world.AddBox({0, 0, 0}, {2, 2, 2});
    trigger.SetTrigger(true);
    Ears& ears = trigger.object.Add<Ears>();
    Body& car = world.AddBody({0, 0, -4}, 1000, [](Collider& c) { c.SetBox(One); });
    world.AddWalker({1, -1, 0});    // no body that moves freely
    car.SetVelocity({0, 0, 3});
    int overlaps = 0;
    world.Steps(150, [&] {
        trigger.object.SetPosition({0, 0, trigger.object.Position().z + 0.01f});
        const float ahead = car.Centre().z + 3 * dt - trigger.object.Position().z;
        overlaps += std::fabs(ahead) < 1.499f;
    });
    EXPECT_GT(overlaps, 50);
    EXPECT_NEAR(ears.inside, overlaps, 1);
}

TEST(Body, PassesWhatIsIgnoredFromTheNextStepOn)
{
    TestSpace world;
    Collider& table = world.AddBox({0, 1, 0}, {2, 0.1f, 2});
    Body& ball = world.AddBall({0, 1.2f, 0}, 0.1f);
    world.Steps(100);
    EXPECT_NEAR(ball.Centre().y, 1.15f, 0.01f);
    world.space.Ignore(*ball.Colliders()[0], table);
    world.Steps(10);
    EXPECT_LT(ball.Centre().y, 1);
    world.AddFloor();
    ball.SetCollides(false);
    world.Steps(100);
    EXPECT_LT(ball.Centre().y, -5);
}

TEST(Body, RefusesWhatIsNotFinite)
{
    TestSpace world;
    Body& ball = world.AddBall({1, 2, 3}, 0.1f);
    ball.SetVelocity({0, NAN, 0});
    ball.object.SetPosition({INFINITY, 0, 0});
    EXPECT_LT(Distance(ball.Centre(), {1, 2, 3}), 1e-5f);
    EXPECT_EQ(world.log.size(), 2u);
    EXPECT_EQ(ball.object.Position(), (Vec3{1, 2, 3}));
}

TEST(Body, StaysUprightWhileItIsTold)
{
    TestSpace world;
    world.AddFloor();
    Body& post = world.AddBody({0, 1, 0}, 50, [](Collider& c) { c.SetBox({0.2f, 2, 0.2f}); });
    const auto lean = [&] { return Distance(post.object.Rotation() * Up, Up); };
    const auto strike = [&] { post.PushAt(post.Centre() + Up, {0, 0, 100}, By::Impulse); };
    post.SetSpin({1, 2, 1});
    post.SetUpright(true);
    strike();
    world.Steps(20);
    EXPECT_LT(lean(), 0.001f);
    EXPECT_GT(Heading(post.object.Rotation() * Forward), 10);
    post.SetUpright(false);
    strike();
    world.Steps(20);
    EXPECT_GT(lean(), 0.2f);
}

TEST(Body, HasLimitsOfItsOwn)
{
    TestSpace world;
    world.space.gravity = {};
    Body& top = world.AddBall({}, 0.1f);
    top.fastestSpin = 12;
    top.SetSpin(Up * 40);
    world.Steps(1);
    EXPECT_NEAR(Length(top.Spin()), 12, 0.01f);

    world.AddBox({20, 0, 0}, {4, 4, 4});
    Body& stuck = world.AddBody({21.2f, 0, 0}, 5, [](Collider& c) { c.SetBox(One); });
    stuck.fastestEscape = 0.5f;
    float before = stuck.Centre().x, fastest = 0;
    world.Steps(200, [&] {
        fastest = std::max(fastest, (stuck.Centre().x - before) / dt);
        before = stuck.Centre().x;
    });
    EXPECT_NEAR(fastest, 0.5f, 0.02f);
    EXPECT_NEAR(stuck.Centre().x, 22.5f, 0.02f);
}
