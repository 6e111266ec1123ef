#include "game/street/traffic/traffic_cycle.h"

#include "engine/data/scene_file.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/vehicle_cabin.h"

namespace KelboGame::Street {

using namespace Engine;

COMPONENT(TrafficCycle)

void TrafficCycle::Created()
{
    vehicle = object.Get<Vehicles::CityVehicle>();
    cabin = object.Below<Vehicles::VehicleCabin>(true);
}

void TrafficCycle::Frame()
{
    constexpr float Arm = 0.165f;    // metres of a crank
    const float kph = vehicle->SpeedKph(), dt = Clock().Delta();
    if (kph < 0.1f || vehicle->recoveryHeld) return;
    const Vec3 velocity = object.Get<Physics::Body>()->Velocity();
    rolled = Wrap(rolled + Dot(velocity, object.Rotation() * Forward) * dt / radius * DegreesPerRadian);
    for (const auto& wheel : wheels) wheel->SetLocalRotation(Turn(rolled, Right));
    if (!cranks) return;
    if (kph > 1) phase = Wrap(phase + dt * Hold(kph * 0.3f, 2, 7) * DegreesPerRadian);
    const Quat turn = Turn(phase, Right);
    cranks->SetLocalRotation(turn);
    cabin->pedals[1] = turn * Vec3{0, 0, Arm}, cabin->pedals[0] = -cabin->pedals[1];
}

}
