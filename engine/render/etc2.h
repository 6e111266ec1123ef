#pragma once

#include "engine/render/texture.h"

namespace Engine::Render {

/// A picture as the GPU of every phone reads it (ETC2): 4 x 4 pixels take 8 bytes, with their fourth part 16. The first row
/// is the picture's first one; what is no multiple of 4 wide or high ends with a whole block.
std::vector<std::uint8_t> Etc2(const Texture& picture, bool alpha = false);

inline std::size_t Etc2Bytes(int width, int height, bool alpha = false)
{
    return std::size_t((width + 3) / 4) * std::size_t((height + 3) / 4) * (alpha ? 16 : 8);
}

}
