#include "game/character/companion_follow.h"

#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"

namespace KelboGame::Character {

using Engine::Flat, Engine::Vec3;

COMPONENT(CompanionFollow)

namespace {

constexpr float CornerReached = 0.3f, StopsShort = 0.15f;    // metres

}

void CompanionFollow::Created()
{
    motor = object.Get<ThirdPersonMotor>();
    motor->automated = true;
    motor->orbit = {};
    if (motor->animator) motor->animator->always = true;
    object.Get<PlayerControls>()->readDevices = false;
}

void CompanionFollow::Enabled() { motor->SetEnabled(true); }

void CompanionFollow::Disabled()
{
    following = running = false;
    path = {};
    nextPath = 0;
    motor->SetEnabled(false);
}

void CompanionFollow::Frame()
{
    Vec3 move;
    if (target) move = Steer(Length(Flat(target->Position() - object.Position())));
    motor->Step({move.x, move.z}, running, false, std::min(Clock().Delta(), 0.1f));
}

Vec3 CompanionFollow::Steer(float distance)
{
    if (distance <= stopDistance) {
        following = running = false;
        return {};
    }
    if (distance > stopDistance + resumeMargin) following = true;
    if (!following) {
        running = false;
        return {};
    }
    running = distance > runDistance - (running ? 1 : 0);
    if (Clock().Now() >= nextPath) FindPath();

    const std::span<const Vec3> corners = path.corners;
    if (corners.size() < 2) return {};
    const auto way = [&] { return Flat(corners[corner] - object.Position()); };
    while (corner + 1 < corners.size() && Length(way()) < CornerReached) corner++;
    if (Length(way()) <= StopsShort) return {};
    const float speed = running ? motor->runSpeed : motor->walkSpeed;
    const float allowed = std::sqrt(2 * motor->braking * std::max(distance - stopDistance, 0.f));
    return Normal(way()) * Engine::Hold01(allowed / speed);
}

void CompanionFollow::FindPath()
{
    using namespace Engine::Navigation;
    nextPath = Clock().Now() + 0.2;
    path = {};
    corner = 1;
    Map& map = Map::Of(world);
    const auto from = map.Nearest(object.Position(), 0.75f, Ways);
    const auto to = map.Nearest(target->Position(), 1.5f, Ways);
    if (from && to) map.FindPath(*from, *to, Ways, path);
}

}
