#include "game/family/members/family_npc.h"

#include "engine/maths/ground.h"
#include "engine/physics/walker.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_activity_point.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr double YieldPause = 12, SearchPause = 1, YieldLongest = 8, HoldsFor = 2.5;    // seconds
constexpr double PlayerPatience = 0.5;    // seconds that he pushes before both turn their shoulders
constexpr float StepAside = 0.9f, Settled = 1.5f;
constexpr float NextStair = 1, Touches = 0.68f;             // metres
constexpr float ToTheWall[] = {0.6f, 0.45f, 0.3f, 0.2f};    // metres

}

bool FamilyNpc::TryYield(const FamilyNpc& requester, Vec3 direction)
{
    return &requester != this && requester.phase != FamilyPhase::Yielding && Clock().Now() >= nextYield &&
           yieldAttempts <= 1 && point && phaseTime >= Settled &&
           (phase == FamilyPhase::Travelling || phase == FamilyPhase::Active) &&
           YieldFor(requester.object, requester.Head(), direction);
}

/// The player gets more than relatives do: he must never be locked in by somebody in a doorway.
bool FamilyNpc::TryYieldToPlayer(Vec3 direction)
{
    const bool stands =
        phase == FamilyPhase::Travelling || phase == FamilyPhase::Active || phase == FamilyPhase::Waiting;
    return initialized && life->player && stands && !Led() &&
           YieldFor(life->player->object, life->PlayerHead(), direction);
}

/// Ahead of him, or beside him where he can't get on: between somebody and a post, say.
bool FamilyNpc::InPlayersWay() const
{
    const auto& player = *life->player;
    const auto* controls = player.object.Get<Character::PlayerControls>();
    const bool pushes = controls && Length(controls->Move()) > 0.1f, gets = player.GroundSpeed() > 0.25f;
    const Vec3 ahead = player.object.Rotation() * Forward, way = object.Position() - player.object.Position();
    const float apart = Length(Flat(way)), before = Dot(way, ahead);
    if ((!pushes && !gets) || std::fabs(way.y) > NextStair) return false;
    if (!gets && apart < Touches && before > -0.3f) return true;
    return apart < 1.15f && before > 0.1f && std::fabs(Dot(way, Cross(Up, ahead))) < 0.55f;
}

void FamilyNpc::MakeWayForPlayer()
{
    const auto* player = life->player.Get();
    if (!player || !player->Live()) return;
    const double now = Clock().Now();
    if (!InPlayersWay()) return void(playerBlockedSince = -1);
    if (playerBlockedSince < 0) playerBlockedSince = now;
    const bool obeys = IsAt(Occasion::Task);    // then it has no eyes for the way
    if (!obeys && TryYieldToPlayer(player->object.Rotation() * Forward)) return;
    const bool stays = phase == FamilyPhase::Talking;    // in a doorway, maybe, and for long
    const bool aside = phase == FamilyPhase::Yielding && yieldArrived;
    if (!stays && !aside && now - playerBlockedSince < PlayerPatience) return;
    if (auto* his = player->object.Get<Physics::Walker>()) legs.PassBy(*his);
}

bool FamilyNpc::YieldFor(const Object& requester, Object* gaze, Vec3 direction)
{
    const Vec3 ahead = Normal(Flat(direction)), right = Cross(Up, ahead);
    if (ahead == Vec3{} || IsPrivate() || (point && point->seated && phase == FamilyPhase::Active)) return false;
    std::optional<Vec3> spot;
    for (const Vec3 side : {right, -right, right + ahead * 0.5f, ahead * 0.5f - right, ahead})
        if (!spot) spot = legs.FreeStep(Normal(side), StepAside, 0.18f, 0.15f);
    if (!spot) spot = PlaceAtWall(requester.Position(), right);
    if (!spot) {
        nextYield = Clock().Now() + SearchPause;
        return false;
    }
    yieldRequester = requester;
    yieldTarget = *spot;
    yieldResumePhase = phase;
    yieldArrived = false;
    nextYield = Clock().Now() + YieldPause;
    yieldCount++;
    yieldAttempts++;
    legs.ForgetPath();
    motor->SetEnabled(true);
    SetPhase(FamilyPhase::Yielding);
    if (gaze) Look(gaze, 1.2f);
    return true;
}

/// Where there is no room for a whole step, as on stairs, one keeps to the wall.
std::optional<Vec3> FamilyNpc::PlaceAtWall(Vec3 requester, Vec3 right) const
{
    const Vec3 here = object.Position();
    const float off = Dot(here - requester, right);
    const Navigation::Map& map = Navigation::Map::Of(world);
    for (const float length : ToTheWall) {
        const auto spot = map.Nearest(here + right * std::copysign(length, off), 0.05f, Navigation::Ways);
        if (spot && HeightBetween(*spot, here) < 0.2f && map.Clear(here, *spot, Navigation::Ways)) return spot;
    }
    return std::nullopt;
}

void FamilyNpc::Yield(float dt)
{
    const double now = Clock().Now();
    if (phaseTime > YieldLongest) return ResumeYield();
    if (!yieldArrived) {
        if (!legs.Travel(yieldTarget, 0.1f, dt)) return;
        yieldArrived = true;
        yieldHoldUntil = now + HoldsFor;
    }
    legs.StandStill(dt);
    const bool gone =
        !yieldRequester || !yieldRequester->InPlay() || Distance(yieldRequester->Position(), object.Position()) > 1.5f;
    if (gone || now >= yieldHoldUntil) ResumeYield();
}

void FamilyNpc::ResumeYield()
{
    yieldRequester = nullptr;
    if (yieldResumePhase == FamilyPhase::Active) lastRecovery = "Gave way; returning to the reserved activity";
    legs.ForgetPath();
    SetPhase(point ? FamilyPhase::Travelling : FamilyPhase::Waiting);
}

}
