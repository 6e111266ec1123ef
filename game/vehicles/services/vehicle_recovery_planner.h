#pragma once

#include "engine/core/component.h"

#include <optional>

namespace KelboGame::Vehicles {

class CityVehicle;

/// Where a stranded vehicle can be set down.
class VehicleRecoveryPlanner : public Engine::Component {
public:
    virtual std::optional<Engine::Vec3> Ground(Engine::Vec3 seed, const CityVehicle& vehicle) const = 0;
    virtual bool LandingClear(const CityVehicle& vehicle, const Engine::Place& place) const = 0;
};

}
