#include "engine/maths/ground.h"
#include "game/family/members/family_npc.h"

#include "engine/animation/figure.h"
#include "engine/maths/random.h"
#include "engine/physics/walker.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_activity_point.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr double SearchPause = 0.75, BedPause = 12;    // seconds
constexpr float Weary = 0.25f;                         // of its energy: it sits down while it could still come along
constexpr float Wakeful = 0.5f;                        // the same: he plays on

}

FamilyActivity FamilyNpc::Scheduled() const { return profile->Scheduled(life->ScheduleMinutes()); }

bool FamilyNpc::SleepDue() const
{
    return nightRestPoint && nightRestPoint->AvailableAt(life->Hour()) && Scheduled() == FamilyActivity::Rest;
}

bool FamilyNpc::Resting() const { return point && point->activity == FamilyActivity::Rest; }

/// Who got tired rests to the end before he goes on.
bool FamilyNpc::NightGaming() const
{
    const bool gamer = profile->actorId == "mirvan" || profile->actorId == "dovil";
    return gamer && nightRestPoint && profile->primary == FamilyActivity::Desk && !SleepDue() && !Resting() &&
           needs.energy > Wakeful && HoursHold(22, 0.5f, life->Hour());
}

bool FamilyNpc::HeadingToBed() const { return initialized && point && point == nightRestPoint && SleepDue(); }

/// Where it belongs now, whatever it would like to do.
FamilyActivityPoint* FamilyNpc::PlaceDue()
{
    if (SleepDue()) return nightRestPoint.Get();
    if (NightGaming()) return home.Get();
    return needs.energy < Weary && !Resting() ? FindNear(FamilyActivity::Rest) : nullptr;
}

void FamilyNpc::Decide()
{
    if (!initialized || Riding()) return;
    const double now = Clock().Now();
    if (!firework.On()) MakeWayForPlayer();
    if (Celebrating() || (Led() && !IsAt(Occasion::Camera)) || WaitsOutside()) return;
    if (CanBreak() && !Led() && now >= nextBedAttempt) {
        FamilyActivityPoint* place = PlaceDue();
        if (place && point.Get() != place) {
            nextBedAttempt = now + BedPause;
            if (GoTo(place)) return;
        }
    }
    RecordingReaction();
    if (phase == FamilyPhase::Waiting && now >= nextChoice) Choose();
    if (phase != FamilyPhase::Active || IsPrivate()) return;
    if (now >= nextGlance) Glance();
    if (now >= invitationAfter) Invite();
}

void FamilyNpc::Glance()
{
    nextGlance = Clock().Now() + Dice.FromTo(10, 17);
    const bool talks = life->ConversationActor();    // with somebody else
    if (life->PlayerHead() && !talks && life->Nearest(2.2f) == this) Look(life->PlayerHead(), Dice.Between(1.3f, 2.2f));
}

void FamilyNpc::Invite()
{
    if (Following() || needs.social <= 0.2f || life->Nearest(2.5f) != this) return;
    invitationAfter = Clock().Now() + 180 + Dice.FromTo(0, 99);
    life->Invite(*this);
}

/// The bed is for the night alone: by day it would get up again at once. Nor does it try again where it just failed.
bool FamilyNpc::IsFree(const FamilyActivityPoint& place) const
{
    const FamilyNpc* owner = place.Owner();
    const auto blocked = blockedTasks.find(place.pointId);
    return nightRestPoint.Get() != &place && place.Allows(this) && place.AvailableAt(life->Hour()) &&
           (!owner || owner == this) && (blocked == blockedTasks.end() || Clock().Now() >= blocked->second);
}

void FamilyNpc::Choose()
{
    if (GoTo(PlaceDue())) return;
    FamilyActivityPoint* before = life->FindPoint(std::exchange(resumePointId, {}));
    if (before && before->AvailableAt(life->Hour()) && GoTo(before)) return;
    const FamilyActivity scheduled = Scheduled();
    const bool third = completedActivities > 0 && completedActivities % 3 == 0;
    if (scheduled != FamilyActivity::Rest && third && RequestPrivacy()) return;

    const double now = Clock().Now();
    const Vec3 here = object.Position();
    const FamilyChooser chooser{*profile, needs, lately, scheduled, HouseholdFloor(here.y), now, startupDeparture};
    std::vector<std::pair<float, FamilyActivityPoint*>> wishes;
    for (const auto& place : life->points) {
        if (!place || !IsFree(*place)) continue;
        const Vec3 there = place->approach->Position();
        const FamilyOption option{.pointId = place->pointId,
                                  .zone = place->householdZone,
                                  .activity = place->activity,
                                  .floor = HouseholdFloor(there.y),
                                  .distance = Distance(here, there),
                                  .socialInterest = life->SocialInterestAt(*this, *place),
                                  .home = place == home};
        if (chooser.Wants(option)) wishes.emplace_back(chooser.Score(option) + Dice.Between(0, 1.25f), place.Get());
    }
    // The best one that can be had: ways are only looked for until one is found.
    std::ranges::stable_sort(wishes, std::greater(), &std::pair<float, FamilyActivityPoint*>::first);
    bool stairsBusy = false;
    for (const auto& [score, place] : wishes) {
        if (stairsBusy && place->pointId == lately.recentPoints.front()) break;    // one just got up from there
        if (!life->HouseholdRouteAvailable(*this, *place)) stairsBusy = true;
        else if (GoTo(place)) {
            startupDeparture = false;
            return;
        }
    }
    Wait("No free reachable activity");
}

bool FamilyNpc::CanBreak() const
{
    return initialized && Live() && !IsPrivate() && FreeFor(Occasion::Break) && !WaitsOutside() &&
           (phase == FamilyPhase::Travelling || phase == FamilyPhase::Active || phase == FamilyPhase::Waiting);
}

bool FamilyNpc::RequestBreak() { return CanBreak() && RequestSocialActivity(FamilyActivity::Walk); }

bool FamilyNpc::RequestSocialActivity(FamilyActivity activity)
{
    if (!initialized || IsPrivate() || !FreeFor(Occasion::Dismissal) || phase == FamilyPhase::Aligning ||
        phase == FamilyPhase::Leaving || phase == FamilyPhase::Talking)
        return false;
    FamilyActivityPoint* to = FindSocialActivity(activity, true);
    if (!to) return false;
    EndOccasion();
    resumePointId = point ? point->pointId : home->pointId;
    return GoTo(to);
}

FamilyActivityPoint* FamilyNpc::FindSocialActivity(FamilyActivity activity, bool fresh)
{
    const bool walk = activity == FamilyActivity::Walk;
    if ((!walk && activity != FamilyActivity::Garden) || !initialized || !Live() || IsPrivate()) return nullptr;
    Found& found = walk ? cachedWalk : cachedGarden;
    const double now = Clock().Now();
    if (fresh || now >= found.searchAfter) found = {FindNear(activity), now + SearchPause};
    return found.point && MayTake(*found.point) ? found.point.Get() : nullptr;
}

bool FamilyNpc::MayTake(const FamilyActivityPoint& place) const
{
    return point.Get() != &place && IsFree(place) && life->CanReserve(*this, place);
}

FamilyActivityPoint* FamilyNpc::FindNear(FamilyActivity activity)
{
    FamilyActivityPoint* found = nullptr;
    float best = -INFINITY;
    for (const auto& place : life->points) {
        if (!place || place->activity != activity || !MayTake(*place)) continue;
        const float score = -0.1f * Distance(object.Position(), place->approach->Position()) -
                            (place->pointId == lately.recentPoints.front() ? 2.f : 0.f);
        if (score > best && legs.Reachable(place->approach->Position())) best = score, found = place.Get();
    }
    return found;
}

bool FamilyNpc::RequestPrivacy()
{
    if (!initialized || IsPrivate() || Following() || Led()) return false;
    for (const auto& place : life->points) {
        if (!place || place->activity != FamilyActivity::Privacy || !place->Allows(this) || place->Owner()) continue;
        if (place->pointId == failedPointId && Clock().Now() < failedUntil) continue;
        if (!life->HouseholdRouteAvailable(*this, *place) || !GoTo(place.Get())) continue;
        resumePointId = home->pointId;
        return true;
    }
    return false;
}

}
