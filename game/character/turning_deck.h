#pragma once

#include "engine/core/component.h"

namespace Engine::Physics {
class Collider;
}

namespace KelboGame::Character {

/// A platform that turns and takes along who stands on it. It is a component of the turning body's object.
class TurningDeck : public Engine::Component {
public:
    virtual bool Supports(const Engine::Physics::Collider& surface) const = 0;
};

}
