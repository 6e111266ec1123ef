#pragma once

#include "engine/core/component.h"

namespace KelboGame::Character {

/// Somebody on the pavement.
class PavementWalker : public Engine::Component {
public:
    virtual float HopLift() const = 0;            // metres, while he hops aside
    virtual bool OnMesh() const = 0;              // of the pavement
    virtual Engine::Vec3 Velocity() const = 0;    // m/s
};

}
