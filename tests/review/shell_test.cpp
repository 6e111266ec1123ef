#include "engine/data/json.h"
#include "game/review/fleet_crash_shell.h"
#include "game/review/fleet_lamp_glow.h"
#include "game/vehicles/lights/vehicle_lamp.h"
#include "tests/test_world.h"

using namespace Engine;
using namespace KelboGame::Review;
using Render::MeshRef;

namespace {

/// Squares beside each other, two triangles each.
MeshRef Strip(int squares)
{
    auto mesh = std::make_shared<Render::Mesh>();
    mesh->name = "wing";
    mesh->parts.resize(1);
    for (int i = 0; i < squares; i++) {
        const float x = float(i);
        const auto first = std::uint32_t(mesh->positions.size());
        for (const Vec3 corner : {Vec3{x, 0, 0}, {x, 1, 0}, {x + 1, 1, 0}, {x + 1, 0, 0}}) mesh->positions.push_back(corner);
        for (const std::uint32_t corner : {0, 1, 2, 0, 2, 3}) mesh->parts[0].push_back(first + corner);
    }
    mesh->Update();
    return mesh;
}

ShellCuts Cuts(const std::vector<std::int32_t>& numbers)
{
    std::string bytes;
    for (const std::int32_t number : numbers)
        for (int i = 0; i < 4; i++) bytes += char(std::uint32_t(number) >> 8 * i & 255);
    return {bytes};
}

}

TEST(CrashShell, LosesItsPanels)
{
    struct { const char* name; std::vector<std::int32_t> cuts; std::size_t left; } cases[] = {
        {"no record", {0}, 4}, {"nothing to remove", {1, 0, 4, 0, -1}, 4}, {"first and last", {1, 0, 4, 2, 0, 3}, 2}, {"all", {1, 0, 4, 4, 0, 1, 2, 3}, 0},
        {"too few triangles", {1, 0, 3, 1, 0}, 99}, {"no such part", {1, 1, 4, 1, 0}, 99}, {"wrong order", {1, 0, 4, 2, 3, 0}, 99},
        {"beyond the end", {1, 0, 4, 1, 4}, 99}, {"cut off", {1, 0, 4, 2, 0}, 99}, {"empty", {}, 99}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        TestWorld world;
        const MeshRef whole = Strip(2);
        auto& shown = world.Add<Render::MadeModel>();
        shown.mesh = whole;
        Object& car = world.Create("Car");
        car.SetActive(false);
        auto& shell = car.Add<FleetCrashShell>();
        shell.shells = {shown}, shell.cuts = Asset<ShellCuts>(Cuts(c.cuts));
        car.SetActive(true);
        EXPECT_EQ(whole->parts[0].size(), 12u);
        if (c.left == 99) {
            EXPECT_EQ(shown.mesh, whole);
            ASSERT_FALSE(world.log.empty());
            EXPECT_NE(world.log[0].find("Crash panel indices do not match wing"), std::string::npos) << world.log[0];
            continue;
        }
        EXPECT_TRUE(world.log.empty());
        EXPECT_EQ(shown.mesh->name, "wing crash shell");
        EXPECT_EQ(shown.mesh->parts[0].size(), c.left * 3);
        EXPECT_EQ(shown.mesh->Bounds(), whole->Bounds());
        Destroy(Ref<Object>(car));
        world.Run(0.05);
        EXPECT_FALSE(shown.mesh);
    }
}

TEST(LampGlow, SitsOnTheGlass)
{
    const Vec3 middle = FleetLampGlow::LensCenter(*Strip(3));
    EXPECT_NEAR(std::fabs(middle.x - 1.5f), 1 / 6.f, 0.001f);    // of one of the two in the middle
    const MeshRef flat = Strip(1);
    for (Vec3& corner : flat->positions) corner.y = corner.z = 0;
    flat->Update();
    EXPECT_NEAR(FleetLampGlow::LensCenter(*flat).x, 1 / 3.f, 0.001f) << "without any area the nearest to the bounds' middle";
}

TEST(LampGlow, TellsWhatALampMeans)
{
    using KelboGame::Vehicles::VehicleLamp;
    const VehicleLamp head{.front = true}, tail{}, reverse{.reverseOnly = true}, amber{.indicator = true};
    struct { const char* name; const VehicleLamp& lamp; FleetLampGlow::Moment now; int red, strength; } cases[] = {
        {"headlamp by day", head, {}, 211, 100}, {"at night", head, {true}, 211, 175}, {"beside the indicator", head, {true, false, true}, 211, 64},
        {"coasting at night", tail, {true}, 255, 83}, {"handbrake at night", tail, {true, true}, 255, 220}, {"braking by day", tail, {false, true}, 255, 148},
        {"reversing", reverse, {true, true}, 211, 175}, {"indicator", amber, {true, false, true}, 255, 240}};
    for (const auto& c : cases) {
        const FleetLampGlow::Bytes colour = FleetLampGlow::ColourOf(c.lamp, c.now);
        EXPECT_EQ(colour[0], c.red) << c.name;
        EXPECT_EQ(colour[3], c.strength) << c.name;
    }
}
