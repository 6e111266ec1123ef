#include "game/vehicles/cabin_sounds.h"

#include "engine/data/scene_file.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/lights/vehicle_lights.h"

namespace KelboGame::Vehicles {

using namespace Engine;

COMPONENT(CabinSounds)

namespace {

constexpr float Door = 0.8f, Tick = 0.5f, Tock = 0.3f;    // volumes

}

void CabinSounds::Created()
{
    vehicle = object.Get<CityVehicle>();
    lights = object.Get<VehicleLights>();
}

void CabinSounds::Frame()
{
    if (!vehicle) return;
    const bool sits = bool(vehicle->driver);
    if (std::exchange(driven, sits) != sits && !vehicle->bike) Play("sounds/vehicles/door", Door);
    const bool blinks = sits && lights && lights->Signal != VehicleSignal::Off && lights->BlinkOn();
    if (std::exchange(bright, blinks) != blinks) Play("sounds/vehicles/indicator", blinks ? Tick : Tock);
}

void CabinSounds::Play(const char* clip, float volume)
{
    if (!sound) {
        sound = world.Create("Cabin", &object).Add<Audio::Sound>();
        sound->min = 3, sound->max = 25, sound->placed = 0.4f;
    }
    sound->PlayOnce(Load<Audio::Clip>(clip), volume);
}

}
