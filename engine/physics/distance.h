#pragma once

#include "engine/physics/cores.h"

namespace Engine::Physics {

/// The nearest point of a simplex to the origin; in double, since triangles of the ground may be hundreds of metres long.
namespace Simplex {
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
    for (int i = 0; i < 3; i++) {
        Corner e[2] = {s[i], s[(i + 1) % 3]};
        int n = Segment(e);
        D3 p = e[0].w * e[0].share;
        if (n == 2) p = p + e[1].w * e[1].share;
        if (double d = p.dot(p); d < least) least = d, count = n, best[0] = e[0], best[1] = e[1];
    }
    s[0] = best[0], s[1] = best[1];
    return count;
}
inline int Tetrahedron(Corner* s)    // 4: the origin is inside
{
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
        for (int i = 0; i < m; i++) p = p + t[i].w * t[i].share;
        if (double d = p.dot(p); d < least) least = d, count = m, std::copy(t, t + 3, best);
    }
    if (!count) return 4;
    std::copy(best, best + 3, s);
    return count;
}
}

/// Between the nearest points of two cores, 0 when they touch or overlap. The normal leads from b to a; its first value
/// is a guess. Once they are surely farther apart than `enough` it stops early with a smaller distance beyond that.
template<class B> float CoreDistance(const RoundBox& a, const B& b, V3& normal, V3& onB, float enough = 1e30f)
{
    using namespace Simplex;
    Corner s[4];
    int count = 0;
    V3 d = a.centre - b.Support(normal);
    D3 v = Wide(d);
    for (int round = 0; round < 24; round++) {
        V3 p = b.Support(d), q = a.Support(-d);
        D3 w = Wide(q) - Wide(p);
        double vv = v.dot(v), vw = v.dot(w);
        if (vw > 0 && vw * vw > vv * enough * enough) {
            normal = d.normalized();
            return float(vw / std::sqrt(vv));
        }
        if (count && vv - vw <= vv * 1e-5) break;
        bool known = false;
        for (int i = 0; i < count; i++) known |= (s[i].w - w).dot(s[i].w - w) < 1e-14;
        if (known) break;
        s[count++] = {w, p, 1};
        count = count == 1 ? 1 : count == 2 ? Segment(s) : count == 3 ? Triangle(s) : Tetrahedron(s);
        if (count == 4) return 0;
        v = {0, 0, 0};
        for (int i = 0; i < count; i++) v = v + s[i].w * s[i].share;
        double l = v.dot(v);
        if (l < 1e-12) return 0;
        l = 1 / std::sqrt(l);
        d = V3(v.x * l, v.y * l, v.z * l);
    }
    onB = V3(0, 0, 0);
    for (int i = 0; i < count; i++) onB += s[i].onB * float(s[i].share);
    normal = d;
    return float(std::sqrt(v.dot(v)));
}

}
