#include "engine/physics/matter.h"

/// What happens to all matter within one physics step.
namespace Engine::Physics {

namespace {

constexpr float deepest = 0.02f;    // what a step may sink in; more is held back, so that nothing tunnels
constexpr float whole = 1;

}

/// Walkers move with the frames. Their bodies would kick harder the slower these come, so they follow within the
/// steps, never faster than the walker went.
void Matter::MeasurePace(float seconds)
{
    if (seconds <= 0) return;
    for (Follower& follower : followers) {
        const V3 at = follower.walker->pose.getOrigin();
        const float pace = (at - follower.last).length() / seconds;
        const bool behind = (follower.last - follower.walker->alone->getWorldTransform().getOrigin()).length2() > 1e-6f;
        follower.pace = behind ? std::max(pace, follower.pace) : pace;
        follower.last = at;
    }
}

void Matter::MoveWalkers()
{
    for (const Follower& follower : followers) {
        btRigidBody& body = static_cast<btRigidBody&>(*follower.walker->alone);
        btTransform pose = body.getWorldTransform();
        const V3 way = follower.walker->pose.getOrigin() - pose.getOrigin();
        const float length = way.length(), longest = follower.pace * Clocks::StepLength;
        if (length > longest) pose.getOrigin() += way * (longest / length);
        else pose.setOrigin(follower.walker->pose.getOrigin());
        body.setCenterOfMassTransform(pose);    // with the speed that this takes
        const bool rests = length == 0 && body.getLinearVelocity().isZero();
        body.forceActivationState(rests ? ISLAND_SLEEPING : ACTIVE_TAG);    // what leans on it may sleep too
    }
}

void Matter::Walked(Solid& walker, const V3& centre)
{
    walker.pose.setOrigin(centre);
    Settle(walker);
}

/// Ground and walls join the library's lists when the first body comes near. Most of a town never does, and adding
/// a street at once would take milliseconds.
void Matter::Surround(const Rigid& rigid)
{
    V3 low, high;
    rigid.shape.getAabb(rigid.body.getWorldTransform(), low, high);
    const V3 reach = rigid.body.getLinearVelocity().absolute() * Clocks::StepLength + V3(0.2f, 0.2f, 0.2f);
    const Passage passage((low + high) / 2, V3(0, 0, 0), (high - low) / 2 + reach, whole);
    const auto enlist = [&](Solid& solid) {
        if (solid.alone || !solid.shape) return false;
        solid.alone = std::make_unique<btCollisionObject>();
        solid.alone->setCollisionShape(solid.shape.get());
        solid.alone->setWorldTransform(solid.pose);
        solid.alone->forceActivationState(ISLAND_SLEEPING);    // or what sleeps on it is compared with it in every step
        addCollisionObject(solid.alone.get());
        return false;
    };
    standing.Walk(passage, enlist);
}

void Matter::Step(const V3& gravity)
{
    Refresh();
    if (getGravity() != gravity) setGravity(gravity);
    RollWheels();
    PrepareLinks();
    MoveWalkers();
    for (Rigid* rigid : bodies) {
        if (!std::exchange(rigid->through, false)) rigid->before = rigid->now;
        if (rigid->Moves()) Surround(*rigid);
        if (!rigid->body.isKinematicObject()) continue;
        const bool rests =
            !rigid->goal && rigid->body.getLinearVelocity().isZero() && rigid->body.getAngularVelocity().isZero();
        const btTransform here = rigid->body.getWorldTransform();
        rigid->body.setCenterOfMassTransform(rigid->goal ? rigid->Centred(*rigid->goal) : here);
        rigid->body.forceActivationState(rests ? ISLAND_SLEEPING : ACTIVE_TAG);
        rigid->goal.reset();
    }
    touches.clear();
    step++;
    stepSimulation(Clocks::StepLength, 0);
    std::erase_if(touching, [&](const Pair& pair) { return pair.seen + 2 < step; });
    StrainLinks();

    for (Rigid* rigid : bodies) {
        const btTransform now = rigid->Object();
        if (now == rigid->now) continue;
        rigid->now = now;
        Follow(*rigid);
        Write(*rigid, now);
    }
}

void Matter::Write(Rigid& rigid, const btTransform& pose)
{
    writing = &rigid;
    Object& object = rigid.owner.object;
    object.SetPlace(Out(pose));
    rigid.written = object.WorldPlace();    // asking is what lets the next change be noticed
    for (const Solid* solid : rigid.solids) solid->owner.object.ToWorld();
    writing = nullptr;
}

/// The library loses some of a long way to rounding, always to the same side: 4 mm in 3 s far from the origin.
void Matter::integrateTransforms(btScalar time)
{
    origins.clear();
    for (Rigid* rigid : bodies) {
        origins.push_back(rigid->body.getWorldTransform().getOrigin());
        const V3 spin = rigid->body.getAngularVelocity();
        if (const float speed = spin.length(), most = rigid->owner.fastestSpin; speed > most)
            rigid->body.setAngularVelocity(spin * (most / speed));
    }
    btDiscreteDynamicsWorld::integrateTransforms(time);
    bool held = false;
    for (std::size_t i = 0; i < bodies.size(); i++) {
        Rigid& rigid = *bodies[i];
        rigid.held.setZero();
        if (!rigid.Moves()) continue;
        const V3 from = origins[i], at = rigid.body.getWorldTransform().getOrigin();
        const V3 missing = rigid.lost + rigid.body.getLinearVelocity() * time - (at - from), to = at + missing;
        rigid.lost = missing - (to - at);
        rigid.body.getWorldTransform().setOrigin(to);
        if ((to - from).length2() <= std::min(rigid.reach * rigid.reach / 4, deepest * deepest)) continue;
        rigid.held = HoldBack(rigid, from);
        held |= rigid.owner.Group() && rigid.held.length2() > deepest * deepest;
    }
    if (held) HoldGroups();
}

/// A hand stops at the wall, and he flies on: within the step he would be past his own arm. So nobody of a group gets
/// farther into the wall than the first to meet it. On the ground limbs have time to fold.
void Matter::HoldGroups()
{
    for (const Rigid* first : bodies) {
        const float length = first->held.length();
        if (!first->owner.Group() || length <= deepest) continue;
        const V3 out = first->held / length;
        if (out.dot(getGravity()) < -0.5f * getGravity().length()) continue;
        for (std::size_t i = 0; i < bodies.size(); i++) {
            Rigid& other = *bodies[i];
            if (!SameGroup(other, *first) || !other.held.isZero() || !other.Moves()) continue;
            V3& at = other.body.getWorldTransform().getOrigin();
            at += out * Hold((origins[i] - at).dot(out), 0, length);
            other.lost.setZero();
        }
    }
}

/// Solids follow their bodies after the step, so these still stand where it began. Whoever was stopped there would never
/// touch a slower one ahead, and go on gaining speed behind it.
V3 Matter::Yields(const Solid& other, const V3& way)
{
    if (!other.rigid) return {0, 0, 0};
    const Rigid& rigid = *other.rigid;
    const V3 moved = rigid.body.getWorldTransform().getOrigin() - rigid.Centred(rigid.now).getOrigin();
    return moved.dot(way) > 0 ? moved : V3(0, 0, 0);
}

/// A fast body would pass through a wall between two steps. It is stopped where it touches and keeps its speed, so
/// that the next step finds the contact and lets it bounce. Tells how far that was out of the wall.
V3 Matter::HoldBack(Rigid& rigid, const V3& from)
{
    btTransform pose = rigid.body.getWorldTransform();
    const V3 way = pose.getOrigin() - from;
    pose.setOrigin(from);
    const float most = std::min(deepest, rigid.reach / 2);
    Meeting first;
    const auto search = [&](const RoundBox& core, const V3& move, const Solid& part, const Solid* but) -> const Solid* {
        const Solid* met = nullptr;
        const Passage passage(core.centre, move, core.Extent(), first.time);
        Walk(passage, [&](const Solid& other) {
            if (other.rigid == &rigid || &other == but || !other.shape || other.owner.Leaving()) return false;
            if ((other.rigid && !other.rigid->body.getBroadphaseProxy()->m_collisionFilterMask) || !Meet(part, other))
                return false;
            Meeting found = first;
            const V3 closing = move - Yields(other, way);
            if (Sweep(core, closing, other, found) != Way::Meets) return false;
            if (-found.normal.dot(closing) * (1 - found.time) > most) first = found, met = &other;
            return false;
        });
        return met;
    };
    const Solid *part = nullptr, *wall = nullptr;
    RoundBox core;
    for (const Solid* solid : rigid.solids) {
        if (!solid->shape || solid->mesh) continue;
        btTransform at = solid->inBody;
        at.getOrigin() -= rigid.centre;
        const RoundBox there = solid->Core(pose * at);
        if (const Solid* met = search(there, way, *solid, nullptr)) part = solid, wall = met, core = there;
    }
    if (!wall) return {0, 0, 0};
    const V3 yields = Yields(*wall, way), closing = way - yields;
    const V3 in = -first.normal * 0.002f, met = yields + closing * first.time + in;
    // Along a long wall or the ground it may go on to where the step would have taken it.
    const V3 slide = closing * (1 - first.time) - first.normal * first.normal.dot(closing) * (1 - first.time);
    core.centre += met;
    first.time = 1;
    const bool free = !search(core, slide, *part, wall);
    core.centre += slide - yields;
    rigid.body.getWorldTransform().setOrigin(from + met +
                                             (free && Physics::Touches(core, *wall) ? slide : V3(0, 0, 0)));
    rigid.lost.setZero();
    return first.normal * first.normal.dot(rigid.body.getWorldTransform().getOrigin() - from - way);
}

}
