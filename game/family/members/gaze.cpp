#include "game/family/members/gaze.h"

#include "engine/animation/figure.h"
#include "engine/maths/ground.h"
#include "game/character/character_face_controls.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr float WidestYaw = 75, WidestPitch = 35;    // degrees of the head
constexpr float HeadShare = 0.85f;
constexpr float EyesTurn = 14;    // degrees at most
constexpr float Attentive = 0.55f;

}

void Gaze::Pose(Animation::Figure& figure, const Object& body, const Object& head, Vec3 at, float wanted, float spine)
{
    const float dt = figure.Passed();
    const Vec3 eyes = head.Position(), way = body.DirectionToLocal(at - eyes);
    const float yaw = Hold(Heading(way), -WidestYaw, WidestYaw);
    const float pitch = Hold(Angle(way, Flat(way)) * (way.y > 0 ? -1.f : 1.f), -WidestPitch, WidestPitch);
    const Vec3 aim = eyes + body.Rotation() * Euler(pitch, yaw, 0) * Forward * Hold(Length(way), 0.5f, 4);
    target = Follow(target, aim, velocity, 0.18f, dt);
    weight = Towards(weight, wanted, 2.5f * dt);
    const Vec3 now = body.DirectionToLocal(at - eyes);
    const float turned = 1 - weight * HeadShare, looks = Hold01(weight * 3);
    left = Vec2{Heading(now), -std::atan2(now.y, Length(Flat(now))) * DegreesPerRadian} * (turned * looks);
    figure.goals.look = {
        .point = target, .overall = weight, .body = spine, .head = HeadShare, .eyes = 0, .clamp = 0.65f};
}

void Gaze::MoveEyes(Character::CharacterFaceControls& face) const
{
    face.eyeLookX = Hold(-left.x / EyesTurn, -1, 1);
    face.eyeLookY = Hold(-left.y / EyesTurn, -1, 1);
}

void Attention::Pose(int)
{
    auto* figure = object.Get<Animation::Figure>();
    const Object* head = figure ? figure->Bone(Animation::Role::Head) : nullptr;
    if (!head || !body || (!to && gaze.Resting())) return;    // others may have a use for his eyes
    if (to) last = to->Position();
    gaze.Pose(*figure, *body, *head, last, to ? Attentive : 0, 0.08f);
    if (!face) face = body->Get<Character::CharacterFaceControls>();
    if (face) gaze.MoveEyes(*face);
}

}
