#pragma once

#include "engine/physics/walker.h"

#include <optional>

namespace KelboGame::Vehicles {

class CityVehicle;

/// Somebody on foot, man or dog, who looks for a place beside a vehicle.
struct Bystander {
    const Engine::Object& who;
    Engine::Vec3 low, high;    // the middles of his round ends, from his feet
    float radius = 0;          // metres

    static Bystander Of(const Engine::Physics::Walker& body);

    /// What he could stand on, from `above` to `below` metres off a point: no vehicle, nobody's head, no steep bank.
    std::optional<Engine::Vec3> Ground(Engine::Vec3 point, float above, float below) const;
    bool OnRoad(Engine::Vec3 feet) const;                                           // where cars drive, also in a jump
    bool Fits(Engine::Vec3 feet, const Engine::Object* vehicle = nullptr) const;    // which may touch him
    /// He may climb in from here when he has found no way to a door for some seconds.
    bool Beside(const CityVehicle& car) const;
    static constexpr double Seeks = 6;

    /// Nothing but the vehicle lies between two places, at that height over both.
    bool Clear(Engine::Vec3 from, Engine::Vec3 to, float height, const Engine::Object* vehicle) const;

private:
    Engine::Physics::Hit GroundBelow(Engine::Vec3 point, float above, float below) const;
};

}
