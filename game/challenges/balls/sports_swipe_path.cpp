/*
 * Collects the points of a swipe and turns its direction, length and bow into aim, power and
 * curve, each held within its range.
 */
#include "game/challenges/balls/sports_swipe_path.h"

namespace KelboGame::Challenges {

using namespace Engine;

namespace {

constexpr float Slant = 1.45f, LeastRise = 0.1f;           // of aim, for each height to the side on a height upwards
constexpr float NoPower = 0.07f, PowerRange = 0.36f;       // heights of the screen
constexpr float Middle = 0.1f;                             // what lies nearer to either end doesn't tell how it bows
constexpr float Straight = 0.008f, CurveRange = 0.057f;    // heights of the screen

}

std::optional<Shot> ShotOf(Vec2 way, float curve)
{
    if (!std::isfinite(way.x) || !std::isfinite(way.y) || !std::isfinite(curve) || way.y <= 0) return {};
    // A way of 0.1 across and 0.25 up gives an aim of 0.1 / 0.25 * 1.45 = 0.58 and a power of 0.18
    // / 0.36 = 0.5.
    return Shot{Hold(way.x / std::max(way.y, LeastRise) * Slant, -1, 1), Hold01((way.y - NoPower) / PowerRange),
                Hold(curve, -1, 1)};
}

void SportsSwipePath::Add(Vec2 at, float minDistance, double time)
{
    if (!std::isfinite(at.x) || !std::isfinite(at.y)) return;
    if (count > 0 && Length(at - points[count - 1].at) < minDistance) return;
    if (count == Capacity) {
        // Keeps every second point, the first among them. The newest stored one is lost, but the
        // point being added takes its place as the end.
        for (std::size_t i = 0; i < Capacity / 2; i++) points[i] = points[i * 2];
        count = Capacity / 2;
    }
    points[count++] = {at, time};
}

float SportsSwipePath::Curve(float screenHeight) const
{
    if (count <= 2) return 0;
    const Vec2 from = points[0].at, way = points[count - 1].at - from;
    if (way.y < NoPower * screenHeight) return 0;
    float sum = 0, weights = 0;
    for (std::size_t i = 1; i + 1 < count; i++) {
        const Vec2 off = points[i].at - from;
        const float share = off.y / way.y;
        if (share <= Middle || share >= 1 - Middle) continue;
        const float weight = 4 * share * (1 - share);
        // How far the point lies to the right of the straight line at the same height; the middle
        // of the way counts most.
        sum += weight * (off.x - way.x * share), weights += weight;
    }
    if (weights <= 0) return 0;
    const float bow = sum / weights / std::max(screenHeight, 1.f);
    // A bow of 0.0365 heights gives 0.5; up to 0.008 counts as straight.
    return std::copysign(Hold01((std::fabs(bow) - Straight) / CurveRange), bow);
}

}
