#pragma once

#include "game/town/dashboard_parts.h"

namespace KelboGame {
class PhoneNotices;
}

namespace KelboGame::Vehicles {
class CityVehicle;
class IVehicleRoof;
class VehicleLift;
}

namespace KelboGame::Town {

class VehicleHud;

/// What a driver has on the screen for a roof that opens, a lift, and a car that turns on the spot.
class BodyworkControls {
public:
    void Build(Engine::Ui::Box& safe, Engine::Ui::Label& hint, VehicleHud& hud);
    void Show(const Vehicles::CityVehicle& vehicle, bool deviceOpen);

private:
    void BuildRoof(Engine::Ui::Box& safe);
    void BuildSpotTurn(Engine::Ui::Box& safe, VehicleHud& hud);
    void ShowRoof();
    void ShowSpotTurn(const Vehicles::CityVehicle& vehicle, bool deviceOpen);
    void ToggleRoof();
    void RequestFlight();
    std::string RoofHint() const;
    void Tell(const std::string& text) const;    // on the phone

    Engine::Ref<Vehicles::IVehicleRoof> roof;    // of the vehicle that shows
    Engine::Ref<Vehicles::VehicleLift> lift;
    Engine::Ref<Engine::Ui::Label> hint;
    Engine::Ref<Engine::Ui::Picture> roofSign, turnSign;
    ChargedButton fly;
    bool pointsAtRoof = false, turnHeld = false;
};

}
