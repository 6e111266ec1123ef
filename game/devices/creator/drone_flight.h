#pragma once

#include "engine/core/component.h"

#include <array>

namespace KelboGame::Devices {

class DigitalLife;

/// The camera drone: it starts from Tavren's left hand, films from the air and comes back to him.
class DroneFlight final : public Engine::Component {
public:
    enum class Phase : std::int32_t { Stowed, Launching, Flying, Returning };

    // set in the scene
    Engine::Ref<DigitalLife> life;
    std::string model;    // a scene, with rotors that turn

    static constexpr float MaxRange = 120, MaxHeight = 45;    // metres from him

    // The remote control, -1 to 1 each.
    Engine::Vec2 Move;    // to the right, ahead
    Engine::Vec2 Lift;    // turning right, climbing
    float Tilt = 0;       // the camera: 1 down

    bool Launch();    // false when he can't, with a text for him
    void Recall();
    void Stow();    // at once, wherever it is

    Phase State() const { return phase; }
    bool Airborne() const { return phase != Phase::Stowed; }
    float Distance() const { return distance; }    // metres over ground
    float Height() const { return height; }        // metres above his feet
    float RangeFraction() const { return std::max(distance / MaxRange, height / MaxHeight); }
    bool Warning() const { return Airborne() && RangeFraction() >= 0.8f; }
    bool OutOfRange() const { return Airborne() && RangeFraction() >= 0.995f; }

    void Frame() override;
    void LateFrame() override;
    void Disabled() override { Stow(); }

private:
    static constexpr float InHand = 0.75f;    // seconds

    // drone_flight.cpp
    const Engine::Object& Player() const;
    Engine::Vec3 HandPoint() const;
    void RaiseArm();
    void Build();

    // drone_steering.cpp: where it flies
    void Land();
    Engine::Vec3 Rise(Engine::Vec3 at);
    Engine::Vec3 Steer(Engine::Vec3 at, float dt);
    Engine::Vec3 Return(Engine::Vec3 at, Engine::Vec3 home, float dt);
    Engine::Vec3 BesideHim(Engine::Vec3 place, Engine::Vec3 from) const;
    bool Free(Engine::Vec3 at, Engine::Vec3 way) const;
    Engine::Vec3 Pass(Engine::Vec3 at, Engine::Vec3 way);
    Engine::Vec3 KeepInRange(Engine::Vec3 at);
    Engine::Vec3 KeepOffGround(Engine::Vec3 at);
    void Place(Engine::Vec3 at);
    void Measure();
    void SpinRotors(float dt);

    Phase phase = Phase::Stowed;
    Engine::Ref<Engine::Object> body, lens;
    std::array<Engine::Ref<Engine::Object>, 4> rotors;
    Engine::Vec3 velocity;
    float yaw = 0, pitch = 0;          // degrees; the camera's, downwards
    float flown = 0, spin = 0;         // seconds; 0 to 1
    float distance = 0, height = 0;    // metres
    bool wasLandscape = false;         // the phone's camera, before

public:
    FIELDS(DroneFlight, life, model, Move, Lift, Tilt, State, Distance, Height)
};

}
