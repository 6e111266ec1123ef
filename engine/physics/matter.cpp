#include "engine/physics/matter.h"

#include "engine/core/log.h"

/// Who is there, and as what: the trees and the library's lists follow the components.
namespace Engine::Physics {

namespace {

bool Near(float a, float b) { return std::fabs(a - b) <= 1e-6f * (1 + std::fabs(a)); }
bool Near(Vec3 a, Vec3 b) { return Near(a.x, b.x) && Near(a.y, b.y) && Near(a.z, b.z); }
bool Near(Quat a, Quat b)
{
    const float same = Dot(a, b) < 0 ? -1.f : 1.f;    // -b is the same rotation
    return Near(Vec3{a.x, a.y, a.z}, Vec3{b.x, b.y, b.z} * same) && Near(a.w, b.w * same);
}

bool Near(const btTransform& a, const btTransform& b)
{
    const btMatrix3x3 &p = a.getBasis(), &q = b.getBasis();
    return (a.getOrigin() - b.getOrigin()).length2() < 1e-10f && (p[0] - q[0]).length2() < 1e-10f &&
           (p[1] - q[1]).length2() < 1e-10f && (p[2] - q[2]).length2() < 1e-10f;
}

bool Finite(const Place& place)
{
    return std::isfinite(Dot(place.position, place.position)) && std::isfinite(Dot(place.rotation, place.rotation));
}

}

/// Whom the library need not compare at all.
bool Library::Groups::needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const
{
    const bool wanted =
        a->m_collisionFilterGroup & b->m_collisionFilterMask && b->m_collisionFilterGroup & a->m_collisionFilterMask;
    const auto rigid = [](const btBroadphaseProxy* proxy) {
        return static_cast<const Rigid*>(static_cast<btCollisionObject*>(proxy->m_clientObject)->getUserPointer());
    };
    const Rigid *first = rigid(a), *second = rigid(b);
    return wanted && !(first && second && SameGroup(*first, *second));
}

Matter::Matter() : btDiscreteDynamicsWorld(&dispatcher, &pairs, &solver, &setup)
{
    std::fill(std::begin(layers), std::end(layers), ~0u);
    pairs.getOverlappingPairCache()->setOverlapFilterCallback(&groups);
    setForceUpdateAllAabbs(false);                             // what rests costs nothing
    getSolverInfo().m_splitImpulsePenetrationThreshold = 0;    // pushing out of a wall adds no speed
    getSolverInfo().m_minimumSolverBatchSize = 1;              // nobody's passes depend on who else is in town
    gDeactivationTime = 0.75f;
    ListenToContacts();
}

Matter::~Matter()
{
    while (getNumCollisionObjects()) removeCollisionObject(getCollisionObjectArray()[0]);
}

Solid& Matter::Know(Collider& collider)
{
    if (!collider.solid) collider.solid = std::make_unique<Solid>(collider, *this);
    return *collider.solid;
}

void Matter::Changed(Solid& solid)
{
    if (!std::exchange(solid.stale, true)) solids.push_back(&solid);
}

void Matter::Changed(Rigid& rigid)
{
    if (!std::exchange(rigid.stale, true)) rigids.push_back(&rigid);
}

void Matter::Join(Rigid& rigid)
{
    const auto depth = [](const Rigid* body) {
        int above = 0;
        for (const Object* object = &body->owner.object; object; object = object->Parent()) above++;
        return above;
    };
    const auto deeper = [&](const Rigid* a, const Rigid* b) { return depth(a) < depth(b); };
    bodies.insert(std::upper_bound(bodies.begin(), bodies.end(), &rigid, deeper), &rigid);
    rigid.matter = this, rigid.reshaped = true;
    rigid.written = rigid.owner.object.WorldPlace();
    rigid.Put(Finite(rigid.written) ? In(rigid.written) : btTransform::getIdentity());
    Changed(rigid);
    for (const Collider* collider : rigid.owner.object.AllBelow<Collider>())
        if (collider->solid && collider->solid->IsFound()) Changed(*collider->solid);
    for (Link* link : rigid.links) Tie(*link);
}

void Matter::Leave(Rigid& rigid)
{
    for (Link* link : rigid.links) Untie(*link);
    std::erase(bodies, &rigid);
    std::erase(rigids, &rigid);
    for (Tyre* tyre : tyres)
        if (tyre->rigid == &rigid) tyre->rigid = nullptr;
    rigid.matter = nullptr;
    removeRigidBody(&rigid.body);
    const std::vector<Solid*> parts = rigid.solids;
    for (Solid* solid : parts) Exit(*solid), Changed(*solid);    // without the body each stands by itself
    std::erase(rigids, &rigid);
    rigid.stale = false;
}

void Matter::Leave(Solid& solid)
{
    std::erase(solids, &solid);
    solid.stale = false;
    Exit(solid);
}

void Matter::ReadChanges()
{
    for (std::size_t i = 0; i < rigids.size(); i++) Read(*rigids[i]);
    for (std::size_t i = 0; i < solids.size(); i++) Read(*solids[i]);
    solids.clear();
    for (Rigid* rigid : rigids) {
        rigid->stale = false;
        if (!std::exchange(rigid->reshaped, false)) continue;
        rigid->Weigh();
        Enlist(*rigid);
    }
    rigids.clear();
}

bool Matter::SetByGame(const Rigid& rigid)
{
    const Place place = rigid.owner.object.WorldPlace();
    return !Near(place.position, rigid.written.position) || !Near(place.rotation, rigid.written.rotation);
}

/// The layer writes places too. Only what differs from the latest of them comes from the game.
void Matter::Read(Rigid& rigid)
{
    const Place place = rigid.owner.object.WorldPlace();
    const bool moved = !Near(place.position, rigid.written.position);
    const bool turned = !Near(place.rotation, rigid.written.rotation);
    if (!moved && !turned) return;
    if (!Finite(place)) {
        Log::Error("A body can't stand at a place that is not finite", &rigid.owner.object);
        return Write(rigid, rigid.now);
    }
    const btTransform there = In(place), from = rigid.now;
    rigid.written = place;
    rigid.Put(btTransform(turned ? there.getBasis() : rigid.now.getBasis(),
                          moved ? there.getOrigin() : rigid.now.getOrigin()));
    rigid.body.activate();
    if (rigid.body.isInWorld()) updateSingleAabb(&rigid.body);
    for (const Solid* solid : rigid.solids) Wake(solid->Reach());
    Follow(rigid);
    Bring(rigid, from, false);
}

void Matter::Read(Solid& solid)
{
    const Collider& collider = solid.owner;
    solid.stale = false;
    const Place place{collider.object.ToWorld().Point(collider.Centre()), collider.object.Rotation()};
    const Form form = FormOf(collider);
    const bool faces = form.kind == Shape::Hull || form.kind == Shape::Mesh;
    if (!Finite(place) || !std::isfinite(Dot(form.half, form.half) + form.radius))
        return Log::Error("A collider's place and size must be finite", &collider.object);
    if (faces && !form.surface) return Log::Error("This kind of collider needs a mesh", &collider.object);
    if (form.kind > Shape::Mesh && form.kind != Shape::Walker)
        return Log::Error("There is no such kind of collider", &collider.object);

    Body* body = form.kind == Shape::Walker ? nullptr : collider.object.Above<Body>();
    Rigid* rigid = body && body->rigid->matter ? body->rigid.get() : nullptr;
    const bool anew = !solid.IsFound() || form != solid.form || rigid != solid.rigid;
    if (anew) {
        Exit(solid);
        if (form != solid.form || (!solid.shape && !form.trigger)) Build(solid, form);
        Enter(solid, rigid);
    }

    btTransform pose = In(place);
    if (form.kind == Shape::Walker) pose.getBasis().setIdentity();
    if (rigid) {
        const btTransform inBody = In(body->object.WorldPlace()).inverseTimes(pose);    // both as they are drawn
        if (anew || !Near(inBody, solid.inBody)) {
            solid.inBody = inBody;
            rigid->reshaped = true;
            Changed(*rigid);
        }
        pose = rigid->now * solid.inBody;
    } else if (!anew && Near(pose, solid.pose)) return;
    if (solid.IsFound() && !rigid && !form.trigger) Wake(solid.Reach());    // nothing rests on a trigger
    solid.pose = pose;
    Settle(solid);
    if (!solid.alone) return;
    solid.alone->setWorldTransform(pose), solid.alone->setInterpolationWorldTransform(pose);
    updateSingleAabb(solid.alone.get());
    for (Follower& follower : followers)
        if (follower.walker == &solid) follower.last = pose.getOrigin(), follower.pace = 0;    // that was no walking
}

void Matter::Enter(Solid& solid, Rigid* rigid)
{
    solid.rigid = rigid;
    if (rigid) rigid->solids.push_back(&solid);
    const bool walks = solid.form.kind == Shape::Walker;
    solid.tree = solid.form.trigger ? &triggers : rigid ? &moving : walks ? &walkers : &standing;
    if (!walks) return;
    solid.alone = std::make_unique<btRigidBody>(0.f, nullptr, solid.shape.get());
    solid.alone->setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT);
    addRigidBody(static_cast<btRigidBody*>(solid.alone.get()));
    followers.push_back({&solid, solid.pose.getOrigin()});
}

void Matter::Exit(Solid& solid)
{
    if (solid.IsFound()) {
        const btDbvtVolume bounds = solid.Reach();
        solid.tree->Take(std::exchange(solid.leaf, -1));
        Wake(bounds);    // what rested on it must notice
    }
    for (Tyre* tyre : tyres)
        if (tyre->ground == &solid) tyre->ground = nullptr;
    if (solid.alone && solid.form.kind == Shape::Walker) removeRigidBody(static_cast<btRigidBody*>(solid.alone.get()));
    else if (solid.alone) removeCollisionObject(solid.alone.get());
    solid.alone.reset();
    if (Rigid* rigid = std::exchange(solid.rigid, nullptr)) {
        std::erase(rigid->solids, &solid);
        rigid->reshaped = true;
        Changed(*rigid);
    }
    std::erase_if(followers, [&](const Follower& follower) { return follower.walker == &solid; });
    std::erase_if(touching, [&](const Pair& pair) { return pair.first == &solid || pair.second == &solid; });
}

void Matter::Settle(Solid& solid)
{
    if (solid.IsFound()) solid.tree->Move(solid.leaf, Bounds(solid));
    else solid.leaf = solid.tree->Add(Bounds(solid), solid);
}

void Matter::Follow(const Rigid& rigid)
{
    for (Solid* solid : rigid.solids) {
        solid->pose = rigid.now * solid->inBody;
        Settle(*solid);
    }
}

void Matter::Enlist(Rigid& rigid)
{
    btRigidBody& body = rigid.body;
    const Vec3 velocity = Out(body.getLinearVelocity()), spin = Out(body.getAngularVelocity());
    removeRigidBody(&body);
    const bool kinematic = rigid.owner.Kinematic();
    const int others =
        body.getCollisionFlags() & ~btCollisionObject::CF_KINEMATIC_OBJECT & ~btCollisionObject::CF_STATIC_OBJECT;
    body.setCollisionFlags(others | (kinematic ? btCollisionObject::CF_KINEMATIC_OBJECT : 0));
    body.setDamping(rigid.owner.damping, rigid.owner.spinDamping);
    const int flags = body.getFlags() & ~BT_DISABLE_WORLD_GRAVITY;
    body.setFlags(flags | (rigid.owner.gravity ? 0 : BT_DISABLE_WORLD_GRAVITY));
    if (!rigid.owner.gravity) body.setGravity(V3(0, 0, 0));
    if (rigid.owner.collides) addRigidBody(&body);
    else addRigidBody(&body, 0, 0);
    body.setAngularFactor(rigid.owner.upright ? V3(0, 1, 0) : V3(1, 1, 1));
    body.setLinearVelocity(kinematic ? V3(0, 0, 0) : In(velocity));
    body.setAngularVelocity(kinematic ? V3(0, 0, 0) : In(spin) * body.getAngularFactor());
    body.forceActivationState(ACTIVE_TAG);
    body.setDeactivationTime(0);
}

void Matter::Wake(const btDbvtVolume& near)
{
    constexpr float whole = 1;
    const Passage passage(near.Center(), V3(0, 0, 0), near.Extents() + V3(0.05f, 0.05f, 0.05f), whole);
    const auto wake = [](Solid& solid) {
        if (!solid.rigid->body.isStaticOrKinematicObject()) solid.rigid->body.activate();
        return false;
    };
    moving.Walk(passage, wake);
    for (const Tyre* tyre : tyres)
        if (tyre->rigid && tyre->ground && passage.Meets(tyre->point, tyre->point)) tyre->rigid->body.activate();
}

bool Matter::Meet(const Solid& a, const Solid& b) const
{
    if (!(layers[a.owner.object.layer & 31] >> (b.owner.object.layer & 31) & 1)) return false;
    const auto passes = [](const Solid& by, const Solid& who) {
        return !by.owner.meetsWalkers && who.form.kind == Shape::Walker;
    };
    if (passes(a, b) || passes(b, a)) return false;
    if (a.rigid && b.rigid && (SameGroup(*a.rigid, *b.rigid) || Tied(*a.rigid, *b.rigid))) return false;
    return std::find(a.ignored.begin(), a.ignored.end(), &b) == a.ignored.end();
}

void Matter::Ignore(Solid& a, Solid& b, bool on)
{
    const bool known = std::find(a.ignored.begin(), a.ignored.end(), &b) != a.ignored.end();
    if (known == on) return;
    if (on) a.ignored.push_back(&b), b.ignored.push_back(&a);
    else std::erase(a.ignored, &b), std::erase(b.ignored, &a);

    const auto listed = [](Solid& solid) -> btCollisionObject* {
        return solid.rigid ? &solid.rigid->body : solid.alone.get();
    };
    btCollisionObject *first = listed(a), *second = listed(b);
    if (first && second) Forget(*first, *second);
}

void Matter::Forget(btCollisionObject& a, btCollisionObject& b)
{
    if (!a.getBroadphaseHandle() || !b.getBroadphaseHandle()) return;
    auto& overlapping = *getPairCache();
    if (btBroadphasePair* pair = overlapping.findPair(a.getBroadphaseHandle(), b.getBroadphaseHandle()))
        overlapping.cleanOverlappingPair(*pair, &dispatcher);
    a.activate(), b.activate();
}

}
