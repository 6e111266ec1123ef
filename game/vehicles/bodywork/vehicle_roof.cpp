#include "game/vehicles/bodywork/vehicle_roof.h"

#include "game/character/player_controls.h"
#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Vehicles {

void IVehicleRoof::Created()
{
    vehicle = object.Get<CityVehicle>();
    if (!Available()) return;
    Learn();
    Restore(initiallyOpen);
}

bool IVehicleRoof::SpeedBlocked() const { return vehicle && vehicle->SpeedKph() > operatingSpeedKph; }

bool IVehicleRoof::Toggle()
{
    if (!Live() || !Available() || !vehicle || !vehicle->driver || SpeedBlocked() || DamageBlocked()) return false;
    openRequested = !openRequested;
    return true;
}

void IVehicleRoof::Restore(bool open)
{
    openRequested = open;
    progress = open ? 1 : 0;
    if (Available()) Arrange(progress);
}

void IVehicleRoof::Frame()
{
    if (!Moving() || !Available() || SpeedBlocked() || DamageBlocked()) return;
    progress = Engine::Towards(progress, openRequested ? 1 : 0, Clock().Delta() / std::max(duration, 0.5f));
    Arrange(progress);
}

float IVehicleRoof::Stage(float progress, float start, float end)
{
    return Engine::Smooth(Engine::InverseLerp(start, end, progress));
}

std::string IVehicleRoof::SlowDown() const
{
    return SpeedBlocked() ? "Slow below " + std::to_string(Engine::Whole(operatingSpeedKph)) + " km/h" : "";
}

}
