#pragma once

#include "engine/animation/figure.h"
#include "engine/physics/listener.h"
#include "engine/physics/walker.h"
#include "game/character/character_vehicle_contact.h"
#include "game/character/orbit_camera.h"

namespace KelboGame::Character {

class TurningDeck;

/// Walks a person: the player by his controls and the camera's heading, everybody else by a driver who calls Step.
class ThirdPersonMotor final : public Engine::Component, public Engine::Physics::Listener {
public:
    // set in the scene; drivers write them too
    Engine::Ref<Engine::Animation::Figure> animator;    // none: the first one below
    Engine::Ref<OrbitCamera> orbit;                     // gives the heading; none: moves are in world axes
    float walkSpeed = 1.5f, runSpeed = 4.2f;            // m/s
    float jumpHeight = 1, gravity = -22;                // m, m/s²
    float walkClipSpeed = 0, runClipSpeed = 0;          // m/s at rate 1; 0: what the figure's steps cover
    float maxGaitRate = 1.5f;
    float acceleration = 10, braking = 14, airAcceleration = 2.5f;    // m/s²
    float turnSpeed = 540;                                            // degrees/s
    bool automated = false;                                           // a driver steps it

    /// x right and y ahead of the heading, up to length 1. analogGait: the touch stick's speeds.
    void Step(Engine::Vec2 move, bool run, bool jump, float dt, bool analogGait = false);
    void Respawn();                                                  // back to where it was created
    void ApplyVehicleImpact(Engine::Vec3 direction, float speed);    // m/s

    bool Grounded() const { return grounded; }
    float VerticalSpeed() const { return verticalSpeed; }
    float GroundSpeed() const { return groundSpeed; }       // really covered, smoothed
    const std::string& Motion() const { return motion; }    // "Idle", "Walk", "Run", "Jump", "Fall"; empty at first
    float GaitRate() const { return gaitRate; }
    bool Staggering() const { return Clock().Now() < impactUntil; }
    bool Stays() const { return stays > 0; }

    using Needs = Engine::Types<PlayerControls, Engine::Physics::Walker, CharacterVehicleContact>;
    static constexpr bool OnePerObject = true;
    void Created() override;
    void Enabled() override;
    void Frame() override;
    void Disabled() override;
    void Bumped(const Engine::Physics::Hit& hit) override;

private:
    friend class Stay;

    void Steer(Engine::Vec2 move);
    void Stride(Engine::Vec2 move, bool run, bool jump, float dt, bool analogGait);    // one short step
    float AnalogSpeed(float push, bool run) const;
    void Travel(float dt);
    void SnapDownStep();
    void FollowDeck();
    void NoteDeck(bool jumps);
    void Animate(bool jumped);
    void SetMotion(const std::string& state, bool restart = false);

    Engine::Ref<Engine::Physics::Walker> capsule;
    Engine::Ref<PlayerControls> input;
    Engine::Ref<CharacterVehicleContact> vehicleContact;
    Engine::Place spawn;

    int stays = 0;    // how many want it
    bool grounded = false;
    Engine::Vec3 horizontal;    // its own velocity over ground
    float verticalSpeed = 0, groundSpeed = 0;
    float grace = 0, buffer = 0;    // seconds left: to jump after an edge, to land after a press
    float airTime = 0;
    std::string motion;
    float gaitRate = 1;

    bool steering = false;
    float heading = 0;        // degrees: what "ahead" means
    float aim = 0;            // of the thumb from there, without its trembling
    float strayed = 0;        // how far the view has turned away from the way by itself
    float turnsBefore = 0;    // of the camera, all in all

    Engine::Vec3 impactVelocity;
    double impactUntil = 0;

    Engine::Ref<TurningDeck> riding, deckContact;    // stands on it; touched it in this step
    Engine::Place deck;
    Engine::Vec3 riderPosition;

public:
    FIELDS(ThirdPersonMotor, animator, orbit, walkSpeed, runSpeed, jumpHeight, gravity, walkClipSpeed, runClipSpeed,
           maxGaitRate, acceleration, braking, airAcceleration, turnSpeed, automated, Grounded, GroundSpeed, Motion)
};

/// As long as one of these lives, he stays where he is, whatever the player presses. What is held works again afterwards.
class Stay {
public:
    explicit Stay(ThirdPersonMotor& motor) : motor(motor) { motor.stays++; }
    ~Stay()
    {
        if (motor) motor->stays--;
    }
    Stay(const Stay&) = delete;

private:
    const Engine::Ref<ThirdPersonMotor> motor;
};

}
