#include "engine/render/thin.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace Engine::Render {

namespace {

constexpr std::size_t FewestCorners = 6, MostCorners = 64;    // of a bar
constexpr float Slender = 12;                                 // length by radius, at least
constexpr float Flat = 2.5f;                                  // width by thickness of what is no bar any more
constexpr float Opposite = -0.4f, AtItsEnd = 0.8f;            // of two directions: what one shares with the other

/// Pieces that hang together: each is a ring of its corners.
class Islands {
public:
    explicit Islands(std::size_t corners) : leaders(corners), next(corners), counts(corners, 1)
    {
        std::iota(leaders.begin(), leaders.end(), 0u);
        std::iota(next.begin(), next.end(), 0u);
    }
    std::uint32_t Leader(std::uint32_t corner)
    {
        while (leaders[corner] != corner) corner = leaders[corner] = leaders[leaders[corner]];
        return corner;
    }
    void Join(std::uint32_t a, std::uint32_t b)
    {
        a = Leader(a), b = Leader(b);
        if (a == b) return;
        if (counts[a] < counts[b]) std::swap(a, b);
        leaders[b] = a;
        counts[a] += counts[b];
        std::swap(next[a], next[b]);
    }
    std::vector<std::uint32_t> Corners(std::uint32_t leader) const
    {
        std::vector<std::uint32_t> all{leader};
        for (std::uint32_t i = next[leader]; i != leader; i = next[i]) all.push_back(i);
        return all;
    }
    std::size_t Count(std::uint32_t leader) const { return counts[leader]; }

private:
    std::vector<std::uint32_t> leaders, next, counts;
};

/// Of a long bar, by the way through it from each side to the one that looks the other way. 0 when it is something
/// else: boards and rugs are as slender as bars, but wide.
float Radius(const std::vector<std::uint32_t>& island, const std::vector<Corner>& corners)
{
    const auto normal = [&](std::uint32_t i) {
        const auto& n = corners[i].normal;
        return Vec3{float(n[0]), float(n[1]), float(n[2])} / 127;
    };
    const auto place = [&](std::uint32_t i) { return corners[i].position; };
    const std::uint32_t end = *std::max_element(island.begin(), island.end(), [&](std::uint32_t a, std::uint32_t b) {
        return Distance(place(a), place(island[0])) < Distance(place(b), place(island[0]));
    });
    const float length = Distance(place(end), place(island[0]));
    const Vec3 along = Normal(place(end) - place(island[0]));
    float thinnest = 1e6f, widest = 0;
    for (const std::uint32_t i : island) {
        if (std::abs(Dot(normal(i), along)) > AtItsEnd) continue;
        float across = 1e6f;
        for (const std::uint32_t j : island)
            if (Dot(normal(i), normal(j)) < Opposite)
                across = std::min(across, Distance(place(i), place(j)) / Distance(normal(i), normal(j)));
        thinnest = std::min(thinnest, across), widest = std::max(widest, across);
        if (widest > ThinMost * Flat) return 0;
    }
    const bool bar = widest > 0 && widest < thinnest * Flat && thinnest < ThinMost;
    return bar && length > thinnest * Slender ? thinnest : 0;
}

}

void MarkThin(std::span<const std::uint32_t> triangles, std::vector<Corner>& corners)
{
    Islands islands(corners.size());
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3)
        islands.Join(triangles[i], triangles[i + 1]), islands.Join(triangles[i], triangles[i + 2]);
    for (std::uint32_t i = 0; i < corners.size(); i++) {
        if (islands.Leader(i) != i || islands.Count(i) < FewestCorners || islands.Count(i) > MostCorners) continue;
        const std::vector<std::uint32_t> island = islands.Corners(i);
        if (const float radius = Radius(island, corners); radius > 0)
            for (const std::uint32_t corner : island) corners[corner].colour[3] = std::uint8_t(radius / ThinMost * 254);
    }
}

}
