#pragma once

#include "engine/physics/body.h"
#include "game/character/turning_deck.h"

namespace KelboGame::Town {

/// Turns what is on show, and whoever steps up to it.
class CityShowroomTurntable final : public Character::TurningDeck {
public:
    // set in the scene
    float degreesPerSecond = 9;
    Engine::Ref<Engine::Physics::Collider> ridingSurface;

    bool Supports(const Engine::Physics::Collider& surface) const override
    {
        return Live() && ridingSurface.Get() == &surface;
    }

    using Needs = Engine::Types<Engine::Physics::Body>;
    void PhysicsStep() override;

    FIELDS(CityShowroomTurntable, degreesPerSecond, ridingSurface)
};

}
