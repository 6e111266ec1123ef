#pragma once

#include "game/character/road_vehicle.h"
#include "game/vehicles/vehicle_profile.h"

namespace KelboGame::Character {
class PlayerControls;
}

namespace KelboGame::Vehicles {

struct CityVehicleState;

/// A vehicle, as those see it who drive, film, fuel and keep it.
class CityVehicle : public Character::RoadVehicle {
public:
    std::string offerId;    // in the shops and in the city's save
    Engine::Asset<VehicleProfile> profile;
    bool bike = false;                                  // on two wheels
    Engine::Ref<Character::PlayerControls> driver;      // none while nobody drives, or somebody of the traffic
    bool serviceBrake = false, recoveryHeld = false;    // whoever sets one clears it again

    bool TwoWheeled() const override { return bike; }
    bool Strikes() const override { return !recoveryHeld; }
    virtual int GroundedWheels() const { return 0; }    // in the last physics step

    float fuelLevel = 1;             // share of the tank
    float fuelDistanceScale = 12;    // each kilometre counts as so many

    bool Electric() const { return profile && profile->electric; }
    float FuelCapacity() const;    // in litres or kWh, like all amounts
    const char* FuelUnit() const { return Electric() ? "kWh" : "L"; }
    float FuelAmount() const { return fuelLevel * FuelCapacity(); }
    float FuelMissing() const { return FuelCapacity() - FuelAmount(); }
    std::int32_t FuelUnitPrice() const { return Electric() ? 20 : 100; }
    bool FuelEmpty() const { return !bike && fuelLevel <= 0.000001f; }

    void ConsumeFuel(float seconds, float metresPerSecond, float throttle);
    void LoadFuel(const CityVehicleState* state);    // full without one
    void SaveFuel(CityVehicleState& state) const;

private:
    bool Heavy() const { return profile && profile->massKg > 2200; }
};

/// Where one sits in it.
class VehicleCabin : public Engine::Component, public Character::DriverPlace {
public:
    Engine::Ref<Engine::Object> driverSeat;

    Engine::Object* DriverSeat() const override { return driverSeat.Get(); }
};

}
