#include "game/family/members/family_npc.h"

#include "engine/maths/ground.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_activity_point.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr float Exhausted = 0.15f;                                     // of its energy
constexpr double AtTheDesk = 2;                                        // seconds until it gets up there
constexpr float SetsOff = 0.35f, SameFloor = 0.7f;                     // metres beyond its distance; of height
constexpr float Runs = 1.5f, RunsAfterRunner = 0.2f, Walks = 0.65f;    // metres beyond its distance
constexpr float Runner = 2.2f;                                         // m/s of the player
constexpr float Lost = 25, Beside = 0.38f;                             // metres
constexpr float RunsOnOutings = 1.05f, LostOnOutings = 45;             // metres
constexpr float HurriesOnOutings = 1.12f;                              // of its running speed
constexpr float AtTheDoor = 0.08f, BesideTheCar = 6;                   // metres

}

bool FamilyNpc::Following() const
{
    return phase == FamilyPhase::Following || followRequested ||
           (phase == FamilyPhase::Talking && talkResumePhase == FamilyPhase::Following);
}

bool FamilyNpc::CanFollow() const
{
    return ConversationReady() && !Following() && needs.energy >= Exhausted && NearbyPlayer() &&
           life->Inside(life->player->object.Position()) && (!life->Follower() || life->Follower() == this);
}

bool FamilyNpc::RequestFollow(bool speak)
{
    if (!CanFollow() || !life->ClaimFollow(*this)) return false;
    const bool atDesk = point && point->activity == FamilyActivity::Desk;
    resumePointId = point ? point->pointId : home->pointId;
    followRequested = true;
    deferredUntil = Clock().Now() + (atDesk ? AtTheDesk : 0);
    if (speak) life->Speak(*this, atDesk ? profile->busyLine : profile->followLine);
    if (phase != FamilyPhase::Active) Leave(nullptr);
    return true;
}

void FamilyNpc::CancelFollow()
{
    catchUpRunning = longDrive = false;
    boardingGoal.reset();
    roundCar.Forget();
    if (!Following() && life->Follower() != this) return;
    followRequested = false;
    life->ReleaseFollow(*this);
    if (phase == FamilyPhase::Following) {
        SetPhase(FamilyPhase::Waiting);
        activityFacing = object.Rotation();
        nextChoice = Clock().Now() + 0.3;
    }
    if (talkResumePhase == FamilyPhase::Following) talkResumePhase = FamilyPhase::Waiting;
}

void FamilyNpc::BeginFollowing()
{
    followRequested = followPaused = catchUpRunning = false;
    followUntil = Clock().Now() + profile->followSeconds;
    legs.ForgetPath();
    SetPhase(FamilyPhase::Following);
}

/// Him, or on the way into his car the place beside its door.
void FamilyNpc::FollowPlayer(float dt)
{
    const Character::ThirdPersonMotor& player = *life->player;
    const bool boards = Boarding();
    const Vec3 here = object.Position(), there = boards ? *boardingGoal : player.object.Position();
    const bool over = !longDrive && (Clock().Now() >= followUntil || !life->Inside(there) || needs.energy < Exhausted);
    if (over || (!boards && !player.Live())) return CancelFollow();

    const float distance = GroundDistance(here, there), height = HeightBetween(here, there);
    const float beyond = distance - (boards ? AtTheDoor : profile->followDistance);
    const float pace = boards ? 0 : player.GroundSpeed();
    if (height < SameFloor && beyond <= 0) followPaused = true;
    else if (height >= SameFloor || beyond > SetsOff) followPaused = false;
    if (beyond > (longDrive ? RunsOnOutings : Runs) || (pace > Runner && beyond > RunsAfterRunner))
        catchUpRunning = true;
    else if (beyond < Walks) catchUpRunning = false;

    const float fastest = profile->followRunSpeed * (longDrive ? HurriesOnOutings : 1);
    motor->runSpeed = pace > Runner ? Hold((beyond - 1) * 0.8f + pace, std::min(fastest, 2.6f), fastest) : fastest;
    if (followPaused) {
        legs.StandStill(dt);
        legs.GotOn();
        if (motor->GroundSpeed() < 0.08f && distance > 0.1f) Face(Engine::Look(Flat(there - here)), dt);
        return;
    }
    if (Distance(here, there) > (longDrive ? LostOnOutings : Lost))
        return FailPath("Player too far away; returning to routine");
    const Vec3 goal = boards ? there : PlaceBehindPlayer();
    if (longDrive && ((boards && distance < BesideTheCar) || NoWayTo(goal))) return SteerTo(goal, distance, dt);
    legs.Travel(goal, boards ? AtTheDoor - 0.01f : 0.25f, dt, catchUpRunning);
}

/// Two who follow in turn walk on different sides of him. With his back to a wall he is the goal himself.
Vec3 FamilyNpc::PlaceBehindPlayer() const
{
    const Object& player = life->player->object;
    const Vec3 behind = player.Position() - player.Rotation() * Forward * (profile->followDistance * 0.65f);
    const Vec3 side = behind + player.Rotation() * Right * (life->IndexOf(*this) % 2 == 0 ? Beside : -Beside);
    auto& map = Navigation::Map::Of(world);
    if (!map.Clear(player.Position(), behind, Navigation::AllAreas)) return player.Position();    // a wall, or the yard
    const auto spot = map.Nearest(side, 0.2f, Navigation::AllAreas);
    const bool free = spot && (longDrive || life->Inside(side)) && HeightBetween(*spot, behind) <= 0.2f &&
                      life->SpaceFree(*this, side, longDrive) && map.Clear(behind, side, Navigation::AllAreas);
    return free ? side : behind;
}

}
