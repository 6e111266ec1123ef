#pragma once

#include "engine/data/asset.h"
#include "engine/render/camera.h"
#include "engine/render/daylight.h"
#include "engine/render/model.h"
#include "engine/render/picture.h"
#include "tests/temp_folder.h"
#include "tests/test_world.h"

#include <cstring>
#include <fstream>

/// A world with a small picture of its own, and models made of squares.
class Theatre {
public:
    static constexpr int Width = 192, Height = 108;

    /// Faces the side of `right` x `up`, as every triangle does. Its picture and its lightmap span it from `corner` on.
    struct Square {
        Engine::Vec3 corner, right, up;
        Engine::Colour colour{1, 1, 1, 1};    // linear; each square has a material of its own
        std::string picture;                  // a PNG or JPEG, a part of the model
    };

    explicit Theatre(const Engine::Render::Hour& hour)
    {
        Engine::Assets::folder = folder / "";
        std::ofstream(folder / "hours.json") << Engine::Write(Engine::Render::Hours{{hour}});
        world.Add<Engine::Render::Daylight>().hours = Engine::Load<Engine::Render::Hours>("hours");
        camera = &world.Add<Engine::Render::Camera>();
    }

    bool Opens() { return picture.OpenHidden(Width, Height); }

    Engine::Render::Model& Add(const std::string& name, const std::vector<Square>& squares,
                               const std::vector<Engine::Vec3>& lamps = {})    // each shines over 4 m
    {
        nodes = R"({"name":"squares","mesh":0})";
        for (const Engine::Vec3 at : lamps)
            nodes += R"(,{"name":"lamp","extras":{"reach":4},"translation":[)" + std::to_string(at.x) + "," +
                     std::to_string(at.y) + "," + std::to_string(-at.z) + "]}";
        Write(name, squares);
        auto& model = world.Add<Engine::Render::Model>();
        model.model = name;
        return model;
    }

    using Pixels = std::vector<std::uint8_t>;
    Pixels Take()
    {
        world.Step(TestWorld::Frame);
        return picture.Read();
    }
    /// One of those that follow each other in a running game, which takes less time for them.
    void Play()
    {
        world.Step(TestWorld::Frame);
        for (const auto before = picture.Last().drawn; picture.Last().drawn == before;) picture.Show();
    }
    /// What is shown there.
    std::array<int, 3> At(const Pixels& pixels, Engine::Vec3 point) const
    {
        const Engine::Vec3 seen = camera->ToView(point);
        return At(pixels, int(seen.x * Width), int((1 - seen.y) * Height));
    }
    static std::array<int, 3> At(const Pixels& pixels, int x, int rowFromTop)
    {
        const std::uint8_t* p = &pixels.at(std::size_t(rowFromTop * Width + x) * 3);
        return {p[0], p[1], p[2]};
    }

    TempFolder folder;
    TestWorld world;
    Engine::Render::Picture& picture = Engine::Render::Picture::Of(world);
    Engine::Render::Camera* camera;

private:
    void Write(const std::string& name, const std::vector<Square>& squares)
    {
        std::string data, accessors, views, primitives, materials, images, textures;
        const auto comma = [](std::string& list) -> std::string& { return list += list.empty() ? "" : ","; };
        const auto numbers = [&](const std::vector<float>& values, const char* type, std::size_t width) {
            comma(views) += R"({"buffer":0,"byteOffset":)" + std::to_string(data.size()) + R"(,"byteLength":)" +
                            std::to_string(values.size() * 4) + "}";
            comma(accessors) += R"({"bufferView":)" + std::to_string(count) + R"(,"componentType":5126,"count":)" +
                                std::to_string(values.size() / width) + R"(,"type":")" + type + "\"}";
            data.append(reinterpret_cast<const char*>(values.data()), values.size() * 4);
            return std::to_string(count++);
        };
        count = 0;
        for (const Square& s : squares) {
            const Engine::Vec3 n = Normal(Cross(s.right, s.up));
            std::vector<float> places, normals;
            const std::vector<float> lit{0, 1, 1, 0, 1, 1, 0, 1, 0, 0, 1, 0};    // files begin above
            const Engine::Vec3 a = s.corner, b = a + s.right, c = b + s.up, d = a + s.up;
            for (const Engine::Vec3 p : {a, c, b, a, d, c}) {    // files are the mirror image
                places.insert(places.end(), {p.x, p.y, -p.z});
                normals.insert(normals.end(), {n.x, n.y, -n.z});
            }
            const std::string at = numbers(places, "VEC3", 3), facing = numbers(normals, "VEC3", 3),
                              light = numbers(lit, "VEC2", 2);
            const std::uint32_t order[] = {0, 1, 2, 3, 4, 5};
            comma(views) += R"({"buffer":0,"byteOffset":)" + std::to_string(data.size()) + R"(,"byteLength":24})";
            comma(accessors) += R"({"bufferView":)" + std::to_string(count) + R"(,"componentType":5125,"count":6,"type":"SCALAR"})";
            data.append(reinterpret_cast<const char*>(order), sizeof order);
            comma(primitives) += R"({"attributes":{"POSITION":)" + at + R"(,"NORMAL":)" + facing + R"(,"TEXCOORD_0":)" + light + R"(,"TEXCOORD_1":)" + light + R"(},"indices":)" +
                                 std::to_string(count++) + R"(,"material":)" + std::to_string(&s - squares.data()) + "}";
            const auto text = [](float v) { return std::to_string(v); };
            comma(materials) += R"({"name":"plain","pbrMetallicRoughness":{"metallicFactor":0,"roughnessFactor":1,"baseColorFactor":[)" +
                                text(s.colour.r) + "," + text(s.colour.g) + "," + text(s.colour.b) + ",1]";
            if (!s.picture.empty()) {
                const std::string number = std::to_string(std::ranges::count(textures, '{'));
                materials += R"(,"baseColorTexture":{"index":)" + number + "}";
                comma(textures) += R"({"source":)" + number + "}";
            }
            materials += "}}";
        }
        for (const Square& s : squares) {
            if (s.picture.empty()) continue;
            comma(views) += R"({"buffer":0,"byteOffset":)" + std::to_string(data.size()) + R"(,"byteLength":)" +
                            std::to_string(s.picture.size()) + "}";
            comma(images) += R"({"bufferView":)" + std::to_string(count++) + "}";
            data += s.picture;
        }
        data.resize((data.size() + 3) / 4 * 4);
        std::string json = R"({"buffers":[{"byteLength":)" + std::to_string(data.size()) + R"(}],"bufferViews":[)" + views +
                           R"(],"accessors":[)" + accessors + R"(],"images":[)" + images + R"(],"textures":[)" + textures + R"(],"materials":[)" + materials + R"(],"meshes":[{"primitives":[)" +
                           primitives + R"(]}],"nodes":[)" + nodes + "]}";
        json.resize((json.size() + 3) / 4 * 4, ' ');
        std::ofstream file(folder / (name + ".glb"), std::ios::binary);
        const auto word = [&](std::size_t value) { file.write(reinterpret_cast<const char*>(&value), 4); };
        file << "glTF", word(2), word(28 + json.size() + data.size());
        word(json.size()), file << "JSON" << json;
        word(data.size()), file.write("BIN\0", 4), file << data;
    }

    std::string nodes;
    int count = 0;
};

/// These need a display, if only one that nobody sees.
#define OPEN(theatre)                                                                                                  \
    if (!theatre.Opens()) GTEST_SKIP() << "there is no display"
