#include "game/street/traffic/traffic_topple.h"

#include "engine/physics/wheel.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/vehicle_cabin.h"

namespace KelboGame::Street {

using namespace Engine;

namespace {

constexpr float Topples = 2.5f;                   // rad/s
constexpr float Scrapes = 0.9f;                   // share of its turning that the road takes away in a second
constexpr float BarEnd = 0.05f, Thick = 0.03f;    // m from where a hand holds it, and its radius
constexpr float Tread = 0.06f;                    // m: on its tyres alone it can't stand
constexpr float Seat = 0.75f;                     // m: the height of a machine without a rider
constexpr float Peg = 0.05f;                      // m beyond the middle of a foot

}

void TrafficTopple::Fall(Vec3 away)
{
    if (lies) return;
    auto& hull = *object.Get<Physics::Collider>();
    const auto& cabin = *object.Below<Vehicles::VehicleCabin>();
    size = hull.Size(), centre = hull.Centre();
    if (ends.empty()) {
        for (const Vec3 grip : {cabin.leftGrip, cabin.rightGrip})
            AddEnd(grip + Right * std::copysign(BarEnd, grip.x), Thick);
        const auto& wheels = object.Get<Vehicles::CityVehicle>()->wheels;    // two side by side at each end
        for (const auto& wheel : {wheels.front(), wheels.back()})
            AddEnd({0, Tread, wheel->object.LocalPosition().z}, Tread);
    }
    Stand(false);
    const float low = centre.y - size.y / 2;
    hull.SetBox({2 * (cabin.footPeg.x + Peg), Seat - low, size.z}, {0, (low + Seat) / 2, centre.z});
    const Quat turn = object.Rotation();
    object.Get<Physics::Body>()->SetSpin(turn * Forward * (Dot(away, turn * Right) > 0 ? -Topples : Topples));
}

void TrafficTopple::AddEnd(Vec3 at, float radius)
{
    ends.push_back(object.Add<Physics::Collider>());
    ends.back()->SetBall(radius, at);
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
    for (const auto& end : ends) end->SetEnabled(!on);
    auto& body = *object.Get<Physics::Body>();
    body.SetUpright(on);
    body.SetDamping(0, on ? 0.05f : Scrapes);
}

}
