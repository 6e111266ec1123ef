#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/city_vehicle_state.h"

namespace KelboGame::Vehicles {

namespace {

constexpr float FastestCounted = 150;                   // m/s
constexpr float IdlePerSecond = 0.0003f;                // litres
constexpr float Coasting = 0.85f, Throttled = 0.55f;    // of the consumption, and what full throttle adds

}

float CityVehicle::FuelCapacity() const { return profile ? profile->tank : bike ? 15 : 60; }

void CityVehicle::ConsumeFuel(float seconds, float metresPerSecond, float throttle)
{
    const bool finite = std::isfinite(seconds) && std::isfinite(metresPerSecond) && std::isfinite(throttle) &&
                        std::isfinite(fuelDistanceScale);
    if (bike || !driver || ServiceBrake() || recoveryHeld || !finite || seconds <= 0 || FuelEmpty()) return;

    const float per100Km = Electric() ? 20 : Heavy() ? 13 : 9;
    const float kilometres = Engine::Hold(metresPerSecond, 0, FastestCounted) * seconds / 1000;
    const float idle = Electric() ? 0 : IdlePerSecond * seconds;
    const float used = idle + per100Km * kilometres / 100 * std::max(fuelDistanceScale, 0.f) *
                                  (Coasting + Throttled * Engine::Hold01(throttle));
    fuelLevel = std::max(fuelLevel - used / FuelCapacity(), 0.f);
}

void CityVehicle::LoadFuel(const CityVehicleState* state)
{
    const float saved = state && state->hasFuelState && !bike ? state->fuelLevel : 1;
    fuelLevel = std::isfinite(saved) ? Engine::Hold01(saved) : 1;
}

void CityVehicle::SaveFuel(CityVehicleState& state) const
{
    state.hasFuelState = true;
    state.fuelLevel = fuelLevel;
}

}
