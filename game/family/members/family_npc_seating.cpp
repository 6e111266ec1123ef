#include "game/family/members/family_npc.h"
#include "game/family/members/walk_along.h"

#include "engine/animation/figure.h"
#include "engine/maths/ground.h"
#include "engine/physics/walker.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_activity_point.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr float LieDownSeconds = 3.85f, GetUpSeconds = 3.05f;    // as long as their clips
constexpr float Aligned = 3;                                     // degrees
constexpr float AtHand = 1.5f;                                   // metres: a stove or an altar, one faces it
constexpr float ChairDepth = 0.22f;                              // metres from the middle to the front edge
constexpr float SlipsFirst = 1.5f;                               // sideways, so much faster than down
constexpr float LongestApproach = 10, FarthestContact = 2.25f, AtContact = 0.045f;

}

/// Sofas and chairs: one steps right before them. Beds and desks carry the body instead.
bool FamilyNpc::UsesSeatContact() const
{
    return point && point->seated && !point->reclined && point->activity != FamilyActivity::Desk;
}

/// At a table there is no room to stand before the chair: one slips in from where one came, and out again.
bool FamilyNpc::SlipsIn() const { return UsesSeatContact() && point->exit && point->seatStandDistance < ChairDepth; }

void FamilyNpc::SlipIn()
{
    if (!SlipsIn()) return;
    const Vec3 there = Lerp(point->approach->Position(), SeatContactPosition(), Smooth(seatWeight * SlipsFirst));
    object.SetPosition({there.x, object.Position().y, there.z});
}

Vec3 FamilyNpc::SeatContactPosition() const
{
    const Vec3 seat = point->seat->Position(), ahead = point->approach->Rotation() * Forward;
    return Vec3{seat.x, point->approach->Position().y, seat.z} + ahead * Hold(point->seatStandDistance, 0.18f, 0.45f);
}

float FamilyNpc::SeatTransition() const
{
    if (point && point->reclined) return phase == FamilyPhase::Leaving ? GetUpSeconds : LieDownSeconds;
    return Hold(profile->seatTransitionSeconds, 1, 3);
}

const std::string& FamilyNpc::RestState() const
{
    static const std::string lies = "LyingRest", plays = "Gaming";
    if (!point->motion.empty()) return point->motion;
    return point->reclined ? lies : point->activity == FamilyActivity::Desk ? plays : profile->sits;
}

void FamilyNpc::BeBusy(FamilyActivityPoint* at)
{
    if (busyAt.Get() == at || !animator) return;
    if (busyAt) {
        busyAt->HandOut(nullptr);
        if (!busyAt->seated && !busyAt->motion.empty()) animator->Fade("Idle", 0.3f);
    }
    busyAt = at;
    if (!at) return;
    at->HandOut(animator.Get());
    if (at->seated || !at->motion.empty()) animator->Fade(RestState(), at->reclined ? 1.5f : 0.5f);
}

void FamilyNpc::BeginInteraction()
{
    const bool atDesk = point->activity == FamilyActivity::Desk;
    const bool exact = point->seated || atDesk || point->activity == FamilyActivity::Study ||
                       GroundDistance(point->look->Position(), point->approach->Position()) < AtHand;
    SetPhase(FamilyPhase::Aligning);
    activityFacing = exact ? point->Facing() : OpenFacing(point->Facing());
    if (point->seated && !atDesk) ShowTransition(true);
    lately.Arrive(point->householdZone, HouseholdFloor(object.Position().y), Clock().Now());

    const bool sitsAlready =
        point->seated && seatWeight >= 0.999f && Angle(object.Rotation(), point->approach->Rotation()) <= Aligned;
    seatProgress = sitsAlready ? 1 : 0;
    seatTransitionStarted = sitsAlready;
    seatContactReached = sitsAlready || !UsesSeatContact() || SlipsIn();
    motor->SetEnabled(!seatContactReached);
    animator->Fade(sitsAlready ? RestState() : "Idle", 0.25f);
}

void FamilyNpc::Align(float dt)
{
    if (!seatContactReached) {
        if (!ApproachSeat(dt)) return;
        seatContactReached = true;
        motor->SetEnabled(false);
        phaseTime = 0;
        animator->Fade("Idle", 0.2f);
        return;
    }
    Face(activityFacing, dt);
    const bool aligned = Angle(object.Rotation(), activityFacing) <= Aligned;
    if (point->seated) {
        if (aligned && !seatTransitionStarted) StartSitting();
        if (seatTransitionStarted) seatProgress = std::min(seatProgress + dt / SeatTransition(), 1.f);
        seatWeight = Smooth(seatProgress);
        SlipIn();
    } else seatWeight = 0;
    if (!aligned || phaseTime <= 0.4f || (point->seated && seatProgress < 1)) return;
    SetPhase(FamilyPhase::Active);
}

void FamilyNpc::StartSitting()
{
    seatTransitionStarted = true;
    const bool atDesk = point->activity == FamilyActivity::Desk;
    if (!atDesk && capsule && capsule->IsEnabled()) {
        capsule->SetEnabled(false);
        seatCapsuleSuppressed = true;
    }
    if (!point->reclined && hasSeatTransitions) {
        animator->SetNumber("SeatRate", 1 / SeatTransition());
        animator->Fade("SitDown", 0.12f);
    } else {
        animator->Fade(point->reclined ? "LieDown" : RestState(), UsesSeatContact() ? SeatTransition() : 0.4f);
    }
}

void FamilyNpc::BeginNight()
{
    if (!initialized || !SleepDue()) return;
    Wait("Asleep since long ago");
    const Place stood = object.WorldPlace();
    object.SetPlace(nightRestPoint->approach->WorldPlace());
    if (!GoTo(nightRestPoint.Get())) return object.SetPlace(stood);
    StartSitting();
    seatProgress = seatWeight = settled = 1;
    SetPhase(FamilyPhase::Active);
    animator->Fade(RestState(), 0);
}

bool FamilyNpc::ApproachSeat(float dt)
{
    const Vec3 contact = SeatContactPosition(), here = object.Position();
    const float left = GroundDistance(contact, here);
    if (phaseTime > LongestApproach || left > FarthestContact) {
        FailPath("Seat approach obstructed; choosing another task");
        return false;
    }
    if (left <= AtContact) {
        legs.StandStill(dt);
        return GroundDistance(contact, object.Position()) <= AtContact && motor->GroundSpeed() < 0.04f;
    }
    const Vec3 way = Normal(Flat(contact - here));
    const float facing = legs.TurnInto(way, dt);
    const bool blocked = !life->MayAdvance(*this, way) || legs.Blocked(way, motor->walkSpeed * dt + 0.08f);
    const Vec3 step = blocked ? Vec3{} : way * (facing * Hold(2 * left, 0.08f, 0.65f));
    motor->Step({step.x, step.z}, false, false, dt);
    return false;
}

void FamilyNpc::Leave(FamilyActivityPoint* next)
{
    if (phase == FamilyPhase::Leaving) return;
    pending = next;
    SetPhase(FamilyPhase::Leaving);
    leavingSeatWeight = seatWeight;
    if (point && point->seated && point->activity != FamilyActivity::Desk && seatWeight > 0) ShowTransition(true);
    legs.ForgetPath();
    if (point && point->seated && !point->reclined && hasSeatTransitions && seatWeight > 0.5f) {
        animator->SetNumber("SeatRate", 1 / SeatTransition());
        animator->Fade("StandUp", 0.12f);
    } else animator->Fade(point && point->reclined && seatWeight > 0.5f ? "LieStandUp" : "Idle", 0.45f);
}

void FamilyNpc::GetUp(float dt)
{
    seatWeight = leavingSeatWeight * (1 - Smooth(phaseTime / SeatTransition()));
    if (leavingSeatWeight > 0) SlipIn();
    if (phaseTime <= 0.3f) return legs.StandStill(dt);
    if (seatWeight > 0) return;

    const bool wasDown = point && (point->reclined || (UsesSeatContact() && hasSeatTransitions));
    if (!motor->IsEnabled() && wasDown) animator->Fade("Idle", 0.2f);
    if (std::exchange(seatCapsuleSuppressed, false)) capsule->SetEnabled(true);
    motor->SetEnabled(true);
    if (point && point->exit && !legs.Travel(point->exit->Position(), 0.1f, dt)) return;

    ReleasePoint();
    if (auto* walk = On<WalkAlong>()) return walk->SetOut();
    SetPhase(FamilyPhase::Waiting);
    nextChoice = Clock().Now() + 0.3;
    activityFacing = object.Rotation();
    FamilyActivityPoint* next = std::exchange(pending, nullptr).Get();
    if (next && !GoTo(next)) Wait("That place is busy");
}

void FamilyNpc::Face(Quat rotation, float dt)
{
    const Quat now = object.Rotation();
    if (std::fabs(Dot(now, rotation)) > 0.999999f) return;
    const float eager = Hold(profile->movementResponsiveness, 0.35f, 1.2f);
    const float step = std::min(eager * 140 * dt, Angle(now, rotation) * Ease(9 * eager, dt));
    object.SetRotation(TurnTowards(now, rotation, step));
}

/// Nobody stands with the nose to a wall.
Quat FamilyNpc::OpenFacing(Quat preferred) const
{
    if (!legs.Blocked(preferred * Forward, 0.7f)) return preferred;
    for (const float angle : {60.f, -60.f, 120.f, -120.f, 180.f})
        if (const Quat other = Turn(angle, Up) * preferred; !legs.Blocked(other * Forward, 0.85f)) return other;
    return preferred;
}

/// A member off screen still sits down, gets up and is found where the motion ends.
void FamilyNpc::ShowTransition(bool on)
{
    if (on == transitionAnimation || !animator) return;
    transitionAnimation = on;
    if (on) previousAlways = std::exchange(animator->always, true);
    else animator->always = previousAlways;
}

}
