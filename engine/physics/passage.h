#pragma once

#include "engine/physics/cores.h"

namespace Engine::Physics {

/// A travelling bounding box against resting ones. Rays and resting volumes are special cases.
struct Passage {
    V3 high, low, inverse;
    const float& limit;    // shrinks with every nearer hit, so that farther boxes stay closed

    Passage(const V3& from, const V3& move, const V3& extent, const float& limit)
        : high(from + extent), low(from - extent), limit(limit)
    {
        for (int i = 0; i < 3; i++) inverse[i] = std::fabs(move[i]) > 1e-12f ? 1 / move[i] : 1e12f;
    }
    bool Meets(const V3& lo, const V3& hi) const
    {
        float a = 0, b = limit;
        for (int i = 0; i < 3; i++) {
            const float t0 = (lo[i] - high[i]) * inverse[i], t1 = (hi[i] - low[i]) * inverse[i];
            a = std::max(a, std::min(t0, t1)), b = std::min(b, std::max(t0, t1));
        }
        return a <= b;
    }
};

}
