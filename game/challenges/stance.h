#pragma once

#include "engine/render/camera.h"
#include "game/character/moment.h"
#include "game/character/third_person_motor.h"

namespace KelboGame::Challenges {

/// Whoever plays on foot stands and looks where the rules want him: he neither walks nor falls, nothing bumps into him,
/// and nobody else moves the camera. When this ends he stands where he stood, and everything is his again.
class Stance {
public:
    explicit Stance(Character::ThirdPersonMotor& player);
    ~Stance();
    Stance(const Stance&) = delete;

private:
    Engine::Ref<Character::ThirdPersonMotor> motor;
    Engine::Ref<Engine::Physics::Walker> capsule;
    Engine::Ref<Engine::Render::Camera> camera;
    const Engine::Place stood;
    const bool walks, solid;
    Engine::Place looked;
    float fieldOfView = 0;
    Character::TakenOver player;
};

}
