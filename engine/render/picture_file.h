#pragma once

#include <cstdint>
#include <span>
#include <string>

namespace Engine::Render {

/// A JPEG of RGB pixels, top row first. IoError when they are none.
std::string PackPhoto(int width, int height, std::span<const std::uint8_t> pixels, int quality = 90);

/// Writes RGB pixels, top row first, as the ending says: .png or .jpg. IoError when it can't be written.
void SavePicture(const std::string& file, int width, int height, std::span<const std::uint8_t> pixels);

}
