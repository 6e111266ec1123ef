#pragma once

#include "game/family/house/fitting_controls.h"

namespace KelboGame::Character {
class PlayerControls;
class ThirdPersonMotor;
}

namespace KelboGame::House {

/// The studio's skylight under two sliding shades.
class StudioSunroofControl final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<Engine::Object> leftShade, rightShade;    // closed
    float travel = 1.48f;                                 // metres of each shade
    float speed = 0.65f;                                  // strokes a second
    Engine::Ref<Character::ThirdPersonMotor> player;

    float Openness() const { return openness; }    // 0 closed to 1 open
    bool RequestedOpen() const { return requestedOpen; }
    void SetOpen(bool open) { requestedOpen = open; }
    void Toggle();    // by the player, who has to be there
    void SetOpennessForPreview(float value);

    void Created() override;
    void Started() override;
    void Frame() override;
    void Disabled() override { button.Show(false); }

private:
    bool InStudio() const;
    void Apply();

    FittingButton button;
    Engine::Ref<Character::PlayerControls> controls;
    Engine::Vec3 leftClosed, rightClosed;
    float openness = 0;
    bool requestedOpen = false;

public:
    FIELDS(StudioSunroofControl, leftShade, rightShade, travel, speed, player, Openness, RequestedOpen)
};

}
