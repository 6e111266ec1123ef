#include "game/vehicles/riding/motorcycle_exhaust_pop.h"

#include "engine/data/scene_file.h"
#include "game/character/player_controls.h"
#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Vehicles {

using namespace Engine;

COMPONENT(MotorcycleExhaustPop)

void MotorcycleExhaustPop::Started()
{
    bike = object.Get<CityVehicle>();
    if (!outlet) return;
    crack = outlet->Add<Audio::Sound>();
    crack->clip = Load<Audio::Clip>("sounds/vehicles/exhaust-pop");
    crack->min = 3, crack->max = 70;
    sparks = outlet->Add<Particles::Emitter>();
    sparks->film = Load<Render::Film>("particles/spark");
    sparks->form = Particles::Emitter::Cone, sparks->angle = 16, sparks->radius = 0.02f;
    sparks->life = {0.12f, 0.4f}, sparks->speed = {2.5f, 7}, sparks->gravity = 0.8f, sparks->size = {0.012f, 0.03f};
    sparks->look = Particles::Emitter::Stretched, sparks->lengthBySize = 2, sparks->lengthBySpeed = 0.03f;
    sparks->colour = {1, 0.62f, 0.2f, 1};
    sparks->fade.keys = {{0, 1}, {0.6f, 1}, {1, 0}};
}

bool MotorcycleExhaustPop::Ready() const
{
    return Available() && bike && bike->bike && bike->driver && bike->driver->readDevices && !bike->recoveryHeld &&
           !bike->ServiceBrake() && !bike->FuelEmpty() && Clock().scale > 0 && Clock().Now() >= readyAt;
}

float MotorcycleExhaustPop::Charge() const { return 1 - Hold01(float(readyAt - Clock().Now()) / CooldownSeconds); }

bool MotorcycleExhaustPop::TryPop()
{
    if (!Ready()) return false;
    lastPop = Clock().Now();
    lastPlace = outlet->Position();
    readyAt = lastPop + CooldownSeconds;
    crack->PlayOnce(crack->clip);
    sparks->Emit(SparkCount);
    return true;
}

void MotorcycleExhaustPop::Disabled()
{
    if (crack) crack->Stop();
    if (sparks) sparks->Clear(false);
}

}
