#include "engine/render/sprites.h"

namespace Engine::Render {

void Sprites::Sort(std::span<std::uint16_t> indices)
{
    const std::size_t count = depths.size();
    for (std::size_t i = 0; i < count; i++) order[i] = std::uint16_t(i);
    for (const int shift : {0, 8}) {    // by the lower byte, then by the upper one: equal ones keep their order
        std::array<std::uint16_t, 257> first{};
        for (std::size_t i = 0; i < count; i++) first[std::size_t(depths[i] >> shift & 0xff) + 1]++;
        for (std::size_t i = 1; i < first.size(); i++) first[i] = std::uint16_t(first[i] + first[i - 1]);
        for (std::size_t i = 0; i < count; i++) other[first[depths[order[i]] >> shift & 0xff]++] = order[i];
        order.swap(other);
    }
    std::uint16_t* to = indices.data();
    for (std::size_t i = 0; i < count; i++)
        for (const int corner : {0, 1, 2, 2, 1, 3}) *to++ = std::uint16_t(order[i] * 4 + corner);
}

}
