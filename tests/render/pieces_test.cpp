#include "engine/render/thin.h"

#include <gtest/gtest.h>

using namespace Engine;
using namespace Engine::Render;

TEST(Pieces, WiresSayHowThinTheyAre)
{
    const auto marked = [](float radius, bool round) {
        std::vector<Corner> corners;
        for (int i = 0; i < 6; i++) {    // two rings of three
            const float turn = float(i % 3) * 2.0944f, c = std::cos(turn), s = std::sin(turn);
            const auto part = [](float v) { return std::int8_t(std::lround(v * 127)); };
            corners.push_back({.position = {i < 3 ? 0.f : 2.f, c * radius, s * radius},
                               .normal = {0, part(round ? c : 1), part(round ? s : 0), 0},
                               .colour = {0, 0, 0, 255}});
        }
        const std::uint32_t sides[] = {0, 1, 3, 1, 4, 3, 1, 2, 4, 2, 5, 4, 2, 0, 5, 0, 3, 5};
        MarkThin(sides, corners);
        return float(corners[5].colour[3]) / 254 * ThinMost;
    };
    EXPECT_NEAR(marked(0.014f, true), 0.014f, 0.0005f);
    EXPECT_GT(marked(0.05f, true), ThinMost);      // a pole
    EXPECT_GT(marked(0.014f, false), ThinMost);    // the edge of a board
}

TEST(Pieces, BoardsAreNoWires)
{
    const auto marked = [](float width) {    // two metres long, two centimetres thick
        std::vector<Corner> corners;
        std::vector<std::uint32_t> sides;
        for (std::uint8_t side = 0; side < 4; side++)
            for (int i = 0; i < 4; i++) {
                const float turn = (float(side) + (i % 2 ? 0.5f : -0.5f)) * 1.5708f;
                const float across = std::copysign(width / 2, std::cos(turn));
                const float up = std::copysign(0.01f, std::sin(turn));
                const auto towards = std::int8_t(side < 2 ? 127 : -127), none = std::int8_t(0);
                corners.push_back({.position = {i < 2 ? 0.f : 2.f, across, up},
                                   .normal = {0, side % 2 ? none : towards, side % 2 ? towards : none, 0},
                                   .colour = {0, 0, 0, 255}});
                sides.insert(sides.end(), {std::uint32_t(side * 4), std::uint32_t(corners.size() - 1), 0u});
            }
        MarkThin(sides, corners);
        return corners[5].colour[3] < 255;
    };
    EXPECT_TRUE(marked(0.03f));
    EXPECT_FALSE(marked(0.4f));
}

TEST(Pieces, OfOnePartBringItsCoarserLevels)
{
    ModelFile file;
    const char* names[] = {"Rig", "Body_LOD0", "Body_LOD1", "Headphones_LOD0", "Bodyguard"};
    for (const char* name : names) {
        file.nodes.push_back({.name = name, .mesh = name == names[0] ? -1 : int(file.meshes.size())});
        if (name == names[0]) continue;
        ModelFile::Part triangle;
        triangle.positions = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}};
        triangle.indices = {0, 1, 2};
        file.meshes.push_back({.parts = {triangle}});
    }
    struct { const char* part; std::size_t triangles; } cases[] = {{"", 4}, {"Body", 2}, {"Headphones", 1}, {"Hat", 0}};
    for (const auto& c : cases) {
        Cutting how;
        how.part = c.part;
        how.layers.resize(1);
        std::size_t triangles = 0;
        for (const PieceMesh& piece : Cut(file, how)) triangles += piece.indices.size() / 3;
        EXPECT_EQ(triangles, c.triangles) << c.part;
    }
}

TEST(Pieces, JoinedThingsAreDrawnWithTheNodeAboveThem)
{
    ModelFile file;
    ModelFile::Part triangle;
    triangle.positions = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}};
    triangle.indices = {0, 1, 2};
    file.meshes = {{.parts = {triangle}}, {.parts = {triangle}}};
    file.nodes = {{.name = "Street", .mesh = 0, .numbers = {{"hide_beyond", 90}}},
                  {.name = "Tree", .parent = 0, .mesh = 1, .place = {{5, 0, 0}}, .numbers = {{"joined", 1}}},
                  {.name = "Tree", .parent = 0, .mesh = 1, .place = {{9, 0, 0}}, .numbers = {{"joined", 1}}},
                  {.name = "Square", .mesh = 1}};
    Cutting how;
    how.apart = true;
    how.layers.resize(1);
    const std::vector<PieceMesh> pieces = Cut(file, how);
    ASSERT_EQ(pieces.size(), 2u);
    EXPECT_EQ(pieces[0].indices.size(), 9u);
    EXPECT_EQ(pieces[0].piece.to, 90);
    EXPECT_EQ(pieces[0].piece.ruler, "Street");
    EXPECT_EQ(pieces[0].bounds.centre.x, 5);
}

TEST(Pieces, CrowdedGroundIsCutIntoBlocksThatVanishTogether)
{
    ModelFile file;
    ModelFile::Part goods;
    for (std::uint32_t i = 0; i < 6000 * 3; i++) {
        const float stall = i < 3000 * 3 ? 1.f : 41.f;
        goods.positions.push_back({stall + float(i % 3 == 1), float(i % 3 == 2), 1});
        goods.indices.push_back(i);
    }
    file.meshes = {{.parts = {goods}}};
    file.nodes = {{.name = "Market", .mesh = 0, .numbers = {{"hide_beyond", 60}}}, {.name = "Hill", .mesh = 0}};
    Cutting how;
    how.apart = how.atOnce = true;
    how.layers.resize(1);
    const std::vector<PieceMesh> pieces = Cut(file, how);
    ASSERT_EQ(pieces.size(), 3u);
    for (const int stall : {0, 1}) {
        EXPECT_EQ(pieces[std::size_t(stall)].indices.size(), 9000u);
        EXPECT_EQ(pieces[std::size_t(stall)].piece.ruler, "Market");
    }
    EXPECT_EQ(pieces[2].indices.size(), 18000u);    // seen from everywhere: one draw
}

TEST(Pieces, OnlyTwinsAreMeasuredTogether)
{
    const auto ruler = [](const char* name, std::map<std::string, double> numbers) {
        ModelFile file;
        ModelFile::Part triangle;
        triangle.positions = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}};
        triangle.indices = {0, 1, 2};
        file.meshes = {{.parts = {triangle}}};
        file.nodes = {{.name = name, .mesh = 0, .numbers = {numbers.begin(), numbers.end()}}};
        Cutting how;
        how.layers.resize(1);
        return Cut(file, how).at(0).piece.ruler;
    };
    const std::string street = ruler("Street", {{"hide_beyond", 80}});
    EXPECT_EQ(ruler("Street middle", {{"show_from", 80}}), street);
    EXPECT_NE(ruler("Street", {{"hide_beyond", 60}, {"vanishes", 1}}), street) << "bicycles, in a file of their own";
}
