#pragma once

#include "engine/render/camera.h"

#include <algorithm>
#include <span>
#include <utility>

/// The share of the picture that somebody fills. Balls stand for his flesh: their middles and radii.
inline float Filled(const Engine::Render::Camera& camera, std::span<const std::pair<Engine::Vec3, float>> body)
{
    using namespace Engine;
    constexpr int Wide = 32, High = 18;    // rays
    const Vec3 eye = camera.object.Position();
    int filled = 0;
    for (int i = 0; i < Wide * High; i++) {
        const Vec3 seen{(float(i % Wide) + 0.5f) / Wide, (float(i / Wide) + 0.5f) / High, 1};
        const Vec3 ray = Normal(camera.FromView(seen) - eye);
        filled += std::ranges::any_of(body, [&](const auto& ball) {
            const Vec3 way = ball.first - eye;
            const float along = Dot(way, ray);
            return along > 0 && Dot(way, way) - along * along < ball.second * ball.second;
        });
    }
    return float(filled) / (Wide * High);
}
