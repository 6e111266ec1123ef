#pragma once

#include "engine/core/component.h"
#include "engine/maths/vector.h"

namespace KelboGame::Town {

/// The stalls at the roadside, as those see them who chat there.
class StreetMarketLife : public Engine::Component {
public:
    virtual std::vector<Engine::Vec3> CustomerSpots() const = 0;    // before each stall that stands
};

}
