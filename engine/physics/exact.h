#pragma once

#include "engine/physics/distance.h"

/// Tests of convex shapes without any margin. All of them run in the space of who rests, so that meshes and hulls stay
/// as they are.
namespace Engine::Physics {

/// Calls f(axis) for every axis that may separate the two until f returns false. Axes have any length: touching and its
/// time don't depend on it, only depths do.
template<class B, class F> bool ForAxes(const RoundBox& a, const B& b, F&& f)
{
    for (int i = 0; i < b.Faces(); i++)
        if (!f(b.Face(i))) return false;
    for (const V3& n : a.axis)
        if (!f(n)) return false;
    for (int j = 0; j < b.Edges(); j++) {
        V3 e = b.Edge(j);
        float least = e.length2() * 1e-6f;
        for (const V3& n : a.axis) {
            V3 d = n.cross(e);
            if (d.length2() > least && !f(d)) return false;
        }
    }
    return true;
}

/// The least way out of two overlapping cores; `out` moves the mover. A triangle pushes to its front only.
template<class B> bool CoreDepth(const RoundBox& a, const B& b, float& depth, V3& out)
{
    depth = 1e30f;
    int index = 0;
    constexpr bool oneSided = std::is_same_v<B, TriCore>;
    return ForAxes(a, b, [&](const V3& d) {
        float lo, hi, c = a.centre.dot(d), r = a.Reach(d);
        b.Project(d, lo, hi);
        float up = hi - (c - r), down = (c + r) - lo;
        if (up < 0 || down < 0) return false;
        float scale = 1 / d.length();
        bool frontOnly = oneSided && index++ == 0;
        if (up * scale < depth) depth = up * scale, out = d * scale;
        if (!frontOnly && down * scale < depth) depth = down * scale, out = d * -scale;
        return true;
    });
}

template<class B> bool CoreOverlap(const RoundBox& a, const B& b)
{
    return ForAxes(a, b, [&](const V3& d) {
        float lo, hi, c = a.centre.dot(d), r = a.Reach(d);
        b.Project(d, lo, hi);
        return c + r >= lo && c - r <= hi;
    });
}

/// The share of `move` at which two cores first touch, if below `time`; exact for a pure translation.
template<class B> bool CoreSweep(const RoundBox& a, const B& b, const V3& move, float& time, V3& normal)
{
    float enter = -1e30f, leave = 1e30f;
    V3 side(0, 0, 0);
    bool ok = ForAxes(a, b, [&](const V3& d) {
        float lo, hi, c = a.centre.dot(d), r = a.Reach(d), v = move.dot(d);
        b.Project(d, lo, hi);
        lo -= c + r, hi -= c - r;
        if (std::fabs(v) < 1e-9f) return lo <= 0 && hi >= 0;
        float t0 = lo / v, t1 = hi / v;
        if (t0 > t1) std::swap(t0, t1);
        if (t0 > enter) enter = t0, side = v > 0 ? -d : d;
        leave = std::min(leave, t1);
        return enter <= leave && enter <= time && leave >= 0;
    });
    if (ok) time = enter, normal = side.normalized();
    return ok;
}

constexpr float Graze = 0.001f;     // less depth than this is standing beside each other, not touching
constexpr float Slack = 0.0001f;    // a whole move may sink in this deep, else rounding would stop who slides along

// The three questions. `extra` is the radius of who rests.

template<class B> bool Overlap(const RoundBox& a, const B& b, float extra = 0)
{
    float r = a.radius + extra;
    if (r <= 0) return CoreOverlap(a, b);
    V3 n(0, 1, 0), p;
    return CoreDistance(a, b, n, p, r) <= r;
}

template<class B> bool Depth(const RoundBox& a, const B& b, float extra, float& depth, V3& out)
{
    float r = a.radius + extra;
    if (r > 0) {
        V3 p;
        out = V3(0, 1, 0);
        float d = CoreDistance(a, b, out, p, r);
        if (d > 0) {
            depth = r - d;
            return depth > 0;
        }
    }
    if (!CoreDepth(a, b, depth, out)) return false;
    depth += r;
    return true;
}

enum class Way { Free, Meets, Touching };    // Touching: they overlap before the first move

/// Looks for a meeting earlier than `time`, a share of the move.
template<class B> Way Sweep(RoundBox a, const B& b, float extra, const V3& move, float& time, V3& normal)
{
    const float r = a.radius + extra;
    bool fromBehind = false;    // triangles stop only what comes from their front
    if constexpr (std::is_same_v<B, TriCore>) fromBehind = b.normal.dot(move) >= 0;
    const auto atStart = [&](V3 out) {
        float depth = 0;
        if (V3 way; Depth(a, b, extra, depth, way)) out = way;
        if (depth > Graze) return Way::Touching;
        if (fromBehind || out.dot(move) > -Slack) return Way::Free;
        time = 0, normal = out;
        return Way::Meets;
    };
    if (r <= 0) {
        float limit = fromBehind ? 0 : time;
        if (!CoreSweep(a, b, move, limit, normal)) return Way::Free;
        if (limit <= 0) return atStart(normal);
        time = limit;
        return Way::Meets;
    }
    const V3 start = a.centre;
    V3 way(0, 1, 0), point;
    float at = 0;
    for (int i = 0; i < 32; i++) {
        float gap = CoreDistance(a, b, way, point) - r, closing = -way.dot(move);
        if (i == 0 && gap <= 0) return atStart(way);
        if (fromBehind || gap - closing * (time - at) > -Slack) return Way::Free;
        if (gap < Slack) break;
        at += gap / closing;
        if (at > time) return Way::Free;
        a.centre = start + move * at;
    }
    time = at, normal = way;
    return Way::Meets;
}

}
