#pragma once

#include <cstdint>
#include <string_view>
#include <utility>
#include <vector>

/// Players' own recordings are JPEGs, and disks damage files: whatever stands in one, it gives a picture or throws
/// BadData.
namespace Engine::JpegFile {

constexpr std::size_t MostPixels = 1 << 24;

struct Picture {
    int width = 0, height = 0;
    std::vector<std::uint8_t> pixels;    // four bytes each, the lowest row first
};

bool Is(std::string_view file);
std::pair<int, int> SizeOf(std::string_view file);    // without decoding it
Picture Decode(std::string_view file);

}
