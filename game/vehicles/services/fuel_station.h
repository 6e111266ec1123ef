#pragma once

#include "engine/physics/collider.h"

#include <optional>

namespace KelboGame::Vehicles {

class CityVehicle;
class VehicleRecoveryPlanner;

/// Where one fills up or charges: what stands on its forecourt, and how the attendant gets from the pump to a car.
class FuelStation final : public Engine::Component {
public:
    // set in the scene
    Engine::Vec3 nozzleHome;                             // where the nozzle rests at the pump
    Engine::Ref<Engine::Physics::Collider> forecourt;    // a box; none: all within the radius
    float radius = 3;                                    // metres
    int uniform = 0;                                     // of its attendant, as in StreetLook
    bool charges = false;                                // meant for batteries; who is towed goes where he belongs

    bool Contains(Engine::Vec3 position) const;

    struct Service {
        Engine::Vec3 port;        // where the nozzle goes
        Engine::Vec3 standing;    // who holds it, a little above the ground
    };
    /// Whether a car that stood there could be filled up. People never are in the way: they step aside.
    std::optional<Service> CanServe(const CityVehicle& car, const Engine::Place& place) const;

    /// The shortest way from the pump to where the attendant stands; empty when there is none.
    std::vector<Engine::Vec3> Approach(const CityVehicle& car, Engine::Vec3 standing) const;

    /// On this side of the pump, with the nozzle in reach and a straight way from there.
    std::optional<Engine::Vec3> AtNozzle(const CityVehicle& car, Engine::Vec3 from) const;

    static constexpr bool OnePerObject = true;

private:
    struct Survey;    // of the ground round one car

public:
    FIELDS(FuelStation, nozzleHome, forecourt, radius, uniform, charges)
};

}
