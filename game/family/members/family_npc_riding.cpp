#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "game/base/phone_notices.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/household/watched.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/members/family_npc.h"
#include "game/family/members/mirvan_room_routine.h"
#include "game/family/members/ride.h"

/// In his car, and beyond the gate without him.
namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr double HomeLookPause = 1;               // seconds
constexpr float LeftBehind = 45, Shown = 1.1f;    // metres from the player; half of a person's cube

Box BodyAt(Vec3 feet) { return {feet + Up, One * Shown}; }

}

bool FamilyNpc::BeginRide()
{
    if (!Ready() || !FreeFor(Occasion::Riding) || IsPrivate() || seatWeight > 0.01f) return false;
    CancelFollow();
    ReleasePoint();
    ReleasePending();
    seatWeight = 0;
    if (desk) desk->SetFamilySeat(0);
    return Begin<Ride>();
}

void FamilyNpc::EndRide()
{
    if (Riding()) EndOccasion();
}

void FamilyNpc::WaitForService(const Object* car)
{
    if (car) Begin<ServiceWait>(*car);
    else if (WaitingForService()) EndOccasion();
}

bool FamilyNpc::WaitsOutside() const
{
    return initialized && !IsAt(Occasion::Riding | Occasion::Task) && phase == FamilyPhase::Waiting &&
           !life->Inside(object.Position());
}

/// From the fireworks it walks. Whoever the player forgets in town is at home when he looks for it there.
void FamilyNpc::GoHome()
{
    if (Clock().Now() < std::max(nextHomeLook, nextChoice)) return;
    nextHomeLook = Clock().Now() + HomeLookPause;
    if (!broughtAlong && GoTo(home.Get())) return;
    const Place there = home->approach->WorldPlace();
    if (Distance(life->player->object.Position(), object.Position()) < LeftBehind ||
        Watched(world, BodyAt(object.Position())) || Watched(world, BodyAt(there.position)))
        return;
    object.SetPlace(there);
    Wait("Home from town");
    if (auto* phone = world.First<PhoneNotices>()) phone->Notify(profile->displayName + " has gone home.");
}

}
