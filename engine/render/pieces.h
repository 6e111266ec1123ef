#pragma once

#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/render/model_file.h"
#include "engine/render/rooms.h"

namespace Engine::Render {

/// What a corner brings along. Many materials share one draw this way.
struct Corner {
    Vec3 position;
    std::array<std::int8_t, 4>
        normal;    // the fourth: light that goes through, as in skin; glow after dark; half: panes
    Vec2 uv;
    std::array<std::uint8_t, 4> colour;     // square roots: no steps in the dark; then how thin it is
    std::array<std::uint8_t, 4> surface;    // the picture's layer, roughness, metal, glow or opacity / 2
    std::array<std::uint16_t, 2> light;     // where it lies in the map of its light
};

/// Which joints of a skin a corner follows, and how much.
struct Bones {
    std::array<std::uint8_t, 4> joints{}, weights{};
};

/// A picture's place on the GPU: one of several layers of a texture.
struct Layer {
    int texture = 0, layer = 0;
    std::shared_ptr<const char> users;    // none: it stays there without any
    bool operator==(const Layer& other) const { return texture == other.texture && layer == other.layer; }
};

/// What keeps the pieces of a model apart: each is one draw.
struct Piece {
    enum class Look : std::uint8_t { Solid, TwoSided, Masked, Clear };
    Look look = Look::Solid;
    bool mapped = false;    // it has a place in the map of its model's light
    int texture = 0;
    int room = Rooms::Between;           // what Rooms::Find gives; without a building: Between
    bool shell = false;                  // the outside once more, a storey in one piece: for those around the building
    int block = 0;                       // of the outside of a building, which is hidden part by part
    int node = -1;                       // of a large model without rooms
    int slot = Overrides::Everywhere;    // of a material with values of its own
    int level = 0;                       // of a person: "Body_LOD2"
    float from = 0, to = 0;              // metres on which a node gives way to its plain twin; 0: no limit
    bool vanishes = false;               // too small to be missed from there on: it has no plain twin
    std::string ruler;                   // the node to whose box both measure
    bool operator==(const Piece&) const = default;
};

struct PieceMesh {
    Piece piece;
    std::vector<Corner> corners;
    std::vector<Bones> joints;    // empty without a skin
    std::vector<std::uint32_t> indices;
    struct Coarser {
        float from;    // metres: nobody sees a difference from there on
        std::vector<std::uint32_t> indices;
    };
    std::vector<Coarser> coarser;            // each with fewer triangles than the one before
    std::vector<ModelFile::Shape> shapes;    // by their numbers in `ShapeNames`
    Box bounds;                              // where the model stands at its origin
};

/// How a model is to be cut and folded.
struct Cutting {
    std::string part;                   // a node with all below it, its origin at the model's; empty: everything
    std::vector<Layer> layers;          // of each image of the file
    const Rooms* rooms = nullptr;       // of the building that the model belongs to
    bool inOpenings = false;            // each piece belongs to one
    Affine place;                       // of the model among the rooms
    bool apart = false;                 // large: its nodes are hidden one by one
    std::vector<NodeChange> changes;    // nobody else writes to their meshes
    bool atOnce = false;                // without coarser shapes, which take long to find
    std::vector<bool> ownValues;        // of each material: it becomes a piece of its own, without its paint
};
std::vector<PieceMesh> Cut(const ModelFile& file, const Cutting& how);

std::vector<std::string> ShapeNames(const ModelFile& file);    // of all its meshes, each once

/// A lamp that the file lists, where it hangs in the model.
struct FileLamp {
    Vec3 at;
    float reach;
    float cool = 0;    // 0 as bulbs at home, 1 white
};
std::vector<FileLamp> Lamps(const ModelFile& file, std::string_view part);

}
