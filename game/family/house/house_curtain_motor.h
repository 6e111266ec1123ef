#pragma once

#include "game/family/house/fitting_controls.h"

namespace KelboGame::Character {
class PlayerControls;
class ThirdPersonMotor;
}

namespace KelboGame::House {

/// The curtains of the hall's window, drawn by a motor.
class HouseCurtainMotor final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<Engine::Object> leftPanel, rightPanel;    // a metre wide, hanging from their origin
    Engine::Ref<Character::ThirdPersonMotor> player;
    float leftEdge = 9.62f, rightEdge = 13.67f;    // x in the world
    float openWidth = 0.66f;                       // metres of each panel
    float seconds = 2.4f;                          // of a full stroke
    bool automated = false;                        // somebody else moves them
    float opening = 1;                             // 0 closed to 1 open

    bool targetOpen = true;    // where they go; written by others too

    void Toggle() { targetOpen = !targetOpen; }
    void SetOpening(float value);    // at once
    bool ControlsAvailable() const;
    bool IsNearby() const;

    void Created() override { Apply(); }
    void Started() override;
    void Frame() override;
    void Disabled() override { button.Show(false); }

private:
    void Apply();

    FittingButton button;
    Engine::Ref<Character::PlayerControls> playerControls;

public:
    FIELDS(HouseCurtainMotor, leftPanel, rightPanel, player, leftEdge, rightEdge, openWidth, seconds, automated,
           opening, targetOpen)
};

}
