#pragma once

#include "engine/core/component.h"

namespace KelboGame::Town {

/// Somebody on the pavement.
class StreetPedestrian : public Engine::Component {
public:
    virtual float HopLift() const = 0;    // metres, while he hops aside
    virtual bool OnMesh() const = 0;      // of the pavement
};

}
