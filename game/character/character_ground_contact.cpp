#include "game/character/character_ground_contact.h"

#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "game/character/third_person_motor.h"
#include "game/town/street_pedestrian.h"

#include <array>

namespace KelboGame::Character {

using Engine::Up;
using Engine::Vec3;

COMPONENT(CharacterGroundContact)

namespace {

constexpr float Steepest = 0.65f;    // up component of a normal that feet stand on

}

void CharacterGroundContact::Created()
{
    figure = object.Get<Engine::Animation::Figure>();
    motor = object.Above<ThirdPersonMotor>();
    pedestrian = object.Above<Town::StreetPedestrian>();
    if (figure) figure->StandOn([this](Vec3 from) { return GroundBelow(from); });
}

void CharacterGroundContact::Destroyed()
{
    if (figure) figure->StandOn(nullptr);
}

bool CharacterGroundContact::Stands() const
{
    if (!Live()) return false;
    if (pedestrian) return pedestrian->Live() && pedestrian->HopLift() < 0.001f && pedestrian->OnMesh();
    if (!motor || !motor->Live() || !motor->Grounded()) return false;
    return motor->Motion() == "Idle" || motor->Motion() == "Walk" || motor->Motion() == "Run";
}

Engine::Animation::Ground CharacterGroundContact::GroundBelow(Vec3 point) const
{
    using namespace Engine::Physics;
    const float floor = object.Position().y;
    if (!Stands()) return {floor, Up};

    const auto ground = [](const Collider& other) {
        return other.Form() != Shape::Walker && (!other.Trigger() || other.object.layer == TreadLayer);
    };
    std::array<Hit, 12> hits;
    const std::size_t count =
        Space::Of(world).Rays(point, -Up, point.y - floor + maxCorrection, {AllLayers, true, ground}, hits);
    Hit best;
    for (const Hit& hit : std::span(hits).first(count)) {
        if (hit.normal.y < Steepest || hit.point.y > floor + maxCorrection) continue;
        const int tread = hit.collider->Trigger(), before = best ? best.collider->Trigger() : -1;
        if (tread > before || (tread == before && hit.distance < best.distance)) best = hit;
    }
    return best ? Engine::Animation::Ground{best.point.y, best.normal} : Engine::Animation::Ground{floor, Up};
}

}
