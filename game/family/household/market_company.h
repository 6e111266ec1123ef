#pragma once

#include "engine/maths/vector.h"

#include <vector>

namespace KelboGame::Family {

/// The market's stalls, as those see them who chat there. A component.
class MarketCompany {
public:
    virtual ~MarketCompany() = default;
    virtual std::vector<Engine::Vec3> CustomerSpots() const = 0;    // before each that stands; not before barrows
};

}
