#pragma once

#include "engine/render/pieces.h"

#include <span>

namespace Engine::Render {

/// A mesh with blend shapes: its corners are worked out anew when a weight changes. So any number of shapes acts at
/// once, and what they never reach costs nothing.
class Face {
public:
    explicit Face(PieceMesh& mesh);    // puts the corners that move first

    /// The corners that move, from the first one on; empty when nothing has changed.
    std::span<const Corner> Shape(std::span<const float> weights);

private:
    struct Shift {
        std::uint32_t corner;
        Vec3 offset, turn;    // of its place and its normal
    };
    static std::vector<Shift> ShiftsOf(const PieceMesh& mesh, const ModelFile::Shape& shape,
                                       const std::vector<std::uint32_t>& places);

    std::vector<Corner> calm, shaped;
    std::vector<Vec3> normals;
    std::vector<std::vector<Shift>> shapes;
    std::vector<float> shown;
};

}
