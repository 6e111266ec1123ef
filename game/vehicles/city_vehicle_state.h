#pragma once

#include "engine/maths/vector.h"

#include <cstdint>
#include <string>
#include <vector>

/// How a vehicle is kept from one drive to the next. Points are in its own space, for a body of scale 1.
namespace KelboGame::Vehicles {

struct VehicleDent {
    Engine::Vec3 point, direction;
    float strength = 0;    // 0 to 1
    float radius = 0;      // metres; 0 for the usual one

    FIELDS(VehicleDent, point, direction, strength, radius)
    bool operator==(const VehicleDent&) const = default;
};

struct VehiclePartDamage {
    std::string id;
    float damage = 0;       // 0 to 1
    Engine::Vec3 strike;    // where it was hit last
    bool detached = false;

    FIELDS(VehiclePartDamage, id, damage, strike, detached)
    bool operator==(const VehiclePartDamage&) const = default;
};

struct CityVehicleState {
    std::string id;    // the vehicle's offer
    float condition = 1, dirt = 0;
    bool hasPosition = false;
    Engine::Vec3 position;
    float yaw = 0;
    std::vector<VehicleDent> dents;
    std::int32_t brokenParts = 0;    // a bit for each of the parts 0 to 29
    std::vector<VehiclePartDamage> parts;
    bool hasRoofState = false, roofOpen = false;
    bool hasFuelState = false;
    float fuelLevel = 1;    // share of the tank

    FIELDS(CityVehicleState, id, condition, dirt, hasPosition, position, yaw, dents, brokenParts, parts, hasRoofState,
           roofOpen, hasFuelState, fuelLevel)
    bool operator==(const CityVehicleState&) const = default;
};

}
