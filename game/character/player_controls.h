#pragma once

#include "engine/input/input.h"

namespace KelboGame::Character {

class TouchControl;

/// Everything the player does, from whatever device: fingers, keys, gamepad and mouse end in one small set of values.
/// Whoever takes the input away remembers `readDevices`, calls ResetInput, clears it, and later sets back what he found.
class PlayerControls final : public Engine::Component {
public:
    // set in the scene
    bool readDevices = true;           // off: everything reads as neutral
    bool showTouchInEditor = false;    // shows the touch layer on computers too
    Engine::Ref<Engine::Object> touchRoot;

    // held on the screen; written by the touch controls on foot and in vehicles
    Engine::Vec2 TouchMove;    // x right, y ahead
    bool TouchRun = false;
    bool TouchVehicleHandbrake = false, TouchVehicleSpotTurn = false;
    bool TouchVehicleWheelie = false, TouchVehicleBurnout = false;
    bool AllowLockedCameraLook = false;    // the camera may turn while `readDevices` is off

    Engine::Vec2 Move() const;           // on foot: up to length 1
    Engine::Vec2 VehicleMove() const;    // each axis up to 1
    bool Running() const;
    bool VehicleHandbrake() const;
    bool VehicleSpotTurn() const;
    bool VehicleWheelie() const;
    bool VehicleBurnout() const;

    void Jump() { touchJump = true; }
    bool ConsumeJump();    // true once for each press

    // Looking, in degrees: x yaw, y pitch.
    bool CanLook() const;
    bool TouchLookHeld() const;
    bool BeginTouchLook(TouchControl& owner);    // false while another pad holds the gesture
    void EndTouchLook(TouchControl& owner);
    void AddLook(Engine::Vec2 delta) { touchLook = touchLook + delta; }
    Engine::Vec2 ConsumeLook();    // what came together since the last call

    void ResetInput(bool keepCameraGesture = false);

    static constexpr bool OnePerObject = true;
    void Started() override;
    void Disabled() override { ResetInput(); }
    void Focused(bool on) override;
    void Paused(bool on) override;

private:
    const Engine::Input& Devices() const;
    Engine::Vec2 Keys() const;
    Engine::Vec2 ReadMove(bool vehicle) const;
    bool Held(bool touched, Engine::Key key, Engine::Key pad) const;

    Engine::Vec2 touchLook;
    bool touchJump = false;
    Engine::Ref<TouchControl> lookOwner;

public:
    FIELDS(PlayerControls, readDevices, showTouchInEditor, touchRoot, Move, Running)
};

}
