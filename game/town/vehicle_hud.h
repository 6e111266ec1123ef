#pragma once

#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "game/town/bodywork_controls.h"
#include "game/town/crane_call.h"
#include "game/town/credits_sheet.h"
#include "game/town/lamp_controls.h"
#include "game/town/riding_controls.h"
#include "game/town/vehicle_instruments.h"

#include <array>

namespace KelboGame::Character {
class PlayerControls;
class TouchControl;
}

namespace KelboGame::Town {

class CityCommerce;
class PhoneInCar;

/// What a driver has on the screen: pedals for two thumbs, some buttons, and his instruments.
class VehicleHud final : public Engine::Component {
public:
    bool showDesktopPedals = true;    // set in the scene: without a touch screen, too

    enum Control {
        SteerLeft,
        SteerRight,
        Brake,
        Accelerate,
        Handbrake,
        Controls,
        Wheelie = Controls,
        Burnout,
        SpotTurn
    };
    void SetHeld(int control, bool down);    // the only way from a finger to the vehicle
    bool Shows() const;
    static Engine::Colour PedalColor(int control, bool pressed);    // of what its sign lies on

    static constexpr int Order = 110;
    static constexpr bool OnePerObject = true;
    void Started() override;
    void LateFrame() override;
    void Disabled() override;

private:
    using Action = void (VehicleHud::*)();

    // vehicle_hud.cpp: with whom it has to do
    void Bind(Vehicles::CityVehicle* vehicle);
    void Release();
    void Exit();
    void CycleView();
    void TogglePhone();
    void ToggleCredits() { credits.Toggle(); }
    void ShakeCamera();    // after a blow
    void FindFuel();
    void CallCrane();
    bool CraneOffered() const;

    // vehicle_hud_screen.cpp: how it looks
    void Build();
    void BuildPedals();
    Engine::Ui::Button& AddButton(const char* name, const char* icon, Action press);
    void Arrange();
    void Tint(int control);
    void ShowFuel();

    Engine::Ref<CityCommerce> commerce;
    Engine::Ref<PhoneInCar> phone;    // none: there is no button for it

    Engine::Ref<Vehicles::CityVehicle> active;
    Engine::Ref<Character::PlayerControls> input;    // its driver's
    bool touchBefore = false;                        // whether the controls on foot were there

    struct Pedal {
        Engine::Ref<Engine::Ui::Picture> back, icon;
        bool held = false;
    };
    std::array<Pedal, Controls> pedals;
    std::vector<Engine::Ref<Engine::Ui::Box>> buttons;
    std::vector<Engine::Ref<Engine::Ui::Control>> resting;    // in a race
    Engine::Ref<Engine::Ui::Box> safe, touch, fuel;           // the last one: the button for it
    Engine::Ref<Character::TouchControl> look;
    Engine::Ref<Engine::Ui::Label> hint;
    VehicleInstruments instruments;
    LampControls lamps;
    RidingControls riding;
    CraneCall crane;
    BodyworkControls bodywork;
    CreditsSheet credits;

public:
    FIELDS(VehicleHud, showDesktopPedals, Shows)
};

}
