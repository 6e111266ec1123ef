#include "game/family/members/walk_along.h"

#include "engine/maths/ground.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/space.h"
#include "game/character/moment.h"
#include "game/character/third_person_motor.h"
#include "game/family/actions/family_player_actions.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr float Afterwards = 0.3f;                                     // seconds
constexpr float SetsOff = 0.35f, SameFloor = 0.7f;                     // metres beyond its distance; of height
constexpr float Runs = 1.5f, RunsAfterRunner = 0.2f, Walks = 0.65f;    // metres beyond its distance
constexpr float Runner = 2.2f;                                         // m/s of the player
constexpr float Lost = 25, ComesBack = 9, Beside = 0.38f;              // metres
constexpr float RunsOnOutings = 1.05f, LostOnOutings = 45;             // metres
constexpr float HurriesOnOutings = 1.12f;                              // of its running speed
constexpr float AtTheDoor = 0.08f, BehindHim = 0.25f;                  // metres
constexpr float BesideTheCar = 6;                                      // metres
constexpr float Stands = 0.05f;                                        // m/s

constexpr double LookPause = 0.35, Stuck = 2, GoesStraight = 3;         // seconds
constexpr float OffGoal = 1;                                            // metres, of a goal
constexpr float LooksAhead = 0.25f, LooksAside = 0.5f;                  // metres beyond the next step
constexpr float Knee = 0.45f, DeepestStep = 0.75f, Steepest = 0.65f;    // metres; height of a normal

}

WalkAlong::WalkAlong(FamilyNpc& member, double after) : Occasion(member, Is), getsUp(member.Clock().Now() + after) {}

void WalkAlong::SetOut(bool waits)
{
    paused = waits;
    runs = false;
    until = npc.Clock().Now() + npc.profile->followSeconds;
    npc.legs.ForgetPath();
    npc.SetPhase(FamilyPhase::Following);
}

void WalkAlong::ComeOnDrive()
{
    drive.emplace();
    getsUp = npc.Clock().Now();
}

bool WalkAlong::GoToDoor(Vec3 place)
{
    if (!drive) return false;
    drive->door = place;
    kind = Boarding;
    return true;
}

bool WalkAlong::Tick(float dt)
{
    if (npc.Phase() == FamilyPhase::Following) return Follow(dt);
    if (npc.Phase() == FamilyPhase::Active && npc.Clock().Now() >= getsUp) npc.Leave(nullptr);
    else npc.LiveOn(dt);
    return true;
}

void WalkAlong::End()
{
    if (!npc.On<WalkAlong>()) npc.life->ReleaseFollow(npc);    // else another walk has begun meanwhile
    if (npc.Phase() == FamilyPhase::Following) npc.Rest(Afterwards);
}

/// Whoever was sent away, or has lost sight of him, lives on by itself.
bool WalkAlong::Resumed()
{
    const Vec3 there = npc.life->player->object.Position();
    if (Distance(there, npc.object.Position()) > ComesBack || !npc.life->ClaimFollow(npc)) return false;
    kind = Walk;
    if (drive) drive->door.reset();
    SetOut(true);
    return true;
}

/// Him, or on the way into his car the place beside its door.
bool WalkAlong::Follow(float dt)
{
    const Character::ThirdPersonMotor& player = *npc.life->player;
    Character::ThirdPersonMotor& motor = *npc.motor;
    const FamilyProfile& profile = *npc.profile;
    const bool boards = npc.Boarding();
    const Vec3 here = npc.object.Position(), there = boards ? *drive->door : player.object.Position();
    const bool over =
        !drive && (npc.Clock().Now() >= until || !npc.life->Inside(there) || npc.needs.energy < Exhausted);
    // While he drinks one waits, and on a drive also while he plays or his car is fetched.
    const bool waits = !boards && !Actions::FamilyPlayerActions::Get(npc.life.Get())->Reachable();
    if (over || (waits && (!drive || Character::Moment::Of(npc.world).Is(Character::Busy::Driving)))) return false;

    const float distance = GroundDistance(here, there), height = HeightBetween(here, there);
    const float beyond = distance - (boards ? AtTheDoor : profile.followDistance);
    const float pace = boards ? 0 : player.GroundSpeed();
    if (height < SameFloor && beyond <= 0) paused = true;
    else if (height >= SameFloor || beyond > SetsOff) paused = false;
    const bool halts = !boards && !waits && pace < Stands && height < SameFloor;
    if (!halts) beside.Forget();
    const bool comes = halts && beside.Come(dt);
    if (comes) paused = true;
    if (beyond > (drive ? RunsOnOutings : Runs) || (pace > Runner && beyond > RunsAfterRunner)) runs = true;
    else if (beyond < Walks) runs = false;

    const float fastest = profile.followRunSpeed * (drive ? HurriesOnOutings : 1);
    motor.runSpeed = pace > Runner ? Hold((beyond - 1) * 0.8f + pace, std::min(fastest, 2.6f), fastest) : fastest;
    if (paused || waits) {
        if (!comes) beside.Wait(there, dt);
        return true;
    }
    if (Distance(here, there) > (drive ? LostOnOutings : Lost)) {
        npc.FailPath("Player too far away; returning to routine");
        return false;
    }
    const Vec3 goal = boards ? there : PlaceBehindPlayer();
    if (drive) ComeAfter(goal, distance, dt);
    else npc.legs.Travel(goal, BehindHim, dt, runs);
    return true;
}

/// Two who follow in turn walk on different sides of him. With his back to a wall he is the goal himself.
Vec3 WalkAlong::PlaceBehindPlayer() const
{
    const Object& player = npc.life->player->object;
    const Vec3 behind = player.Position() - player.Rotation() * Forward * (npc.profile->followDistance * 0.65f);
    const Vec3 side = behind + player.Rotation() * Right * (npc.life->IndexOf(npc) % 2 == 0 ? Beside : -Beside);
    auto& map = Navigation::Map::Of(npc.world);
    if (!map.Clear(player.Position(), behind, npc.legs.Areas())) return player.Position();    // a wall, or the yard
    const auto spot = map.Nearest(side, 0.2f, npc.legs.Areas());
    const bool free = spot && (drive || npc.life->Inside(side)) && HeightBetween(*spot, behind) <= 0.2f &&
                      npc.life->SpaceFree(npc, side, drive.has_value()) && map.Clear(behind, side, npc.legs.Areas());
    return free ? side : behind;
}

/// By the plan; where none leads, and past what it doesn't know, straight to him.
void WalkAlong::ComeAfter(Vec3 goal, float left, float dt)
{
    const double now = npc.Clock().Now();
    if (npc.legs.ProgressAge() > Stuck) {    // one way, then the other
        drive->straightUntil = now < drive->straightUntil ? now : now + GoesStraight;
        npc.legs.ForgetPath();
    }
    if (now >= drive->nextLook && now >= drive->straightUntil) {
        drive->nextLook = now + LookPause;
        const Vec3 there = goal - npc.object.Position(), way = Flat(there);
        const bool atCar = npc.Boarding() && left < BesideTheCar && std::fabs(there.y) < SameFloor;
        const bool free = atCar && !npc.legs.Blocked(Normal(way), Length(way));    // between it and a pump, say
        if (free || !npc.legs.Reachable(goal)) drive->straightUntil = now + LookPause;
    }
    if (now < drive->straightUntil) SteerTo(goal, left, dt);
    else npc.legs.Travel(goal, npc.Boarding() ? AtTheDoor - 0.01f : BehindHim, dt, runs);
}

/// Straight there, round whatever stands between.
void WalkAlong::SteerTo(Vec3 goal, float left, float dt)
{
    const bool boards = npc.Boarding();
    const Vec3 here = npc.object.Position();
    const Vec3 next = boards ? goal : npc.legs.PastCars(goal);
    const bool rounds = next != goal;
    const Vec3 way = Normal(Flat(next - here));
    Vec3 step = OpenWay(way, (runs ? npc.motor->runSpeed : npc.motor->walkSpeed) * dt);
    if (step != way) runs = false;

    const auto ground = [](const Physics::Collider& c) { return c.Form() != Physics::Shape::Walker; };
    const Vec3 ahead = here + step * std::min(GroundDistance(here, next), 0.5f) + Up * Knee;
    const Physics::Hit floor =
        Physics::Space::Of(npc.world).Ray(ahead, -Up, Knee + DeepestStep, {Physics::WorldLayers, false, ground});
    if (!floor || floor.normal.y <= Steepest) step = {};
    if (step == Vec3{})
        npc.Explain(boards ? "Waiting for a clear approach to the car" : "Waiting for a clear walking route");

    float pace = npc.legs.TurnInto(step, dt);
    if (boards) pace *= Hold(left / 1.75f, 0.6f, 1) * Hold(left / 0.45f, 0.3f, 1);
    else if (rounds) pace *= Hold(GroundDistance(here, next) / 1.3f, 0.2f, 0.75f);
    npc.motor->Step({step.x * pace, step.z * pace}, runs && left > 1.5f, false, dt);
    if (Distance(here, npc.legs.progressPosition) > OffGoal) npc.legs.GotOn();
}

/// That way, or the nearest to it that is free; none when it is shut in.
Vec3 WalkAlong::OpenWay(Vec3 way, float step) const
{
    if (way == Vec3{}) return way;
    for (const float angle : {0.f, 50.f, -50.f, 80.f, -80.f, 110.f, -110.f, 140.f, -140.f}) {
        const Vec3 other = Turn(angle, Up) * way;
        if (!npc.legs.Blocked(other, step + (angle == 0 ? LooksAhead : LooksAside)) && npc.life->MayAdvance(npc, other))
            return other;
    }
    return {};
}

}
