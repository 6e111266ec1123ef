#pragma once

#include "game/family/house/fitting_controls.h"

namespace KelboGame::Character {
class ThirdPersonMotor;
}
namespace KelboGame::Family {
class FamilyLife;
}

namespace KelboGame::House {

class HouseWardrobe;

/// A television that rises out of its cabinet once the lid has opened.
class HouseTvLift final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<Engine::Object> television;
    Engine::Ref<Engine::Object> hingedLid;    // turns about its x axis
    Engine::Ref<Character::ThirdPersonMotor> player;
    Engine::Ref<Engine::Object> controlPoint;    // none: the place of the house's own television
    float loweredY = 4.04f, raisedY = 5.2f;      // heights in the world
    float seconds = 2.1f;                        // of a full stroke
    bool automated = false;                      // somebody else moves it
    float extension = 1;                         // 0 hidden to 1 raised

    bool targetRaised = true;    // where it goes; written by others too

    void Toggle() { targetRaised = !targetRaised; }
    void SetExtension(float value);    // at once
    bool DeviceOpen() const;           // the player is busy with something else
    bool IsNearby() const;

    void Created() override { Apply(); }
    void Started() override;
    void Frame() override;
    void Disabled() override { button.Show(false); }

private:
    void Apply();
    float HowFar() const;    // the player is, in metres

    FittingButton button;
    Engine::Ref<Family::FamilyLife> family;
    Engine::Ref<HouseWardrobe> wardrobe;    // shares the key

public:
    FIELDS(HouseTvLift, television, hingedLid, player, controlPoint, loweredY, raisedY, seconds, automated, extension,
           targetRaised)
};

}
