#pragma once

#include "engine/data/record.h"
#include "engine/maths/bounds.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Engine::Render {

struct ModelFile;

/// A mesh that code makes or bends. A triangle (a, b, c) faces the side of (b - a) x (c - a). Components share meshes:
///     mesh->positions[4].y -= 0.1f;
///     mesh->ComputeNormals();
///     mesh->Update();    // from here on everybody who shows it shows it so
/// `*mesh` can be copied, for who wants one of his own.
class Mesh {
public:
    std::string name;

    // Each list is empty or has an entry for every corner.
    std::vector<Vec3> positions, normals;
    std::vector<Vec2> uv, uv2;
    std::vector<std::array<std::uint8_t, 4>> colours;    // display values

    std::vector<std::vector<std::uint32_t>> parts;    // triangles; each part wears a material of its own

    /// Takes over what the lists say. Without bounds it measures them. Throws when the lists don't fit together.
    void Update(std::optional<Box> bounds = {});

    /// Corners that the triangles share are smoothed, those that only lie in one place are not: boxes stay flat.
    void ComputeNormals();

    /// Its lists go, and its last picture stays. What is below goes on to answer.
    void Release();
    bool IsReadable() const { return readable; }

    const Box& Bounds() const { return bounds; }
    std::size_t Corners() const { return corners; }
    std::size_t Parts() const { return indices.size(); }
    std::size_t Indices(std::size_t part) const { return indices.at(part); }

    std::uint32_t Changes() const { return changes; }    // counts the updates
    std::uint32_t Makes() const { return makes; }    // counts those that changed its corners' number or its triangles

private:
    Box bounds;
    std::size_t corners = 0;
    std::vector<std::size_t> indices;
    std::vector<std::vector<std::uint32_t>> made;    // the triangles as they were last taken over
    std::uint32_t changes = 0, makes = 0;
    bool readable = true;
};
using MeshRef = std::shared_ptr<Mesh>;

// Plain solids around their origin, for whoever scales and paints them.
MeshRef MakeBox();         // 1 x 1 x 1
MeshRef MakeCylinder();    // 1 wide, 2 high
MeshRef MakeSphere();      // 1 wide

/// What code or a scene has changed of a model's node, and of all below it.
struct NodeChange {
    std::string node;
    bool hidden = false;
    Quat turned;     // about its own origin
    MeshRef bent;    // its corners moved: what ReadMesh gives

    FIELDS(NodeChange, node, hidden, turned, bent)
};

/// The mesh of one node of a model, in its own axes, with the corners and triangles of the file in their order. It reads
/// the file, so a worker may do it. None when there is no such node; BadData when there is no such file.
MeshRef ReadMesh(const std::string& model, std::string_view node);
MeshRef ReadMesh(const ModelFile& file, std::string_view node);    // of one that is no outline

}

/// Components list their meshes as fields, so that copies share them.
template<> struct Engine::Format<Engine::Render::Mesh> {
    static void Read(Reading& reading, const Json& json, Render::Mesh&, const Where& where)
    {
        reading.Fail(json, where, "only code makes meshes");
    }
};
