#pragma once

#include <array>
#include <cstdint>

namespace Engine::Render {

/// The fourth part of 4 x 4 pixels, column by column, as the GPU reads it: one value, and eight steps to both sides of it.
std::uint64_t Eac(const std::array<int, 16>& values);

}
