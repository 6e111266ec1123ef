#pragma once

#include "engine/maths/bounds.h"

#include <optional>

namespace KelboGame::Vehicles {

class CityVehicle;

/// Where hooks and straps hold a vehicle.
namespace TowPoints {

// In the vehicle's space.
Engine::Vec3 Front(const CityVehicle& vehicle);
Engine::Vec3 Towards(const CityVehicle& vehicle,
                     Engine::Vec3 truck);    // on the rim of its floor, for a cable from there
struct Frame {
    Engine::Vec3 yoke, subframe;    // on its right
};
Frame Lift(const CityVehicle& motorcycle);

/// For the crane's hook over a vehicle that hangs there, in the world.
Engine::Vec3 Above(const CityVehicle& vehicle, const Engine::Place& place);

}

}
