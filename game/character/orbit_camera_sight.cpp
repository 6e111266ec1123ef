#include "game/base/mobile_preferences.h"
#include "game/character/orbit_camera.h"

/// Views that others propose to the player.
namespace KelboGame::Character {

namespace {

constexpr float Shortest = 0.9f, EachDegree = 0.009f;    // seconds that a turn lasts

}

void OrbitCamera::Show(const Sight& sight)
{
    if (vehicle || (shown && shown->to == sight)) return;
    const float way = std::max(std::fabs(Engine::Wrap(sight.yaw - yaw)), std::fabs(sight.pitch - pitch));
    shown = Turning{{yaw, pitch}, sight, 0, way > 0 ? Shortest + EachDegree * way : 0};
}

void OrbitCamera::FollowSight()
{
    if (!shown) return;
    if (vehicle || Moving() || HasPlayersView()) return shown.reset();
    shown->passed += Clock().Delta();
    const float share = shown->passed < shown->lasts ? Engine::Smooth(shown->passed / shown->lasts) : 1;
    const float before = yaw;
    yaw = Wrapped(shown->from.yaw + Engine::Wrap(shown->to.yaw - shown->from.yaw) * share);
    pitch = Engine::Hold(Engine::Lerp(shown->from.pitch, shown->to.pitch, share), MinimumPitch, MaximumPitch);
    ownTurns += Engine::Wrap(yaw - before);
}

Engine::Place OrbitCamera::PlaceFor(const Sight& sight) const
{
    const Engine::Quat looks = Engine::Euler(sight.pitch, sight.yaw, 0);
    const Engine::Vec3 pivot = target->Position() + Engine::Up * PivotHeight, back = looks * -Engine::Forward;
    const float away = (distance + sight.farther) * MobilePreferences::Current().cameraDistance;
    return {pivot + back * ClearWay(pivot, back, away), looks};
}

}
