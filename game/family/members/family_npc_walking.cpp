#include "game/family/members/family_npc.h"

#include "engine/maths/ground.h"
#include "engine/maths/random.h"
#include "engine/physics/space.h"
#include "engine/physics/walker.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/celebration.h"
#include "game/family/members/family_activity_point.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr double FailedFor = 45, BlockedFor = 70;    // seconds
constexpr float Slow = 0.1f;                         // m/s

}

bool FamilyNpc::GoTo(FamilyActivityPoint* to)
{
    if (!initialized || Riding() || !to || !to->Allows(this) || !life->CanReserve(*this, *to)) return false;
    const bool gettingUp = phase == FamilyPhase::Leaving;
    if (seatWeight > 0 && to == point.Get() && !gettingUp) return true;    // sits there already
    const auto* party = On<Celebration>();
    const bool festive = party && party->Place() == to;
    if (!legs.Reachable(to->approach->Position(), festive) || !to->Reserve(*this)) return false;
    if (seatWeight > 0 || gettingUp) {
        if (pending.Get() != to) ReleasePending();
        pending = to;
        if (!gettingUp) Leave(to);
        return true;
    }
    ReleasePoint();
    ReleasePending();
    to->Reserve(*this);
    point = to;
    broughtAlong = false;
    to->SetContactCollision(*this, true);

    const Vec2 stay = profile->DurationFor(to->activity, to->duration, point == home);
    remaining = Dice.Between(stay.x, stay.y);
    if (!to->seated && to->activity == FamilyActivity::Walk) remaining = std::min(remaining, float(Dice.FromTo(4, 8)));
    else if (!to->seated && to->activity != FamilyActivity::Privacy)
        remaining = std::min(remaining, float(Dice.FromTo(14, 31)));
    lately.lastActivityKind = to->activity;
    legs.ForgetPath();
    yieldAttempts = 0;
    motor->SetEnabled(true);
    SetPhase(FamilyPhase::Travelling);
    if (Distance(object.Position(), to->approach->Position()) < 0.122f) {
        motor->SetEnabled(false);
        BeginInteraction();
    }
    return true;
}

void FamilyNpc::SetOut()
{
    legs.ForgetPath();
    motor->SetEnabled(true);
    SetPhase(FamilyPhase::Travelling);
}

bool FamilyNpc::MayRoam() const { return OnDrive() || Celebrating() || !life->Inside(object.Position()); }

bool FamilyNpc::Stands() const
{
    if (phase == FamilyPhase::Waiting && Led()) return motor->GroundSpeed() < Slow;
    return phase == FamilyPhase::Active || phase == FamilyPhase::Waiting || phase == FamilyPhase::Talking ||
           (phase == FamilyPhase::Yielding && yieldArrived);
}

void FamilyNpc::FailPath(const std::string& reason)
{
    const double now = Clock().Now();
    if (point) {
        failedPointId = point->pointId;
        failedUntil = now + FailedFor;
        blockedTasks[point->pointId] = now + BlockedFor;
    }
    pathFailures++;
    if (!IsAt(Occasion::Task)) EndOccasion();    // that finds its own way out
    Wait(reason);
}

}
