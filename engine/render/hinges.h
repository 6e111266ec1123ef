#pragma once

#include "engine/maths/bounds.h"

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

/// Hangs a corner between the two bones on the joint between them; these follow after the skin's own `joints`.
template<class Weight>
void Round(std::span<const Hinge> hinges, std::size_t joints, std::array<std::uint8_t, 4>& on,
           std::array<Weight, 4>& weights)
{
    for (std::size_t h = 0; h < hinges.size(); h++) {
        const auto find = [&](std::uint8_t joint) {
            std::size_t k = 0;
            while (k < 4 && (on[k] != joint || weights[k] == 0)) k++;
            return k;
        };
        std::size_t more = find(hinges[h].above), less = find(hinges[h].below);
        if (more == 4 || less == 4) continue;
        if (weights[more] < weights[less]) std::swap(more, less);
        weights[more] = Weight(weights[more] - weights[less]), weights[less] = Weight(2 * weights[less]);
        on[less] = std::uint8_t(joints + h);
    }
}

/// Bones push the skin of a bent limb outwards there.
Affine Halfway(const Hinge& hinge, std::span<const Affine> joints);

}
