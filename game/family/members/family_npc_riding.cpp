#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "game/base/phone_notices.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/household/watched.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/members/family_npc.h"
#include "game/family/members/mirvan_room_routine.h"

/// On a drive with the player, and on foot beyond the gate, where no floor plan leads the way.
namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr double ProbePause = 0.35, AfterRide = 2, HomeLookPause = 1;    // seconds
constexpr double StuckOnPath = 2;                                        // seconds without progress
constexpr float OffGoal = 1;                                             // metres, of a goal
constexpr float LooksAhead = 0.25f, LooksAside = 0.5f;                   // metres beyond the next step
constexpr float Knee = 0.45f, DeepestStep = 0.75f, Steepest = 0.65f;     // metres; height of a normal
constexpr float LeftBehind = 45, Shown = 1.1f;    // metres from the player; half of a person's cube
constexpr float Eyes = 0.85f;                     // metres, looking out for cars

Box BodyAt(Vec3 feet) { return {feet + Up, One * Shown}; }

}

void FamilyNpc::PrepareLongDrive()
{
    longDrive = true;
    cameOnFoot = false;
    roundCar.Forget();
    deferredUntil = Clock().Now();
}

bool FamilyNpc::ResumeLongDrive()
{
    if (!initialized || !Live() || riding || !life->ClaimFollow(*this)) return false;
    serviceVehicle = nullptr;
    boardingGoal.reset();
    BeginFollowing();
    followPaused = true;    // until he walks away
    driveProbe = {};
    PrepareLongDrive();
    return true;
}

bool FamilyNpc::ApproachPassengerDoor(Vec3 door)
{
    if (!longDrive || riding || !Following() || !Live()) return false;
    boardingGoal = door;
    return true;
}

bool FamilyNpc::BeginRide()
{
    if (!initialized || riding || !Live() || IsPrivate() || seatWeight > 0.01f) return false;
    CancelFollow();
    ReleasePoint();
    ReleasePending();
    seatWeight = 0;
    if (desk) desk->SetFamilySeat(0);
    riding = true;
    return true;
}

void FamilyNpc::EndRide()
{
    if (!std::exchange(riding, false)) return;
    SetPhase(FamilyPhase::Waiting);
    activityFacing = object.Rotation();
    nextChoice = Clock().Now() + AfterRide;
}

void FamilyNpc::WaitForService(const Object* car) { serviceVehicle = car; }

bool FamilyNpc::WaitsOutside() const
{
    return initialized && !riding && phase == FamilyPhase::Waiting && !life->Inside(object.Position());
}

bool FamilyNpc::AwayFromHome(float dt)
{
    if (serviceVehicle) {
        legs.StandStill(dt);
        if (const Vec3 way = Flat(serviceVehicle->Position() - object.Position()); Length(way) > 0.1f)
            Face(Engine::Look(way), dt);
        return true;
    }
    if (!WaitsOutside() || watch) return false;
    legs.StandStill(dt);
    GoHome();
    return true;
}

/// From the fireworks it walks. Whoever the player forgets in town is at home when he looks for it there.
void FamilyNpc::GoHome()
{
    if (Clock().Now() < std::max(nextHomeLook, nextChoice)) return;
    nextHomeLook = Clock().Now() + HomeLookPause;
    if (cameOnFoot && GoTo(home.Get())) return;
    const Place there = home->approach->WorldPlace();
    if (Distance(life->player->object.Position(), object.Position()) < LeftBehind ||
        Watched(world, BodyAt(object.Position())) || Watched(world, BodyAt(there.position)))
        return;
    object.SetPlace(there);
    Wait("Home from town");
    if (auto* phone = world.First<PhoneNotices>()) phone->Notify(profile->displayName + " has gone home.");
}

bool FamilyNpc::NoWayTo(Vec3 goal)
{
    if (Clock().Now() >= driveProbe.next || Distance(goal, driveProbe.goal) > OffGoal)
        driveProbe = {goal, legs.Reachable(goal), Clock().Now() + ProbePause};
    return !driveProbe.reachable || legs.ProgressAge() > StuckOnPath;
}

/// Straight there, round whatever stands in the way.
void FamilyNpc::SteerTo(Vec3 goal, float left, float dt)
{
    const Vec3 here = object.Position();
    const Vec3 next = Boarding() ? goal : roundCar.Next(object, goal, Clearance(), Eyes);
    const bool rounds = next != goal;
    const Vec3 way = Normal(Flat(next - here));
    Vec3 step = OpenWay(way, (catchUpRunning ? motor->runSpeed : motor->walkSpeed) * dt);
    if (step != way) catchUpRunning = false;

    const auto ground = [](const Physics::Collider& c) { return c.Form() != Physics::Shape::Walker; };
    const Vec3 ahead = here + step * std::min(GroundDistance(here, next), 0.5f) + Up * Knee;
    const Physics::Hit floor =
        Physics::Space::Of(world).Ray(ahead, -Up, Knee + DeepestStep, {Physics::WorldLayers, false, ground});
    if (!floor || floor.normal.y <= Steepest) step = {};
    if (step == Vec3{})
        lastRecovery = Boarding() ? "Waiting for a clear approach to the car" : "Waiting for a clear walking route";

    float pace = legs.TurnInto(step, dt);
    if (Boarding()) pace *= Hold(left / 1.75f, 0.6f, 1) * Hold(left / 0.45f, 0.3f, 1);
    else if (rounds) pace *= Hold(GroundDistance(here, next) / 1.3f, 0.2f, 0.75f);
    motor->Step({step.x * pace, step.z * pace}, catchUpRunning && left > 1.5f, false, dt);
    if (Distance(here, legs.progressPosition) > OffGoal) legs.GotOn();
}

/// That way, or the nearest to it that is free; none when it is shut in.
Vec3 FamilyNpc::OpenWay(Vec3 way, float step)
{
    if (way == Vec3{}) return way;
    for (const float angle : {0.f, 50.f, -50.f, 80.f, -80.f, 110.f, -110.f, 140.f, -140.f}) {
        const Vec3 other = Turn(angle, Up) * way;
        if (!legs.Blocked(other, step + (angle == 0 ? LooksAhead : LooksAside)) && life->MayAdvance(*this, other))
            return other;
    }
    return {};
}

}
