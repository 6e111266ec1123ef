#include "game/family/members/welcome.h"

#include "engine/maths/ground.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr double Lasts = 50;                                    // seconds
constexpr float Strays = 5, TalksWithin = 2.2f, Step = 0.5f;    // metres, the last one of height

}

Welcome::Welcome(FamilyNpc& member, Vec3 goal) : Occasion(member, Is), goal(goal), until(member.Clock().Now() + Lasts)
{}

bool Welcome::Over() const
{
    return npc.Clock().Now() >= until || npc.life->PlayerInteractionBlocked() ||
           Distance(npc.life->player->object.Position(), goal) > Strays;
}

bool Welcome::BesideHim() const
{
    const Vec3 here = npc.object.Position(), there = npc.life->player->object.Position();
    return Distance(here, there) <= TalksWithin && HeightBetween(here, there) <= Step &&
           npc.VisibleFrom(npc.life->PlayerEyes());
}

bool Welcome::Tick(float dt)
{
    if (Over()) {
        npc.Wait("Returning to household routine");
        return false;
    }
    if (!BesideHim()) {
        npc.legs.Travel(goal, 0.2f, dt);
        return true;
    }
    npc.legs.StandStill(dt);
    if (!npc.life->BeginAutomaticPlayerConversation(npc)) return true;
    npc.life->FinishHouseArrival(&npc);
    return false;
}

}
