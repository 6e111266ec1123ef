#include "engine/platform/device.h"
#include "engine/render/camera.h"
#include "engine/render/interior.h"
#include "game/character/orbit_camera.h"
#include "on_the_lawn.h"

using namespace Engine;
using namespace KelboGame;
using namespace KelboGame::Festival;

namespace {

struct Told final : Component, FireworkSpectators {
    bool clear = true;
    bool ClearToLight(PurchasedFireworkWorld::Unit&) override { return clear; }
};

struct Yard : OnTheLawn {
    explicit Yard(Vec3 at = {-4, 0, -8})
    {
        man.SetPosition(at);
        Open();
        Run(0.5);
    }
    std::string Last() const { return heard.lines.empty() ? "" : heard.lines.back(); }
};

}

TEST(FireworkPlacementPolicy, WantsClearFlatGroundOutside)
{
    struct Case {
        const char *name, *answer;
        Vec3 player;
        Vec3 centre, size;    // of what else is there
        float pitch = 0;
    };
    constexpr const char *Fits = "Ready to place", *Uneven = "Choose a clear, flat outdoor spot", *Taken = "Move to a clear outdoor spot", *In = "Go outside to place";
    const Case cases[] = {
        {"a lawn", Fits, {-4, 0, -8}},
        {"in a room", In, {8, 0, 8}},
        {"in a shop", In, {-10, 0, 8}},
        {"before its wall", In, {8, 0, 4.2f}},
        {"a low kerb", Taken, {-4, 0, -8}, {-4, 0, -7}, {4, 0.158f, 0.34f}},
        {"a high kerb", Uneven, {-4, 0, -8}, {-4, 0, -7}, {4, 0.18f, 0.34f}},
        {"a stone", Taken, {-4, 0, -8}, {-3.76f, 0.1f, -7.06f}, {0.06f, 0.24f, 0.06f}},
        {"a table", Uneven, {-4, 0, -8}, {-4, 0.4f, -7}, {1.6f, 0.8f, 0.9f}},
        {"behind a wall", Taken, {-4, 0, -8}, {-4, 1, -7.5f}, {4, 2, 0.1f}},
        {"a gentle slope", Fits, {-4, 0, -8}, {-4, 0, -7}, {6, 0.05f, 6}, 18},
        {"a steep slope", Uneven, {-4, 0, -8}, {-4, 0, -7}, {6, 0.05f, 6}, 21},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        TestWorld world;
        Physics::Space::Of(world);
        const auto solid = [&](Vec3 centre, Vec3 size, float pitch) {
            Object& box = world.Create("Solid");
            box.SetPlace({centre, Turn(pitch, Right)});
            box.Add<Physics::Collider>().SetBox(size);
        };
        if (c.pitch == 0) solid({0, -0.5f, 0}, {40, 1, 40}, 0);
        if (c.size.x > 0) solid(c.centre, c.size, c.pitch);
        Object& player = world.Create("Tavren");
        player.SetPosition(c.player);
        FireworkPlacementPolicy policy;
        policy.Configure(&world.Create("House"), {{{8, 1, 8}, {3, 3, 3}}});
        world.Add<Render::Interior>().rooms = Asset<Render::Rooms>({.rooms = {{"Shop", {{{-12, 0, 6}, {-8, 3, 12}}}}}});
        const auto spot = policy.TryGround(player, {0.3f, 0.3f, 0.3f});
        EXPECT_EQ(spot.message, c.answer);
        EXPECT_EQ(bool(spot), c.answer == std::string(Fits));
        if (!spot || c.size.x > 0) continue;
        EXPECT_NEAR(Distance(spot.point, {-3.88f, 0.015f, -7.18f}), 0, 0.001f);
    }
}

TEST(PurchasedFireworkWorld, SetsDownAndLightsWhatHeOwns)
{
    Yard yard;
    const auto id = yard.SetDown(yard.Fountain);
    ASSERT_NE(id, 0) << yard.Last();
    EXPECT_EQ(yard.Last(), "Placed! Open Firecrackers to light it when ready.");
    EXPECT_EQ(yard.shop->Quantity(yard.Fountain), 3);
    EXPECT_EQ(yard.actions.Reserved(yard.Fountain), 1);

    ASSERT_TRUE(yard.fireworks.FlameSingle(id));
    EXPECT_TRUE(yard.fireworks.Busy());
    yard.Run(6);
    EXPECT_FALSE(yard.fireworks.Busy());
    EXPECT_EQ(yard.Last(), "Fuse lit! Step back.");
    EXPECT_EQ(yard.shop->Quantity(yard.Fountain), 2);
    EXPECT_EQ(yard.actions.Reserved(yard.Fountain), 0);
    EXPECT_EQ(yard.heard.bursts, std::vector<std::string>{yard.Fountain});
    EXPECT_EQ(yard.fireworks.ActiveEffectCount(), 1u);
    EXPECT_FALSE(yard.fireworks.CancelPlaced(id));
    yard.Run(40);
    EXPECT_TRUE(yard.fireworks.Units()->empty());
}

TEST(FireworkSight, FollowsAShellUntilHeLooksElsewhere)
{
    Yard yard;
    Object& eye = yard.Create("Eye");
    eye.Add<Render::Camera>();
    auto& orbit = eye.Add<Character::OrbitCamera>();
    auto& controls = *yard.man.Get<Character::PlayerControls>();
    orbit.target = yard.man, orbit.input = controls;
    yard.man.Get<Character::ThirdPersonMotor>()->orbit = orbit;
    yard.Run(0.5);
    ASSERT_TRUE(yard.fireworks.FlameSingle(yard.SetDown(yard.Rocket)));
    yard.Run(3.6);
    EXPECT_GT(orbit.Pitch(), 10) << "its fuse burns on the lawn";
    yard.Run(4);
    EXPECT_LT(orbit.Pitch(), -60);
    EXPECT_TRUE(yard.fireworks.HoldsHisEyes());
    controls.AddLook({0, -40});
    yard.Run(0.1);
    EXPECT_FALSE(yard.fireworks.HoldsHisEyes());
    const float own = orbit.Pitch();
    yard.Run(3);
    EXPECT_NEAR(orbit.Pitch(), own, 0.1f) << "it stays his";
}

TEST(PurchasedFireworkWorld, GivesBackWhatWasntLit)
{
    Yard yard;
    const auto nothing = [&] {
        return yard.fireworks.Units()->empty() && yard.actions.ReadyCount() == 0 && yard.shop->Quantity(yard.Fountain) == 3 &&
               !yard.fireworks.Busy() && yard.man.Get<Character::PlayerControls>()->readDevices;
    };
    ASSERT_TRUE(yard.fireworks.TryPlace(yard.Fountain));
    yard.Run(0.7);
    EXPECT_FALSE(yard.man.Get<Character::PlayerControls>()->readDevices);
    yard.Pause(true);
    yard.Pause(false);
    EXPECT_TRUE(nothing()) << "half set down";

    EXPECT_TRUE(yard.fireworks.CancelPlaced(yard.SetDown(yard.Fountain)));
    EXPECT_TRUE(nothing()) << "taken back";

    ASSERT_TRUE(yard.fireworks.FlameSingle(yard.SetDown(yard.Fountain)));
    yard.Run(0.5);
    yard.fireworks.SetEnabled(false);
    EXPECT_TRUE(nothing()) << "the festival ends";
}

TEST(PurchasedFireworkWorld, LightsOnlyWhatIsInReach)
{
    for (const float away : {3.1f, 3.3f}) {
        Yard yard;
        const auto id = yard.SetDown(yard.Fountain);
        const Vec3 firework = yard.fireworks.Find(id)->Position;
        yard.man.SetPosition({firework.x, 0, firework.z - away});
        yard.Step(yard.Frame);
        EXPECT_EQ(yard.fireworks.FlameSingle(id), away < 3.2f);
        EXPECT_EQ(yard.Last() == "Move closer to light this firework by hand", away > 3.2f);
    }
}

TEST(PurchasedFireworkWorld, WaitsForThoseWhoStandTooClose)
{
    Yard yard;
    auto& family = yard.Add<Told>();
    yard.fireworks.Spectators = family;
    const auto id = yard.SetDown(yard.Fountain);

    family.clear = false;
    EXPECT_TRUE(yard.fireworks.FlameSingle(id));
    EXPECT_EQ(yard.Last(), "Let the family step back first.");
    yard.Run(6.3);
    EXPECT_EQ(yard.Last(), "Family too close. Choose a clearer spot or try again.");
    EXPECT_TRUE(yard.fireworks.FlameAll());
    yard.Run(6.5);
    EXPECT_EQ(yard.Last(), "Fireworks are still ready. Let the family step back and try again.");
    EXPECT_EQ(yard.shop->Quantity(yard.Fountain), 3);

    EXPECT_TRUE(yard.fireworks.FlameSingle(id));
    yard.Run(1);
    family.clear = true;
    yard.Run(6);
    EXPECT_EQ(yard.Last(), "Fuse lit! Step back.");
}

TEST(PurchasedFireworkWorld, KnowsWhatTheDeviceCanBear)
{
    const Restore before(Platform::Device::given.memoryMb, 6000);
    Yard yard({-12, 0, -8});
    std::vector<std::int32_t> ids;
    const auto place = [&](int count) {
        for (int i = 0; i < count; i++) {
            yard.man.SetPosition({-12 + 1.5f * float(ids.size()), 0, -8});
            yard.Step(yard.Frame);
            ids.push_back(yard.SetDown(yard.Rocket));
        }
    };
    for (int i = 0; i < 10; i++) yard.shop->BuyWithCoins(yard.Rocket, PurchaseLocation::Shop);
    place(8);
    EXPECT_FALSE(std::ranges::count(ids, 0));
    yard.man.SetPosition({-4, 0, -12});
    yard.Step(yard.Frame);
    EXPECT_EQ(yard.SetDown(yard.Rocket), 0);
    EXPECT_EQ(yard.Last(), "Light or remove some placed fireworks first");
    Platform::Device::given.memoryMb = 8192;
    EXPECT_NE(yard.SetDown(yard.Rocket), 0);

    EXPECT_TRUE(yard.fireworks.FlameAll());    // the limit is for those lit one by one
    yard.Run(0.5);
    EXPECT_EQ(yard.Last(), "9 fuses lit. Step back!");
    EXPECT_EQ(yard.fireworks.ActiveEffectCount(), 9u);
    EXPECT_FALSE(yard.fireworks.HasEffectCapacity(1));
    EXPECT_EQ(yard.actions.ReadyCount(), 0u);
}

TEST(PurchasedFireworkWorld, BurnsLessWhereGraphicsHaveLittleMemory)
{
    const Restore memory(Platform::Device::given.memoryMb, 8192);
    Yard yard({-12, 0, -8});
    for (const auto& [graphics, most] : {std::pair{0, 4}, {1024, 2}, {1025, 4}}) {    // 0: unknown
        const Restore before(Platform::Device::given.graphicsMb, graphics);
        EXPECT_TRUE(yard.fireworks.HasEffectCapacity(std::size_t(most))) << graphics;
        EXPECT_FALSE(yard.fireworks.HasEffectCapacity(std::size_t(most) + 1)) << graphics;
        EXPECT_EQ(PurchasedFireworkWorld::EffectLimitFor(8192, graphics), std::size_t(most));
    }
    EXPECT_EQ(PurchasedFireworkWorld::EffectLimitFor(6500, 4096), 2u);
}

TEST(PurchasedFireworkWorld, SetsNothingDownOnAnother)
{
    Yard yard;
    const auto back = [&] {
        yard.man.SetPlace({{-4, 0, -8}, {}});
        yard.Step(yard.Frame);
    };
    const auto id = yard.SetDown(yard.Fountain);
    ASSERT_NE(id, 0);
    back();
    EXPECT_EQ(yard.SetDown(yard.Rocket), 0);
    EXPECT_EQ(yard.Last(), "Move to a clear outdoor spot");
    ASSERT_TRUE(yard.fireworks.FlameSingle(id));
    yard.Run(6);
    back();
    EXPECT_EQ(yard.fireworks.ActiveEffectCount(), 1u);
    EXPECT_EQ(yard.SetDown(yard.Rocket), 0) << "nor in its sparks";
    EXPECT_EQ(yard.Last(), "Move to a clear outdoor spot");
    yard.Run(40);
    EXPECT_NE(yard.SetDown(yard.Rocket), 0) << "it has burnt out";
}

TEST(PurchasedFireworkWorld, ShowsFireworksFromTheYardAndFromTheHall)
{
    Yard yard;
    yard.fireworks.ReviewInside();
    EXPECT_FALSE(yard.fireworks.Outdoors());
    yard.fireworks.ReviewOutside();
    EXPECT_TRUE(yard.fireworks.Outdoors());
}
