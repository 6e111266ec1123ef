#include "game/challenges/stance.h"

namespace KelboGame::Challenges {

using Character::TakenOver;

Stance::Stance(Character::ThirdPersonMotor& player)
    : motor(player),
      capsule(player.object.Get<Engine::Physics::Walker>()),
      camera(Engine::Render::Camera::Main(player.world)),
      stood(player.object.WorldPlace()),
      walks(player.IsEnabled()),
      solid(capsule->IsEnabled()),
      player(*player.object.Get<Character::PlayerControls>(), TakenOver::Input | TakenOver::Camera)
{
    if (camera) looked = camera->object.WorldPlace(), fieldOfView = camera->fieldOfView;
    player.SetEnabled(false);
    capsule->SetEnabled(false);
}

Stance::~Stance()
{
    if (camera) camera->object.SetPlace(looked), camera->fieldOfView = fieldOfView;
    if (!motor || !capsule) return;
    capsule->SetEnabled(false);
    motor->object.SetPlace(stood);
    capsule->SetEnabled(solid);
    motor->SetEnabled(walks);
}

}
