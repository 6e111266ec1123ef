#include "game/family/members/ride.h"

#include "engine/maths/ground.h"
#include "game/family/members/family_npc.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr float AfterRide = 2;    // seconds

}

void Ride::End() { npc.Rest(AfterRide); }

bool ServiceWait::Tick(float dt)
{
    if (!car) return false;
    npc.legs.StandStill(dt);
    if (const Vec3 way = Flat(car->Position() - npc.object.Position()); Length(way) > 0.1f) npc.Face(Look(way), dt);
    return true;
}

}
