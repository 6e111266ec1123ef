#pragma once

#include "engine/core/ref.h"

#include <string>

namespace KelboGame::Vehicles {

class CityVehicle;

/// Keeps a vehicle where it is for as long as this lives: brakes on, no power, no fuel burnt. Several may hold one.
class BrakeHold {
public:
    BrakeHold(CityVehicle& vehicle, std::string why);    // "boarding": told to developers when it won't drive off
    ~BrakeHold();
    BrakeHold(const BrakeHold&) = delete;

    const std::string why;

private:
    Engine::Ref<CityVehicle> vehicle;
};

}
