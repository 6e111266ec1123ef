#pragma once

#include "engine/physics/collider.h"

namespace Engine::Physics {

class Joint;
struct Rigid;

enum class By { Force, Acceleration, Impulse, Speed };    // the last two act at once, the others during the next step

/// Makes its object and the colliders on it and below it one rigid body. Velocities are metres and radians a second.
class Body final : public Component {
public:
    static constexpr bool OnePerObject = true;

    Body();
    ~Body() override;

    // set in the scene or at any time
    float fastestSpin = 1000;      // rad/s
    float fastestEscape = 1000;    // m/s out of what it overlaps
    int passes = 10;               // of the solver, for it and all that it touches

    float Mass() const { return mass; }
    void SetMass(float kilograms);
    Vec3 Centre() const;                // of mass, in the world
    void SetCentre(Vec3 inOwnSpace);    // instead of the middle of its colliders
    bool Kinematic() const { return kinematic; }
    void SetKinematic(bool on);    // moved by the game, pushes without yielding
    void SetCollides(bool on);     // off: it touches nothing and still answers queries
    void SetGravity(bool on);
    void SetDamping(float moving, float turning);    // share of the speed that a second takes away
    void SetGroup(std::uint32_t number);             // those of one group pass through each other; 0: of none
    std::uint32_t Group() const { return group; }
    void SetUpright(bool on);    // it turns about the world's y alone

    Vec3 Velocity() const;
    Vec3 Spin() const;
    Vec3 VelocityAt(Vec3 point) const;
    void SetVelocity(Vec3 velocity);    // anything but 0 wakes it
    void SetSpin(Vec3 spin);
    void Push(Vec3 push, By how = By::Force);
    void PushAt(Vec3 point, Vec3 push, By how = By::Force);
    void Twist(Vec3 twist, By how = By::Force);

    /// Without a jump: a kinematic body arrives at the end of the step with the velocity this takes and carries what
    /// rests on it; any other is there at once and is drawn on its way.
    void MoveTo(const Place& place);

    bool Asleep() const;
    void Sleep();
    void Wake();

    std::vector<Collider*> Colliders(bool inactive = false) const;

    void Enabled() override;
    void Disabled() override;
    void Moved() override;

private:
    friend Matter;
    friend class Space;
    friend Joint;
    friend Rigid;
    Rigid& Now() const;    // with all that has changed
    void Change();

    float mass = 1;
    bool kinematic = false, gravity = true, collides = true;
    bool upright = false;
    std::uint32_t group = 0;
    bool interpolated = true;    // drawn between two steps
    float damping = 0, spinDamping = 0.05f;
    std::unique_ptr<Rigid> rigid;    // its half in the simulation

public:
    FIELDS(Body, mass, kinematic, gravity, collides, upright, interpolated, damping, spinDamping, fastestSpin,
           fastestEscape, passes)
};

}
