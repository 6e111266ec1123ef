#pragma once

#include "engine/core/component.h"

namespace KelboGame::Vehicles {

/// Jets that carry a vehicle through the air for a while.
class VehicleLift : public Engine::Component {
public:
    virtual bool Boosting() const = 0;
    virtual void EndForWorldReturn() = 0;
};

}
