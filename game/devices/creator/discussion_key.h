#pragma once

#include <cstdint>
#include <string_view>

/// What makes each video's discussion its own. It may never change, or all old videos would have other comments.
namespace KelboGame::Devices {

inline std::uint32_t Mix(std::uint32_t value)
{
    value = (value ^ value >> 16) * 0x7FEB352D;
    value = (value ^ value >> 15) * 0x846CA68B;
    return value ^ value >> 16;
}

inline std::uint32_t KeyOf(std::string_view videoId)
{
    std::uint32_t key = 2'166'136'261;
    for (const unsigned char letter : videoId) key = (key ^ letter) * 16'777'619;
    return key > 1 ? key : 1;
}

}
