#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/members/family_npc.h"
#include "game/family/members/walk_along.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr double AtTheDesk = 2;    // seconds until it gets up there

}

bool FamilyNpc::CanFollow() const
{
    return FreeFor(Occasion::Walk) && Approachable() && needs.energy >= WalkAlong::Exhausted && NearbyPlayer() &&
           life->Inside(life->player->object.Position()) && (!life->Follower() || life->Follower() == this);
}

bool FamilyNpc::RequestFollow(bool speak)
{
    if (!CanFollow() || !life->ClaimFollow(*this)) return false;
    const bool atDesk = point && point->activity == FamilyActivity::Desk;
    resumePointId = point ? point->pointId : home->pointId;
    Begin<WalkAlong>(atDesk ? AtTheDesk : 0);
    if (speak) life->Speak(*this, atDesk ? profile->busyLine : profile->followLine);
    if (phase == FamilyPhase::Travelling) ReleasePoint();    // it needn't get up from a chair that it hasn't reached
    if (phase != FamilyPhase::Active) Leave(nullptr);
    return true;
}

void FamilyNpc::CancelFollow()
{
    if (AskedOnTheWay()) std::exchange(later, nullptr)->End();
    else if (Following()) EndOccasion();
}

bool FamilyNpc::AskedOnTheWay() const { return later && later->At() & (Occasion::Walk | Occasion::Boarding); }

void FamilyNpc::DropWish()
{
    if (!AskedOnTheWay()) return;
    const std::shared_ptr<Occasion> before = std::exchange(later, nullptr);
    EndOccasion();
    GoOnWith(before);
}

bool FamilyNpc::OnDrive() const
{
    const auto* walk = On<WalkAlong>();
    return walk && walk->OnDrive();
}

void FamilyNpc::PrepareLongDrive()
{
    if (auto* walk = On<WalkAlong>()) walk->ComeOnDrive();
    broughtAlong = true;
}

bool FamilyNpc::ResumeLongDrive()
{
    if (!Ready() || Riding() || (life->Follower() && life->Follower() != this)) return false;
    EndOccasion();    // a walk gives its place beside him free
    life->ClaimFollow(*this);
    Begin<WalkAlong>(0)->SetOut(true);
    PrepareLongDrive();
    return true;
}

bool FamilyNpc::ApproachPassengerDoor(Vec3 door)
{
    auto* walk = On<WalkAlong>();
    return Live() && walk && walk->GoToDoor(door);
}

}
