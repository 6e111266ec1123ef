#pragma once

#include "engine/core/component.h"
#include "engine/physics/query.h"

#include <optional>

namespace KelboGame::Vehicles {

class CityVehicle;

/// Where a stranded vehicle can be set down.
class VehicleRecoveryPlanner : public Engine::Component {
public:
    static constexpr float Lifted = 0.1f;    // metres over the ground that all places here are

    /// The ground below or near a point, for a vehicle to stand on: not a roof, not another vehicle.
    virtual std::optional<Engine::Vec3> Ground(Engine::Vec3 seed, const CityVehicle& vehicle) const;

    /// Whether it fits there and stands on firm ground with all that is of it.
    virtual bool LandingClear(const CityVehicle& vehicle, const Engine::Place& place) const;

    bool Clear(const CityVehicle& vehicle, const Engine::Place& place) const;    // it fits there

private:
    bool Supported(const CityVehicle& vehicle, const Engine::Place& place) const;
    bool Firm(const CityVehicle& vehicle, Engine::Vec3 seed, float height) const;
    Engine::Physics::Hit Highest(Engine::Vec3 seed, const CityVehicle& vehicle, bool standing) const;

public:
    FIELDS(VehicleRecoveryPlanner)
};

}
