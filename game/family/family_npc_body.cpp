#include "game/family/family_npc.h"

#include "engine/animation/figure.h"
#include "engine/maths/ground.h"
#include "game/character/character_face_controls.h"

namespace KelboGame::Family {

using namespace Engine;
using Animation::Role;

namespace {

constexpr float Attentive = 0.55f, Turned = 0.85f;    // how much the head looks; of who sits and can't turn round

/// Stands beside the figure, which calls the poses of its own object.
class FamilyPose final : public Component {
public:
    Ref<FamilyNpc> member;

    void Pose(int) override
    {
        if (member) member->PoseBody();
    }
};

}

void FamilyNpc::MeasureBody()
{
    const auto at = [this](Role role) {
        const Object* bone = animator ? animator->Bone(role) : nullptr;
        return bone ? bone->Position() : object.Position();
    };
    head = animator ? animator->Bone(Role::Head) : nullptr;
    face = object.Get<Character::CharacterFaceControls>();
    gaze.Rest((head ? head->Position() : object.Position() + Up) + object.Rotation() * Forward * 2);
    if (!animator) return;
    animator->object.Add<FamilyPose>().member = this;
    hasSeatTransitions = animator->Has("SitDown") && animator->Has("StandUp") && animator->HasNumber("SeatRate");
    if (!animator->IsPerson()) return;
    const Vec3 thigh = at(Role::LeftUpperLeg), knee = at(Role::LeftLowerLeg);
    seatedThigh = Distance(thigh, knee);
    seatedCalf = Distance(knee, at(Role::LeftFoot));
    seatedHipDrop = Hold(at(Role::Hips).y - thigh.y, 0, 0.15f);
}

void FamilyNpc::Look(Object* at, float seconds)
{
    if (!at) return;
    lookSource = at;
    lookTarget = at->Position();
    lookUntil = Clock().Now() + seconds;
}

void FamilyNpc::PoseBody()
{
    if (!initialized) return;
    if (seatWeight > 0 && point && point->Supported() && point->seated && point->activity != FamilyActivity::Desk)
        PoseSeated();
    PoseGaze();
}

void FamilyNpc::PoseSeated()
{
    Animation::Goals& goals = animator->goals;
    const Quat facing = point->approach->Rotation();
    const float stand = Hold(point->seatStandDistance, 0.18f, 0.45f);
    Vec3 seat = point->seat->Position();
    if (!point->reclined)
        seat += facing * Forward * std::max(0.f, stand - 0.05f - seatedThigh);    // knees over the edge
    goals.body.position += (seat + Up * 0.1f - goals.body.position) * seatWeight;
    if (point->reclined) return;

    const float size = profile->child ? 0.7f : 1, leg = seatedThigh + seatedCalf;
    const float reach = std::max(stand, seatedThigh * (profile->child ? 1.05f : 0.85f));    // feet stay where one stood
    const float drop = profile->child ? seatedCalf : std::sqrt(std::max(0.01f, leg * leg * 0.8836f - reach * reach));
    const float floor = point->approach->Position().y + profile->seatedFootHeight;
    for (const int side : {Animation::LeftSide, Animation::RightSide}) {
        const float right = side == Animation::LeftSide ? -size : size;
        Vec3 foot = seat + facing * Vec3{0.14f * right, 0, reach};
        foot.y = std::max(floor, seat.y + 0.1f - seatedHipDrop - drop);
        goals.foot[side] = {foot, facing * Turn(profile->seatedFootPitch, Right), seatWeight, seatWeight};
        goals.hand[side].position = seat + facing * Vec3{0.18f * right, 0.12f * size, 0.24f * size};
        goals.hand[side].positionWeight = 0.9f * seatWeight;
    }
}

/// What the head turns to, and how much.
float FamilyNpc::GazeGoal(Vec3& target)
{
    const double now = Clock().Now();
    if (now < lookUntil) {
        if (lookSource) lookTarget = lookSource->Position();
        target = lookTarget;
        if (phase != FamilyPhase::Talking) return Attentive;
        const float t = float(now) * (Speaking() ? 3.7f : 2.1f) + 0.7f * float(life->IndexOf(*this));
        target.y += (Speaking() ? 0.035f : 0.018f) * std::sin(t) * std::sin(0.43f * t);    // nods a little
        return seatWeight > 0.5f ? Turned : Attentive;
    }
    const bool settled = phase == FamilyPhase::Active || (phase == FamilyPhase::Aligning && seatContactReached);
    if (settled && point && point->Supported() && !point->reclined) {
        target = point->look->Position();
        return point->activity == FamilyActivity::Desk ? seatWeight * 0.75f : 0.3f;
    }
    target = head->Position() + object.Rotation() * Forward * 2;
    return 0;
}

void FamilyNpc::PoseGaze()
{
    if (!head) return;
    Vec3 target;
    const float wanted = GazeGoal(target);
    gaze.Pose(*animator, object, *head, target, wanted, point && point->seated ? 0.12f : 0.08f);
    if (face) gaze.MoveEyes(*face);
}

}
