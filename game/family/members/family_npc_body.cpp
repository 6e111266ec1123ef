#include "game/family/members/family_npc.h"

#include "engine/animation/figure.h"
#include "engine/maths/ground.h"
#include "game/character/character_face_controls.h"
#include "game/family/household/family_life.h"
#include "game/family/members/celebration.h"
#include "game/family/members/family_activity_point.h"

namespace KelboGame::Family {

using namespace Engine;
using Animation::Role;

namespace {

constexpr float Attentive = 0.55f;    // how much the head looks
constexpr float Turned = 0.85f;       // of who sits and can't turn round, or looks up into the sky
constexpr float InTheSky = 5;         // metres
constexpr float Away = 0.01f;         // times the size of a foot

// Clips are made for an adult of 1.76 m, who sits on a chair of 0.45 m behind the place where he stood.
constexpr float ClipHips = 0.954f;
constexpr float HeadFromHips = 0.68f;    // metres, lying
constexpr float StepsFaster = 2.2f, StepsLater = 0.8f, StepsHigh = 0.1f,
                StandsWide = 0.1f;    // onto a chair at a table
constexpr Vec3 SeatedHips{0, 0.55f, -0.375f}, ChairSeat{0, 0.45f, -0.375f}, LyingHips{0, 0.6f, 0};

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

void FamilyNpc::LookAt(Vec3 point, float seconds)
{
    lookSource = nullptr;
    lookTarget = point;
    lookUntil = Clock().Now() + seconds;
}

void FamilyNpc::PoseBody()
{
    if (!initialized || Riding()) return;
    if (seatWeight > 0 && point && point->Supported() && point->seated && point->activity != FamilyActivity::Desk)
        PoseSeated();
    MeetThings();
    if (auto* party = On<Celebration>()) party->Pose();
    PoseGaze();
    FallAsleep();
}

void FamilyNpc::MeetThings()
{
    if (!busyAt || !busyAt->handsOn) return;
    const Vec3 here = animator->object.Position();
    const float tall = animator->BodySize() / ClipHips;
    const Vec3 from = busyAt->seated ? busyAt->seat->Position() - object.Rotation() * ChairSeat : here;
    for (const int side : {Animation::LeftSide, Animation::RightSide}) {
        const Object& hand = *animator->Bone(Role::LeftHand + side);
        animator->goals.hand[side] = {from + (hand.Position() - here) / tall, hand.Rotation(), Smooth(settled),
                                      Smooth(settled)};
    }
}

bool FamilyNpc::Asleep() const { return busyAt && busyAt->reclined; }

/// As soon as the head is on the pillow and the blanket lies on the feet: nobody goes to bed in his shoes.
void FamilyNpc::FallAsleep()
{
    if (!face || asleep == Asleep()) return;
    asleep = !asleep;
    face->blinkLeft = face->blinkRight = asleep ? 100.f : 0.f;
    if (spectacled) spectacled->part = asleep ? "Body" : "";
    for (const Role foot : {Role::LeftFoot, Role::RightFoot})
        animator->Bone(foot)->SetLocalScale(One * (asleep ? Away : 1));
}

void FamilyNpc::PoseSeated()
{
    Animation::Goals& goals = animator->goals;
    const Place clip = goals.body;
    const Quat facing = point->approach->Rotation();
    const float stand = Hold(point->seatStandDistance, 0.18f, 0.45f);
    Vec3 seat = point->seat->Position();
    if (!point->reclined)
        seat += facing * Forward * std::max(0.f, stand - 0.05f - seatedThigh);    // knees over the edge
    else
        seat -=
            facing * Forward * (HeadFromHips * (1 - animator->BodySize() / ClipHips));    // small ones reach the pillow
    goals.body.position += (seat + Up * 0.1f - goals.body.position) * seatWeight;
    // What the clip does with hips and feet goes on from this seat: soles stay down, crossed legs rise with it.
    const float tall = animator->BodySize() / ClipHips, busy = seatWeight * Smooth(settled);
    const Vec3 usual = animator->object.Position() + facing * (point->reclined ? LyingHips : SeatedHips) * tall;
    goals.body.position += (clip.position - usual) * busy;
    if (point->reclined) return;
    const Vec3 carried = goals.body.position - clip.position;

    const float size = profile->child ? 0.7f : 1, leg = seatedThigh + seatedCalf;
    const float reach = std::max(stand, seatedThigh * (profile->child ? 1.05f : 0.85f));    // feet stay where one stood
    const float drop = profile->child ? seatedCalf : std::sqrt(std::max(0.01f, leg * leg * 0.8836f - reach * reach));
    const float floor = point->approach->Position().y + profile->seatedFootHeight;
    for (const int side : {Animation::LeftSide, Animation::RightSide}) {
        const float right = side == Animation::LeftSide ? -size : size;
        Vec3 foot = seat + facing * Vec3{0.14f * right, 0, reach};
        foot.y = std::max(floor, seat.y + 0.1f - seatedHipDrop - drop);
        const Animation::Reach own = goals.foot[side];
        const float raised = Hold01((own.position.y - animator->object.Position().y) / 0.09f - 1.2f);
        const Vec3 there = own.position + Flat(carried) + Up * (carried.y * raised);
        goals.foot[side] = {Lerp(foot, there, Smooth(settled)),
                            Slerp(facing * Turn(profile->seatedFootPitch, Right), own.rotation, Smooth(settled)),
                            seatWeight, seatWeight};
        goals.hand[side].position = seat + facing * Vec3{0.18f * right, 0.12f * size, 0.24f * size};
        goals.hand[side].positionWeight = 0.9f * (seatWeight - busy);
    }
    if (seatWeight < 1 && SlipsIn()) StepIn();
}

/// One foot after the other, the nearer one first.
void FamilyNpc::StepIn()
{
    const Vec3 beside = point->approach->Position(), way = SeatContactPosition() - beside;
    const Quat facing = point->approach->Rotation();
    const bool toTheRight = Dot(way, facing * Right) > 0;
    for (const int side : {Animation::LeftSide, Animation::RightSide}) {
        const bool first = (side == Animation::RightSide) == toTheRight;
        const float step = Smooth(seatWeight * StepsFaster - (first ? 0 : StepsLater));
        const float right = side == Animation::LeftSide ? -StandsWide : StandsWide;
        const Vec3 stood = beside + facing * Vec3{right, 0, 0} + Up * profile->seatedFootHeight;
        Animation::Reach& foot = animator->goals.foot[side];
        foot.position = Lerp(stood, foot.position, step) + Up * (4 * StepsHigh * step * (1 - step));
        foot.positionWeight = Hold01(seatWeight * 8);
    }
}

/// What the head turns to, and how much.
float FamilyNpc::GazeGoal(Vec3& target)
{
    const double now = Clock().Now();
    if (firework.On()) {
        target = firework.Look();
        return HeightBetween(target, object.Position()) > InTheSky ? Turned : Attentive;
    }
    if (now < lookUntil) {
        if (lookSource) lookTarget = lookSource->Position();
        target = lookTarget;
        if (phase != FamilyPhase::Talking) return Attentive;
        const float t = float(now) * (Speaking() ? 3.7f : 2.1f) + 0.7f * float(life->IndexOf(*this));
        target.y += (Speaking() ? 0.035f : 0.018f) * std::sin(t) * std::sin(0.43f * t);    // nods a little
        return seatWeight > 0.5f ? Turned : Attentive;
    }
    const bool arrived = phase == FamilyPhase::Active || (phase == FamilyPhase::Aligning && seatContactReached);
    if (busyAt && !busyAt->motion.empty()) {    // the clip knows where to look
        target = point->look->Position();
        return 0;
    }
    if (arrived && point && point->Supported() && !point->reclined) {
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
