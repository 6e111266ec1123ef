#include "game/character/off_his_feet.h"

#include "game/character/third_person_motor.h"

namespace KelboGame::Character {

OffHisFeet::OffHisFeet(ThirdPersonMotor& player)
    : motor(player),
      capsule(player.object.Get<Engine::Physics::Walker>()),
      stood(player.object.WorldPlace()),
      walks(player.IsEnabled()),
      solid(capsule->IsEnabled())
{
    player.SetEnabled(false);
    capsule->SetEnabled(false);
}

OffHisFeet::~OffHisFeet()
{
    if (!motor || !capsule) return;
    capsule->SetEnabled(false);    // a solid one would push away whoever stands there
    motor->object.SetPlace(leaves.value_or(stood));
    capsule->SetEnabled(solid);
    motor->SetEnabled(walks);
}

}
