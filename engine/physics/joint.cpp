#include "engine/physics/joint.h"

#include "engine/data/scene_file.h"
#include "engine/physics/link.h"
#include "engine/physics/matter.h"
#include "engine/physics/space.h"

namespace Engine::Physics {

COMPONENT(LimbJoint)
COMPONENT(Hinge)

Joint::Joint() : link(std::make_unique<Link>(*this)) {}
Joint::~Joint() = default;

void Joint::Enabled()
{
    if (link->own) Space::Of(world).matter->Tie(*link);
    else if (to && object.Get<Body>()) Join(*to);
}
void Joint::Disabled() { Space::Of(world).matter->Untie(*link); }

void Joint::Join(Body& other)
{
    Matter& matter = *Space::Of(world).matter;
    Body* own = object.Get<Body>();
    if (!own || own == &other) return Log::Error("A joint hangs the body of its object on another one", &object);
    matter.Untie(*link);
    to = other;
    matter.Refresh();
    link->Join(*own->rigid, *other.rigid);
    if (Live()) matter.Tie(*link);
}

bool Joint::Holds() const { return link->joint != nullptr; }

float Joint::Angle() const
{
    if (!Holds()) return 0;
    link->own->matter->Refresh();
    link->joint->calculateTransforms();
    return link->Angle(0);
}

void LimbJoint::Prepare(Link& link) const
{
    link.own->Settle(true), link.other->Settle(true);
    const float low = -highTwist, high = -lowTwist;
    const auto beyond = [&](const Spring& spring) { return spring.strength > 0 ? farthest : 0; };
    link.LimitNear(0, low - beyond(twistSpring), high + beyond(twistSpring));
    link.LimitNear(1, -swing - beyond(swingSpring), swing + beyond(swingSpring));
    link.LimitNear(2, -sideSwing - beyond(swingSpring), sideSwing + beyond(swingSpring));
    link.Resist(0, low, high, twistSpring);
    link.Resist(1, -swing, swing, swingSpring);
    link.Resist(2, -sideSwing, sideSwing, swingSpring);
}

bool LimbJoint::Strain(Link& link) const
{
    link.TurnBack(0, -highTwist - farthest, -lowTwist + farthest);
    link.PullBack(longestGap);
    return false;
}

void Hinge::Prepare(Link& link) const
{
    btGeneric6DofSpring2Constraint& joint = *link.joint;
    link.Limit(0, low, high), link.Limit(1, 0, 0), link.Limit(2, 0, 0);
    joint.setBounce(3, bounce);
    joint.enableSpring(3, spring.strength > 0);
    joint.setStiffness(3, spring.strength, false), joint.setDamping(3, spring.damping);
    joint.setEquilibriumPoint(3, -rest / DegreesPerRadian);
}

bool Hinge::Strain(Link& link) const { return link.Overloaded(breakForce, breakTorque); }

}
