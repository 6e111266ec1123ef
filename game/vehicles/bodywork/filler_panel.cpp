#include "game/vehicles/bodywork/filler_panel.h"

namespace KelboGame::Vehicles {

using Engine::Vec2;
using Engine::Vec3;

namespace {

constexpr int Quarter = 9, Around = 4 * Quarter;    // corners of its outline

std::vector<Vec2> Outline(Vec2 size, float radius)
{
    radius = std::min(radius, std::min(size.x, size.y) / 2);
    const Vec2 inner{size.x / 2 - radius, size.y / 2 - radius};
    const Vec2 centres[] = {inner, {-inner.x, inner.y}, {-inner.x, -inner.y}, {inner.x, -inner.y}};
    std::vector<Vec2> outline;
    for (int corner = 0; corner < 4; corner++)
        for (int step = 0; step < Quarter; step++) {
            const float angle = (90 * float(corner) + 90 * float(step) / (Quarter - 1)) / Engine::DegreesPerRadian;
            outline.push_back(centres[corner] + Vec2{std::cos(angle), std::sin(angle)} * radius);
        }
    return outline;
}

float Height(const FillerPanel& panel, Vec2 at)
{
    const int side = Engine::Whole(std::sqrt(float(panel.shape.size())));
    if (side < 2) return 0;
    const float u = Engine::Hold01(at.x / panel.over.x + 0.5f) * float(side - 1);
    const float v = Engine::Hold01(at.y / panel.over.y + 0.5f) * float(side - 1);
    const int i = std::min(int(u), side - 2), j = std::min(int(v), side - 2);
    const auto value = [&](int x, int y) { return panel.shape[std::size_t(x + side * y)]; };
    const auto along = [&](int y) { return Engine::Lerp(value(i, y), value(i + 1, y), u - float(i)); };
    return Engine::Lerp(along(j), along(j + 1), v - float(j));
}

}

Engine::Render::MeshRef MakePanel(const FillerPanel& panel)
{
    const float front = panel.depth / 2, bevel = std::min(panel.depth / 4, 0.002f);
    const float edge = 1 - 2 * bevel / std::min(panel.size.x, panel.size.y);
    const struct {
        float scale, z;
    } rings[] = {{0.2f, front},      {0.4f, front},  {0.6f, front},  {0.8f, front},  {edge, front},  {1, front - bevel},
                 {1, bevel - front}, {edge, -front}, {0.8f, -front}, {0.6f, -front}, {0.4f, -front}, {0.2f, -front}};

    auto mesh = std::make_shared<Engine::Render::Mesh>();
    mesh->name = "Bevelled filler panel";
    const auto add = [&](Vec2 at, float z) { mesh->positions.push_back({at.x, at.y, z + Height(panel, at)}); };
    const std::vector<Vec2> outline = Outline(panel.size, panel.radius);
    for (const auto& ring : rings)
        for (const Vec2 point : outline) add(point * ring.scale, ring.z);
    const auto ahead = std::uint32_t(mesh->positions.size()), behind = ahead + 1;
    add({}, front), add({}, -front);

    auto& triangles = mesh->parts.emplace_back();
    const auto face = [&](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
        triangles.insert(triangles.end(), {a, b, c});
    };
    const std::uint32_t last = (std::uint32_t(std::size(rings)) - 1) * Around;
    for (std::uint32_t i = 0; i < Around; i++) {
        const std::uint32_t next = (i + 1) % Around;
        face(ahead, i, next), face(behind, last + next, last + i);
        for (std::uint32_t ring = 0; ring < last; ring += Around) {
            face(ring + i, ring + Around + i, ring + next);
            face(ring + next, ring + Around + i, ring + Around + next);
        }
    }
    mesh->ComputeNormals();
    mesh->Update();
    return mesh;
}

}
