#pragma once

#include <BulletCollision/CollisionShapes/btConvexPolyhedron.h>
#include <LinearMath/btTransform.h>
#include <algorithm>
#include <cmath>

namespace Engine::Physics {

using V3 = btVector3;

/// Whoever moves or asks: a ball has no half sizes, a capsule one along y only, a box no radius.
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
    static RoundBox Box(const btTransform& pose, const V3& half)
    {
        RoundBox s;
        s.centre = pose.getOrigin();
        for (int i = 0; i < 3; i++) s.axis[i] = pose.getBasis().getColumn(i);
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
        for (int i = 0; i < 3; i++) e += axis[i].absolute() * half[i];
        return e;
    }
    V3 Support(const V3& d) const
    {
        V3 p = centre;
        for (int i = 0; i < 3; i++) p += axis[i] * (axis[i].dot(d) < 0 ? -half[i] : half[i]);
        return p;
    }
};

// Who rests, without the radius that makes a box a ball or a capsule. Faces and edges are the axes that may separate.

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
        for (int i = 0; i < hull->m_vertices.size(); i++) {
            float p = hull->m_vertices[i].dot(d);
            a = std::min(a, p), b = std::max(b, p);
        }
    }
    V3 Support(const V3& d) const
    {
        int best = 0;
        float most = -1e30f;
        for (int i = 0; i < hull->m_vertices.size(); i++)
            if (float p = hull->m_vertices[i].dot(d); p > most) most = p, best = i;
        return hull->m_vertices[best];
    }
};

}
