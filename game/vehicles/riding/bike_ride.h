#pragma once

#include "engine/particles/emitter.h"
#include "engine/physics/listener.h"
#include "game/vehicles/riding/bike_tyres.h"

namespace KelboGame::Vehicles {

class BikeWheelRoll;
class CityVehicle;
class RiderThrow;

/// How a motorcycle rides under the player. Its body never tips: it floats over the ground that a ray below each axle
/// finds, and turns about the world's y alone. What one sees of it pitches, leans and steers. CityVehicle steps it.
class BikeRide final : public Engine::Component, public Engine::Physics::Listener {
public:
    // set in the scene: what one sees, each part below the one before
    Engine::Ref<Engine::Object> visualRoot;               // pitches
    Engine::Ref<Engine::Object> leanPivot;                // leans
    Engine::Ref<Engine::Object> fork;                     // none: the cabin turns it together with the hands
    Engine::Ref<Engine::Object> frontWheel, rearWheel;    // the axles are where they stand at first
    Engine::Ref<Engine::Object> sideStand;
    float standFolds = 82;    // degrees

    float topSpeedKph = 128, reverseKph = 11;
    float acceleration = 9.5f;                           // m/s² from standstill
    float maxSteer = 30, maxLean = 42, forkTurn = 24;    // degrees at full steering
    float wheelRadius = 0.31f;                           // metres
    float frontTyreRadius = 0, rearTyreRadius = 0;       // where they differ from that
    float spring = 150, damper = 20;                     // m/s² when fully compressed; 1/s
    float maxCompression = 0.5f;                         // share; beyond, it is pushed out of the ground
    bool rpmFromProfile = false;
    std::int32_t ground = -1;    // a bit for each layer that carries it

    /// x steers, y accelerates, brakes and reverses.
    void Step(Engine::Vec2 input, bool brakeHeld, bool wheelieHeld, bool ridden, float dt);

    // for whoever tows it
    void HoldUpright();
    void RollWheels(float metres);
    Engine::Vec3 FrontAxleLocal() const { return axles[Front].at; }
    Engine::Vec3 RearAxleLocal() const { return axles[Rear].at; }

    bool Grounded() const { return axles[Front].hit || axles[Rear].hit; }
    bool Burnout() const { return burnout; }
    bool Skidding() const { return skidding; }
    bool Wheelie() const { return wheelie > 0.05f; }
    bool Crashed() const { return crashUntil > 0; }
    float Lean() const { return now.lean; }    // degrees, to the left above 0
    float Steepest(float speed) const;         // degrees that its front wheel turns at most, at so many m/s

    using Needs = Engine::Types<Engine::Physics::Body>;
    static constexpr bool OnePerObject = true;
    static constexpr int Order = -50;    // before whoever sits on it
    void Created() override;
    void Frame() override;
    void Disabled() override;
    void Touched(const Engine::Physics::Contact& contact) override;

private:
    enum End { Front, Rear };
    struct Axle {
        Engine::Vec3 at;               // in the body's space
        float radius = 0, free = 0;    // metres; of the ray while nothing presses
        Engine::Physics::Hit hit;      // of the latest step
        float compression = 0;         // 0 to 1
    };
    struct Looks {    // in degrees
        float lean = 0;
        float slope = 0, rise = 0;    // of the ground between the tyres; of the body, with all that lifts its nose
        float lift = 0;               // metres
        float stand = 0;              // 0 to 1: folded
    };
};

}
