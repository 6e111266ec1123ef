#include "game/street/traffic/traffic_agent.h"
#include "game/street/traffic/traffic_occupant.h"
#include "game/street/traffic/traffic_topple.h"
#include "game/vehicles/city_vehicle.h"

/// How a two-wheeler loses its riders, and gets them back.
namespace KelboGame::Street {

using namespace Engine;

bool TrafficAgent::KnockOff(Vec3 direction, float speed)
{
    constexpr float Hard = 5.5f;                                            // m/s
    constexpr float Keeps = 0.45f, Takes = 0.3f, Most = 5, Rises = 1.6f;    // of its speed, of the blow; m/s
    constexpr float Aside = 0.6f, Behind = 0.4f;                            // m/s between those who fall
    if (wrecked || held || !vehicle->TwoWheeled() || speed < Hard || occupants.empty()) return false;

    const Vec3 right = object.Rotation() * Right, away = Normal(direction);
    const Vec3 launch = body->Velocity() * Keeps + away * std::min(speed * Takes, Most) + Up * Rises;
    if (!occupants[0]->Fall(launch)) return false;
    for (std::size_t i = 1; i < occupants.size(); i++)
        occupants[i]->Fall(launch + right * (i % 2 ? Aside : -Aside) - Ahead() * (Behind * float(i)));
    Wreck();
    LetGoOfJunction();
    object.Add<TrafficTopple>().Fall(away);
    return true;
}

bool TrafficAgent::AnyFallen(const std::function<bool(Vec3)>& where) const
{
    return std::ranges::any_of(occupants,
                               [&](const auto& one) { return one && one->Fallen() && where(one->WorldPosition()); });
}

void TrafficAgent::PrepareForPool()
{
    for (const auto& one : occupants) one->ResetForTraffic();
    if (auto* machine = object.Get<TrafficTopple>()) machine->GetUp();
}

/// Who was thrown off is no longer below it.
void TrafficAgent::Destroyed()
{
    for (const auto& one : occupants)
        if (one) Destroy(one->object);
}

}
