#include "engine/physics/matter.h"

#include <BulletCollision/CollisionDispatch/btCompoundCompoundCollisionAlgorithm.h>
#include <BulletCollision/CollisionDispatch/btInternalEdgeUtility.h>

/// Who may touch whom, how rough that is, and who is told.
namespace Engine::Physics {

namespace {

Solid& SolidOf(const btCollisionObjectWrapper& side)    // a triangle has no pointer, its mesh has
{
    void* pointer = side.getCollisionShape()->getUserPointer();
    if (!pointer) pointer = side.getCollisionObject()->getCollisionShape()->getUserPointer();
    return *static_cast<Solid*>(pointer);
}

bool MayMeet(const btCollisionShape* a, const btCollisionShape* b)
{
    const auto *first = static_cast<Solid*>(a->getUserPointer()), *second = static_cast<Solid*>(b->getUserPointer());
    return !first || !second || first->matter.Meet(*first, *second);
}

/// Friction and bounce of each solid, and no hops where a ball rolls over the seams of a mesh.
bool Tune(btManifoldPoint& p, const btCollisionObjectWrapper* a, int, int, const btCollisionObjectWrapper* b, int part,
          int index)
{
    const Collider &first = SolidOf(*a).owner, &second = SolidOf(*b).owner;
    p.m_combinedFriction = (first.friction + second.friction) / 2;
    p.m_combinedRestitution = std::max(first.bounce, second.bounce);

    if (b->getCollisionShape()->getShapeType() != TRIANGLE_SHAPE_PROXYTYPE) return true;
    btAdjustInternalEdgeContacts(p, b, a, part, index);
    if (a->getCollisionShape()->getShapeType() != SPHERE_SHAPE_PROXYTYPE) return true;
    const V3 normal = p.m_normalWorldOnB;    // the touching point of a ball turns with it, else its spin lifts the ball
    const float radius = static_cast<const btSphereShape*>(a->getCollisionShape())->getRadius();
    p.m_positionWorldOnA = a->getWorldTransform().getOrigin() - normal * radius;
    p.m_distance1 = (p.m_positionWorldOnA - p.m_positionWorldOnB).dot(normal);
    p.m_positionWorldOnB = p.m_positionWorldOnA - normal * p.m_distance1;
    p.m_localPointA = a->getCollisionObject()->getWorldTransform().invXform(p.m_positionWorldOnA);
    p.m_localPointB = b->getCollisionObject()->getWorldTransform().invXform(p.m_positionWorldOnB);
    return true;
}

V3 VelocityAt(const btCollisionObject& object, const V3& point)
{
    const btRigidBody* body = btRigidBody::upcast(&object);
    return body ? body->getVelocityInLocalPoint(point - body->getWorldTransform().getOrigin()) : V3(0, 0, 0);
}

Solid& PartOf(const btCollisionObject& object, int index)
{
    const btCollisionShape* shape = object.getCollisionShape();
    if (shape->isCompound()) shape = static_cast<const btCompoundShape*>(shape)->getChildShape(index);
    return *static_cast<Solid*>(shape->getUserPointer());
}

}

/// The library asks these for all its worlds.
void Matter::ListenToContacts()
{
    gContactAddedCallback = Tune;
    gCompoundChildShapePairCallback = gCompoundCompoundChildShapePairCallback = MayMeet;
}

/// Contacts are known here, and the velocities are still those of the approach.
void Matter::solveConstraints(btContactSolverInfo& info)
{
    CollectTouches();
    btDiscreteDynamicsWorld::solveConstraints(info);
}

void Matter::CollectTouches()
{
    for (int i = 0; i < dispatcher.getNumManifolds(); i++) {
        const btPersistentManifold& manifold = *dispatcher.getManifoldByIndexInternal(i);
        if (!manifold.getNumContacts()) continue;
        const btCollisionObject &a = *manifold.getBody0(), &b = *manifold.getBody1();
        const Solid& first = PartOf(a, manifold.getContactPoint(0).m_index0);
        const Solid& second = PartOf(b, manifold.getContactPoint(0).m_index1);
        const Pair pair{&first, &second, step};
        const auto place = std::lower_bound(touching.begin(), touching.end(), pair);
        if (place != touching.end() && !(pair < *place)) {
            place->seen = step;
            continue;
        }
        const auto side = [](const Solid& solid) {
            return Touch::Side{solid.owner, solid.rigid ? &solid.rigid->owner : nullptr};
        };
        Touch touch{side(first), side(second), {}, {}, 0};
        bool meets = false;
        for (int k = 0; k < manifold.getNumContacts(); k++) {
            const btManifoldPoint& point = manifold.getContactPoint(k);
            const V3 velocity = VelocityAt(b, point.m_positionWorldOnB) - VelocityAt(a, point.m_positionWorldOnA);
            meets |=
                point.getDistance() <= velocity.dot(point.m_normalWorldOnB) * Clocks::StepLength;    // in this step
            if (k == 0) touch.velocity = Out(velocity);
            touch.points[touch.count++] = {Out(point.m_positionWorldOnB), Out(point.m_normalWorldOnB)};
        }
        if (!meets) continue;    // who passes close by has points too
        touching.insert(place, pair);
        touches.push_back(touch);
    }
}

}
