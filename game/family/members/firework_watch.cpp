#include "game/family/members/firework_watch.h"

#include "engine/maths/ground.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/walker.h"
#include "game/character/third_person_motor.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/members/family_npc.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr float AtSpot = 0.13f, OffThePlace = 0.3f;    // metres
constexpr float SlowsDown = 1.8f;                      // of its speed for each metre left

}

Vec3 FireworkWatch::Spot() const { return sight ? sight->spot : npc.object.Position(); }

bool FireworkWatch::MayWatch() const
{
    const auto* capsule = npc.object.Get<Physics::Walker>();
    return npc.Ready() && capsule && capsule->IsEnabled() && npc.FreeFor(Occasion::Spectacle) && !npc.IsPrivate() &&
           npc.SeatWeight() < 0.01f && npc.Phase() != FamilyPhase::Leaving && !npc.Talking();
}

bool FireworkWatch::CanReach(Vec3 spot) const
{
    const auto& map = Navigation::Map::Of(npc.world);
    const Vec3 here = npc.object.Position(), way = Flat(spot - here);
    const auto from = map.Nearest(here, 0.65f, Navigation::Ways);
    const bool known = from && map.Clear(*from, spot, Navigation::Ways);
    return (known || npc.OnDrive()) && !npc.legs.Blocked(Normal(way), Length(way));
}

void FireworkWatch::Watch(Vec3 spot, Vec3 look)
{
    if (auto* occasion = sight ? nullptr : npc.On<Occasion>()) occasion->Interrupted();
    sight = Sight{spot, look, sight ? sight->motorBefore : npc.motor->IsEnabled()};
    npc.motor->SetEnabled(true);
}

void FireworkWatch::Stop()
{
    if (!sight) return;
    npc.motor->SetEnabled(sight->motorBefore);
    sight.reset();
    npc.legs.ForgetPath();
    const bool there = npc.Phase() == FamilyPhase::Aligning || npc.Phase() == FamilyPhase::Active;
    const FamilyActivityPoint* place = npc.Point();
    if (there && place && !place->seated && Distance(npc.object.Position(), place->approach->Position()) > OffThePlace)
        npc.SetOut();
}

void FireworkWatch::Tick(float dt)
{
    if (FamilyActivityPoint* place = npc.Point()) place->Refresh(npc);
    const Vec3 here = npc.object.Position(), way = Flat(sight->spot - here), look = Flat(sight->look - here);
    if (const float left = Length(way); left > AtSpot) {
        const Vec3 step = way * (Hold01(left * SlowsDown) / left);
        return npc.motor->Step({step.x, step.z}, false, false, dt);
    }
    npc.legs.StandStill(dt);
    if (Length(look) > 0.1f) npc.Face(Engine::Look(look), dt);
}

}
