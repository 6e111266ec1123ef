#pragma once

#include "engine/physics/body.h"

#include <span>

namespace Engine::Physics {

/// Two colliders that begin to touch, seen by one side.
struct Contact {
    struct Point {
        Vec3 point, normal;    // the normal leads out of the other, into the receiver
    };

    Collider& own;
    Collider& other;
    Body* body;       // of the other, if it has one
    Vec3 velocity;    // of the other as seen by the receiver, before they pushed each other
    std::span<const Point> points;
};

/// What components hear of collisions when they inherit this too. It comes to all enabled components of the body's
/// object, or of the collider's where there is no body. They may create, disable and destroy.
class Listener {
public:
    virtual void Touched(const Contact&) {}    // once, until both have parted; one of them has a body that moves freely
    virtual void Inside(Collider&) {}          // to a trigger, in each step in which such a body is in it
    virtual void Bumped(const Hit&) {}         // a walker's move met this, the ground too
    virtual void JointBroken(Joint&) {}        // once, to the joint's own object; it holds no more

protected:
    ~Listener() = default;
};

}
