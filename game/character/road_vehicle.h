#pragma once

#include "engine/core/component.h"

namespace KelboGame::Character {

/// A vehicle, as those see it who walk before it, ride in it or film it.
class RoadVehicle : public Engine::Component {
public:
    virtual float SpeedKph() const = 0;
    virtual bool TwoWheeled() const = 0;
    virtual bool Strikes() const = 0;    // people who stand in its way; false while it hangs on a hook
};

/// Where one sits in it. A component beside it.
class DriverPlace {
public:
    virtual ~DriverPlace() = default;
    virtual Engine::Object* DriverSeat() const = 0;
};

}
