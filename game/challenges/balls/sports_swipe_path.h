#pragma once

#include "engine/maths/plane.h"

#include <array>
#include <cmath>
#include <optional>
#include <span>

namespace KelboGame::Challenges {

/// How he wants the ball to go.
struct Shot {
    float aim = 0;      // -1 to 1, to the right
    float power = 0;    // 0 to 1
    float curve = 0;    // -1 to 1: how far it swerves, to the right
};

/// The shot that a swipe asks for, however far it has come. The way is in heights of the screen; none: it leads downwards.
std::optional<Shot> ShotOf(Engine::Vec2 way, float curve);

/// The way of a finger over the screen, y up. Of a long one the beginning, the whole shape and the end remain.
class SportsSwipePath {
public:
    static constexpr std::size_t Capacity = 64;
    struct Point {
        Engine::Vec2 at;    // pixels
        double time = 0;    // unscaled
    };

    void Clear() { count = 0; }
    void Add(Engine::Vec2 at, float minDistance, double time);
    std::span<const Point> Points() const { return {points.data(), count}; }

    /// -1 to 1: how far it bows to the right of the straight line, on a screen that is so high.
    float Curve(float screenHeight) const;

private:
    std::array<Point, Capacity> points;
    std::size_t count = 0;
};

}
