#include "engine/render/thin.h"

#include <numeric>

namespace Engine::Render {

namespace {

constexpr std::size_t FewestCorners = 6, MostCorners = 64;    // of a bar
constexpr float Slender = 12;                                 // length by radius, at least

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

/// Of a long round bar; 0 when it is something else.
float Radius(const std::vector<std::uint32_t>& island, const std::vector<Corner>& corners)
{
    const auto normal = [&](std::uint32_t i) {
        const auto& n = corners[i].normal;
        return Vec3{float(n[0]), float(n[1]), float(n[2])} / 127;
    };
    Vec3 all;
    float radius = 1e6f, length = 0;
    for (const std::uint32_t i : island) {
        all += normal(i) / float(island.size());
        const float apart = Distance(normal(i), normal(island[0]));
        const float distance = Distance(corners[i].position, corners[island[0]].position);
        if (apart > 0.5f) radius = std::min(radius, distance / apart);    // beside it on the same ring
        length = std::max(length, distance);
    }
    const bool round = Length(all) < 0.3f && radius < ThinMost && length > radius * Slender;
    return round ? radius : 0;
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
