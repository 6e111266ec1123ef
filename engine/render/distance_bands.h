#pragma once

#include "engine/maths/vector.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <functional>
#include <limits>
#include <span>
#include <vector>

namespace Engine::Render {

/// Sorts places by how far they are from the nearest eye: band 0 is nearer than the first distance, band 5 beyond the fifth.
/// The owner measures once a frame and hears of those whose band has changed, so he never walks through all of them.
class DistanceBands {
public:
    static constexpr int Most = 5;    // distances

    DistanceBands() { squares.fill(std::numeric_limits<float>::infinity()); }

    std::function<void(std::size_t place, int band)> changed;    // must not publish

    /// Replaces them all. The next measure tells the band of each, so that nothing keeps what it had under another number.
    void Publish(std::vector<Vec3> to)
    {
        places = std::move(to);
        bands.assign(places.size(), Unknown);
    }

    void Move(std::size_t place, Vec3 to) { places[place] = to; }

    /// In metres, rising.
    template<std::size_t N> void SetDistances(const std::array<float, N>& metres)
    {
        static_assert(N <= Most);
        squares.fill(std::numeric_limits<float>::infinity());
        for (std::size_t i = 0; i < N; i++) squares[i] = metres[i] * metres[i];
    }

    void Measure(std::span<const Vec3> eyes)
    {
        for (std::size_t i = 0; i < places.size(); i++) {
            float square = std::numeric_limits<float>::infinity();
            for (const Vec3 eye : eyes) {
                const Vec3 off = places[i] - eye;
                square = std::min(square, Dot(off, off));
            }
            std::uint8_t band = 0;
            while (band < Most && square >= squares[band]) band++;
            if (band == bands[i]) continue;
            bands[i] = band;
            if (changed) changed(i, band);
        }
    }

    int Band(std::size_t place) const { return bands[place] == Unknown ? 0 : bands[place]; }    // as last measured

private:
    static constexpr std::uint8_t Unknown = 255;

    std::vector<Vec3> places;
    std::vector<std::uint8_t> bands;
    std::array<float, Most> squares;
};

}
