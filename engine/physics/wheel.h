#pragma once

#include "engine/physics/body.h"

namespace Engine::Physics {

struct Tyre;

/// Force for each newton of load over slip: it rises to a peak and falls to a slide.
struct Grip {
    float peakSlip, peak, endSlip, end, stiffness = 1;

    FIELDS(Grip, peakSlip, peak, endSlip, end, stiffness)
};

/// What a wheel stands on, or nothing. Its pointer lives for one call.
struct Footing {
    Collider* collider = nullptr;
    Vec3 point, normal, ahead, right;    // the last two lie on the ground and turn with the steering
    float load = 0;                      // N
    float slip = 0, sideSlip = 0;        // 0 at rest; locked -1, spinning above 1; positive to the right

    explicit operator bool() const { return collider; }
};

/// A wheel with spring, tyre and brake, one of up to 8 of the body on its object or above it. The object is the hub
/// when the spring is fully compressed; from there the wheel hangs down. Its own radius and drop ignore all scales.
class Wheel final : public Component {
public:
    Wheel();
    ~Wheel() override;

    // set in the scene or at any time
    float radius = 0.31f, drop = 0.2f;      // m
    float spring = 35000, damper = 3500;    // N/m, N·s/m
    float mass = 20;
    Grip forward{0.35f, 1, 0.9f, 0.75f}, sideways{0.22f, 1, 0.6f, 0.95f};

    // in force until they are rewritten; a motor and a new angle wake the body
    float steer = 0;               // degrees to the right
    float motor = 0, brake = 0;    // N·m, both at once if need be

    Footing Ground() const;    // of the latest step; a sleeping body keeps it
    Place Pose() const;        // of what one sees of it, between two steps as its body
    float Rpm() const;         // below 0 it rolls backwards

    void Enabled() override;
    void Disabled() override;

private:
    std::unique_ptr<Tyre> tyre;    // its half in the simulation

public:
    FIELDS(Wheel, radius, drop, spring, damper, mass, forward, sideways, steer, motor, brake, Rpm)
};

}
