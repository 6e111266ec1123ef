#pragma once

#include "engine/core/component.h"

namespace KelboGame::Vehicles {

/// A vehicle, as the camera and those on foot see it.
class CityVehicle : public Engine::Component {
public:
    bool bike = false;    // on two wheels

    virtual float SpeedKph() const = 0;
};

/// Where one sits in it.
class VehicleCabin : public Engine::Component {
public:
    Engine::Ref<Engine::Object> driverSeat;
};

}
