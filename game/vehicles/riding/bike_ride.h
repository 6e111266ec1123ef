#pragma once

#include "engine/particles/emitter.h"
#include "engine/physics/listener.h"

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
    float standFolds = 82;               // degrees
    std::vector<Engine::Vec2> flanks;    // aside and up: what first meets the road when it lies on its side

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

    bool Grounded() const { return axles[Front].grounded || axles[Rear].grounded; }
    bool Burnout() const { return burnout; }
    bool Skidding() const { return skidding; }
    bool Wheelie() const { return wheelie > 0.05f; }
    bool Crashed() const { return crashUntil > 0; }
    float Lean() const { return looks.lean; }    // degrees; above 0 to the left
    float Wheelbase() const { return wheelbase; }
    float SteepestSteer(float metresPerSecond) const;    // degrees that it can turn its front wheel then
    Engine::Place Road() const;                          // the plane of the road below it

    using Needs = Engine::Types<Engine::Physics::Body>;
    static constexpr bool OnePerObject = true;
    static constexpr int Order = -50;    // before whoever sits on it
    void Created() override;
    void Frame() override;
    void Disabled() override;
    void Touched(const Engine::Physics::Contact& contact) override;

private:
    static constexpr float ExtraGravity = 10;    // m/s²: it sits on the road instead of hopping
    enum End { Front, Rear };
    struct Axle {
        Engine::Vec3 at;               // in the body's space
        float radius = 0, free = 0;    // metres; of its ray while nothing presses
        bool grounded = false;
        Engine::Vec3 point;    // of the ground
    };
    struct Moment;    // what one step goes by
    struct Looks {    // degrees, if not said otherwise
        float lean = 0;
        float slope = 0, pitch = 0;    // of the road; of the body, which also rises in front by itself
        float steer = 0;
        float stand = 0;    // 0 to 1, folded
        float rise = 0;     // metres, out of the ground that its springs let it into

        bool operator==(const Looks&) const = default;
    };

    // bike_ride.cpp: how it rides
    void FeelGround(Moment& now);
    Engine::Physics::Hit Contact(const Axle& axle, float length) const;
    void ChooseBurnout(Moment& now, Engine::Vec2 input);
    void Carry(const Moment& now);
    void Drive(const Moment& now);
    float Pull(const Moment& now) const;
    bool Stays(const Moment& now) const;
    void Yaw(const Moment& now);
    void Rev(const Moment& now);
    void Report(const Moment& now) const;
    bool Rests(const Moment& now);
    float Fastest() const { return topSpeedKph / 3.6f; }

    // bike_ride_looks.cpp: what one sees of it
    void Park();
    void Pose(const Moment& now);
    void TyreMarks(const Moment& now) const;
    void RotateWheels(Engine::Vec2 degrees);
    void Smoke(bool on);
    Engine::Place Tilt(const Looks& how) const;
    float OutOfGround(float sinks) const;    // metres; below 0: what it still sinks in this step
    void Show(const Looks& how);

    // bike_ride_crash.cpp: how it falls
    void Impact(Engine::Vec3 normal, float closing);
    void StepCrash(float dt);
    void Lie(float dt);

    Engine::Ref<Engine::Physics::Body> body;
    Engine::Ref<CityVehicle> car;
    Engine::Ref<BikeWheelRoll> wheelRoll;
    Engine::Ref<Engine::Particles::Emitter> tyreSmoke;    // made by the first skid

    Axle axles[2];
    float wheelbase = 1;
    Engine::Vec3 normal = Engine::Up;    // of the road
    float compression = 0;               // 0 to 1, of both springs together
    bool snapped = false;                // out of the ground, and hasn't left it since
    bool burnout = false, skidding = false;
    float steerSmooth = 0, wheelie = 0;    // -1 to 1; 0 to 1
    float rpm = 1200;
    float resting = 0;    // seconds
    bool stays = false;
    Engine::Vec3 lastVelocity;
    float lastYaw = 0;    // degrees in the last step

    double crashUntil = 0;
    float crashLean = 0;    // 1 or -1: the side it falls to

    Looks looks, before;    // after the last two steps
    Engine::Quat standRest;
    bool smoking = false;

public:
    FIELDS(BikeRide, visualRoot, leanPivot, fork, frontWheel, rearWheel, sideStand, standFolds, flanks, topSpeedKph,
           reverseKph, acceleration, maxSteer, maxLean, forkTurn, wheelRadius, frontTyreRadius, rearTyreRadius, spring,
           damper, maxCompression, rpmFromProfile, ground, Grounded, Burnout, Skidding, Wheelie, Crashed, Lean)
};

}
