#pragma once

#include "engine/core/component.h"
#include "engine/physics/query.h"
#include "game/vehicles/services/vehicle_recovery_plan.h"

#include <functional>
#include <optional>

namespace KelboGame::Vehicles {

class CityVehicle;
class FuelStation;

/// Where a stranded vehicle can be set down, and how a truck gets it there. All of a search comes in one call.
class VehicleRecoveryPlanner : public Engine::Component {
public:
    using Landing = std::optional<Engine::Place>;
    using Accepts = std::function<bool(const Engine::Place&)>;    // none: every one
    using Plan = std::optional<VehicleRecoveryPlan>;

    static constexpr float Lifted = 0.1f;    // metres over the ground that all places here are

    // vehicle_recovery_planner.cpp
    /// The ground below or near a point, for a vehicle to stand on: not a roof, not another vehicle.
    virtual std::optional<Engine::Vec3> Ground(Engine::Vec3 seed, const CityVehicle& vehicle) const;

    /// Whether it fits there and stands on firm ground with all that is of it.
    virtual bool LandingClear(const CityVehicle& vehicle, const Engine::Place& place) const;

    bool Clear(const CityVehicle& vehicle, const Engine::Place& place) const;    // it fits there
    Landing TryNearbyLanding(const CityVehicle& vehicle, const Accepts& accepts) const;
    static void MoveVehicleToLanding(CityVehicle& vehicle, const Engine::Place& landing);    // at once

    /// Itself, whoever walks, and what passes through it anyway.
    static bool Ignored(const Engine::Physics::Collider& other, const CityVehicle& vehicle);

    // vehicle_recovery_tow.cpp
    /// A tow to clear ground nearby; for what doesn't stand on its wheels, or where none fits, the crane.
    Plan TryRecovery(const CityVehicle& vehicle) const;

    struct DropOff {    // a bay, or the forecourt of a station
        Engine::Place centre;
        Engine::Vec3 point;    // of the service, and how far it reaches
        float radius;
        const FuelStation* station = nullptr;    // which must be able to fill it up
    };
    bool AddGarage(const CityVehicle& vehicle, const DropOff& there, VehicleRecoveryPlan& plan) const;
    bool TruckClear(const CityVehicle& vehicle, const Engine::Place& truck) const;

    // vehicle_recovery_crane.cpp
    static constexpr Engine::Vec3 CraneMastLocal{-1.25f, 1.1f, -3.9f};    // on the truck: foot and pivot of the boom
    Plan TryCrane(const CityVehicle& vehicle, const Accepts& accepts = {}) const;

private:
    bool Supported(const CityVehicle& vehicle, const Engine::Place& place) const;
    bool Firm(const CityVehicle& vehicle, Engine::Vec3 seed, float height) const;
    Engine::Physics::Hit Highest(Engine::Vec3 seed, const CityVehicle& vehicle, bool standing) const;

public:
    FIELDS(VehicleRecoveryPlanner)
};

}
