#pragma once

#include "game/character/player_controls.h"

namespace KelboGame::Character {

class ThirdPersonMotor;

/// The game's camera: it orbits its target, comes back behind him when he moves, and never shows the inside of things.
/// Whoever needs the view remembers whether this component is enabled, disables it, and later sets back what he found.
class OrbitCamera final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<Engine::Object> target;
    Engine::Ref<PlayerControls> input;
    float distance = 1.75f;    // metres
    bool disableMovementRecentering = false;
    float avatarHideDistance = 0.85f;    // metres; nearer than this the body vanishes
    float avatarRevealDistance = 1.05f;

    static constexpr float MinimumPitch = -85, MaximumPitch = 65;
    float Yaw() const { return yaw; }        // degrees, 0 to 360
    float Pitch() const { return pitch; }    // positive looks down
    void SetHeading(float yaw, float pitch);

    void CycleVehicleView();    // chase, far, cabin
    int VehicleView() const { return vehicleView; }
    bool InCabin() const;
    bool IsTargetHidden() const { return hidden; }

    static constexpr int Order = 100;
    void Created() override;
    void LateFrame() override;
    void Disabled() override;

private:
    float yaw = 0, pitch = 8;
    int vehicleView = 0;
    bool hidden = false;

public:
    FIELDS(OrbitCamera, target, input, distance, disableMovementRecentering, avatarHideDistance, avatarRevealDistance,
           Yaw, Pitch, IsTargetHidden)
};

}
