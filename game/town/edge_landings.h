#pragma once

#include "engine/maths/rotation.h"

#include <functional>
#include <optional>

namespace KelboGame::Vehicles {
class CityVehicle;
}

namespace KelboGame::Town {

/// Where vehicles stand that come back from the foothills. A component.
class EdgeLandings {
public:
    using Landing = std::optional<Engine::Place>;
    using Accepts = std::function<bool(const Engine::Place&)>;    // none: every one

    virtual ~EdgeLandings() = default;
    virtual Landing TryFindFoothillLanding(const Vehicles::CityVehicle& vehicle, const Accepts& accepts) const = 0;
};

}
