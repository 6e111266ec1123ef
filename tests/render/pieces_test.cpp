#include "engine/render/pieces.h"

#include <gtest/gtest.h>

using namespace Engine;
using namespace Engine::Render;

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
