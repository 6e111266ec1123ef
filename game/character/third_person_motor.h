#pragma once

#include "game/character/orbit_camera.h"
#include "game/character/player_controls.h"

#include <string>

namespace Engine::Animation {
class Figure;
}
namespace Engine::Physics {
class Walker;
}

namespace KelboGame::Character {

/// Walks a person: the player by his controls and the camera's heading, everybody else by a driver who calls Step.
class ThirdPersonMotor final : public Engine::Component {
public:
    // set in the scene; drivers write them too
    Engine::Ref<OrbitCamera> orbit;                   // gives the heading; none: moves are in world axes
    float walkSpeed = 1.5f, runSpeed = 4.2f;          // m/s
    float jumpHeight = 1, gravity = -22;              // m, m/s²
    float walkClipSpeed = 1.45f, runClipSpeed = 3;    // m/s that the clips cover at rate 1, for an adult
    float maxGaitRate = 1.5f;
    float acceleration = 10, braking = 14, airAcceleration = 2.5f;    // m/s²
    float turnSpeed = 540;                                            // degrees/s
    bool automated = false;                                           // a driver steps it

    /// x right and y ahead of the heading, up to length 1. analogGait: the touch stick's speeds, where `run` is ignored.
    void Step(Engine::Vec2 move, bool run, bool jump, float dt, bool analogGait = false);
    void Respawn();                                                  // back to where it was created
    void ApplyVehicleImpact(Engine::Vec3 direction, float speed);    // m/s

    bool Grounded() const { return grounded; }
    float VerticalSpeed() const { return verticalSpeed; }
    float GroundSpeed() const { return groundSpeed; }       // really covered, smoothed
    const std::string& Motion() const { return motion; }    // "Idle", "Walk", "Run", "Jump", "Fall"; empty at first
    float GaitRate() const { return gaitRate; }
    bool Staggering() const;    // after a strike

    Engine::Ref<Engine::Animation::Figure> animator;    // the first one below

    using Needs = Engine::Types<PlayerControls>;
    static constexpr bool OnePerObject = true;
    void Created() override;
    void Frame() override;
    void Disabled() override;

private:
    Engine::Ref<Engine::Physics::Walker> capsule;
    bool grounded = false;
    float verticalSpeed = 0, groundSpeed = 0, gaitRate = 1;
    std::string motion;

public:
    FIELDS(ThirdPersonMotor, orbit, walkSpeed, runSpeed, jumpHeight, gravity, walkClipSpeed, runClipSpeed, maxGaitRate,
           acceleration, braking, airAcceleration, turnSpeed, automated, Grounded, GroundSpeed, Motion)
};

}
