#pragma once

#include "engine/ui/label.h"
#include "engine/ui/picture.h"

#include <array>

namespace KelboGame::Vehicles {
class CityVehicle;
class VehicleLights;
}

namespace KelboGame::Town {

/// What a driver has on the screen for headlights and indicators. Each sign is coloured while its lamps burn.
class LampControls {
public:
    void Build(Engine::Ui::Box& safe, Engine::Ui::Label& hint);
    void Show(const Vehicles::CityVehicle& vehicle);

private:
    Engine::Ref<Vehicles::VehicleLights> lights;    // of the vehicle that shows
    std::array<Engine::Ref<Engine::Ui::Picture>, 4> signs;
};

}
