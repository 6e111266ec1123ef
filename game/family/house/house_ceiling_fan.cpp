#include "game/family/house/house_ceiling_fan.h"

#include "engine/data/scene_file.h"

namespace KelboGame::House {

using namespace Engine;

COMPONENT(HouseCeilingFan)

void HouseCeilingFan::Frame()
{
    if (running && rotor)
        rotor->SetLocalRotation(rotor->LocalRotation() * Turn(degreesPerSecond * Clock().Delta(), Up));
}

}
