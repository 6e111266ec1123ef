#include "game/town/city_showroom_turntable.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Town {

using namespace Engine;

COMPONENT(CityShowroomTurntable)

void CityShowroomTurntable::PhysicsStep()
{
    const Place now = object.WorldPlace();
    const Quat turned = now.rotation * Turn(degreesPerSecond * Clock().Delta(), Up);
    object.Get<Physics::Body>()->MoveTo({now.position, Normal(turned)});
}

}
