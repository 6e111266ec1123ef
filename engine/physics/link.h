#pragma once

#include "engine/physics/joint.h"
#include "engine/physics/rigid.h"

#include <BulletDynamics/ConstraintSolver/btGeneric6DofSpring2Constraint.h>

namespace Engine::Physics {

/// A joint as the simulation sees it. Of its three axes x is the joint's own and y the one that a limb swings about.
struct Link {
    explicit Link(Joint& owner) : owner(owner) {}
    ~Link() { Part(); }

    Joint& owner;
    Rigid *own = nullptr, *other = nullptr;                   // none: never joined, broken, or one of them is gone
    btTransform inOwn, inOther;                               // from their objects
    std::unique_ptr<btGeneric6DofSpring2Constraint> joint;    // while it holds
    btJointFeedback load;
    float held[3] = {};    // N·s along each axis, in the last step

    void Join(Rigid& mine, Rigid& theirs);
    void Part();
    Rigid& Beside(const Rigid& one) const { return &one == own ? *other : *own; }
    void Fit();    // to the centres of mass, which may have moved

    // The library counts angles the other way round. These are degrees that the own body has turned about the axis.
    float Angle(int axis) const { return -joint->getAngle(axis) * DegreesPerRadian; }
    void Limit(int axis, float low, float high);
    void LimitNear(int axis, float low, float high);                       // free while it's far from both
    void Resist(int axis, float low, float high, const Spring& spring);    // what goes beyond
    void PullBack(float longestGap);
    void TurnBack(int axis, float low, float high);
    bool Overloaded(float force, float torque) const;
};

}
