#include "game/family/family_npc.h"

#include "engine/maths/ground.h"
#include "engine/physics/walker.h"
#include "game/character/third_person_motor.h"
#include "game/family/family_activity_point.h"
#include "game/family/family_life.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr double YieldPause = 12, SearchPause = 1, YieldLongest = 8, HoldsFor = 2.5;    // seconds
constexpr double PlayerPatience = 1.2;    // seconds that he pushes before he may walk through
constexpr float StepAside = 0.9f, Settled = 1.5f;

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
    return initialized && life->player && stands && YieldFor(life->player->object, life->PlayerHead(), direction);
}

void FamilyNpc::MakeWayForPlayer()
{
    const auto* player = life->player.Get();
    if (!player || !player->Live()) return;
    const auto* controls = player->object.Get<Character::PlayerControls>();
    const Vec3 ahead = player->object.Rotation() * Forward, way = object.Position() - player->object.Position();
    const bool walks = player->GroundSpeed() > 0.25f || (controls && Length(controls->Move()) > 0.1f);
    const bool inHisWay = walks && std::fabs(way.y) < 0.5f && Length(Flat(way)) < 1.15f && Dot(way, ahead) > 0.1f &&
                          std::fabs(Dot(way, Cross(Up, ahead))) < 0.55f;
    const double now = Clock().Now();
    if (!inHisWay) playerBlockedSince = -1;
    else if (playerBlockedSince < 0) playerBlockedSince = now;
    const bool stays = phase == FamilyPhase::Talking;    // in a doorway, maybe, and for long
    if (!inHisWay || TryYieldToPlayer(ahead) || (!stays && now - playerBlockedSince < PlayerPatience)) return;
    if (auto* his = player->object.Get<Physics::Walker>()) PassBy(*his);
}

bool FamilyNpc::YieldFor(const Object& requester, Object* gaze, Vec3 direction)
{
    const Vec3 ahead = Normal(Flat(direction)), right = Cross(Up, ahead);
    if (ahead == Vec3{} || IsPrivate() || (point && point->seated && phase == FamilyPhase::Active)) return false;
    for (const Vec3 side : {right, -right, right + ahead * 0.5f, ahead * 0.5f - right, ahead})
        if (const auto spot = FreeStep(Normal(side), StepAside, 0.18f, 0.15f)) {
            yieldRequester = requester;
            yieldTarget = *spot;
            yieldResumePhase = phase;
            yieldArrived = false;
            nextYield = Clock().Now() + YieldPause;
            yieldCount++;
            yieldAttempts++;
            ForgetPath();
            motor->SetEnabled(true);
            SetPhase(FamilyPhase::Yielding);
            if (gaze) Look(gaze, 1.2f);
            return true;
        }
    nextYield = Clock().Now() + SearchPause;
    return false;
}

void FamilyNpc::Yield(float dt)
{
    const double now = Clock().Now();
    if (phaseTime > YieldLongest) return ResumeYield();
    if (!yieldArrived) {
        if (!Travel(yieldTarget, 0.1f, dt)) return;
        yieldArrived = true;
        yieldHoldUntil = now + HoldsFor;
    }
    StandStill(dt);
    const bool gone =
        !yieldRequester || !yieldRequester->InPlay() || Distance(yieldRequester->Position(), object.Position()) > 1.5f;
    if (gone || now >= yieldHoldUntil) ResumeYield();
}

void FamilyNpc::ResumeYield()
{
    yieldRequester = nullptr;
    if (yieldResumePhase == FamilyPhase::Active) lastRecovery = "Gave way; returning to the reserved activity";
    ForgetPath();
    SetPhase(point ? FamilyPhase::Travelling : FamilyPhase::Waiting);
}

}
