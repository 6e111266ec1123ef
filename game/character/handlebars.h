#pragma once

#include "engine/maths/vector.h"

#include <optional>

namespace KelboGame::Character {

/// What somebody holds who sits on a vehicle, not in it. A component, beside his DriverPlace.
class Handlebars {
public:
    virtual ~Handlebars() = default;
    virtual std::optional<Engine::Vec3> MiddleOfBars() const = 0;    // in the world; none: it has a wheel
};

}
