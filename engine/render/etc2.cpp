#include "engine/render/etc2.h"

#include "engine/render/eac.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

// A block can be stored in five ways. All are tried, and the one that comes nearest is kept. Bits that no way uses say
// which one it is: they make a sum overflow that the oldest way would have needed.
namespace Engine::Render {

namespace {

constexpr int Modifiers[8][2] = {{2, 8}, {5, 17}, {9, 29}, {13, 42}, {18, 60}, {24, 80}, {33, 106}, {47, 183}};
constexpr int Distances[8] = {3, 6, 11, 16, 23, 32, 41, 64};
constexpr float Good = 16 * 2;    // summed error of a block that needs no further try

using Colour3 = std::array<float, 3>;
constexpr Colour3 Weights{0.3f, 0.55f, 0.15f};    // of what the eye sees

using Block = std::array<Colour3, 16>;    // column by column, as the bits stand
struct Stored {
    float error = std::numeric_limits<float>::max();
    std::uint64_t bits = 0;
};

float Apart(const Colour3& a, const Colour3& b)
{
    float sum = 0;
    for (std::size_t c = 0; c < 3; c++) sum += Weights[c] * (a[c] - b[c]) * (a[c] - b[c]);
    return sum;
}

/// The nearest step of so many bits, and what the GPU makes of it.
int Step(float value, int bits)
{
    const int most = (1 << bits) - 1;
    return std::clamp(int(std::lround(value * float(most) / 255)), 0, most);
}
float Shown(int step, int bits) { return float(step << (8 - bits) | step >> (2 * bits - 8)); }

Colour3 Moved(const Colour3& from, float by)
{
    Colour3 to;
    for (std::size_t c = 0; c < 3; c++) to[c] = std::clamp(from[c] + by, 0.f, 255.f);
    return to;
}

std::uint64_t IndexBits(std::size_t pixel, unsigned index)
{
    return std::uint64_t(index & 1) << pixel | std::uint64_t(index >> 1) << (16 + pixel);
}

/// Half a block: one colour, and for each pixel one of four steps by which it is lighter or darker.
struct Half {
    std::array<int, 3> base{};
    unsigned table = 0;
    Stored stored;
};

using Eight = std::array<std::uint8_t, 8>;    // pixels

Half FitHalf(const Block& block, const Eight& pixels, int bits, const Half* beside = nullptr)
{
    Colour3 mean{};
    for (const std::uint8_t i : pixels)
        for (std::size_t c = 0; c < 3; c++) mean[c] += block[i][c] / 8;
    Half best;
    for (unsigned table = 0; table < 8; table++) {
        const float small = float(Modifiers[table][0]), large = float(Modifiers[table][1]);
        Colour3 wanted = mean;
        for (int round = 0; round < 3; round++) {
            Half half;
            half.table = table, half.stored.error = 0;
            Colour3 base;
            for (std::size_t c = 0; c < 3; c++) {
                int& step = half.base[c] = Step(wanted[c], bits);
                if (beside)
                    step = std::clamp(step, std::max(beside->base[c] - 4, 0), std::min(beside->base[c] + 3, 31));
                base[c] = Shown(step, bits);
            }
            float steps = 0;
            for (const std::uint8_t i : pixels) {
                float lighter = 0;
                for (std::size_t c = 0; c < 3; c++) lighter += Weights[c] * (block[i][c] - base[c]);
                const bool far = std::abs(lighter) * 2 > small + large;
                const float step = std::copysign(far ? large : small, lighter);
                steps += step / 8;
                half.stored.error += Apart(block[i], Moved(base, step));
                half.stored.bits |= IndexBits(i, unsigned(far) | (lighter < 0 ? 2u : 0));
            }
            const bool better = half.stored.error < best.stored.error;
            if (better) best = half;
            else if (round > 0) break;
            for (std::size_t c = 0; c < 3; c++) wanted[c] = mean[c] - steps;
        }
    }
    return best;
}

constexpr Eight Left{0, 1, 2, 3, 4, 5, 6, 7}, Right{8, 9, 10, 11, 12, 13, 14, 15};
constexpr Eight First{0, 1, 4, 5, 8, 9, 12, 13}, Last{2, 3, 6, 7, 10, 11, 14, 15};

/// Both halves with colours of their own, or the second one near the first, and both finer.
Stored FitHalves(const Block& block, bool flipped)
{
    const auto join = [&](const Half& a, const Half& b) {
        return Stored{a.stored.error + b.stored.error, a.stored.bits | b.stored.bits | std::uint64_t(a.table) << 37 |
                                                           std::uint64_t(b.table) << 34 | std::uint64_t(flipped) << 32};
    };
    const Eight &one = flipped ? First : Left, &other = flipped ? Last : Right;
    const Half a = FitHalf(block, one, 5), b = FitHalf(block, other, 5, &a);
    Stored near = join(a, b);
    near.bits |= std::uint64_t(1) << 33;
    for (std::size_t c = 0; c < 3; c++)
        near.bits |= (std::uint64_t(a.base[c]) << 3 | (std::uint64_t(b.base[c] - a.base[c]) & 7)) << (56 - 8 * c);
    if (near.error < Good) return near;
    const Half c = FitHalf(block, one, 4), d = FitHalf(block, other, 4);
    Stored far = join(c, d);
    for (std::size_t i = 0; i < 3; i++)
        far.bits |= (std::uint64_t(c.base[i]) << 4 | std::uint64_t(d.base[i])) << (56 - 8 * i);
    return far.error < near.error ? far : near;
}

/// The three bits before a field of two and the one after it that make their sum overflow.
std::uint64_t Overflow(std::uint64_t two, std::uint64_t added) { return two + added >= 4 ? 0b11100000 : 0b00000100; }

/// A slope: the colours of three corners.
Stored FitSlope(const Block& block)
{
    std::array<std::uint64_t, 3> origin, right, down;
    std::array<Colour3, 3> shown;
    for (std::size_t c = 0; c < 3; c++) {
        float mean = 0, across = 0, along = 0;
        for (std::size_t i = 0; i < 16; i++) {
            const float value = block[i][c];
            mean += value / 16, across += (float(i / 4) - 1.5f) * value / 20,
                along += (float(i % 4) - 1.5f) * value / 20;
        }
        const float corner = mean - 1.5f * (across + along);
        const int bits = c == 1 ? 7 : 6;
        const float corners[] = {corner, corner + 4 * across, corner + 4 * along};
        std::uint64_t* const steps[] = {&origin[c], &right[c], &down[c]};
        for (std::size_t k = 0; k < 3; k++) {
            const int step = Step(corners[k], bits);
            *steps[k] = std::uint64_t(step), shown[k][c] = Shown(step, bits);
        }
    }
    Stored slope;
    slope.error = 0;
    for (std::size_t i = 0; i < 16; i++) {
        Colour3 colour;
        for (std::size_t c = 0; c < 3; c++)
            colour[c] = std::clamp(std::floor((float(i / 4) * (shown[1][c] - shown[0][c]) +
                                               float(i % 4) * (shown[2][c] - shown[0][c]) + 4 * shown[0][c] + 2) /
                                              4),
                                   0.f, 255.f);
        slope.error += Apart(block[i], colour);
    }
    const auto [r, g, b] = origin;
    slope.bits = (r >> 1 & 1) << 63 | r << 57 | (g >> 6) << 56 | (g >> 1 & 1) << 55 | (g & 63) << 49 | (b >> 5) << 48 |
                 Overflow(b >> 3 & 3, b >> 1 & 3) << 40 | (b >> 3 & 3) << 43 | (b & 7) << 39 | (right[0] >> 1) << 34 |
                 std::uint64_t(1) << 33 | (right[0] & 1) << 32 | right[1] << 25 | right[2] << 19 | down[0] << 13 |
                 down[1] << 6 | down[2];
    return slope;
}

/// Two colours that lie far apart, as letters have them: one or both of them also a little lighter and darker.
class TwoColours {
public:
    explicit TwoColours(const Block& block) : block(block)
    {
        std::size_t far = 0, farther = 0;    // where to begin
        for (std::size_t i = 1; i < 16; i++)
            if (Apart(block[i], block[0]) > Apart(block[far], block[0])) far = i;
        for (std::size_t i = 0; i < 16; i++)
            if (Apart(block[i], block[far]) > Apart(block[farther], block[far])) farther = i;
        std::array<Colour3, 2> means{block[far], block[farther]};
        for (int round = 0; round < 3; round++) {
            std::array<Colour3, 2> sums{};
            std::array<float, 2> counts{};
            for (const Colour3& pixel : block) {
                const std::size_t nearer = Apart(pixel, means[1]) < Apart(pixel, means[0]);
                counts[nearer]++;
                for (std::size_t c = 0; c < 3; c++) sums[nearer][c] += pixel[c];
            }
            for (std::size_t k = 0; k < 2; k++)
                for (std::size_t c = 0; c < 3 && counts[k]; c++) means[k][c] = sums[k][c] / counts[k];
        }
        for (std::size_t k = 0; k < 2; k++)
            for (std::size_t c = 0; c < 3; c++) {
                const int step = Step(means[k][c], 4);
                steps[k][c] = std::uint64_t(step), shown[k][c] = Shown(step, 4);
            }
    }

    Stored Fit() const
    {
        Stored best;
        for (std::uint64_t distance = 0; distance < 8; distance++)
            for (const Stored& one : {FitOne(0, distance), FitOne(1, distance), FitBoth(distance)})
                if (one.error < best.error) best = one;
        return best;
    }

private:
    Stored Choose(const std::array<Colour3, 4>& colours) const
    {
        Stored chosen{0, std::uint64_t(1) << 33};
        for (std::size_t i = 0; i < 16; i++) {
            unsigned nearest = 0;
            float error = Apart(block[i], colours[0]);
            for (unsigned k = 1; k < 4; k++)
                if (const float other = Apart(block[i], colours[k]); other < error) nearest = k, error = other;
            chosen.error += error, chosen.bits |= IndexBits(i, nearest);
        }
        return chosen;
    }

    Stored FitOne(std::size_t plain, std::uint64_t distance) const
    {
        const float by = float(Distances[distance]);
        const Colour3& varied = shown[1 - plain];
        Stored one = Choose({shown[plain], Moved(varied, by), varied, Moved(varied, -by)});
        const auto [r, g, b] = steps[plain];
        const auto [r2, g2, b2] = steps[1 - plain];
        one.bits |= Overflow(r >> 2, r & 3) << 56 | (r >> 2) << 59 | (r & 3) << 56 | g << 52 | b << 48 | r2 << 44 |
                    g2 << 40 | b2 << 36 | (distance >> 1) << 34 | (distance & 1) << 32;
        return one;
    }

    Stored FitBoth(std::uint64_t distance) const    // its last bit is told by which colour comes first
    {
        const std::size_t first = (steps[0] >= steps[1]) == bool(distance & 1) ? 0 : 1;
        if (steps[0] == steps[1] && first == 1) return {};
        const float by = float(Distances[distance]);
        const Colour3 &one = shown[first], &other = shown[1 - first];
        Stored both = Choose({Moved(one, by), Moved(one, -by), Moved(other, by), Moved(other, -by)});
        const auto [r, g, b] = steps[first];
        const auto [r2, g2, b2] = steps[1 - first];
        both.bits |= (g >> 3) << 63 | r << 59 | (g >> 1) << 56 | Overflow((g & 1) << 1 | b >> 3, b >> 1 & 3) << 48 |
                     (g & 1) << 52 | (b >> 3) << 51 | (b & 7) << 47 | r2 << 43 | g2 << 39 | b2 << 35 |
                     (distance >> 2) << 34 | (distance >> 1 & 1) << 32;
        return both;
    }

    const Block& block;
    std::array<std::array<std::uint64_t, 3>, 2> steps;
    std::array<Colour3, 2> shown;
};

std::uint64_t Pack(const Block& block)
{
    Stored best = FitSlope(block);
    const auto consider = [&](const Stored& other) {
        if (other.error < best.error) best = other;
        return best.error >= Good;
    };
    if (best.error >= Good && consider(FitHalves(block, false)) && consider(FitHalves(block, true)))
        consider(TwoColours(block).Fit());
    return best.bits;
}

}

std::vector<std::uint8_t> Etc2(const Texture& picture, bool alpha)
{
    const int width = picture.Width(), height = picture.Height();
    std::vector<std::uint8_t> packed;
    packed.reserve(Etc2Bytes(width, height, alpha));
    const auto add = [&](std::uint64_t bits) {
        for (int shift = 56; shift >= 0; shift -= 8) packed.push_back(std::uint8_t(bits >> shift));
    };
    for (int y = 0; y < height; y += 4)
        for (int x = 0; x < width; x += 4) {
            Block block;
            std::array<int, 16> alphas;
            for (int i = 0; i < 16; i++) {
                const std::uint8_t* pixel = picture.At(std::min(x + i / 4, width - 1), std::min(y + i % 4, height - 1));
                for (std::size_t c = 0; c < 3; c++) block[std::size_t(i)][c] = pixel[c];
                alphas[std::size_t(i)] = pixel[3];
            }
            if (alpha) add(Eac(alphas));
            add(Pack(block));
        }
    return packed;
}

}
