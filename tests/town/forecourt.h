#pragma once

#include "game/town/services/fuel_refill_cinematic.h"
#include "game/vehicles/services/fuel_station.h"
#include "game/vehicles/services/vehicle_recovery_planner.h"
#include "tests/town/market.h"

/// A pump at which a car of the player's own stands, with its filler towards it.
struct Forecourt : Market {
    KelboGame::Town::CityPoint& pump = AddPump({3.4f, 1, 0}, "Pump");
    KelboGame::Vehicles::FuelStation& station = *pump.object.Get<KelboGame::Vehicles::FuelStation>();
    KelboGame::Vehicles::CityVehicle* car = nullptr;

    explicit Forecourt(const char* model = "tavren-velano", float heading = 180)
    {
        town->points.push_back(pump);
        town->object.Add<KelboGame::Vehicles::VehicleRecoveryPlanner>();
        man.SetPosition({-3, 0, 0});
        car = &KelboGame::Vehicles::Make(*this, model, {{0, 0.05f, 0}, Engine::Turn(heading, Engine::Up)});
        town->Own().familyVehicles = {*car};
        Run(1);
    }
    KelboGame::Town::CityPoint& AddPump(Engine::Vec3 nozzle, const char* name)
    {
        Engine::Object& at = Create(name);
        at.SetPosition({nozzle.x, 0, nozzle.z});
        auto& point = at.Add<KelboGame::Town::CityPoint>();
        point.kind = KelboGame::Town::CityPointKind::Fuel;
        auto& added = at.Add<KelboGame::Vehicles::FuelStation>();
        added.nozzleHome = nozzle;
        added.radius = 9;
        return point;
    }
    void Order(float level, const char* option = "Add 10")
    {
        car->fuelLevel = level;
        ASSERT_TRUE(town->TryOpenPoint(pump));
        Press(option);
        Run(0.05);
        Press("Confirm refuel");
        Run(Frame);
    }
    std::int32_t Coins() { return town->Wallet()->data.coins; }
};
