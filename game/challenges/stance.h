#pragma once

#include "engine/render/camera.h"
#include "game/character/moment.h"
#include "game/character/off_his_feet.h"

namespace KelboGame::Challenges {

/// Whoever plays on foot stands and looks where the rules want him, and nobody else moves the camera. When this ends
/// everything is his again, as it was.
class Stance {
public:
    explicit Stance(Character::ThirdPersonMotor& player);
    ~Stance();
    Stance(const Stance&) = delete;

private:
    Character::TakenOver player;
    Character::OffHisFeet feet;
    Engine::Ref<Engine::Render::Camera> camera;
    Engine::Place looked;
    float fieldOfView = 0;
};

}
