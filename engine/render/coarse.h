#pragma once

#include "engine/render/pieces.h"

#include <span>

namespace Engine::Render {

/// The same shape for who looks from afar: edges are sharp, round things have fewer sides. No face moves farther than
/// `tolerance` metres; colours and pictures stay where they are, thin bars stay whole. Corners that it needs are added.
std::vector<std::uint32_t> Coarsen(std::vector<Corner>& corners, std::span<const std::uint32_t> triangles,
                                   float tolerance);

}
