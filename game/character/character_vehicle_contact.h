#pragma once

#include "engine/core/component.h"
#include "engine/physics/query.h"

namespace KelboGame::Character {

/// What vehicles do to a person on foot. His motor finds it beside itself, if there is one.
class CharacterVehicleContact : public Engine::Component {
public:
    virtual void Refresh() = 0;                                       // his capsule came back
    virtual Engine::Vec3 ConstrainMotion(Engine::Vec3 motion) = 0;    // slides along those that he doesn't pass through
    virtual void Bumped(const Engine::Physics::Hit& hit) = 0;
};

}
