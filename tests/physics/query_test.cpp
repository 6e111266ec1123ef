#include "tests/physics/test_space.h"

#include "engine/maths/random.h"
#include "engine/physics/exact.h"

namespace {

constexpr Among all{AllLayers};

}

TEST(Queries, SeeWhatHasChangedInTheLineBefore)
{
    TestSpace world;
    Collider& box = world.AddBox({0, 0, 5}, One);
    const auto distance = [&] { return world.space.Ray({}, Forward, 20, all).distance; };
    EXPECT_FLOAT_EQ(distance(), 4.5f);
    box.object.SetPosition({0, 0, 9});
    EXPECT_FLOAT_EQ(distance(), 8.5f);
    box.object.SetPosition({0, 0, 7});
    box.object.SetPosition({0, 0, 8});
    EXPECT_FLOAT_EQ(distance(), 7.5f);
    box.SetBox({1, 1, 3});
    EXPECT_FLOAT_EQ(distance(), 6.5f);
    box.object.SetLocalScale({1, 1, 2});
    EXPECT_FLOAT_EQ(distance(), 5);
    box.SetEnabled(false);
    EXPECT_FALSE(world.space.Ray({}, Forward, 20, all));
    box.SetEnabled(true);
    EXPECT_FLOAT_EQ(distance(), 5);
    box.object.SetActive(false);
    EXPECT_FALSE(world.space.Ray({}, Forward, 20, all));
    box.object.SetActive(true);
    Destroy(box);
    EXPECT_FALSE(world.space.Ray({}, Forward, 20, all));
}

TEST(Queries, FindAllOfManyWhoComeMoveAndGo)
{
    TestSpace world;
    SeededRandom chance(7);
    const auto share = [&] { return float(chance.Share()); };
    const auto somewhere = [&] { return Vec3{share(), share() / 10, share()} * 100; };
    std::vector<Collider*> boxes;
    for (int round = 0; round < 3000; round++) {
        if (boxes.size() < 100 || share() < 0.4f) {
            boxes.push_back(&world.AddBox(somewhere(), One * (share() < 0.05f ? 30 : 1 + share())));
            continue;
        }
        Collider*& box = boxes[std::size_t(chance.Below(int(boxes.size())))];
        if (share() < 0.7f) {
            box->object.SetPosition(share() < 0.5f ? somewhere() : box->object.Position() + One * 0.01f);
            continue;
        }
        Destroy(box->object);
        std::swap(box, boxes.back());
        boxes.pop_back();
    }
    for (int i = 0; i < 200; i++) {
        const Vec3 at = somewhere(), half = One * (2 + 8 * share());
        std::vector<Collider*> found(boxes.size());
        found.resize(world.space.Touching(Volume::Box({at, {}}, half), all, found));
        std::vector<Collider*> expected;
        for (Collider* box : boxes) {
            const Box bounds = box->Bounds();
            const Vec3 off = at - bounds.centre, reach = half + bounds.half;
            if (std::max({std::fabs(off.x) - reach.x, std::fabs(off.y) - reach.y, std::fabs(off.z) - reach.z}) < -0.01f)
                expected.push_back(box);
        }
        std::ranges::sort(found), std::ranges::sort(expected);
        EXPECT_TRUE(std::ranges::includes(found, expected)) << i;
        EXPECT_LE(found.size(), expected.size() + 2) << i;    // grazes
    }
}

TEST(Queries, AskOnlyWhomTheCallerNames)
{
    TestSpace world;
    Collider &near = world.AddBox({0, 0, 3}, One), &far = world.AddBox({0, 0, 6}, One);
    near.object.layer = 2;
    EXPECT_EQ(world.space.Ray({}, Forward, 20, {AllLayers}).collider, &near);
    EXPECT_EQ(world.space.Ray({}, Forward, 20, {VisibleLayers}).collider, &far);
    near.object.layer = 5;
    EXPECT_EQ(world.space.Ray({}, Forward, 20, {WorldLayers}).collider, &far);
    near.SetTrigger(true);
    EXPECT_EQ(world.space.Ray({}, Forward, 20, {AllLayers}).collider, &far);
    EXPECT_EQ(world.space.Ray({}, Forward, 20, {AllLayers, true}).collider, &near);
    EXPECT_EQ(world.space.Ray({}, Forward, 20, {AllLayers, true, [&](const Collider& c) { return &c != &near; }}).collider,
              &far);
}

TEST(Queries, FullBuffersKeepTheNearestHitsAndWhatHasABody)
{
    TestSpace world;
    for (int i = 0; i < 65; i++) world.AddBox({0, 0, 70 - float(i)}, {1, 1, 0.5f});
    std::vector<const Collider*> cars;
    for (int i = 0; i < 5; i++)
        cars.push_back(&world.AddBody({0, 0, 2.f + 3 * float(i)}, 1000, [](Collider& c) { c.SetBox(One); }).Colliders()[0][0]);

    Collider* found[64];
    ASSERT_EQ(world.space.Touching(Volume::Ball({}, 100), all, found), 64u);
    for (const Collider* car : cars) EXPECT_NE(std::find(found, found + 64, car), found + 64);

    Hit hits[4];
    ASSERT_EQ(world.space.Rays({}, Forward, 100, all, hits), 4u);
    const float expected[] = {1.5f, 4.5f, 5.75f, 6.75f};
    for (int i = 0; i < 4; i++) EXPECT_NEAR(hits[i].distance, expected[i], 1e-4f) << i;
    std::vector<Hit> every;
    world.space.Rays({}, Forward, 100, all, every);
    EXPECT_EQ(every.size(), 70u);
}

TEST(Queries, RaysPassWhatHoldsTheirStartAndTheBacksOfMeshes)
{
    TestSpace world;
    Walker& walker = world.AddWalker({});
    Collider& roof = world.AddBox({0, 5, 0}, {4, 0.2f, 4});
    EXPECT_EQ(world.space.Ray({0, 1, 0}, Up, 20, all).collider, &roof);

    for (const float height : {10.f, 12.f}) {
        Object& slab = world.Create("Slab");
        slab.SetPosition({0, height, 0});
        slab.Add<Collider>().SetMesh(Square());
    }
    walker.SetEnabled(false);
    Hit hits[8];
    ASSERT_EQ(world.space.Rays({1, 20, 1}, -Up, 30, all, hits), 3u);
    for (const Hit& hit : std::span(hits, 3)) EXPECT_EQ(hit.normal, Up);
    EXPECT_EQ(world.space.Ray({1, 6, 1}, Up, 30, all).collider, nullptr);
}

TEST(Queries, HaveNoMargin)
{
    TestSpace world;
    Object& ground = world.Create("Ground");
    ground.Add<Collider>().SetMesh(Square());
    const auto car = [](float above) { return Volume::Box({{0, 0.7f + above, 0}, Turn(30, Up)}, {0.9f, 0.7f, 2}); };
    EXPECT_TRUE(world.space.Free(car(0.005f), all));
    Collider* found[4];
    ASSERT_EQ(world.space.Touching(car(-0.005f), all, found), 1u);
    EXPECT_EQ(&found[0]->object, &ground);

    Collider& a = world.AddBox({20, 0, 0}, One);
    Collider& b = world.AddBox({30, 0, 0}, {2, 2, 2});
    EXPECT_FALSE(world.space.Separation(a, {{20, 0, 0}, {}}, b, {{21.51f, 0, 0}, {}}));
    const WayOut way = world.space.Separation(a, {{20, 0, 0}, {}}, b, {{21.4f, 0.2f, 0}, {}});
    EXPECT_NEAR(way.depth, 0.1f, 1e-4f);
    EXPECT_NEAR(way.direction.x, -1, 1e-4f);
}

TEST(Queries, SweepsTellWhatTheyTouchAtTheStart)
{
    TestSpace world;
    Collider& ahead = world.AddBox({0, 1, 4}, {2, 1, 4});    // begins at z = 2
    Collider& wall = world.AddBox({0, 1, 9}, {9, 9, 1});
    Hit hits[4];
    const Volume car = Volume::Box({{0, 1, 0.01f}, {}}, {0.9f, 0.5f, 2});
    ASSERT_EQ(world.space.Sweeps(car, Forward, 8, all, hits), 2u);
    EXPECT_EQ(hits[0].collider, &ahead);
    EXPECT_EQ(hits[0].distance, 0);
    EXPECT_NEAR(hits[0].depth, 0.01f, 1e-4f);
    EXPECT_NEAR(hits[0].normal.z, -1, 1e-4f);
    EXPECT_EQ(hits[1].collider, &wall);
    EXPECT_NEAR(hits[1].distance, 6.49f, 1e-3f);

    world.AddWalker({0, 0, -5});
    EXPECT_EQ(world.space.Sweep(Volume::Ball({0, 1, -5}, 0.2f), Forward, 20, all).collider, &ahead);
    EXPECT_FALSE(world.space.Sweep(Volume::Ball({0, 1, -5}, 0.2f), -Forward, 20, all));
}

TEST(Queries, SweepAndOverlapAgreeForEveryShape)
{
    TestSpace world;
    Random dice(3);
    const auto any = [&](float most) { return Vec3{dice.Between(-most, most), dice.Between(-most, most), dice.Between(-most, most)}; };
    const auto turned = [&] { return Turn(dice.Between(0, 360), any(1)); };
    std::vector<Vec3> stones;
    for (int i = 0; i < 20; i++) stones.push_back(Normal(any(1)) * dice.Between(0.6f, 1));
    const Asset<Surface> stone = Triangles(stones, {}), hill = Triangles({{-3, 0, -3}, {3, 0, -3}, {-3, 1, 3}, {3, 0.5f, 3}}, {0, 2, 1, 1, 2, 3});
    const std::function<void(Collider&)> rest[] = {
        [](Collider& c) { c.SetBox({1, 2, 0.5f}); }, [](Collider& c) { c.SetBall(0.7f); },
        [](Collider& c) { c.SetCapsule(0.4f, 2); },  [&](Collider& c) { c.SetHull(stone); },
        [&](Collider& c) { c.SetMesh(hill); }};
    Object& object = world.Create("Target");
    Collider& target = object.Add<Collider>();
    int hits = 0;
    for (int i = 0; i < 4000; i++) {
        rest[i % 5](target);
        object.SetPlace({any(1), i % 5 == 4 ? Quat{} : turned()});
        const Vec3 from = Normal(any(1) + Up * 1.2f) * 6, way = Normal(any(1) - from);
        const auto volume = [&, kind = i / 5 % 3, turn = turned()](float at) {
            const Vec3 centre = from + way * at;
            return kind == 0   ? Volume::Ball(centre, 0.3f)
                   : kind == 1 ? Volume{{centre, turn}, {0, 0.5f, 0}, 0.2f}
                               : Volume::Box({centre, turn}, {0.3f, 0.2f, 0.6f});
        };
        const Hit hit = world.space.Sweep(volume(0), way, 12, all);
        if (!hit) continue;
        hits++;
        EXPECT_TRUE(world.space.Free(volume(hit.distance - 0.002f), all)) << i;
        if (-Dot(hit.normal, way) > 0.2f) {
            EXPECT_FALSE(world.space.Free(volume(hit.distance + 0.02f), all)) << i;
        }
    }
    EXPECT_GT(hits, 2000);
}

/// The one routine below all sweeps and depths, against plain formulas.
TEST(Queries, DistanceIsExact)
{
    Random dice(5);
    const auto any = [&](float most) { return V3(dice.Between(-most, most), dice.Between(-most, most), dice.Between(-most, most)); };
    for (int i = 0; i < 20000; i++) {
        const V3 half(dice.Between(0.05f, 2), dice.Between(0.05f, 2), dice.Between(0.05f, 2)), at = any(4);
        const V3 outside = at.absolute() - half;
        const float exact = V3(std::max(outside.x(), 0.f), std::max(outside.y(), 0.f), std::max(outside.z(), 0.f)).length();
        V3 normal(0, 1, 0), point;
        EXPECT_NEAR(CoreDistance(RoundBox::Sphere(at, 0), BoxCore{-half, half}, normal, point), exact, 1e-4f);
    }
}

TEST(Queries, ClosestPointsAndBoundsAreExact)
{
    TestSpace world;
    Collider& box = world.AddBox({1, 2, 3}, {2, 2, 2}, Turn(45, Up));
    EXPECT_TRUE(Alike(box.Closest({1, 2.5f, 3}), Vec3{1, 2.5f, 3}));
    EXPECT_LT(Distance(box.Closest({1, 9, 3}), {1, 3, 3}), 1e-4f);
    EXPECT_NEAR(box.Bounds().half.x, std::sqrt(2.f), 1e-4f);
    EXPECT_NEAR(box.Bounds().half.y, 1, 1e-5f);
    EXPECT_TRUE(box.Ray({1, 9, 3}, -Up, 20));
    EXPECT_FALSE(box.Ray({1, 9, 3}, Up, 20));
}
