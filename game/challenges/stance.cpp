#include "game/challenges/stance.h"

#include "game/character/third_person_motor.h"

namespace KelboGame::Challenges {

using Character::TakenOver;

Stance::Stance(Character::ThirdPersonMotor& player)
    : player(*player.object.Get<Character::PlayerControls>(), TakenOver::Input | TakenOver::Camera),
      feet(player),
      camera(Engine::Render::Camera::Main(player.world))
{
    if (camera) looked = camera->object.WorldPlace(), fieldOfView = camera->fieldOfView;
}

Stance::~Stance()
{
    if (camera) camera->object.SetPlace(looked), camera->fieldOfView = fieldOfView;
}

}
