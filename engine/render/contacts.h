#pragma once

#include "engine/render/gpu.h"

namespace Engine::Render {

/// Soft spots below feet and bodies: without them people float where the sun doesn't reach.
class Contacts {
public:
    Contacts(Gpu& gpu, F::Material& material, F::Scene& scene);
    ~Contacts();

    void Add(Vec3 at, float radius, float strength) { Add(at, Right * radius, Forward * radius, strength, true); }
    void Add(Vec3 at, Vec3 right, Vec3 ahead, float strength, bool warm = false);    // as far as these reach
    void Show();    // those added since the last picture

private:
    struct Corner {
        Vec3 position;
        Vec2 uv;
        std::array<std::uint8_t, 4> colour;
    };
    static constexpr std::size_t Most = 96;

    Gpu& gpu;
    F::Scene& scene;
    utils::Entity entity;
    F::VertexBuffer* corners;
    F::IndexBuffer* order;
    std::vector<Corner> spots;
    std::size_t shown = 0;
};

}
