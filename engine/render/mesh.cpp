#include "engine/render/mesh.h"

#include "engine/render/model_file.h"

#include <stdexcept>
#include <utility>

namespace Engine::Render {

void Mesh::Update(std::optional<Box> size)
{
    const auto fits = [&](const auto& list) { return list.empty() || list.size() == positions.size(); };
    if (!readable || !fits(normals) || !fits(uv) || !fits(uv2) || !fits(colours))
        throw std::logic_error("the lists of the mesh " + name + " don't fit together");
    const bool remade = corners != positions.size() || made != parts;
    if (remade) {
        for (const auto& part : parts)
            for (const std::uint32_t corner : part)
                if (corner >= positions.size() || part.size() % 3)
                    throw std::logic_error("the mesh " + name + " has triangles without corners");
        made = parts, corners = positions.size();
        indices.clear();
        for (const auto& part : parts) indices.push_back(part.size());
        makes++;
    }
    changes++;
    if (size) return void(bounds = *size);
    if (positions.empty()) return void(bounds = {});
    Vec3 low = positions[0], high = low;
    for (const Vec3 p : positions) low = Least(low, p), high = Most(high, p);
    bounds = Between(low, high);
}

void Mesh::ComputeNormals()
{
    normals.assign(positions.size(), {});
    for (const auto& part : parts)
        for (std::size_t i = 0; i + 2 < part.size(); i += 3) {
            const Vec3 a = positions[part[i]];    // larger triangles weigh more
            const Vec3 facing = Cross(positions[part[i + 1]] - a, positions[part[i + 2]] - a);
            for (std::size_t k = 0; k < 3; k++) normals[part[i + k]] += facing;
        }
    for (Vec3& normal : normals) {
        const float length = Length(normal);    // of small triangles it is tiny, and has a direction all the same
        normal = length > 0 ? normal / length : Vec3{};
    }
}

void Mesh::Release()
{
    readable = false;
    const auto let = [](auto& list) { std::exchange(list, {}).clear(); };
    let(positions), let(normals), let(uv), let(uv2), let(colours), let(parts), let(made);
}

namespace {

/// A grid of corners that a function places; neighbours share them.
template<class At> void AddSheet(Mesh& mesh, int columns, int rows, const At& at)
{
    const auto first = std::uint32_t(mesh.positions.size()), wide = std::uint32_t(columns) + 1;
    for (int row = 0; row <= rows; row++)
        for (int column = 0; column <= columns; column++) {
            const Vec2 share{float(column) / float(columns), float(row) / float(rows)};
            const auto [position, normal] = at(share);
            mesh.positions.push_back(position), mesh.normals.push_back(normal), mesh.uv.push_back(share);
        }
    const auto add = [&](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
        const Vec3 from = mesh.positions[a];
        if (Length(Cross(mesh.positions[b] - from, mesh.positions[c] - from)) >
            1e-6f)    // at poles half of them are none
            mesh.parts[0].insert(mesh.parts[0].end(), {a, b, c});
    };
    for (std::uint32_t row = 0; row < std::uint32_t(rows); row++)
        for (std::uint32_t column = 0; column < std::uint32_t(columns); column++) {
            const std::uint32_t a = first + row * wide + column, b = a + wide;
            add(a, b, a + 1), add(a + 1, b, b + 1);
        }
}

using Spot = std::pair<Vec3, Vec3>;    // its place and where it faces

MeshRef Begin(const char* name)
{
    auto mesh = std::make_shared<Mesh>();
    mesh->name = name;
    mesh->parts.resize(1);
    return mesh;
}

constexpr int Around = 24;    // sides of what is round

Vec3 OnCircle(float share)
{
    const float angle = share * 2 * 3.14159265f;
    return {std::cos(angle), 0, std::sin(angle)};
}

}

MeshRef MakeBox()
{
    const MeshRef mesh = Begin("Box");
    for (const Vec3 n : {Right, -Right, Up, -Up, Forward, -Forward}) {
        const Vec3 up = n.y == 0 ? Up : Forward, side = Cross(n, up);
        AddSheet(*mesh, 1, 1, [&](Vec2 at) { return Spot{n * 0.5f + side * (at.x - 0.5f) + up * (at.y - 0.5f), n}; });
    }
    mesh->Update();
    return mesh;
}

MeshRef MakeCylinder()
{
    const MeshRef mesh = Begin("Cylinder");
    AddSheet(*mesh, Around, 1, [](Vec2 at) {
        const Vec3 out = OnCircle(at.x);
        return Spot{out * 0.5f + Up * (at.y * 2 - 1), out};
    });
    for (const float side : {1.f, -1.f})
        AddSheet(*mesh, Around, 1, [side](Vec2 at) {
            return Spot{OnCircle(at.x) * (0.5f * (side > 0 ? 1 - at.y : at.y)) + Up * side, Up * side};
        });
    mesh->Update();
    return mesh;
}

MeshRef MakeSphere()
{
    const MeshRef mesh = Begin("Sphere");
    AddSheet(*mesh, Around, Around / 2, [](Vec2 at) {
        const float rise = (at.y - 0.5f) * 3.14159265f;
        const Vec3 out = OnCircle(at.x) * std::cos(rise) + Up * std::sin(rise);
        return Spot{out * 0.5f, out};
    });
    mesh->Update();
    return mesh;
}

static Colour Shown(Colour linear)
{
    const auto shown = [](float part) { return std::pow(std::max(part, 0.f), 1 / 2.2f); };
    return {shown(linear.r), shown(linear.g), shown(linear.b), linear.a};
}

MeshRef ReadMesh(const std::string& model, std::string_view node)
{
    return ReadMesh(*Shelf<ModelFile>::Read(model), node);
}

MeshRef ReadMesh(const ModelFile& file, std::string_view node)
{
    const int found = file.Find(node);
    if (found < 0 || file.nodes[std::size_t(found)].mesh < 0) return {};
    const ModelFile::Mesh& from = file.meshes[std::size_t(file.nodes[std::size_t(found)].mesh)];
    auto mesh = std::make_shared<Mesh>();
    mesh->name = from.name;
    const auto append = [&](auto& list, const auto& more,
                            std::size_t count) {    // what one part lacks the others may have
        if (more.empty() && list.empty()) return;
        list.resize(mesh->positions.size());
        list.insert(list.end(), more.begin(), more.end());
        list.resize(mesh->positions.size() + count);
    };
    for (const ModelFile::Part& part : from.parts) {
        const auto first = std::uint32_t(mesh->positions.size());
        std::vector<std::array<std::uint8_t, 4>> colours;
        for (const Colour& c : part.colours) colours.push_back(Shown(c).Bytes());
        append(mesh->colours, colours, part.positions.size());
        append(mesh->normals, part.normals, part.positions.size());
        append(mesh->uv, part.uv, part.positions.size());
        append(mesh->uv2, part.lightUv, part.positions.size());
        mesh->positions.insert(mesh->positions.end(), part.positions.begin(), part.positions.end());
        auto& triangles = mesh->parts.emplace_back(part.indices);
        for (std::uint32_t& corner : triangles) corner += first;
    }
    mesh->Update();
    return mesh;
}

}
