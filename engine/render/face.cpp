#include "engine/render/face.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace Engine::Render {

namespace {

constexpr float Visible = 0.002f;    // weights below that change nothing

/// Corners that lie in one place but differ in colour share a normal.
std::vector<std::uint32_t> Welded(const std::vector<Corner>& corners)
{
    const auto key = [](Vec3 p) { return std::array{p.x, p.y, p.z}; };
    std::map<std::array<float, 3>, std::uint32_t> places;
    std::vector<std::uint32_t> numbers;
    for (const Corner& c : corners) numbers.push_back(places.emplace(key(c.position), places.size()).first->second);
    return numbers;
}

Vec3 NormalOf(const Corner& c) { return Vec3{float(c.normal[0]), float(c.normal[1]), float(c.normal[2])} / 127; }

}

Face::Face(PieceMesh& mesh)
{
    std::vector<std::uint8_t> moves(mesh.corners.size());
    for (const ModelFile::Shape& shape : mesh.shapes)
        for (const std::uint32_t corner : shape.corners) moves[corner] = 1;
    std::vector<std::uint32_t> numbers(mesh.corners.size());
    std::vector<Corner> sorted;
    std::vector<Bones> joints;
    for (const int moving : {1, 0})
        for (std::size_t i = 0; i < numbers.size(); i++)
            if (moves[i] == moving) {
                numbers[i] = std::uint32_t(sorted.size());
                sorted.push_back(mesh.corners[i]);
                if (!mesh.joints.empty()) joints.push_back(mesh.joints[i]);
            }
    mesh.corners = std::move(sorted), mesh.joints = std::move(joints);
    for (std::uint32_t& index : mesh.indices) index = numbers[index];
    for (ModelFile::Shape& shape : mesh.shapes)
        for (std::uint32_t& corner : shape.corners) corner = numbers[corner];

    const auto moving = std::count(moves.begin(), moves.end(), 1);
    calm.assign(mesh.corners.begin(), mesh.corners.begin() + moving);
    const std::vector<std::uint32_t> places = Welded(mesh.corners);
    for (const ModelFile::Shape& shape : mesh.shapes) shapes.push_back(ShiftsOf(mesh, shape, places));
    shown.resize(shapes.size());
}

std::vector<Face::Shift> Face::ShiftsOf(const PieceMesh& mesh, const ModelFile::Shape& shape,
                                        const std::vector<std::uint32_t>& places)
{
    std::vector<Vec3> moved(mesh.corners.size());
    for (std::size_t i = 0; i < shape.corners.size(); i++) moved[shape.corners[i]] = shape.offsets[i];
    std::vector<Vec3> before(mesh.corners.size()), after(mesh.corners.size());
    for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
        const std::uint32_t* t = &mesh.indices[i];
        const auto facing = [&](bool shaped) {
            const auto at = [&](int k) { return mesh.corners[t[k]].position + (shaped ? moved[t[k]] : Vec3{}); };
            return Cross(at(1) - at(0), at(2) - at(0));
        };
        if (moved[t[0]] == Vec3{} && moved[t[1]] == Vec3{} && moved[t[2]] == Vec3{}) continue;
        const Vec3 a = facing(false), b = facing(true);
        for (int k = 0; k < 3; k++) before[places[t[k]]] += a, after[places[t[k]]] += b;
    }
    std::vector<Shift> shifts;
    for (std::size_t i = 0; i < shape.corners.size(); i++) {
        const std::uint32_t corner = shape.corners[i], place = places[corner];
        shifts.push_back({corner, shape.offsets[i], Normal(after[place]) - Normal(before[place])});
    }
    return shifts;
}

std::span<const Corner> Face::Shape(std::span<const float> weights)
{
    const std::size_t count = std::min(weights.size(), shapes.size());
    bool changed = false;
    for (std::size_t s = 0; s < count; s++) changed |= std::fabs(weights[s] - shown[s]) > Visible;
    if (!changed) return {};
    shaped = calm;
    normals.resize(calm.size());
    for (std::size_t i = 0; i < calm.size(); i++) normals[i] = NormalOf(calm[i]);
    for (std::size_t s = 0; s < count; s++) {
        shown[s] = weights[s];
        if (std::fabs(weights[s]) > Visible)
            for (const Shift& shift : shapes[s]) {
                shaped[shift.corner].position += shift.offset * weights[s];
                normals[shift.corner] += shift.turn * weights[s];
            }
    }
    for (std::size_t i = 0; i < shaped.size(); i++) {
        const Vec3 n = Normal(normals[i]) * 127;
        shaped[i].normal = {std::int8_t(n.x), std::int8_t(n.y), std::int8_t(n.z), calm[i].normal[3]};
    }
    return shaped;
}

}
