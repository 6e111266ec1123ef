#include "engine/render/made_model.h"
#include "tests/render/theatre.h"

using namespace Engine;
using namespace Engine::Render;

namespace {

/// Light from all sides and no sun.
Hour Even()
{
    Hour hour;
    hour.sunLight = {};
    hour.outdoorsAbove = hour.outdoorsBelow = One * 0.5f;
    hour.zenith = hour.horizon = hour.below = One * 0.5f;
    hour.fogShare = 0;
    return hour;
}

/// One metre wide and high, towards a viewer who looks along z.
MeshRef MakeSquare()
{
    auto mesh = std::make_shared<Mesh>();
    mesh->positions = {{-0.5f, -0.5f, 0}, {-0.5f, 0.5f, 0}, {0.5f, 0.5f, 0}, {0.5f, -0.5f, 0}};
    mesh->parts = {{0, 1, 2, 0, 2, 3}};
    mesh->ComputeNormals();
    mesh->Update();
    return mesh;
}

}

TEST(MadeMesh, SolidsFaceOutwardsAndStayFlat)
{
    struct {
        const char* name;
        MeshRef mesh;
        Vec3 half;
    } cases[] = {{"box", MakeBox(), One * 0.5f}, {"cylinder", MakeCylinder(), {0.5f, 1, 0.5f}}, {"sphere", MakeSphere(), One * 0.5f}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_LT(Distance(c.mesh->Bounds().half, c.half), 0.01f);
        const std::vector<Vec3> made = c.mesh->normals;
        c.mesh->ComputeNormals();
        const auto& order = c.mesh->parts[0];
        for (std::size_t i = 0; i < order.size(); i += 3) {
            const Vec3 a = c.mesh->positions[order[i]], b = c.mesh->positions[order[i + 1]], d = c.mesh->positions[order[i + 2]];
            EXPECT_GE(Dot(Cross(b - a, d - a), (a + b + d) / 3), 0);
            for (std::size_t k = 0; k < 3; k++)
                EXPECT_GT(Dot(c.mesh->normals[order[i + k]], made[order[i + k]]), 0.97f) << order[i + k];
        }
    }
}

TEST(MadeMesh, AnswersAfterItsListsHaveGone)
{
    const MeshRef mesh = MakeBox();
    mesh->Release();
    EXPECT_TRUE(mesh->positions.empty());
    EXPECT_EQ(mesh->Corners(), 24u);
    EXPECT_EQ(mesh->Indices(0), 36u);
    EXPECT_EQ(mesh->Bounds().half, One * 0.5f);
    EXPECT_THROW(mesh->Update(), std::logic_error);
}

TEST(MadeMesh, ChangesShowOnAllWhoShareIt)
{
    Theatre stage(Even());
    OPEN(stage);
    stage.camera->object.SetPlace({{0, 0, -4}, {}});
    MadeModel *pair[] = {&stage.world.Add<MadeModel>(), &stage.world.Add<MadeModel>()};
    const Vec3 at[] = {{-1, 0, 0}, {1, 0, 0}};
    const MeshRef mesh = MakeSquare();
    for (int i = 0; i < 2; i++) {
        pair[i]->mesh = mesh;
        pair[i]->object.SetPosition(at[i]);
        pair[i]->values.Set("_BaseColor", Colour{1, 0, 0, 1});
    }
    const auto red = [&](int i, Vec3 off = {}) {
        const auto pixel = stage.At(stage.Take(), at[i] + off);
        return pixel[0] > pixel[1] * 2;
    };
    EXPECT_TRUE(red(0) && red(1));
    EXPECT_FALSE(red(0, {0, 0.7f, 0}));
    for (Vec3& p : mesh->positions) p.y += 0.7f;
    mesh->Update();
    EXPECT_TRUE(red(0, {0, 0.7f, 0}) && red(1, {0, 0.7f, 0}));
    EXPECT_FALSE(red(0, {0, -0.3f, 0}));

    pair[1]->mesh = MakeSquare();
    EXPECT_TRUE(red(0, {0, 0.7f, 0}) && red(1));
    EXPECT_FALSE(red(1, {0, 0.7f, 0}));
    pair[1]->hidden = true;
    EXPECT_FALSE(red(1));
    EXPECT_TRUE(pair[0]->Seen() && !pair[1]->Seen());
}

TEST(MadeMesh, ModelsAreBentAndRepaired)
{
    Theatre stage(Even());
    OPEN(stage);
    stage.camera->object.SetPlace({{0, 0, -4}, {}});
    Model& panel = stage.Add("panel", {{{-0.5f, -0.5f, 0}, {0, 1, 0}, {1, 0, 0}, {1, 0, 0, 1}}});
    panel.part = "squares";
    const auto red = [&](Vec3 at) {
        const auto pixel = stage.At(stage.Take(), at);
        return pixel[0] > pixel[1] * 2;
    };
    const Vec3 before{0, -0.3f, 0}, after{0, 0.9f, 0};
    EXPECT_TRUE(red(before) && !red(after));
    const MeshRef bent = ReadMesh("panel", "squares");
    ASSERT_EQ(bent->Corners(), 6u);
    for (Vec3& corner : bent->positions) corner.y += 0.8f;
    bent->Update();
    panel.changes = {{.node = "squares", .bent = bent}};
    EXPECT_TRUE(!red(before) && red(after));
    panel.changes = {{.node = "squares", .turned = Turn(90, Right)}};    // one sees its edge
    EXPECT_TRUE(!red(before) && !red(after));
    panel.changes = {{.node = "squares", .hidden = true}};
    EXPECT_TRUE(!red(before) && !red(after));
    panel.changes.clear();
    EXPECT_TRUE(red(before) && !red(after));
}

TEST(MadeMesh, MarksLieOnTheGroundAndFadeWithTheirAge)
{
    Theatre stage(Even());
    OPEN(stage);
    stage.camera->object.SetPlace({{0, 2, -2}, Euler(45, 0, 0)});
    stage.Add("ground", {{{-20, 0, -20}, {0, 0, 40}, {40, 0, 0}}});
    const MeshRef mesh = MakeSquare();
    for (Vec3& p : mesh->positions) p = {p.x, 0, p.y};
    mesh->colours.assign(4, {0, 0, 0, 255});
    mesh->uv2.assign(4, {1, 4});    // made after one second, for four
    mesh->Update();
    auto& mark = stage.world.Add<MadeModel>();
    mark.mesh = mesh;
    mark.film = Asset<Film>(Film{.ages = true, .nearer = 1});
    const auto bright = [&](double seconds) {
        while (stage.world.clock.Now() < seconds) stage.world.Step(TestWorld::Frame);
        return stage.At(stage.Take(), {})[0];
    };
    const int ground = bright(0), fresh = bright(1.1), half = bright(4), gone = bright(5.1);
    EXPECT_LT(fresh, 30);
    EXPECT_GT(half, fresh + 20);
    EXPECT_LT(half, ground - 20);
    EXPECT_EQ(gone, ground);
}
