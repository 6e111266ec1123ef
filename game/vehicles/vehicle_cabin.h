#pragma once

#include "game/character/road_vehicle.h"

namespace KelboGame::Vehicles {

/// Where one sits in a vehicle. A component beside it.
class VehicleCabin final : public Engine::Component, public Character::DriverPlace {
public:
    Engine::Ref<Engine::Object> driverSeat, passengerSeat;

    Engine::Object* DriverSeat() const override { return driverSeat.Get(); }

    FIELDS(VehicleCabin, driverSeat, passengerSeat)
};

}
