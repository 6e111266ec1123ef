#include "engine/physics/solid.h"

#include <BulletCollision/CollisionDispatch/btInternalEdgeUtility.h>
#include <optional>
#include <variant>

namespace Engine::Physics {

TriangleMesh::TriangleMesh(const Surface& surface, Vec3 size) : corners(surface.corners)
{
    for (const Vec3 point : surface.points) points.push_back(In(point * size));
    if (size.x * size.y * size.z < 0)    // a mirror turns the front round
        for (std::size_t i = 0; i < corners.size(); i += 3) std::swap(corners[i + 1], corners[i + 2]);
    btIndexedMesh part;
    part.m_numTriangles = int(corners.size() / 3);
    part.m_triangleIndexBase = reinterpret_cast<const unsigned char*>(corners.data());
    part.m_triangleIndexStride = 3 * sizeof(int);
    part.m_numVertices = int(points.size());
    part.m_vertexBase = reinterpret_cast<const unsigned char*>(points.data());
    part.m_vertexStride = sizeof(V3);
    view.addIndexedMesh(part);
    shape = std::make_unique<btBvhTriangleMeshShape>(&view, true);
    shape->setMargin(0.005f);
    btGenerateInternalEdgeInfo(shape.get(), &edges);
    const unsigned short least[3] = {0, 0, 0}, most[3] = {65535, 65535, 65535};
    low = shape->getOptimizedBvh()->unQuantize(least);
    scale = (shape->getOptimizedBvh()->unQuantize(most) - low) / 65535;
}

Solid::~Solid()
{
    for (Solid* other : ignored) std::erase(other->ignored, this);
}

btDbvtVolume Bounds(const Solid& solid)
{
    if (solid.Plain()) {
        const V3 extent = solid.Core(solid.pose).Extent();
        return btDbvtVolume::FromCE(solid.pose.getOrigin(), extent);
    }
    V3 low(INFINITY, INFINITY, INFINITY), high = -low;
    const auto add = [&](const V3& point) {
        const V3 there = solid.pose * point;
        low.setMin(there), high.setMax(there);
    };
    if (solid.mesh)
        for (const V3& point : solid.mesh->points) add(point);
    else
        for (int i = 0; i < solid.hull->getNumPoints(); i++) add(solid.hull->getUnscaledPoints()[i]);
    return btDbvtVolume::FromMM(low, high);
}

namespace {

constexpr float whole = 1;

/// Our own walk over the library's tree of triangles: it can stop early and follows slanted ways closely.
template<class F> bool Triangles(const TriangleMesh& mesh, const V3& from, const V3& move, const V3& extent,
                                 const float& limit, F&& visit)
{
    const Passage passage((from - mesh.low) / mesh.scale, move / mesh.scale, extent / mesh.scale, limit);
    const auto& nodes = mesh.shape->getOptimizedBvh()->getQuantizedNodeArray();
    for (int i = 0, end = nodes.size(); i < end;) {
        const btQuantizedBvhNode& node = nodes[i];
        const unsigned short *a = node.m_quantizedAabbMin, *b = node.m_quantizedAabbMax;
        const bool meets = passage.Meets(V3(a[0], a[1], a[2]), V3(b[0], b[1], b[2]));
        if (node.isLeafNode()) {
            if (meets && visit(mesh.At(node.getTriangleIndex()))) return true;
            i++;
        } else i += meets ? 1 : node.getEscapeIndex();
    }
    return false;
}

/// Hands every core of a solid near the way to f(volume in its space, core, extra radius), until that returns true.
template<class F> bool Cores(const RoundBox& volume, const V3& move, const Solid& solid, const float& limit, F&& f)
{
    const RoundBox local = volume.Local(solid.pose);
    if (solid.mesh)
        return Triangles(*solid.mesh, local.centre, move * solid.pose.getBasis(), local.Extent(), limit,
                         [&](const TriCore& triangle) { return f(local, triangle, 0.f); });
    if (solid.hull) return f(local, HullCore{solid.hull->getConvexPolyhedron()}, 0.f);
    return f(local, BoxCore{-solid.half, solid.half}, solid.radius);
}

bool PierceTriangles(const V3& from, const V3& way, const TriangleMesh& mesh, float& best, V3& normal)
{
    bool any = false;
    Triangles(mesh, from, way, V3(0, 0, 0), best, [&](const TriCore& t) {
        const float down = t.normal.dot(way);
        if (down >= 0) return false;
        const float at = t.normal.dot(t.v[0] - from) / down;
        if (at < 0 || at > best) return false;
        const V3 point = from + way * at;
        for (int i = 0; i < 3; i++)
            if (t.Edge(i).cross(point - t.v[i]).dot(t.normal) < 0) return false;
        best = at, normal = t.normal, any = true;
        return false;
    });
    return any;
}

/// A ray against something closed by planes: `plane(i, normal)` gives the distance of the origin.
template<class F> bool PiercePlanes(const V3& from, const V3& way, int count, F&& plane, float& best, V3& normal)
{
    float enter = 0, leave = best;
    V3 face, met;
    bool outside = false;
    for (int i = 0; i < count; i++) {
        const float gap = plane(i, face) + face.dot(from), speed = face.dot(way);
        if (std::fabs(speed) < 1e-12f) {
            if (gap > 0) return false;
            continue;
        }
        const float at = -gap / speed;
        if (speed > 0) leave = std::min(leave, at);
        else if (gap >= 0 && at >= enter) enter = at, met = face, outside = true;
        if (enter > leave) return false;
    }
    if (outside) best = enter, normal = met;
    return outside;
}

}

bool Touches(const RoundBox& volume, const Solid& solid)
{
    RoundBox inner = volume;
    if (inner.radius > 0) inner.radius = std::max(inner.radius - Graze, 0.f);
    else inner.half.setMax(V3(Graze, Graze, Graze)), inner.half -= V3(Graze, Graze, Graze);
    return Cores(inner, V3(0, 0, 0), solid, whole,
                 [](const RoundBox& local, const auto& core, float extra) { return Overlap(local, core, extra); });
}

Way Sweep(const RoundBox& volume, const V3& move, const Solid& solid, Meeting& meeting)
{
    const V3 way = move * solid.pose.getBasis();
    std::variant<std::monostate, BoxCore, TriCore, HullCore> met;
    const bool touching =
        Cores(volume, move, solid, meeting.time, [&](const RoundBox& local, const auto& core, float extra) {
            const Way found = Sweep(local, core, extra, way, meeting.time, meeting.normal);
            if (found == Way::Meets) met = core;
            return found == Way::Touching;
        });
    if (touching) return Way::Touching;
    if (met.index() == 0) return Way::Free;
    RoundBox there = volume.Local(solid.pose);
    there.centre += way * meeting.time + meeting.normal * 0.01f;    // a small gap gives a sound nearest point
    meeting.point = there.centre;
    std::visit(
        [&](const auto& core) {
            if constexpr (!std::is_same_v<std::decay_t<decltype(core)>, std::monostate>) {
                V3 normal = meeting.normal;
                CoreDistance(there, core, normal, meeting.point);
                meeting.point += normal * solid.radius;
            }
        },
        met);
    meeting.normal = solid.pose.getBasis() * meeting.normal, meeting.point = solid.pose * meeting.point;
    return Way::Meets;
}

bool Pierce(const V3& from, const V3& move, const Solid& solid, Meeting& meeting)
{
    const V3 o = solid.pose.invXform(from), way = move * solid.pose.getBasis();
    V3 normal(0, 0, 0);
    bool met;
    if (solid.mesh) met = PierceTriangles(o, way, *solid.mesh, meeting.time, normal);
    else if (solid.hull) {
        const btConvexPolyhedron& hull = *solid.hull->getConvexPolyhedron();
        const auto plane = [&](int i, V3& face) {
            const float* p = hull.m_faces[i].m_plane;
            return face.setValue(p[0], p[1], p[2]), p[3];
        };
        met = PiercePlanes(o, way, hull.m_faces.size(), plane, meeting.time, normal);
    } else if (solid.radius > 0) {
        const BoxCore core{-solid.half, solid.half};
        V3 side(0, 1, 0), point;
        if (CoreDistance(RoundBox::Sphere(o, 0), core, side, point) <= solid.radius) return false;
        met = Sweep(RoundBox::Sphere(o, 0), core, solid.radius, way, meeting.time, normal) == Way::Meets;
    } else {
        const auto plane = [&](int i, V3& face) {
            face.setZero();
            face[i / 2] = i % 2 ? 1.f : -1.f;
            return -solid.half[i / 2];
        };
        met = PiercePlanes(o, way, 6, plane, meeting.time, normal);
    }
    if (met) meeting.normal = solid.pose.getBasis() * normal.normalized(), meeting.point = from + move * meeting.time;
    return met;
}

bool Leave(RoundBox volume, const Solid& solid, V3& direction, float& depth)
{
    V3 sum(0, 0, 0);
    for (int round = 0; round < 8; round++) {
        float worst = 1e-5f;
        V3 way(0, 0, 0);
        Cores(volume, V3(0, 0, 0), solid, whole, [&](const RoundBox& local, const auto& core, float extra) {
            float deep;
            V3 out;
            if (Depth(local, core, extra, deep, out) && deep > worst) worst = deep, way = solid.pose.getBasis() * out;
            return false;
        });
        if (worst <= 1e-5f) break;
        sum += way * worst, volume.centre += way * worst;
        if (!solid.mesh) break;
    }
    depth = sum.length();
    if (depth > 0) direction = sum / depth;
    return depth > 0;
}

V3 Closest(const V3& point, const Solid& solid)
{
    RoundBox wide = RoundBox::Sphere(point, solid.mesh ? 1e4f : 0);    // meets every triangle
    V3 closest = point;
    float best = INFINITY;
    Cores(wide, V3(0, 0, 0), solid, whole, [&](const RoundBox& local, const auto& core, float extra) {
        V3 way(0, 1, 0), on;
        const float gap = CoreDistance(local, core, way, on, best + extra) - extra;
        if (gap <= 0) closest = point;
        else if (gap < best) closest = solid.pose * (on + way * extra);
        best = std::min(best, gap);
        return best <= 0;
    });
    return closest;
}

}
