#pragma once

#include "engine/data/asset.h"
#include "engine/maths/bounds.h"
#include "engine/maths/colour.h"

#include <array>
#include <map>

namespace Engine::Render {

/// What a .glb file holds, as plain data. Files are right-handed; everything here is in the game's own axes, and
/// textures start at the bottom left, so nobody else converts anything.
struct ModelFile {
    struct Image {
        std::string path;     // "models/house/textures/wood.png" for a picture of its own, else empty
        std::string bytes;    // a PNG or JPEG inside the model
        std::string name;     // no other picture has it
        bool smooth = true, repeats = true;
        std::string Read() const;    // the PNG or JPEG, wherever it lies
    };

    enum class Blending : std::uint8_t { Opaque, Masked, Blended };

    struct Material {
        std::string name;
        Colour colour;
        float metal = 1, roughness = 1;
        float coat = 0, coatRoughness = 0;    // a clear lacquer on top
        float glow = 0;                       // light given off, as a multiple of the surface's colour
        int colourImage = -1;
        int surfaceImage = -1;    // roughness in green, metal in blue
        Blending blending = Blending::Opaque;
        bool twoSided = false;
    };

    /// A blend shape names only the corners that it moves.
    struct Shape {
        std::vector<std::uint32_t> corners;
        std::vector<Vec3> offsets;
    };

    /// The piece of a mesh that wears one material. Lists are empty where the file has no such values.
    struct Part {
        int material = -1;
        std::vector<Vec3> positions, normals;
        std::vector<Vec2> uv;
        std::vector<Vec2> lightUv;      // in the map of its light
        std::vector<Colour> colours;    // linear
        std::vector<std::array<std::uint8_t, 4>> joints;
        std::vector<std::array<float, 4>> weights;
        std::vector<Shape> shapes;    // in the order of Mesh::shapes
        std::vector<std::uint32_t> indices;
    };

    struct Mesh {
        std::string name;
        std::vector<Part> parts;
        std::vector<std::string> shapes;    // "Smile"
        Box size;
        std::size_t corners = 0, partCount = 0, indices = 0;    // of all parts; an outline still knows them
    };

    struct Node {
        std::string name;
        int parent = -1, mesh = -1, skin = -1;
        Place place;    // in its parent
        Vec3 scale = One;
        std::map<std::string, double> numbers;    // what the exporters attach: "reach" of a lamp
        std::map<std::string, std::string> words;
    };

    struct Skin {
        std::vector<int> joints;    // nodes
    };

    /// What a clip does to one node. Turns stand in `turns`; moves and stretches in `moves`.
    struct Track {
        enum class Kind : std::uint8_t { Move, Turn, Stretch };
        int node = -1;
        Kind kind = Kind::Turn;
        bool steps = false;
        std::vector<float> times;    // ascending, never empty
        std::vector<Vec3> moves;
        std::vector<Quat> turns;
    };

    struct Clip {
        std::string name;
        float length = 0;
        std::vector<Track> tracks;
        std::map<std::string, double> numbers;    // "speed"; truths are 1
    };

    std::vector<Node> nodes;    // parents may come after their children
    std::vector<Mesh> meshes;
    std::vector<Material> materials;
    std::vector<Image> images;
    std::vector<Skin> skins;
    std::vector<Clip> clips;

    /// All but the corners, which nobody needs any more once they are on the GPU.
    ModelFile Outline() const;
    bool outline = false;    // this is one

    int Find(std::string_view node) const;    // -1 when there is none
    Affine ToModel(int node) const;           // through all its parents
};

}

/// Load<Render::ModelFile>("models/people/dadi") reads a file once and keeps it while somebody holds it. A damaged one
/// is an error in the log and reads as none.
template<> struct Engine::AssetFile<Engine::Render::ModelFile> {
    static constexpr const char* Ending = ".glb";
    static Render::ModelFile Read(const std::string& bytes, const std::string& path);
};
