#include "engine/core/sequence.h"
#include "engine/data/files.h"
#include "engine/render/face.h"
#include "engine/render/hours.h"
#include "engine/render/material.h"
#include "engine/render/picture_file.h"
#include "engine/render/texture.h"
#include "tests/damage.h"
#include "tests/temp_folder.h"

#include <gtest/gtest.h>

using namespace Engine;
using namespace Engine::Render;

TEST(Overrides, SlotsGoBeforeTheDrawableAndNeverDropEachOther)
{
    Overrides values;
    values.Set("_BaseColor", Colour{0, 1, 0, 1}, 1);
    values.Set("_EmissionColor", Colour{2.5f, 0, 0, 1}, 0);
    EXPECT_EQ(values.Get("_EmissionColor")->x, 2.5f);    // lamps are written by slot and read without
    EXPECT_EQ(values.Get("_Color", 1)->y, 1);
    EXPECT_FALSE(values.Get("_BaseColor", 0));
    values.Set("_BaseColor", Colour{0, 0, 1, 1});
    EXPECT_EQ(values.Get("_BaseColor", 0)->z, 1);
    EXPECT_EQ(values.Get("_BaseColor", 1)->y, 1);
    EXPECT_EQ(values.Get("_BaseColor")->z, 1);
    values.Clear("_BaseColor", 1);
    EXPECT_EQ(values.Get("_BaseColor", 1)->z, 1);
    EXPECT_EQ(values.Get("_EmissionColor", 0)->x, 2.5f);
}

TEST(Hours, BlendAcrossMidnight)
{
    Hours day;
    day.hours = {{.hour = 6, .toSun = Up, .lampGlow = 0}, {.hour = 22, .toSun = Up, .lampGlow = 8}};
    struct { float hour, glow; } cases[] = {{6, 0}, {14, 4}, {22, 8}, {0, 6}, {2, 4}, {5, 1}};
    for (const auto& c : cases) EXPECT_NEAR(day.At(c.hour).lampGlow, c.glow, 0.001f) << c.hour;
    day.Check();
    day.hours.push_back(day.hours[0]);
    EXPECT_THROW(day.Check(), BadData);
}

TEST(Face, AnyNumberOfShapesActsAtOnce)
{
    constexpr int Shapes = 6;
    PieceMesh mesh;
    for (int i = 0; i < 9; i++) {    // the last corners never move
        mesh.corners.push_back({.position = {float(i % 3), float(i / 3), 0}, .normal = {0, 0, 127, 0}});
        mesh.corners.back().uv.x = float(i);
    }
    mesh.indices = {0, 3, 1, 1, 3, 4, 4, 3, 6, 4, 6, 7};
    for (std::uint32_t s = 0; s < Shapes; s++) mesh.shapes.push_back({{8 - s}, {{0, 0, 0.5f}}});
    Face face(mesh);
    EXPECT_EQ(mesh.corners[0].uv.x, 3);    // corners that move come first, triangles know them again
    EXPECT_EQ(mesh.corners[mesh.indices[0]].uv.x, 0);

    std::vector<float> weights(Shapes, 1);
    const auto shaped = face.Shape(weights);
    ASSERT_EQ(shaped.size(), std::size_t(Shapes));
    for (const Corner& corner : shaped) EXPECT_EQ(corner.position.z, 0.5f);
    EXPECT_TRUE(face.Shape(weights).empty());    // nothing new
    weights.assign(Shapes, 0);
    for (const Corner& corner : face.Shape(weights)) EXPECT_EQ(corner.position.z, 0);
}

TEST(Texture, TellsWhichRowsAreNew)
{
    Texture atlas(Texture::Kind::Coverage, 4, 2);
    const std::uint32_t seen = atlas.Changes();
    const std::uint8_t ink[] = {9, 9};
    atlas.Write(1, 1, 2, 1, ink);
    EXPECT_LE(atlas.ChangeOf(0), seen);
    EXPECT_GT(atlas.ChangeOf(1), seen);
    atlas.Grow(4);
    EXPECT_EQ(*atlas.At(2, 1), 9);
    EXPECT_GT(atlas.ChangeOf(3), atlas.ChangeOf(1));
}

TEST(Texture, DamagedFilesFailWithAText)
{
    for (const std::string& file : {std::string(), std::string("\x89PNG\r\n\x1a\n"), std::string("\xff\xd8\xff\xe0")})
        EXPECT_THROW(Texture::Decode(file), BadData);

    const TempFolder folder;
    const Restore content(Assets::folder, folder / "");
    Files::Replace(folder / "poster.jpg", "no picture");
    try {
        ReadPhoto("poster");
        FAIL();
    } catch (const BadData& e) {
        EXPECT_TRUE(std::string(e.what()).starts_with("poster: ")) << e.what();
    }
}

TEST(Texture, ReadsJpegsWhateverHappenedToThem)
{
    const TempFolder folder;
    std::vector<std::uint8_t> pixels(48 * 32 * 3, 20);
    std::fill_n(pixels.begin(), 48 * 16 * 3, std::uint8_t(200));    // the upper half is bright
    SavePicture(folder / "clip.jpg", 48, 32, pixels);
    const std::string good = *Files::Read(folder / "clip.jpg");
    const Texture picture = Texture::Decode(good);
    ASSERT_EQ(std::pair(picture.Width(), picture.Height()), Texture::SizeOf(good));
    EXPECT_NEAR(*picture.At(5, 30), 200, 4);
    EXPECT_NEAR(*picture.At(5, 1), 20, 4);
    EXPECT_EQ(picture.At(5, 1)[3], 255);

    std::string huge = good;
    huge.replace(huge.find("\xff\xc0") + 5, 4, "\xff\x00\xff\x00", 4);    // 65280 pixels each way
    EXPECT_THROW(Texture::Decode(huge), BadData);

    Random random(5);
    int shown = 0;
    for (int i = 0; i < 3000; i++) {
        try {
            const Texture damaged = Texture::Decode(Damaged(good, random));
            shown += damaged.At(0, damaged.Height() - 1)[3] == 255;
        } catch (const BadData&) {
        }
    }
    EXPECT_GT(shown, 100);
}
