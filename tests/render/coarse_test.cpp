#include "engine/render/coarse.h"

#include "engine/data/files.h"
#include "engine/core/sequence.h"
#include "engine/render/kept_coarser.h"
#include "tests/temp_folder.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace Engine;
using namespace Engine::Render;

namespace {

/// A square metre of 16 x 16 fields. Each brings its own corners, so that colours may change between them.
struct Sheet {
    std::vector<Corner> corners;
    std::vector<std::uint32_t> triangles;

    template<class Red, class Height> Sheet(const Red& red, const Height& height)
    {
        const auto corner = [&](int column, int row, float field) {
            const float x = float(column) / 16, z = float(row) / 16;
            const Corner made{.position = {x, height(x), z}, .normal = {0, 127, 0, 0}, .colour = {red(x, field), 0, 0, 255}};
            for (std::uint32_t i = 0; i < corners.size(); i++)    // shared where nothing differs
                if (corners[i].position == made.position && corners[i].colour == made.colour) return i;
            corners.push_back(made);
            return std::uint32_t(corners.size() - 1);
        };
        for (int column = 0; column < 16; column++)
            for (int row = 0; row < 16; row++) {
                const float field = (float(column) + 0.5f) / 16;
                const std::uint32_t a = corner(column, row, field), b = corner(column, row + 1, field),
                                    c = corner(column + 1, row, field), d = corner(column + 1, row + 1, field);
                triangles.insert(triangles.end(), {a, b, c, b, d, c});
            }
    }
    float Red() const    // all that its surface shows, by the middles of its triangles
    {
        float sum = 0;
        for (std::size_t i = 0; i < triangles.size(); i += 3) {
            const Corner &a = corners[triangles[i]], &b = corners[triangles[i + 1]], &c = corners[triangles[i + 2]];
            const float area = Length(Cross(b.position - a.position, c.position - a.position)) / 2;
            sum += area * float(a.colour[0] + b.colour[0] + c.colour[0]) / 3;
        }
        return sum;
    }
};

}

TEST(Coarse, LooksTheSameWithFewerTriangles)
{
    const auto plain = [](float, float) { return std::uint8_t(100); };
    const auto stripe = [](float, float field) { return std::uint8_t(field > 0.5f && field < 0.56f ? 200 : 0); };
    const auto shade = [](float x, float) { return std::uint8_t(x < 0.1f ? 200 - 1600 * x : 40); };
    const auto flat = [](float) { return 0.f; };
    const auto arch = [](float x) { return 0.1f * std::sin(x * 3.14f); };
    struct {
        const char* name;
        Sheet sheet;
        std::size_t most;    // triangles, of 512
    } cases[] = {{"flat", {plain, flat}, 8},
                 {"a stripe", {stripe, flat}, 40},
                 {"shade along its rim", {shade, flat}, 160},
                 {"an arch", {plain, arch}, 80}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.name);
        const float red = c.sheet.Red();
        c.sheet.triangles = Coarsen(c.sheet.corners, c.sheet.triangles, 0.02f);
        EXPECT_LE(c.sheet.triangles.size() / 3, c.most);
        EXPECT_NEAR(c.sheet.Red(), red, red * 0.05f + 0.1f);
        for (const std::uint32_t i : c.sheet.triangles) EXPECT_GE(c.sheet.corners[i].position.y, -0.001f);
    }
}

TEST(Coarse, ThinBarsAndThinMatsStay)
{
    // a mat of 5 mm with its sides: its top may not sink to what lies below it
    std::vector<Corner> corners;
    for (int i = 0; i < 8; i++)
        corners.push_back({.position = {float(i & 1), i & 2 ? 0.005f : 0, float(i >> 2)}, .colour = {9, 9, 9, 255}});
    const std::uint32_t mat[] = {2, 6, 3, 3, 6, 7, 0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6, 0, 4, 2, 2, 4, 6, 1, 3, 5, 3, 7, 5};
    const auto top = [](const std::vector<Corner>& of, const std::vector<std::uint32_t>& triangles) {
        return std::ranges::count_if(triangles, [&](std::uint32_t i) { return of[i].position.y > 0.004f; });
    };
    EXPECT_GE(top(corners, Coarsen(corners, mat, 0.03f)), 6);
    for (Corner& corner : corners) corner.colour[3] = 20;    // of a wire
    EXPECT_EQ(Coarsen(corners, mat, 0.5f).size(), std::size(mat));
}

TEST(Coarse, PicturesStayWhereTheyAre)
{
    for (const bool mirrored : {false, true}) {    // as a rug that shows a quarter of its pattern four times
        std::vector<Corner> corners;
        for (int i = 0; i < 9; i++) {
            const float x = float(i % 3) / 2, z = float(i / 3) / 2;
            const Vec2 at = mirrored ? Vec2{1 - std::fabs(2 * x - 1), 1 - std::fabs(2 * z - 1)} : Vec2{x, z};
            corners.push_back({.position = {x, 0, z}, .normal = {0, 127, 0, 0}, .uv = at, .colour = {9, 9, 9, 255}});
        }
        std::vector<std::uint32_t> triangles;
        for (const std::uint32_t i : {0u, 1u, 3u, 4u})
            triangles.insert(triangles.end(), {i, i + 3, i + 1, i + 1, i + 3, i + 4});
        EXPECT_EQ(Coarsen(corners, triangles, 0.02f).size() / 3, mirrored ? 8u : 2u);
    }
}

TEST(Coarse, IsFoundOnceForAllStarts)
{
    const TempFolder folder;
    const Restore there(Assets::made, std::string(folder / ""));
    const Sheet sheet([](float, float) { return std::uint8_t(100); }, [](float x) { return 0.1f * std::sin(x * 3.14f); });
    const auto start = [&](std::uint8_t layer) {
        PieceMesh mesh;
        mesh.corners = sheet.corners, mesh.indices = sheet.triangles;
        for (Corner& corner : mesh.corners) corner.surface[0] = layer;
        return mesh;
    };
    PieceMesh first = start(3);
    const KeptCoarser kept(first, false);
    EXPECT_FALSE(kept.Take(first));
    first.coarser.push_back({5, Coarsen(first.corners, first.indices, 0.02f)});
    first.corners.push_back(first.corners[9]);    // as for an edge whose ends have met halfway
    first.corners.back().position = {0.5f, 0.2f, 0.5f};
    kept.Keep(first);

    PieceMesh next = start(7);    // its picture lies elsewhere this time
    ASSERT_TRUE(KeptCoarser(next, false).Take(next));
    ASSERT_EQ(next.corners.size(), first.corners.size());
    EXPECT_EQ(next.corners.back().position, first.corners.back().position);
    EXPECT_EQ(next.corners.back().surface[0], 7);
    ASSERT_EQ(next.coarser.size(), 1u);
    EXPECT_EQ(next.coarser[0].from, 5);
    EXPECT_EQ(next.coarser[0].indices, first.coarser[0].indices);

    PieceMesh other = start(3);
    other.corners[9].position.y += 0.01f;
    EXPECT_FALSE(KeptCoarser(other, false).Take(other));
    for (const auto& file : std::filesystem::directory_iterator(folder / "coarser"))
        Files::Replace(file.path(), Files::Read(file.path())->substr(0, 200));
    PieceMesh damaged = start(3);
    EXPECT_FALSE(KeptCoarser(damaged, false).Take(damaged));
}
