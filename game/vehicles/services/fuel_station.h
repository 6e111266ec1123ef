#pragma once

#include "engine/core/component.h"

namespace KelboGame::Vehicles {

/// Where one fills up.
class FuelStation : public Engine::Component {
public:
    virtual bool Contains(Engine::Vec3 position) const = 0;
};

}
