#include "engine/core/sequence.h"
#include "engine/render/outline.h"
#include "tests/temp_folder.h"

#include <cstring>
#include <gtest/gtest.h>

using namespace Engine;
using Render::ModelFile;

namespace {

/// One triangle with a blend shape that moves its second corner, below a turned parent, and a clip of two keys.
std::string Triangle()
{
    const float numbers[] = {0, 0, 0, 1, 0, 0, 0, 1, 2,    // corners
                             0, 0, 5,                      // what the shape adds
                             0, 0.5f,                      // times
                             0, 0, 0, 1, 0, 0, 0, 1};      // turns
    const std::uint16_t indices[] = {0, 1, 2, 1};
    std::string data(sizeof numbers + sizeof indices, 0);
    std::memcpy(data.data(), numbers, sizeof numbers);
    std::memcpy(data.data() + sizeof numbers, indices, sizeof indices);

    std::string json = R"({"buffers":[{"byteLength":96}],
"bufferViews":[{"buffer":0,"byteOffset":0,"byteLength":36},{"buffer":0,"byteOffset":36,"byteLength":12},
 {"buffer":0,"byteOffset":48,"byteLength":40},{"buffer":0,"byteOffset":88,"byteLength":8}],
"accessors":[{"bufferView":0,"componentType":5126,"count":3,"type":"VEC3"},
 {"bufferView":3,"componentType":5123,"count":3,"type":"SCALAR"},
 {"componentType":5126,"count":3,"type":"VEC3","sparse":{"count":1,"indices":{"bufferView":3,"byteOffset":6,
  "componentType":5123},"values":{"bufferView":1}}},
 {"bufferView":2,"componentType":5126,"count":2,"type":"SCALAR"},
 {"bufferView":2,"byteOffset":8,"componentType":5126,"count":2,"type":"VEC4"}],
"images":[{"uri":"textures/wood.png"}],"samplers":[{"magFilter":9728,"wrapS":33071}],
"textures":[{"source":0,"sampler":0}],
"materials":[{"name":"wood","pbrMetallicRoughness":{"baseColorFactor":[0.5,1,1,1],"baseColorTexture":{"index":0}},
 "extras":{"glow":1.5}}],
"meshes":[{"primitives":[{"attributes":{"POSITION":0},"indices":1,"material":0,"targets":[{"POSITION":2}]}],
 "extras":{"targetNames":["Smile"]}}],
"nodes":[{"name":"lamp","mesh":0,"translation":[0,1,2],"extras":{"reach":4,"room":"hall"}},
 {"name":"top","translation":[0,0,3],"rotation":[0,0.70710678,0,0.70710678],"children":[0]}],
"animations":[{"name":"Nod","channels":[{"sampler":0,"target":{"node":0,"path":"rotation"}}],
 "samplers":[{"input":3,"output":4}]}]})";
    while (json.size() % 4) json += ' ';

    std::string file = "glTF";
    const auto word = [&](std::size_t value) {
        const auto w = std::uint32_t(value);
        file.append(reinterpret_cast<const char*>(&w), 4);
    };
    word(2), word(28 + json.size() + data.size());
    word(json.size()), file += "JSON" + json;
    word(data.size()), file.append("BIN\0", 4), file += data;
    return file;
}

ModelFile Read(const std::string& bytes) { return AssetFile<ModelFile>::Read(bytes, "models/house/lamp"); }

}

TEST(ModelFile, ArrivesInTheGamesAxes)
{
    const ModelFile file = Read(Triangle());
    const ModelFile::Part& part = file.meshes.at(0).parts.at(0);
    EXPECT_EQ(part.positions.at(2), (Vec3{0, 1, -2}));
    EXPECT_EQ(part.indices, (std::vector<std::uint32_t>{0, 2, 1}));    // still seen from the same side
    EXPECT_EQ(part.shapes.at(0).corners, std::vector<std::uint32_t>{1});
    EXPECT_EQ(part.shapes[0].offsets.at(0), (Vec3{0, 0, -5}));
    EXPECT_EQ(file.meshes[0].shapes.at(0), "Smile");

    // right-handed (0, 1, 2) turned a quarter about y is (2, 1, 0); the parent stands at z = 3
    const Vec3 lamp = file.ToModel(file.Find("lamp")).origin;
    EXPECT_LT(Distance(lamp, {2, 1, -3}), 1e-5f);
    EXPECT_EQ(file.nodes[0].numbers.at("reach"), 4);
    EXPECT_EQ(file.nodes[0].words.at("room"), "hall");

    EXPECT_EQ(file.materials.at(0).glow, 1.5f);
    EXPECT_EQ(file.images.at(0).path, "models/house/textures/wood.png");
    EXPECT_FALSE(file.images[0].smooth || file.images[0].repeats);
    EXPECT_EQ(file.clips.at(0).length, 0.5f);
}

TEST(ModelFile, HasAnOutlineThatIsReadWithoutItsCorners)
{
    const TempFolder folder;
    Files::Replace(folder / "lamp.glb", Triangle());
    const Restore content(Assets::folder, folder / "");
    const ModelFile read = Render::ReadOutline("lamp"), made = Read(Triangle()).Outline();
    ASSERT_TRUE(read.outline && read.meshes.size() == 1 && read.meshes[0].parts.empty());
    const ModelFile::Mesh &a = read.meshes[0], &b = made.meshes[0];
    EXPECT_TRUE(a.size.centre == b.size.centre && a.size.half == b.size.half);
    EXPECT_EQ(std::tie(a.name, a.shapes, a.corners, a.partCount, a.indices),
              std::tie(b.name, b.shapes, b.corners, b.partCount, b.indices));
    EXPECT_THROW(Render::ReadOutline("stool"), BadData);
}

/// Whatever is cut off or overwritten, reading ends with an error that names the file or with data that hold together.
TEST(ModelFile, SurvivesDamage)
{
    const std::string sound = Triangle();
    int refused = 0;
    const auto attempt = [&](const std::string& bytes) {
        try {
            const ModelFile file = Read(bytes);
            for (const auto& mesh : file.meshes)
                for (const auto& part : mesh.parts)
                    for (std::uint32_t corner : part.indices) ASSERT_LT(corner, part.positions.size());
            for (int i = 0; i < std::ssize(file.nodes); i++) file.ToModel(i);
        } catch (const BadData& e) {
            refused++;
            ASSERT_TRUE(std::string(e.what()).starts_with("models/house/lamp")) << e.what();
        }
    };
    for (std::size_t length = 0; length < sound.size(); length++) attempt(sound.substr(0, length));
    EXPECT_EQ(refused, int(sound.size()));
    for (std::size_t at = 0; at < sound.size(); at++)
        for (const char wrong : {'9', '-', ']', '\0', '\xff'}) {
            std::string bytes = sound;
            bytes[at] = wrong;
            attempt(bytes);
        }
}
