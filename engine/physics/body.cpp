#include "engine/physics/body.h"

#include "engine/core/log.h"
#include "engine/data/scene_file.h"
#include "engine/physics/matter.h"
#include "engine/physics/space.h"

namespace Engine::Physics {

COMPONENT(Body)

namespace {

bool Finite(Vec3 v, const Body& body)
{
    if (std::isfinite(Dot(v, v))) return true;
    Log::Error("A body takes no velocity or push that is not finite", &body.object);
    return false;
}

}

Body::Body() : rigid(std::make_unique<Rigid>(*this)) {}
Body::~Body() = default;

void Body::Enabled() { Space::Of(world).matter->Join(*rigid); }
void Body::Disabled() { Space::Of(world).matter->Leave(*rigid); }

void Body::Moved()
{
    if (Matter* matter = rigid->matter; matter && !matter->Writes(*rigid)) matter->Changed(*rigid);
}

void Body::Change()
{
    if (!rigid->matter) return;
    rigid->reshaped = true;
    rigid->matter->Changed(*rigid);
}

Rigid& Body::Now() const
{
    if (rigid->matter) rigid->matter->Refresh();
    return *rigid;
}

void Body::SetMass(float kilograms) { mass = std::max(kilograms, 0.0001f), Change(); }
void Body::SetKinematic(bool on)
{
    if (std::exchange(kinematic, on) != on) Change();
}
void Body::SetCollides(bool on)
{
    if (std::exchange(collides, on) != on) Change();
}
void Body::SetUpright(bool on)
{
    if (std::exchange(upright, on) != on) Change();
}
void Body::SetGroup(std::uint32_t number)
{
    if (std::exchange(group, number) != number) Change();
}
void Body::SetGravity(bool on) { gravity = on, Change(); }
void Body::SetDamping(float moving, float turning) { damping = moving, spinDamping = turning, Change(); }

void Body::SetCentre(Vec3 inOwnSpace)
{
    rigid->centre = In(inOwnSpace * object.Scale()), rigid->centred = true;
    Change();
}
Vec3 Body::Centre() const { return Out(Now().body.getWorldTransform().getOrigin()); }

Vec3 Body::Velocity() const { return Out(Now().body.getLinearVelocity()); }
Vec3 Body::Spin() const { return Out(Now().body.getAngularVelocity()); }
Vec3 Body::VelocityAt(Vec3 point) const
{
    const btRigidBody& body = Now().body;
    return Out(body.getVelocityInLocalPoint(In(point) - body.getWorldTransform().getOrigin()));
}

void Body::SetVelocity(Vec3 velocity)
{
    if (!Finite(velocity, *this) || kinematic) return;
    Now().body.setLinearVelocity(In(velocity));
    if (velocity != Vec3{}) Wake();
}
void Body::SetSpin(Vec3 spin)
{
    if (!Finite(spin, *this) || kinematic) return;
    Now().body.setAngularVelocity(In(spin));
    if (spin != Vec3{}) Wake();
}

void Body::Push(Vec3 push, By how) { PushAt(Centre(), push, how); }

void Body::PushAt(Vec3 point, Vec3 push, By how)
{
    if (!Finite(push, *this) || !Finite(point, *this) || kinematic) return;
    btRigidBody& body = Now().body;
    const V3 arm = In(point) - body.getWorldTransform().getOrigin();
    const V3 force = In(push) * (how == By::Acceleration || how == By::Speed ? mass : 1.f);
    if (how == By::Force || how == By::Acceleration) body.applyForce(force, arm);
    else body.applyImpulse(force, arm);
    if (push != Vec3{}) Wake();
}

void Body::Twist(Vec3 twist, By how)
{
    if (!Finite(twist, *this) || kinematic) return;
    btRigidBody& body = Now().body;
    V3 torque = In(twist);
    if (how == By::Acceleration || how == By::Speed) torque = body.getInvInertiaTensorWorld().inverse() * torque;
    if (how == By::Force || how == By::Acceleration) body.applyTorque(torque);
    else body.applyTorqueImpulse(torque);
    if (twist != Vec3{}) Wake();
}

void Body::MoveTo(const Place& place)
{
    Rigid& here = Now();
    if (!here.matter || !Finite(place.position, *this)) return object.SetPlace(place);
    if (kinematic) {
        here.goal = In(place);
        return;
    }
    const btTransform before = here.through ? here.before : here.now, from = here.now;
    here.Put(In(place));
    here.before = before, here.through = true;
    here.matter->Write(here, here.now);
    here.matter->Follow(here);
    here.matter->Bring(here, from, true);
    Wake();
}

bool Body::Asleep() const { return !Now().body.isActive(); }
void Body::Sleep()
{
    btRigidBody& body = Now().body;
    body.setLinearVelocity(V3(0, 0, 0)), body.setAngularVelocity(V3(0, 0, 0));
    body.forceActivationState(ISLAND_SLEEPING);
}
void Body::Wake()
{
    Now().body.forceActivationState(ACTIVE_TAG);
    rigid->body.setDeactivationTime(0);
}

std::vector<Collider*> Body::Colliders(bool inactive) const
{
    std::vector<Collider*> own = object.AllBelow<Collider>(inactive);
    std::erase_if(own, [&](const Collider* collider) {
        return collider->Body() != this || (!inactive && !collider->IsEnabled());
    });
    return own;
}

}
