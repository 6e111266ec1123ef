#include "game/character/character_ground_contact.h"

#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "game/character/pavement_walker.h"
#include "game/character/third_person_motor.h"

#include <array>

namespace KelboGame::Character {

using Engine::Up;
using Engine::Vec3;

COMPONENT(CharacterGroundContact)

namespace {

constexpr float Steepest = 0.65f;    // up component of a normal that feet stand on
constexpr float Reach = 0.4f;        // metres above or below the figure that a foot goes for
constexpr float Settles = 5;         // share of the way in a second: over several treads he stays level

}

void CharacterGroundContact::Created()
{
    figure = object.Get<Engine::Animation::Figure>();
    motor = object.Above<ThirdPersonMotor>();
    pedestrian = object.Above<PavementWalker>();
    if (figure) figure->StandOn([this](Vec3 from) { return GroundBelow(from); });
}

void CharacterGroundContact::Destroyed()
{
    if (figure) figure->StandOn(nullptr);
}

/// The middle of a capsule on a slope or on the ramp over a stair is higher than what one sees under it.
void CharacterGroundContact::Frame()
{
    const bool found = std::exchange(hidden, figure && figure->Hidden());
    if (hidden) return;
    const float floor = object.Position().y + correction;
    const float wanted =
        Stands() ? Engine::Hold(floor - GroundBelow(object.Position() + Up).height, 0, maxCorrection) : 0;
    const float way = found ? 1 : Engine::Ease(Settles, Clock().Delta());
    const float before = std::exchange(correction, correction + (wanted - correction) * way);
    if (correction != before) object.SetLocalPosition(object.LocalPosition() - Up * (correction - before));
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
        Space::Of(world).Rays(point, -Up, point.y - floor + Reach, {AllLayers, true, ground}, hits);
    Hit best;
    for (const Hit& hit : std::span(hits).first(count)) {
        if (hit.normal.y < Steepest || hit.point.y > floor + Reach) continue;
        const int tread = hit.collider->Trigger(), before = best ? best.collider->Trigger() : -1;
        if (tread > before || (tread == before && hit.distance < best.distance)) best = hit;
    }
    return best ? Engine::Animation::Ground{best.point.y, best.normal} : Engine::Animation::Ground{floor, Up};
}

}
