#include "game/town/services/dispenser_hose.h"

#include "engine/maths/ground.h"

namespace KelboGame::Town {

using namespace Engine;

namespace {

constexpr std::size_t Rings = 48, Sides = 8;
constexpr float Radius = 0.014f;    // metres
constexpr float Hangs = 0.85f;      // metres along the ground until it lies there, for each metre of height
constexpr int Rounds = 16;          // in which corners of the way become bends
constexpr Colour Rubber{0.045f, 0.055f, 0.05f, 1};

}

DispenserHose::DispenserHose(Object& parent) : mesh(std::make_shared<Render::Mesh>()), line(Rings)
{
    mesh->name = "Refuelling rubber hose";
    mesh->positions.resize(Rings * Sides);
    mesh->normals.resize(Rings * Sides);
    auto& triangles = mesh->parts.emplace_back();
    for (std::uint32_t ring = 0; ring + 1 < Rings; ring++)
        for (std::uint32_t k = 0; k < Sides; k++) {
            const std::uint32_t b = ring * Sides + k, c = ring * Sides + (k + 1) % Sides;
            for (const std::uint32_t corner :
                 {b, c, b + std::uint32_t(Sides), c, c + std::uint32_t(Sides), b + std::uint32_t(Sides)})
                triangles.push_back(corner);
        }
    object = parent.world.Create("Dispenser hose", &parent);
    object->SetPlace({});
    auto& model = object->Add<Render::MadeModel>();
    model.mesh = mesh;
    model.values.Set("_BaseColor", Rubber);
    model.values.Set("_Smoothness", 0.18f);
}

void DispenserHose::Remove()
{
    if (object) Destroy(object);
}

void DispenserHose::Lay(Vec3 pump, std::span<const Vec3> way, Vec3 nozzle, float ground)
{
    corners.assign(1, Flat(pump));
    for (const Vec3 point : way) corners.push_back(Flat(point));
    corners.push_back(Flat(nozzle));
    float length = 0;
    for (std::size_t i = 1; i < corners.size(); i++) length += Distance(corners[i - 1], corners[i]);

    std::size_t next = 1;
    float before = 0;    // up to that corner's predecessor
    for (std::size_t ring = 0; ring < Rings; ring++) {
        const float at = length * float(ring) / float(Rings - 1);
        while (next + 1 < corners.size() && before + Distance(corners[next - 1], corners[next]) < at)
            before += Distance(corners[next - 1], corners[next]), next++;
        const float step = std::max(Distance(corners[next - 1], corners[next]), 0.001f);
        line[ring] = Lerp(corners[next - 1], corners[next], (at - before) / step);
    }
    for (int round = 0; round < Rounds; round++)
        for (std::size_t i = 1; i + 1 < Rings; i++) line[i] = (line[i - 1] + line[i] * 2 + line[i + 1]) / 4;

    const float low = ground + Radius;
    const auto falls = [low](float height, float away) {
        const float left = Hold01(1 - away / std::max((height - low) * Hangs, 0.01f));
        return (height - low) * left * left;
    };
    for (std::size_t ring = 0; ring < Rings; ring++) {
        const float at = length * float(ring) / float(Rings - 1);
        line[ring].y = low + std::max(falls(pump.y, at), falls(nozzle.y, length - at));
    }
    Wrap();
}

void DispenserHose::Wrap()
{
    for (std::size_t ring = 0; ring < Rings; ring++) {
        const Vec3 along = Normal(line[std::min(ring + 1, Rings - 1)] - line[ring > 0 ? ring - 1 : 0]);
        const Vec3 side = Normal(Cross(along, std::fabs(along.y) > 0.95f ? Right : Up)), other = Cross(along, side);
        for (std::size_t k = 0; k < Sides; k++) {
            const float angle = 360.f * float(k) / float(Sides) / DegreesPerRadian;
            const Vec3 out = side * std::cos(angle) + other * std::sin(angle);
            mesh->normals[ring * Sides + k] = out;
            mesh->positions[ring * Sides + k] = line[ring] + out * Radius;
        }
    }
    mesh->Update();
}

}
