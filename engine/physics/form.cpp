#include "engine/physics/solid.h"

#include <LinearMath/btConvexHullComputer.h>

/// From the fields of a collider to what queries and simulation work with.
namespace Engine::Physics {

Form FormOf(const Collider& collider)
{
    const Vec3 scale = collider.object.Scale(), size{std::fabs(scale.x), std::fabs(scale.y), std::fabs(scale.z)};
    Form form;
    form.kind = collider.Form(), form.trigger = collider.Trigger();
    switch (form.kind) {
    case Shape::Box: form.half = collider.Size() * size * 0.5f; break;
    case Shape::Ball: form.radius = collider.Radius() * std::max({size.x, size.y, size.z}); break;
    case Shape::Capsule:
    case Shape::Walker:
        form.radius = std::max(size.x, size.z) * collider.Radius();
        form.half.y = std::max(collider.Height() * size.y / 2 - form.radius, 0.f);
        break;
    case Shape::Hull:
    case Shape::Mesh: form.surface = collider.Mesh().Get(), form.scale = scale;
    }
    return form;
}

namespace {

/// A hull that is smaller by the margin which the library puts round it.
std::unique_ptr<btCollisionShape> Shrunk(const btConvexHullShape& hull)
{
    btConvexHullComputer inner;
    const float margin = inner.compute(&hull.getUnscaledPoints()->x(), sizeof(V3), hull.getNumPoints(), 0.01f, 0.5f);
    auto shape = std::make_unique<btConvexHullShape>();
    for (int i = 0; i < inner.vertices.size(); i++) shape->addPoint(inner.vertices[i], false);
    shape->recalcLocalAabb();
    shape->setMargin(std::max(margin, 0.f));
    return shape;
}

}

void Build(Solid& solid, const Form& form)
{
    solid.form = form;
    solid.half = In(form.half), solid.radius = form.radius;
    solid.hull.reset(), solid.mesh.reset(), solid.shape.reset();
    if (form.kind == Shape::Mesh) solid.mesh = std::make_unique<TriangleMesh>(*form.surface, form.scale);
    if (form.kind == Shape::Hull) {
        solid.hull = std::make_unique<btConvexHullShape>();
        for (const Vec3 point : form.surface->points) solid.hull->addPoint(In(point * form.scale), false);
        solid.hull->recalcLocalAabb();
        solid.hull->initializePolyhedralFeatures();
    }
    if (form.trigger) return;
    if (solid.mesh) solid.shape = std::make_unique<btScaledBvhTriangleMeshShape>(solid.mesh->shape.get(), V3(1, 1, 1));
    else if (solid.hull) solid.shape = Shrunk(*solid.hull);
    else if (form.radius == 0) solid.shape = std::make_unique<btBoxShape>(solid.half);
    else if (form.half.y == 0) solid.shape = std::make_unique<btSphereShape>(form.radius);
    else solid.shape = std::make_unique<btCapsuleShape>(form.radius, 2 * form.half.y);
    solid.shape->setUserPointer(&solid);
}

}
