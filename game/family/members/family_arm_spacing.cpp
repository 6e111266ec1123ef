#include "game/family/members/family_arm_spacing.h"

#include "engine/animation/figure.h"
#include "engine/data/scene_file.h"

namespace KelboGame::Character {

using namespace Engine;
using Animation::Role;

COMPONENT(FamilyArmSpacing)

namespace {

/// Swings a bone so that its far end moves that way; not when it points there already.
void Swing(Object& bone, const Object& end, Vec3 towards, float degrees)
{
    const Vec3 axis = Cross(Normal(end.Position() - bone.Position()), towards);
    if (Dot(axis, axis) > 1e-6f) bone.SetRotation(Turn(degrees, axis) * bone.Rotation());
}

}

bool FamilyArmSpacing::IsStanding(std::string_view state)
{
    return state == "Idle" || state == "Walk" || state == "Run";
}

void FamilyArmSpacing::LateFrame()
{
    if (!animator) animator = object.Below<Animation::Figure>();
    if (!animator || !animator->Live()) return;
    const auto now = animator->Now().state, next = animator->Next().state;
    const bool stands = IsStanding(now) && (next.empty() || IsStanding(next));
    const float step = blendSpeed * Clock().Delta();
    weight = Towards(weight, stands ? 1 : 0, step);
    moving = Towards(moving, now == "Walk" || now == "Run" ? 1 : 0, step);
    if (weight > 0) Apply(weight * Lerp(1, walkFactor, moving));
}

void FamilyArmSpacing::Apply(float strength)
{
    const Vec3 ahead = object.Rotation() * Forward, right = object.Rotation() * Right;
    for (const int side : {Animation::LeftSide, Animation::RightSide}) {
        Object* upper = animator->Bone(Role::LeftUpperArm + side);
        Object* lower = animator->Bone(Role::LeftLowerArm + side);
        if (!upper || !lower) return;
        Swing(*upper, *lower, side == Animation::LeftSide ? -right : right, abduction * strength);
        Swing(*upper, *lower, ahead, forward * strength);
        if (const Object* hand = animator->Bone(Role::LeftHand + side))
            Swing(*lower, *hand, ahead, elbowFlex * strength);
    }
}

}
