#pragma once

#include "engine/core/component.h"

namespace Engine::Render {

/// How the finished picture is tinted.
struct Finish {
    float exposure = 0;                    // stops
    float contrast = 0, saturation = 0;    // 10: a tenth more
    float warmth = 0;                      // up to 100, white turns amber
    float vignette = 0;                    // 0 to 1: how dark the corners are
    float clear = 1;                       // times as far as usual one sees through the haze
    bool operator==(const Finish&) const = default;
};

/// Sets some values of it, for all cameras or for those in a box around its object. Of several that set the same value
/// the one with the highest priority holds.
class Grading final : public Component {
public:
    struct Part {
        float value = 0;
        bool set = false;

        Part() = default;
        Part(float value) : value(value), set(true) {}
        FIELDS(Part, value, set)
    };

    float priority = 0;
    bool everywhere = true;
    Vec3 half;    // size of the box otherwise
    Part exposure, contrast, saturation, warmth, vignette;

    static Finish At(World& world, Vec3 eye);

    FIELDS(Grading, priority, everywhere, half, exposure, contrast, saturation, warmth, vignette)
};

}
