#pragma once

#include "engine/audio/sound.h"
#include "engine/particles/emitter.h"
#include "engine/physics/body.h"

#include <optional>

namespace KelboGame::Vehicles {

class CityVehicle;

/// Gas jets that carry a vehicle into the air for up to three seconds, and out of where it is stuck. It steers on the way
/// and settles down again.
class VehicleLift final : public Engine::Component {
public:
    static constexpr float ThrustSeconds = 3;

    // set in the scene
    float stationaryHeight = 2.1f, movingHeight = 0.58f, highSpeedHeight = 3.85f;    // metres
    float highSpeedKick = 5.8f;                                                      // m/s upwards, at full speed
    float rechargeSeconds = 3.5f;
    std::vector<Engine::Ref<Engine::Particles::Emitter>> gasJets;    // they blow along their z axes
    Engine::Ref<Engine::Audio::Sound> thrustAudio;

    bool Boosting() const { return boosting; }
    bool Ready() const;
    float Charge() const;         // 0 to 1
    bool NeedsLanding() const;    // before anybody gets out
    float GroundSpeedKph() const;

    bool TryLift();    // by who drives, with the next physics step; false: there is no room above, or it isn't ready

    // for who sets it elsewhere
    bool CanRecoverLaunch() const;                                // it may be moved to where there is room
    bool HasClearLaunchAt(const Engine::Place& landing) const;    // there is some
    void LaunchFromSafeLanding();
    void EndForWorldReturn();

    float HeightAtSpeed(float kph) const;
    static float FastJumpAtSpeed(float kph);    // 0 a hop, 1 a long jump

    using Needs = Engine::Types<Engine::Physics::Body>;
    static constexpr bool OnePerObject = true;
    static constexpr int Order = 10;    // after the vehicle has felt its ground
    void Created() override;
    void PhysicsStep() override;
    void Disabled() override;

private:
    struct Plan {
        float height;
        bool recovery;    // short and gentle, out of where it is stuck
    };
    bool CanCommand() const;
    bool NormalLaunchStance() const;
    std::optional<Plan> TryPlanLift(bool fromLanding) const;
    void StartBoost(const Plan& plan);
    void StopBoost();
    void Fly(float dt);
    float Climb(float dt);    // m/s upwards that it should have now
    void SteerThroughAir(Engine::Vec3 velocity, Engine::Vec2 input);
    void UpdateGasJets(Engine::Vec2 input, float support, float dt);

    // vehicle_lift_room.cpp: what is around it
    std::optional<float> FindGround() const;    // its height
    bool HullObstructed() const;
    float ClearanceAbove(float distance) const { return ClearanceAbove(distance, object.WorldPlace()); }
    float ClearanceAbove(float distance, const Engine::Place& place) const;
    Engine::Physics::Volume Hull(float share, const Engine::Place& place) const;    // of its size

    Engine::Ref<CityVehicle> vehicle;
    Engine::Ref<Engine::Physics::Body> body;
    Engine::Ref<Engine::Physics::Collider> hull;
    std::vector<Engine::Vec2> jetMounts;    // of each: 1 or -1 for right or left, ahead or behind
    Engine::Vec2 jetInput;                  // that they show

    bool requested = false, fromSafeLanding = false;
    bool boosting = false;
    Plan plan{};
    float flown = 0;    // seconds
    double chargedAt = 0;
    float referenceHeight = 0;          // from which it rises: it follows the ground
    std::optional<float> rideOffset;    // of that over the ground; none was found
    float launchSpeed = 0, fastJump = 0;

public:
    FIELDS(VehicleLift, stationaryHeight, movingHeight, highSpeedHeight, highSpeedKick, rechargeSeconds, gasJets,
           thrustAudio, Boosting, Ready, Charge)
};

}
