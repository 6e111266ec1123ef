#include "engine/data/files.h"
#include "game/vehicles/front_plot_mud.h"
#include "game/vehicles/mud_contact_rules.h"
#include "engine/physics/body.h"
#include "tests/temp_folder.h"
#include "tests/test_world.h"

using namespace KelboGame::Vehicles;
using Engine::Vec3;

namespace {

/// A field whose softness is 0 at its left edge and 1 at its right one.
class MudTest : public testing::Test {
protected:
    MudTest()
    {
        std::filesystem::create_directories(folder / "Offroad");
        std::string softness;
        for (int i = 0; i < 24576; i++) softness += char(i % 128 == 127 ? 255 : i % 128 * 2);
        Engine::Files::Replace(folder / "Offroad/Softness.bytes", softness);
        Engine::Files::Replace(folder / "Offroad/Field.json", R"({"points":[{"x":-21,"y":0,"z":-82},{"x":-21,"y":0,"z":-22},
            {"x":15,"y":0,"z":-22}],"corners":[0,1,2]})");
        Define(R"({"ground":"Offroad/Field","softness":"Offroad/Softness"})");
    }

    void Define(const std::string& text) { Engine::Files::Replace(folder / "Offroad/FrontPlotMud.json", text); }

    const TempFolder folder;
    const Engine::Restore<std::string> there{Engine::Assets::folder, folder / ""};
};

}

TEST_F(MudTest, IsAsSoftAsItsMapSays)
{
    TestWorld world;
    auto& field = world.Add<Engine::Physics::Collider>();
    field.object.SetPosition({100, 0, 0});
    field.SetMesh(Engine::Load<Engine::Physics::Surface>("Offroad/Field"));
    const auto soft = [&](float x, float z, float up = 1) { return FrontPlotMud::Sample(&field, {100 + x, 0, z}, {0, up, 0}); };
    EXPECT_NEAR(soft(14.85f, -50), 1, 1e-4f);
    EXPECT_EQ(soft(14.86f, -50), 0);
    EXPECT_EQ(soft(-21, -82), 0);
    EXPECT_NEAR(soft(-21 + 35.85f * 0.5f / 127, -82), 1 / 255.f, 1e-4f) << "between two values";
    EXPECT_EQ(soft(10, -50, 0.45f), 0) << "a bank";
    EXPECT_EQ(soft(NAN, -50), 0);

    const Vec3 sunk = FrontPlotMud::SurfacePoint({.collider = &field, .point = {110, -0.1f, -50}, .normal = Engine::Up});
    EXPECT_NEAR(sunk.y, 0.225f, 1e-5f);
    const Vec3 firm = FrontPlotMud::SurfacePoint({.collider = &field, .point = {110, -0.1f, 50}, .normal = Engine::Up});
    EXPECT_EQ(firm.y, -0.1f);

    field.object.Add<Engine::Physics::Body>();
    EXPECT_EQ(soft(10, -50), 0) << "what moves is no field";
}

TEST_F(MudTest, IsLeftOutWhenItsMapIsBad)
{
    Engine::Files::Replace(folder / "Offroad/Short.bytes", std::string(24575, 'x'));
    for (const char* bad : {R"({"ground":"Offroad/Field","softness":"Offroad/Short"})", "{}", "{", ""}) {
        Define(bad);
        Engine::Assets::folder += "/";    // assets are kept by their place
        TestWorld world;
        auto& field = world.Add<Engine::Physics::Collider>();
        field.SetMesh(Engine::Load<Engine::Physics::Surface>("Offroad/Field"));
        for (int i = 0; i < 2; i++) EXPECT_EQ(FrontPlotMud::Sample(&field, {10, 0, -50}, Engine::Up), 0) << bad;
        EXPECT_EQ(std::ranges::count_if(world.log, [](auto& line) { return line.find("normal vehicle handling") != line.npos; }), 1);
    }
}

TEST(MudContactRules, TurnSoftnessIntoGripDragAndSpray)
{
    const struct {
        const char* name;
        MudResponse response;
        float grip, drag;
    } cases[] = {
        {"made for it", MudContactRules::Evaluate(true, 1, 0.92f, 1000, 0, 0), 0.7168f, 45.24f},
        {"not made for it", MudContactRules::Evaluate(true, 1, 0.18f, 1000, 0, 0), 0.5022f, 1110.84f},
        {"beyond the limits", MudContactRules::Evaluate(true, 2, 1.5f, 50000, 0, 0), 0.74f, 700},
        {"no load", MudContactRules::Evaluate(true, 1, 1, NAN, INFINITY, NAN), 0.74f, 0},
        {"in the air", MudContactRules::Evaluate(false, 1, 1, 1000, 0, 0), 1, 0},
    };
    for (const auto& c : cases) {
        EXPECT_NEAR(c.response.gripScale, c.grip, 1e-4f) << c.name;
        EXPECT_NEAR(c.response.resistanceNewtons, c.drag, 0.1f) << c.name;
    }
    EXPECT_EQ(MudContactRules::Evaluate(true, 1, 1, 0, 2, 11).spray, 1);
    EXPECT_NEAR(MudContactRules::Evaluate(true, 0.5f, 1, 0, -1, 1.9f).spray, 0.15f, 1e-5f);
    EXPECT_EQ(MudContactRules::Blend(NAN, NAN, 1, 1), 1);
    EXPECT_EQ(MudContactRules::Blend(0.5f, 1, NAN, 1), 0.5f);
    EXPECT_NEAR(MudContactRules::Blend(0, 1, 0.22f, NAN), 1 - std::exp(-1.f), 1e-5f);
}

TEST(MudStuckDetector, SuggestsHelpAfterThreeSecondsOfTrying)
{
    MudStuckDetector detector;
    MudStuckDetector::Wheels wheels{.inMud = true, .free = true, .throttle = 1, .progress = 0.1f, .speed = 3};
    int steps = 0;
    while (!detector.Step(0.02f, wheels) && steps < 1000) steps++;
    EXPECT_NEAR(steps, 150, 1);
    wheels.progress = 0.5f;
    for (int i = 0; i < 74; i++) EXPECT_TRUE(detector.Step(0.02f, wheels)) << i;
    for (int i = 0; i < 3; i++) detector.Step(0.02f, wheels);
    EXPECT_FALSE(detector.Suggested());
    wheels.progress = 0.1f;
    for (int i = 0; i < 200; i++) detector.Step(0.02f, wheels);
    EXPECT_TRUE(detector.Step(0, wheels));
    wheels.progress = 0.9f;
    EXPECT_FALSE(detector.Step(0.02f, wheels));
    EXPECT_EQ(detector.TryingSeconds(), 0);
}
