#pragma once

#include "engine/maths/bounds.h"
#include "engine/maths/scalar.h"

#include <array>
#include <cstdint>
#include <span>
#include <utility>
#include <vector>

namespace Engine::Render {

struct ModelFile;

/// An elbow or a knee. Between the limb's two bones its skin would take the short way, and a bent elbow have two points
/// instead of one. So the corners around it follow a joint of our own, which turns half as far as the limb is bent.
struct Hinge {
    std::uint8_t above, below;    // joints of the skin
    Vec3 at, before, after;       // places in the file: its own, and those of the limb's other two joints
};
std::vector<Hinge> Hinges(const ModelFile& file);

/// Hangs a corner between the two bones on the joint between them; these follow after the skin's own `joints`. Skirts,
/// which are far from a knee, stay as they are.
template<class Weight> void Round(std::span<const Hinge> hinges, std::size_t joints, Vec3 corner,
                                  std::array<std::uint8_t, 4>& on, std::array<Weight, 4>& weights)
{
    constexpr float Near = 0.28f, Far = 0.4f;    // of the upper limb's length
    for (std::size_t h = 0; h < hinges.size(); h++) {
        const Hinge& hinge = hinges[h];
        const float away = Distance(corner, hinge.at) / Distance(hinge.before, hinge.at);
        const float share = Hold01((Far - away) / (Far - Near));
        const auto find = [&](auto fits) {
            std::size_t k = 0;
            while (k < 4 && !fits(k)) k++;
            return k;
        };
        std::size_t more = find([&](std::size_t k) { return on[k] == hinge.above && weights[k] > 0; });
        std::size_t less = find([&](std::size_t k) { return on[k] == hinge.below && weights[k] > 0; });
        if (more == 4 || less == 4 || share == 0) continue;
        if (weights[more] < weights[less]) std::swap(more, less);
        const auto taken = Weight(float(weights[less]) * share);
        weights[more] = Weight(weights[more] - taken), weights[less] = Weight(weights[less] - taken);
        const std::size_t free = find([&](std::size_t k) { return weights[k] == 0; });
        if (free == 4) weights[more] = Weight(weights[more] + taken), weights[less] = Weight(weights[less] + taken);
        else on[free] = std::uint8_t(joints + h), weights[free] = Weight(2 * taken);
    }
}

/// Bones push the skin of a bent limb outwards there.
Affine Halfway(const Hinge& hinge, std::span<const Affine> joints);

}
