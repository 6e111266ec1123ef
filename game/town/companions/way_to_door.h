#pragma once

#include "game/vehicles/bystander.h"

namespace KelboGame::Vehicles {
class VehicleCabin;
}

namespace KelboGame::Town {

/// How somebody on foot gets to the passenger's door: points on the ground in the vehicle's own space, the door last. Where
/// a wall is in front of it, he gets in from the nearest side that is free.
std::vector<Engine::Vec3> WayToDoor(const Vehicles::VehicleCabin& cabin, const Vehicles::Bystander& who);

/// The ground at one of these points.
Engine::Vec3 BesideCar(const Engine::Object& car, Engine::Vec3 point, const Vehicles::Bystander& who);

}
