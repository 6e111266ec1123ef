#include "engine/render/eac.h"

#include <algorithm>
#include <limits>

namespace Engine::Render {

constexpr int Shares[16][8] = {
    {-3, -6, -9, -15, 2, 5, 8, 14}, {-3, -7, -10, -13, 2, 6, 9, 12}, {-2, -5, -8, -13, 1, 4, 7, 12},
    {-2, -4, -6, -13, 1, 3, 5, 12}, {-3, -6, -8, -12, 2, 5, 7, 11},  {-3, -7, -9, -11, 2, 6, 8, 10},
    {-4, -7, -8, -11, 3, 6, 7, 10}, {-3, -5, -8, -11, 2, 4, 7, 10},  {-2, -6, -8, -10, 1, 5, 7, 9},
    {-2, -5, -8, -10, 1, 4, 7, 9},  {-2, -4, -8, -10, 1, 3, 7, 9},   {-2, -5, -7, -10, 1, 4, 6, 9},
    {-3, -4, -7, -10, 2, 3, 6, 9},  {-1, -2, -3, -10, 0, 1, 2, 9},   {-4, -6, -8, -9, 3, 5, 7, 8},
    {-3, -5, -7, -9, 2, 4, 6, 8}};

std::uint64_t Eac(const std::array<int, 16>& values)
{
    const auto [low, high] = std::ranges::minmax(values);
    int least = std::numeric_limits<int>::max();
    std::uint64_t best = 0;
    for (std::uint64_t table = 0; table < 16 && least > 0; table++) {
        const auto& shares = Shares[table];
        const int span = shares[7] - shares[3], fits = std::max((high - low + span - 1) / span, 1);
        for (int times = std::max(fits - 1, 1); times <= std::min(fits, 15); times++) {
            const int base = std::clamp((low + high - (shares[7] + shares[3]) * times + 1) / 2, 0, 255);
            int error = 0;
            std::uint64_t bits = std::uint64_t(base) << 56 | std::uint64_t(times) << 52 | table << 48;
            for (std::size_t i = 0; i < 16; i++) {
                int nearest = std::numeric_limits<int>::max();
                std::uint64_t index = 0;
                for (std::uint64_t k = 0; k < 8; k++) {
                    const int off = std::clamp(base + shares[k] * times, 0, 255) - values[i];
                    if (off * off < nearest) nearest = off * off, index = k;
                }
                error += nearest, bits |= index << (45 - 3 * i);
            }
            if (error < least) least = error, best = bits;
        }
    }
    return best;
}

}
