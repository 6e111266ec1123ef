#pragma once

#include <BulletCollision/CollisionShapes/btConvexPolyhedron.h>
#include <algorithm>
#include <btBulletCollisionCommon.h>
#include <cmath>

namespace Engine::Physics {

using V3 = btVector3;

/// Exact tests of convex shapes, without any margin. Who moves is always a rounded box: a ball has no half sizes, a
/// capsule one along y only, a box no radius. All runs in the space of who rests, so meshes and hulls stay as they are.
struct RoundBox {
    V3 centre{0, 0, 0};
    V3 axis[3] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
    V3 half{0, 0, 0};
    float radius = 0;

    static RoundBox Sphere(const V3& c, float r)
    {
        RoundBox s;
        s.centre = c;
        s.radius = r;
        return s;
    }
    static RoundBox Capsule(const V3& a, const V3& b, float r)
    {
        RoundBox s = Sphere((a + b) * 0.5f, r);
        float length = (b - a).length();
        s.half.setY(length * 0.5f);
        if (length > 1e-6f) {
            s.axis[1] = (b - a) / length;
            btPlaneSpace1(s.axis[1], s.axis[2], s.axis[0]);
        }
        return s;
    }
    static RoundBox Box(const btTransform& pose, const V3& half)
    {
        RoundBox s;
        s.centre = pose.getOrigin();
        for (int i = 0; i < 3; ++i) s.axis[i] = pose.getBasis().getColumn(i);
        s.half = half;
        return s;
    }
    RoundBox Local(const btTransform& space) const
    {
        RoundBox s = *this;
        s.centre = space.invXform(centre);
        for (V3& a : s.axis) a = a * space.getBasis();
        return s;
    }
    float Reach(const V3& d) const
    {    // core only
        return half.x() * std::fabs(axis[0].dot(d)) + half.y() * std::fabs(axis[1].dot(d)) +
               half.z() * std::fabs(axis[2].dot(d));
    }
    V3 Extent() const
    {    // half size of the bounding box, radius included
        V3 e(radius, radius, radius);
        for (int i = 0; i < 3; ++i) e += axis[i].absolute() * half[i];
        return e;
    }
    V3 Support(const V3& d) const
    {
        V3 p = centre;
        for (int i = 0; i < 3; ++i) p += axis[i] * (axis[i].dot(d) < 0 ? -half[i] : half[i]);
        return p;
    }
};

// Resting cores. Faces and edges are the candidates for separating axes.
struct BoxCore {
    V3 lo, hi;
    int Faces() const { return 3; }
    int Edges() const { return 3; }
    V3 Face(int i) const { return V3(i == 0, i == 1, i == 2); }
    V3 Edge(int i) const { return Face(i); }
    void Project(const V3& d, float& a, float& b) const
    {
        float c = (lo + hi).dot(d) * 0.5f, r = ((hi - lo) * 0.5f).dot(d.absolute());
        a = c - r, b = c + r;
    }
    V3 Support(const V3& d) const
    {
        return V3(d.x() < 0 ? lo.x() : hi.x(), d.y() < 0 ? lo.y() : hi.y(), d.z() < 0 ? lo.z() : hi.z());
    }
};

struct TriCore {
    V3 v[3], normal;    // the front is the side the normal points to; its length is left as it comes
    TriCore(const V3& a, const V3& b, const V3& c) : v{a, b, c}, normal((b - a).cross(c - a)) {}
    int Faces() const { return 1; }
    int Edges() const { return 3; }
    V3 Face(int) const { return normal; }
    V3 Edge(int i) const { return v[(i + 1) % 3] - v[i]; }
    void Project(const V3& d, float& a, float& b) const
    {
        float p = v[0].dot(d), q = v[1].dot(d), r = v[2].dot(d);
        a = std::min({p, q, r}), b = std::max({p, q, r});
    }
    V3 Support(const V3& d) const
    {
        float p = v[0].dot(d), q = v[1].dot(d), r = v[2].dot(d);
        return p >= q && p >= r ? v[0] : q >= r ? v[1] : v[2];
    }
};

struct HullCore {
    const btConvexPolyhedron* hull;    // from btConvexHullShape::initializePolyhedralFeatures
    int Faces() const { return hull->m_faces.size(); }
    int Edges() const { return hull->m_uniqueEdges.size(); }
    V3 Face(int i) const
    {
        const float* p = hull->m_faces[i].m_plane;
        return V3(p[0], p[1], p[2]);
    }
    V3 Edge(int i) const { return hull->m_uniqueEdges[i]; }
    void Project(const V3& d, float& a, float& b) const
    {
        a = 1e30f, b = -1e30f;
        for (int i = 0; i < hull->m_vertices.size(); ++i) {
            float p = hull->m_vertices[i].dot(d);
            a = std::min(a, p), b = std::max(b, p);
        }
    }
    V3 Support(const V3& d) const
    {
        int best = 0;
        float most = -1e30f;
        for (int i = 0; i < hull->m_vertices.size(); ++i)
            if (float p = hull->m_vertices[i].dot(d); p > most) most = p, best = i;
        return hull->m_vertices[best];
    }
};

// Calls f(axis) for every possible separating axis until f returns false. The axes have any length:
// touching and its time do not depend on it, only depths do.
template<class B, class F> bool ForAxes(const RoundBox& a, const B& b, F&& f)
{
    for (int i = 0; i < b.Faces(); ++i)
        if (!f(b.Face(i))) return false;
    for (const V3& n : a.axis)
        if (!f(n)) return false;
    for (int j = 0; j < b.Edges(); ++j) {
        V3 e = b.Edge(j);
        float least = e.length2() * 1e-6f;
        for (const V3& n : a.axis) {
            V3 d = n.cross(e);
            if (d.length2() > least && !f(d)) return false;
        }
    }
    return true;
}

// Least way out of two overlapping cores; `out` moves the mover. A triangle pushes to its front only.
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

// Share of `move` at which two cores first touch, if below `time`; exact for a pure translation.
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

// Nearest points of two cores (GJK). Returns 0 when they touch or overlap. Once they are surely farther
// apart than `enough` it stops early with a smaller distance that still exceeds `enough`.
// The closest point of the simplex is searched in double: ground triangles may be hundreds of metres long.
namespace gjk {
struct D3 {
    double x, y, z;
    D3 operator-(const D3& o) const { return {x - o.x, y - o.y, z - o.z}; }
    D3 operator+(const D3& o) const { return {x + o.x, y + o.y, z + o.z}; }
    D3 operator*(double s) const { return {x * s, y * s, z * s}; }
    double dot(const D3& o) const { return x * o.x + y * o.y + z * o.z; }
    D3 cross(const D3& o) const { return {y * o.z - z * o.y, z * o.x - x * o.z, x * o.y - y * o.x}; }
};
inline D3 Wide(const V3& v) { return {v.x(), v.y(), v.z()}; }
struct Corner {
    D3 w;
    V3 onB;
    double share;
};

inline int Segment(Corner* s)
{
    D3 e = s[1].w - s[0].w;
    double t = -s[0].w.dot(e), l = e.dot(e);
    if (t <= 0 || l <= 0) {
        s[0].share = 1;
        return 1;
    }
    if (t >= l) {
        s[0] = s[1];
        s[0].share = 1;
        return 1;
    }
    s[1].share = t / l, s[0].share = 1 - s[1].share;
    return 2;
}
inline int Triangle(Corner* s)
{
    D3 a = s[0].w, ab = s[1].w - a, ac = s[2].w - a, n = ab.cross(ac);
    double area = n.dot(n);
    if (area > 1e-24) {
        double u = n.dot(s[1].w.cross(s[2].w)), v = n.dot(s[2].w.cross(a)), w = n.dot(a.cross(s[1].w));
        if (u >= 0 && v >= 0 && w >= 0) {
            s[0].share = u / area, s[1].share = v / area, s[2].share = w / area;
            return 3;
        }
    }
    Corner best[2];
    int count = 0;
    double least = 1e300;
    for (int i = 0; i < 3; ++i) {
        Corner e[2] = {s[i], s[(i + 1) % 3]};
        int n = Segment(e);
        D3 p = e[0].w * e[0].share;
        if (n == 2) p = p + e[1].w * e[1].share;
        if (double d = p.dot(p); d < least) least = d, count = n, best[0] = e[0], best[1] = e[1];
    }
    s[0] = best[0], s[1] = best[1];
    return count;
}
inline int Tetrahedron(Corner* s)
{    // 4 = the origin is inside
    Corner best[3];
    int count = 0;
    double least = 1e300;
    const int face[4][4] = {{0, 1, 2, 3}, {0, 2, 3, 1}, {0, 3, 1, 2}, {1, 3, 2, 0}};
    for (auto& f : face) {
        D3 a = s[f[0]].w, n = (s[f[1]].w - a).cross(s[f[2]].w - a);
        if (n.dot(a) * n.dot(s[f[3]].w - a) < 0) continue;    // the origin lies on the inner side
        Corner t[3] = {s[f[0]], s[f[1]], s[f[2]]};
        int m = Triangle(t);
        D3 p{0, 0, 0};
        for (int i = 0; i < m; ++i) p = p + t[i].w * t[i].share;
        if (double d = p.dot(p); d < least) least = d, count = m, std::copy(t, t + 3, best);
    }
    if (!count) return 4;
    std::copy(best, best + 3, s);
    return count;
}
}    // namespace gjk

template<class B> float CoreDistance(const RoundBox& a, const B& b, V3& normal, V3& onB, float enough = 1e30f)
{
    using namespace gjk;
    Corner s[4];
    int count = 0;
    V3 d = a.centre - b.Support(normal);
    D3 v = Wide(d);
    for (int round = 0; round < 24; ++round) {
        V3 p = b.Support(d), q = a.Support(-d);
        D3 w = Wide(q) - Wide(p);
        double vv = v.dot(v), vw = v.dot(w);
        if (vw > 0 && vw * vw > vv * enough * enough) {
            normal = d.normalized();
            return float(vw / std::sqrt(vv));
        }
        if (count && vv - vw <= vv * 1e-5) break;
        bool known = false;
        for (int i = 0; i < count; ++i) known |= (s[i].w - w).dot(s[i].w - w) < 1e-14;
        if (known) break;
        s[count++] = {w, p, 1};
        count = count == 1 ? 1 : count == 2 ? Segment(s) : count == 3 ? Triangle(s) : Tetrahedron(s);
        if (count == 4) return 0;
        v = {0, 0, 0};
        for (int i = 0; i < count; ++i) v = v + s[i].w * s[i].share;
        double l = v.dot(v);
        if (l < 1e-12) return 0;
        l = 1 / std::sqrt(l);
        d = V3(v.x * l, v.y * l, v.z * l);
    }
    onB = V3(0, 0, 0);
    for (int i = 0; i < count; ++i) onB += s[i].onB * float(s[i].share);
    normal = d;
    return float(std::sqrt(v.dot(v)));
}

constexpr float Graze = 0.001f;     // less depth than this is standing beside each other, not touching
constexpr float Slack = 0.0001f;    // a whole move may sink in this deep, else rounding would stop who slides along

// The three questions for rounded shapes. `extra` is the radius of the resting shape.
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
    for (int i = 0; i < 32; ++i) {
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
