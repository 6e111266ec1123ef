#pragma once

#include "game/family/house/fitting_controls.h"

namespace KelboGame::Character {
class ThirdPersonMotor;
}

namespace KelboGame::Festival {

class RadodoEvent;

/// The switch of the festive lamps, on the porch: each press takes the next colour, and after the last one they are
/// off.
class HouseLightSwitch final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<RadodoEvent> festival;
    Engine::Ref<Character::ThirdPersonMotor> player;
    float reach = 1.2f;    // metres on the ground

    void Press();

    void Started() override;
    void Frame() override;
    void Disabled() override { button.Show(false); }

private:
    bool InReach() const;
    std::string Label() const;

    House::FittingButton button;

public:
    FIELDS(HouseLightSwitch, festival, player, reach)
};

}
