#pragma once

#include "engine/physics/body.h"
#include "engine/physics/solid.h"

#include <BulletDynamics/Dynamics/btRigidBody.h>

namespace Engine::Physics {

struct Link;

/// A body as the simulation sees it: one compound of its solids round the centre of mass.
struct Rigid {
    explicit Rigid(Body& owner);
    ~Rigid();

    Body& owner;
    btCompoundShape shape;
    btRigidBody body;
    std::vector<Solid*> solids;
    std::vector<Link*> links;    // to other bodies
    V3 centre{0, 0, 0};          // of mass, from the object's origin along its axes
    bool centred = false;        // by the game
    float reach = 0;             // half its thinnest solid

    btTransform now, before;    // of the object, after the last two steps
    Place written;              // what the object was given last, so that the layer's own places are no teleports
    std::optional<btTransform> goal;    // of a kinematic body, for the next step
    V3 lost{0, 0, 0};                   // of its way by rounding
    V3 held{0, 0, 0};                   // out of what it would have passed through in the last step

    Matter* matter = nullptr;                // while it is in play
    bool through = false;                    // MoveTo has set the pose before the next step
    bool stale = false, reshaped = false;    // to be read before the next question

    bool Moves() const { return !body.isStaticOrKinematicObject() && body.isActive(); }
    btTransform Object() const
    {
        const btTransform& pose = body.getWorldTransform();
        return btTransform(pose.getBasis(), pose * -centre);
    }
    btTransform Centred(const btTransform& object) const { return btTransform(object.getBasis(), object * centre); }
    void Put(const btTransform& object);    // keeps its speed and pushes nobody on the way
    void Weigh();                           // mass, centre and inertia of its solids
    void Settle(bool soon);                 // how still it must lie before it sleeps
};

inline bool SameGroup(const Rigid& a, const Rigid& b) { return a.owner.Group() && a.owner.Group() == b.owner.Group(); }

}
