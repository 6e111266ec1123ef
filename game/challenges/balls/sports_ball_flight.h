#pragma once

#include "engine/physics/listener.h"

namespace KelboGame::Challenges {

/// Brings a ball to its target in a given time, on a path that may bend to the side. It counts in the steps of physics,
/// so the ball is there exactly; its body must have no damping. All vectors are the world's.
class SportsBallFlight final : public Engine::Component, public Engine::Physics::Listener {
public:
    /// The same in whole steps, one at least.
    static float Duration(float seconds);

    /// With what the ball starts to be there after that, and where it is on its way. `pull`: gravity and curve, m/s².
    static Engine::Vec3 Velocity(Engine::Vec3 from, Engine::Vec3 target, float duration, Engine::Vec3 pull);
    static Engine::Vec3 Position(Engine::Vec3 from, Engine::Vec3 velocity, Engine::Vec3 pull, float time);

    void Launch(Engine::Vec3 target, float duration, Engine::Vec3 curve);    // m/s² besides gravity
    void StopCurve() { remaining = 0, curve = {}; }

    using Needs = Engine::Types<Engine::Physics::Body>;
    static constexpr bool OnePerObject = true;
    void PhysicsStep() override;
    void Touched(const Engine::Physics::Contact&) override { StopCurve(); }
    void Disabled() override { StopCurve(); }

private:
    Engine::Vec3 curve;
    int remaining = 0;    // steps that still bend it

public:
    FIELDS(SportsBallFlight)
};

}
