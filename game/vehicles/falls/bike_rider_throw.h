#pragma once

#include "engine/core/component.h"
#include "game/vehicles/riding/rider_throw.h"

namespace KelboGame::Character {
class OrbitCamera;
}

namespace KelboGame::Vehicles {

class TrafficRiderFall;
class VehicleOccupantPose;

/// Throws the player off his motorcycle, shows him where he lands, and puts him back on the saddle.
class BikeRiderThrow final : public Engine::Component, public RiderThrow {
public:
    // set in the scene
    float settleSpeed = 0.7f;      // m/s below which he lies quiet
    float settleSeconds = 1.1f;    // for which he does until he has come to rest
    float maxSeconds = 5.5f;       // after which it is enough in any case

    bool Throw(Engine::Vec3 velocity, Engine::Vec3 normal, float closing) override;
    bool Active() const override { return active; }
    bool Settled() const override { return settled; }
    void Finish() override;
    void FollowBody(bool on);    // with the camera

    static constexpr bool OnePerObject = true;
    static constexpr int Order = 95;    // between his fall and the camera
    void LateFrame() override;
    void Disabled() override { Finish(); }
    void Destroyed() override;

private:
    Engine::Vec3 BelowHim() const;

    Engine::Ref<VehicleOccupantPose> pose;    // of the rider
    Engine::Ref<TrafficRiderFall> fall;
    Engine::Ref<Character::OrbitCamera> orbit;
    Engine::Ref<Engine::Object> cameraProxy, previousCameraTarget;
    bool active = false, settled = false;
    double started = 0;
    float quietFor = 0, yaw = 0;    // seconds; degrees: where the motorcycle was heading

public:
    FIELDS(BikeRiderThrow, settleSpeed, settleSeconds, maxSeconds, Active, Settled)
};

}
