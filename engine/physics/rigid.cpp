#include "engine/physics/rigid.h"

#include "engine/physics/link.h"

namespace Engine::Physics {

namespace {

float VolumeOf(const Solid& solid)
{
    const RoundBox core = solid.Core(btTransform::getIdentity());
    if (solid.radius > 0) return SIMD_PI * solid.radius * solid.radius * (2 * core.half.y() + solid.radius * 4 / 3);
    return 8 * core.half.x() * core.half.y() * core.half.z() * (solid.hull ? 0.6f : 1.f);
}

}

Rigid::Rigid(Body& owner)
    : owner(owner), body(btRigidBody::btRigidBodyConstructionInfo(1, nullptr, &shape, V3(1, 1, 1)))
{
    body.setUserPointer(this);
    body.setFlags(0);    // no gyroscopic term: a free body keeps its spin
    Settle(false);
    body.setCollisionFlags(btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK);
    now = before = btTransform::getIdentity();
}

Rigid::~Rigid()
{
    while (!links.empty()) links.back()->Part();
}

/// Limbs on their limits never come to rest completely. The library's 0.8 m/s would stop a creeping car.
void Rigid::Settle(bool soon)
{
    soon ? body.setSleepingThresholds(0.25f, 1.2f) : body.setSleepingThresholds(0.03f, 0.02f);
}

void Rigid::Put(const btTransform& object)
{
    const btTransform pose = Centred(object);
    body.setWorldTransform(pose), body.setInterpolationWorldTransform(pose);
    body.updateInertiaTensor();
    now = before = Object();    // as it will read when nothing has moved
    lost.setZero();
    goal.reset();
}

void Rigid::Weigh()
{
    float volume = 0;
    V3 middle(0, 0, 0);
    reach = 1;
    for (const Solid* solid : solids) {
        if (!solid->shape) continue;
        const RoundBox core = solid->Core(solid->inBody);
        const float own = VolumeOf(*solid);
        volume += own, middle += core.centre * own;
        reach = std::min(reach, (solid->radius > 0 ? 0 : core.half[core.half.minAxis()]) + solid->radius);
    }
    const V3 speed = body.getLinearVelocity();
    if (!centred) centre = volume > 0 ? middle / volume : V3(0, 0, 0);

    while (shape.getNumChildShapes()) shape.removeChildShapeByIndex(shape.getNumChildShapes() - 1);
    const float mass = owner.Kinematic() ? 0 : owner.Mass();
    V3 inertia(0, 0, 0);
    for (const Solid* solid : solids) {
        if (!solid->shape) continue;
        btTransform pose = solid->inBody;
        pose.getOrigin() -= centre;
        shape.addChildShape(pose, solid->shape.get());
        const float share = mass * VolumeOf(*solid) / std::max(volume, 1e-9f);
        V3 own(0, 0, 0);
        if (share > 0) solid->shape->calculateLocalInertia(share, own);
        const V3& away = pose.getOrigin();
        for (int i = 0; i < 3; i++) {    // the turn about other axes than these is left out
            const V3& row = pose.getBasis()[i];
            inertia[i] += (row * row).dot(own) + share * (away.length2() - away[i] * away[i]);
        }
    }
    if (volume <= 0) inertia.setValue(mass, mass, mass);    // nothing solid: it turns like a ball
    body.setMassProps(mass, inertia);
    const btTransform pose = Centred(now);
    body.setWorldTransform(pose), body.setInterpolationWorldTransform(pose);
    body.updateInertiaTensor();
    body.setLinearVelocity(speed);
    now = Object();
}

}
