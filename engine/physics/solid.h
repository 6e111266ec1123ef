#pragma once

#include "engine/physics/collider.h"
#include "engine/physics/exact.h"
#include "engine/physics/tree.h"

#include <btBulletCollisionCommon.h>

/// Between our vectors and those of the library. Both are left-handed here; nothing is turned round.
namespace Engine::Physics {

inline V3 In(Vec3 v) { return {v.x, v.y, v.z}; }
inline Vec3 Out(const V3& v) { return {v.x(), v.y(), v.z()}; }
inline btQuaternion In(Quat q) { return {q.x, q.y, q.z, q.w}; }
inline btTransform In(const Place& place) { return btTransform(In(place.rotation), In(place.position)); }
inline Place Out(const btTransform& pose)
{
    const btQuaternion q = pose.getRotation();
    return {Out(pose.getOrigin()), {q.x(), q.y(), q.z(), q.w()}};
}

/// Triangles in the size in which they stand, with the library's search tree over them.
class TriangleMesh {
public:
    TriangleMesh(const Surface& surface, Vec3 scale);

    std::vector<V3> points;
    std::vector<int> corners;
    btTriangleIndexVertexArray view;
    std::unique_ptr<btBvhTriangleMeshShape> shape;
    btTriangleInfoMap edges;    // so that a ball rolls over the seams
    V3 low, scale;              // of the 16-bit boxes in the tree

    TriCore At(int i) const
    {
        return {points[std::size_t(corners[i * 3])], points[std::size_t(corners[i * 3 + 1])],
                points[std::size_t(corners[i * 3 + 2])]};
    }
};

class Matter;
struct Rigid;

/// What a collider is made of, in the size in which it stands.
struct Form {
    Shape kind = Shape::Box;
    Vec3 half;    // of the core, which the radius makes a ball or a capsule
    float radius = 0;
    Vec3 scale;
    const Surface* surface = nullptr;    // of a hull or a mesh
    bool trigger = false;

    bool operator==(const Form&) const = default;
};

/// A collider as queries and simulation see it.
struct Solid {
    Solid(Collider& owner, Matter& matter) : owner(owner), matter(matter) {}
    ~Solid();

    Collider& owner;
    Matter& matter;
    Form form;
    btTransform pose = btTransform::getIdentity();
    V3 half{0, 0, 0};
    float radius = 0;
    std::unique_ptr<btConvexHullShape> hull;
    std::unique_ptr<TriangleMesh> mesh;

    Rigid* rigid = nullptr;    // the body that it is a part of
    btTransform inBody = btTransform::getIdentity();

    Tree* tree = nullptr;
    int leaf = -1;    // there; -1: it is switched off
    bool IsFound() const { return leaf >= 0; }
    const btDbvtVolume& Reach() const { return tree->Of(leaf); }
    bool stale = false;    // must be read from its object before the next question

    std::unique_ptr<btCollisionShape> shape;     // in the simulation; triggers have none
    std::unique_ptr<btCollisionObject> alone;    // there, when it has no body

    std::vector<Solid*> ignored;

    bool Plain() const { return !hull && !mesh; }
    RoundBox Core(const btTransform& at) const    // a hull's bounds
    {
        RoundBox core = RoundBox::Box(at, half);
        core.radius = radius;
        if (hull) {
            V3 low, high;
            hull->getAabb(btTransform::getIdentity(), low, high);
            core.centre = at * ((low + high) * 0.5f), core.half = (high - low) * 0.5f;
        }
        return core;
    }
};

Form FormOf(const Collider& collider);
void Build(Solid& solid, const Form& form);    // all that follows from it

btDbvtVolume Bounds(const Solid& solid);

bool Touches(const RoundBox& volume, const Solid& solid);    // deeper than a graze

struct Meeting {
    float time = 1;    // lowered only when the solid is met earlier
    V3 normal, point;
};
Way Sweep(const RoundBox& volume, const V3& move, const Solid& solid, Meeting& meeting);

/// Misses what holds its start, and the back of triangles.
bool Pierce(const V3& from, const V3& move, const Solid& solid, Meeting& meeting);

/// Direction and length that free the volume. Meshes are left triangle by triangle, the deepest first.
bool Leave(RoundBox volume, const Solid& solid, V3& direction, float& depth);

V3 Closest(const V3& point, const Solid& solid);

}
