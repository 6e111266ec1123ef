#include "game/street/traffic/traffic_topple.h"

#include "engine/physics/wheel.h"
#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Street {

using namespace Engine;

namespace {

constexpr float Topples = 2.5f;                     // rad/s
constexpr float Lower = 0.08f, Squeezed = 0.9f;     // m and share of the radius: a tyre's ball
constexpr float Machine = 1.02f, Flanks = 0.62f;    // m: its height without a rider, its width over bars and pegs

}

void TrafficTopple::Fall(Vec3 away)
{
    if (lies) return;
    auto& vehicle = *object.Get<Vehicles::CityVehicle>();
    auto& hull = *object.Get<Physics::Collider>();
    size = hull.Size(), centre = hull.Centre();
    for (std::size_t i = 0; tyres.size() < 2; i += 2) {
        const Physics::Wheel& wheel = *vehicle.wheels[i];
        const Vec3 hub = wheel.object.LocalPosition();
        tyres.push_back(object.Add<Physics::Collider>());
        tyres.back()->SetBall(wheel.radius * Squeezed, {0, hub.y - Lower, hub.z});
    }
    Stand(false);
    const float low = centre.y - size.y / 2;
    hull.SetBox({Flanks, Machine - low, size.z}, {centre.x, (low + Machine) / 2, centre.z});
    const Vec3 right = object.Rotation() * Right, ahead = object.Rotation() * Forward;
    object.Get<Physics::Body>()->SetSpin(ahead * (Dot(away, right) > 0 ? -Topples : Topples));
}

void TrafficTopple::GetUp()
{
    if (!lies) return;
    object.Get<Physics::Collider>()->SetBox(size, centre);
    Stand(true);
}

void TrafficTopple::Stand(bool on)
{
    lies = !on;
    auto& vehicle = *object.Get<Vehicles::CityVehicle>();
    vehicle.SetEnabled(on);
    for (const auto& wheel : vehicle.wheels) {
        wheel->motor = wheel->brake = 0;
        wheel->SetEnabled(on);
    }
    for (const auto& tyre : tyres) tyre->SetEnabled(!on);
    object.Get<Physics::Body>()->SetUpright(on);
}

}
