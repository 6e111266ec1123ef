#pragma once

#include "engine/physics/body.h"

namespace Engine::Physics {

struct Link;

/// N·m for each radian, and for each radian a second.
struct Spring {
    float strength = 0, damping = 0;

    FIELDS(Spring, strength, damping)
};

/// Hangs the body of its object on another one. The two pass through each other, and when the game sets one of them
/// elsewhere, the other comes along.
class Joint : public Component {
public:
    using Needs = Types<Body>;

    Joint();
    ~Joint() override;

    // set in the scene, or before Join
    Ref<Body> to;
    Vec3 anchor, axis = Right;    // in own space

    void Join(Body& other);    // as the two stand now
    bool Holds() const;        // neither broken nor switched off, and both are there
    float Angle() const;       // degrees that its body has turned about the axis since, 0 when it doesn't hold

    void Enabled() override;
    void Disabled() override;

protected:
    friend Link;
    friend Matter;
    virtual Vec3 SwingAxis() const { return {}; }
    virtual void Prepare(Link& link) const = 0;    // for a step, by the numbers as they are now
    virtual bool Strain(Link& link) const = 0;     // after it; true when it broke

    std::unique_ptr<Link> link;    // its half in the simulation
};

/// A limb of somebody who falls: it twists about its axis and swings about the two across it. A twist is positive when
/// the limb has turned by a negative angle.
class LimbJoint final : public Joint {
public:
    Vec3 swingAxis = Forward;    // set before Join too

    // set at any time
    float lowTwist = -40, highTwist = 40;             // degrees
    float swing = 55, sideSwing = 35;                 // to both sides: about the swing axis, about the third one
    Spring twistSpring{15, 3}, swingSpring{25, 4};    // against what goes farther; without one it stops there
    float longestGap = 0.035f, farthest = 8;          // m and degrees from which on it's pulled back

    float Twist() const { return -Angle(); }

protected:
    Vec3 SwingAxis() const override { return swingAxis; }
    void Prepare(Link& link) const override;
    bool Strain(Link& link) const override;

public:
    FIELDS(LimbJoint, to, anchor, axis, swingAxis, lowTwist, highTwist, swing, sideSwing, twistSpring, swingSpring,
           longestGap, farthest, Twist)
};

/// A door or a bonnet. Its angle is 0 where it was joined.
class Hinge final : public Joint {
public:
    // set at any time
    float low = -180, high = 180;    // degrees
    float bounce = 0;                // off these limits
    Spring spring;
    float rest = 0;                           // degrees to which the spring pulls
    float breakForce = 0, breakTorque = 0;    // N, N·m; 0: it never breaks

protected:
    void Prepare(Link& link) const override;
    bool Strain(Link& link) const override;

public:
    FIELDS(Hinge, to, anchor, axis, low, high, bounce, spring, rest, breakForce, breakTorque, Angle)
};

}
