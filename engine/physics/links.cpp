#include "engine/physics/link.h"
#include "engine/physics/matter.h"

/// How bodies hang together.
namespace Engine::Physics {

void Link::Join(Rigid& mine, Rigid& theirs)
{
    Part();
    own = &mine, other = &theirs;
    own->links.push_back(this), other->links.push_back(this);

    const Object& object = mine.owner.object;
    const Vec3 x = Normal(owner.axis), swing = OnPlane(owner.SwingAxis(), x);
    const Vec3 y = Normal(Length(swing) > 0.001f ? swing : FromTo(Right, x) * Up), z = Cross(x, y);
    inOwn.setBasis(btMatrix3x3(x.x, y.x, z.x, x.y, y.y, z.y, x.z, y.z, z.z));
    inOwn.setOrigin(In(owner.anchor * object.Scale()));
    const btTransform way = In(theirs.owner.object.WorldPlace()).inverseTimes(In(object.WorldPlace()));
    inOther = way * inOwn;

    // That is how they are drawn. In truth the other one may be farther on its way.
    if (!mine.matter || !theirs.matter || mine.owner.Kinematic()) return;
    mine.Put(theirs.now * way);
    mine.before = theirs.before * way;
    mine.matter->Follow(mine);
}

void Link::Part()
{
    if (!own) return;
    std::erase(own->links, this), std::erase(other->links, this);
    own = other = nullptr;
}

void Link::Fit()
{
    const btTransform a(inOther.getBasis(), inOther.getOrigin() - other->centre);
    const btTransform b(inOwn.getBasis(), inOwn.getOrigin() - own->centre);
    if (joint->getFrameOffsetA() == a && joint->getFrameOffsetB() == b) joint->calculateTransforms();
    else joint->setFrames(a, b);
}

void Link::Limit(int axis, float low, float high)
{
    const float most = axis == 1 ? 85 : 179;    // the three angles are no longer clear beyond
    if (high - low >= 360) joint->setLimit(3 + axis, 1, -1);
    else
        joint->setLimitReversed(3 + axis, std::max(low, -most) / DegreesPerRadian,
                                std::min(high, most) / DegreesPerRadian);
}

/// The solver pays for each limit in every pass. What a limb may turn in a step is left as a margin.
void Link::LimitNear(int axis, float low, float high)
{
    constexpr float margin = 14;    // degrees: 12 rad/s
    const float angle = Angle(axis);
    if (low < angle - margin && angle + margin < high) joint->setLimit(3 + axis, 1, -1);
    else Limit(axis, low, high);
}

/// Solved for the speed after it, since a hand is too light for such springs.
void Link::Resist(int axis, float low, float high, const Spring& spring)
{
    constexpr float dt = Clocks::StepLength;
    const float angle = Angle(axis), beyond = (angle - Hold(angle, low, high)) / DegreesPerRadian;
    if (beyond == 0 || spring.strength <= 0) return;
    const V3 about = joint->getAxis(axis);
    btRigidBody &a = other->body, &b = own->body;
    const float speed = (b.getAngularVelocity() - a.getAngularVelocity()).dot(about);
    const float yields = (a.getInvInertiaTensorWorld() * about + b.getInvInertiaTensorWorld() * about).dot(about);
    const float push = -dt * (spring.strength * (beyond + dt * speed) + spring.damping * speed) /
                       (1 + dt * (spring.damping + dt * spring.strength) * yields);
    if (push * beyond >= 0) return;    // it comes back fast enough
    b.applyTorqueImpulse(about * push), a.applyTorqueImpulse(about * -push);
}

void Link::PullBack(float longestGap)
{
    if (own->body.isStaticOrKinematicObject()) return;
    btTransform& pose = own->body.getWorldTransform();
    const V3 gap = other->body.getWorldTransform() * joint->getFrameOffsetA().getOrigin() -
                   pose * joint->getFrameOffsetB().getOrigin();
    const float length = gap.length();
    if (length > longestGap) {
        const V3 from = pose.getOrigin();
        pose.getOrigin() += gap * (1 - longestGap / length);
        own->matter->HoldBack(*own, from);    // through no wall
    }
    if (length > 0.009f) own->body.setDeactivationTime(0);    // nobody falls asleep out of joint
}

void Link::TurnBack(int axis, float low, float high)
{
    joint->calculateTransforms();
    const float angle = Angle(axis), beyond = angle - Hold(angle, low, high);
    if (beyond == 0 || own->body.isStaticOrKinematicObject()) return;
    btTransform& pose = own->body.getWorldTransform();
    const V3 anchor = pose * joint->getFrameOffsetB().getOrigin();
    const btMatrix3x3 turn(btQuaternion(joint->getAxis(axis), -beyond / DegreesPerRadian));
    pose = btTransform(turn * pose.getBasis(), anchor + turn * (pose.getOrigin() - anchor));
}

/// The library has one limit for forces and torques alike.
bool Link::Overloaded(float force, float torque) const
{
    const V3 arm = own->body.getWorldTransform().getBasis() * joint->getFrameOffsetB().getOrigin();
    const V3 twist = load.m_appliedTorqueBodyB - arm.cross(load.m_appliedForceBodyB);
    return (force > 0 && load.m_appliedForceBodyB.length() > force) || (torque > 0 && twist.length() > torque);
}

void Matter::Tie(Link& link)
{
    if (link.joint || !link.own || !link.own->matter || !link.other->matter || !link.owner.Live()) return;
    const btTransform none = btTransform::getIdentity();
    link.joint = std::make_unique<btGeneric6DofSpring2Constraint>(link.other->body, link.own->body, none, none);
    link.joint->setLinearLowerLimit(V3(0, 0, 0)), link.joint->setLinearUpperLimit(V3(0, 0, 0));
    link.load = {};
    link.joint->setJointFeedback(&link.load);
    link.joint->setUserConstraintPtr(&link);
    std::ranges::fill(link.held, 0.f);
    addConstraint(link.joint.get());
    links.push_back(&link);
    Forget(link.own->body, link.other->body);
}

void Matter::Untie(Link& link)
{
    if (!link.joint) return;
    removeConstraint(link.joint.get());
    link.joint.reset();
    std::erase(links, &link);
    link.own->Settle(false), link.other->Settle(false);
    Forget(link.own->body, link.other->body);
}

bool Matter::Tied(const Rigid& a, const Rigid& b)
{
    return std::any_of(a.links.begin(), a.links.end(),
                       [&](const Link* link) { return link->joint && &link->Beside(a) == &b; });
}

/// Their numbers may have changed since the last step.
void Matter::PrepareLinks()
{
    for (Link* link : links) {
        btRigidBody &a = link->own->body, &b = link->other->body;
        if (!a.isActive() && !b.isActive()) continue;
        if (!a.isActive()) a.activate();    // the library forgets to, when the game moves the other
        if (!b.isActive()) b.activate();
        link->Fit();
        link->owner.Prepare(*link);
    }
}

void Matter::StrainLinks()
{
    broken.clear();
    for (std::size_t i = 0; i < links.size();) {    // parents first, so that a whole arm is pulled back
        Link& link = *links[i];
        if (!link.own->body.isActive() || !link.owner.Strain(link)) {
            i++;
            continue;
        }
        broken.push_back(link.owner);
        link.owner.to = nullptr;
        Untie(link);
        link.Part();
    }
}

/// What hangs on a body that the game has set elsewhere, unless the game has set that too.
void Matter::Bring(Rigid& rigid, const btTransform& from, bool drawnOnItsWay)
{
    const btTransform way = rigid.now * from.inverse();
    std::vector<Rigid*> all{&rigid};
    for (std::size_t i = 0; i < all.size(); i++)
        for (const Link* link : all[i]->links) {
            Rigid& next = link->Beside(*all[i]);
            if (!link->joint || next.owner.Kinematic() || SetByGame(next)) continue;
            if (std::find(all.begin(), all.end(), &next) != all.end()) continue;
            const btTransform before = next.through ? next.before : next.now;
            next.Put(way * next.now);
            if (drawnOnItsWay) next.before = before, next.through = true;
            Write(next, next.now);
            Follow(next);
            next.body.activate();
            all.push_back(&next);
        }
}

}
