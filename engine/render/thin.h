#pragma once

#include "engine/render/pieces.h"

#include <span>

namespace Engine::Render {

constexpr float ThinMost = 0.03f;    // metres: the thickest radius that is told

/// Round bars and wires that would break into dots from afar tell their radius in the fourth part of their colour, as a
/// share of the above; surfaces keep them a pixel wide. Everything else has 255 there.
void MarkThin(std::span<const std::uint32_t> triangles, std::vector<Corner>& corners);

}
