#pragma once

#include "engine/core/object.h"

#include <optional>

namespace Engine::Physics {
class Walker;
}

namespace KelboGame::Character {

class ThirdPersonMotor;

/// For as long as this lives the player neither walks nor falls, and nobody bumps into him: others place him. Then he
/// stands where he stood, or where he was led.
class OffHisFeet {
public:
    explicit OffHisFeet(ThirdPersonMotor& player);
    ~OffHisFeet();
    OffHisFeet(const OffHisFeet&) = delete;

    std::optional<Engine::Place> leaves;    // to another place

private:
    Engine::Ref<ThirdPersonMotor> motor;
    Engine::Ref<Engine::Physics::Walker> capsule;
    const Engine::Place stood;
    const bool walks, solid;
};

}
