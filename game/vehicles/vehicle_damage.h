#pragma once

#include "engine/core/component.h"

namespace KelboGame::Vehicles {

/// What blows do to a vehicle's body. Without one they only wear out the engine of whoever the player drives.
class VehicleDamage : public Engine::Component {
public:
    virtual void Impact(Engine::Vec3 point, Engine::Vec3 inward, float metresPerSecond) = 0;
};

}
