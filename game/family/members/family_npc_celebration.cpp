#include "game/family/members/family_npc.h"

#include "engine/animation/figure.h"
#include "engine/maths/ground.h"
#include "engine/maths/random.h"
#include "engine/physics/walker.h"
#include "game/character/character_face_controls.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_activity_point.h"

/// At the fireworks: a place outside, a firework to watch from a safe distance, and home again.
namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr float AtWatchSpot = 0.13f, StillAtSpot = 0.32f, OffThePlace = 0.3f;    // metres
constexpr float SlowsDown = 1.8f;                                                // of its speed for each metre left
constexpr float Smile = 32;                                                      // at least, of 100
constexpr float Apart = 1.71f;                                                   // seconds between the waves of two
constexpr float Hesitates = 0.7f, Cheers[] = {2.2f, 4};                          // seconds

}

bool FamilyNpc::JoinCelebration(FamilyActivityPoint& place)
{
    if (riding || Boarding() || serviceVehicle || Following() || phase == FamilyPhase::Talking || welcomeUntil > 0 ||
        WaitsOutside())
        return false;
    celebration = place;
    if (GoTo(&place)) return cameOnFoot = true;
    celebration = nullptr;
    return false;
}

bool FamilyNpc::Celebrating() const { return celebration && (celebration == point || celebration == pending); }

bool FamilyNpc::AtCelebrationSpot() const
{
    if (!Celebrating()) return false;
    return watch ? Distance(object.Position(), watch->spot) <= StillAtSpot : phase == FamilyPhase::Active;
}

void FamilyNpc::SettleCelebration()
{
    if (!celebration || point != celebration || phase == FamilyPhase::Leaving) return;
    StopWatchingFirework();
    BeginInteraction();
}

void FamilyNpc::UpdateCelebrationDestination()
{
    if (!celebration || point != celebration) return;
    StopWatchingFirework();
    if (phase != FamilyPhase::Leaving) WalkBackToPoint();
}

void FamilyNpc::EndCelebration()
{
    const bool was = Celebrating();
    if (pending && pending == celebration) ReleasePending();
    celebration = nullptr;
    if (was) ReturnHome();
}

bool FamilyNpc::CanWatchFirework() const
{
    return initialized && Live() && capsule && capsule->IsEnabled() && !riding && !Boarding() && !serviceVehicle &&
           !IsPrivate() && seatWeight < 0.01f && phase != FamilyPhase::Leaving && phase != FamilyPhase::Talking;
}

bool FamilyNpc::CanReachWatchSpot(Vec3 spot) const
{
    const auto& map = Navigation::Map::Of(world);
    const Vec3 here = object.Position(), way = Flat(spot - here);
    const auto from = map.Nearest(here, 0.65f, Navigation::AllAreas);
    return from && map.Clear(*from, spot, Navigation::AllAreas) && !legs.Blocked(Normal(way), Length(way));
}

void FamilyNpc::WatchFirework(Vec3 spot, Vec3 look)
{
    watch = Watch{spot, look, watch ? watch->motorBefore : motor->IsEnabled()};
    motor->SetEnabled(true);
}

void FamilyNpc::StopWatchingFirework()
{
    if (!watch) return;
    motor->SetEnabled(watch->motorBefore);
    watch.reset();
    legs.ForgetPath();
    const bool there = phase == FamilyPhase::Aligning || phase == FamilyPhase::Active;
    if (there && point && !point->seated && Distance(object.Position(), point->approach->Position()) > OffThePlace)
        WalkBackToPoint();
}

void FamilyNpc::WalkBackToPoint()
{
    legs.ForgetPath();
    motor->SetEnabled(true);
    SetPhase(FamilyPhase::Travelling);
}

void FamilyNpc::WatchOn(float dt)
{
    if (point) point->Refresh(*this);
    const Vec3 here = object.Position(), way = Flat(watch->spot - here), look = Flat(watch->look - here);
    if (const float left = Length(way); left > AtWatchSpot) {
        const Vec3 step = way * (Hold01(left * SlowsDown) / left);
        return motor->Step({step.x, step.z}, false, false, dt);
    }
    legs.StandStill(dt);
    if (Length(look) > 0.1f) Face(Engine::Look(look), dt);
}

void FamilyNpc::Beam(bool on)
{
    if (!face || on == smileBefore.has_value()) return;
    if (on) smileBefore = std::exchange(face->smile, std::max(face->smile, Smile));
    else face->smile = *std::exchange(smileBefore, std::nullopt);
}

/// In the pose pass.
void FamilyNpc::Celebrate()
{
    const bool there = AtCelebrationSpot();
    Beam(there);
    if (!there || !head) return;
    gestures.Pose(*animator,
                  {.feet = object.WorldPlace(),
                   .head = head->Position().y - object.Position().y,
                   .offset = Apart * float(life->IndexOf(*this) + 1),
                   .child = profile->child,
                   .speaks = Speaking()},
                  Clock().Now());
}

void FamilyNpc::Cheer(float after)
{
    const double from = Clock().Now() + after + Dice.Between(0, Hesitates);
    gestures.Cheer(from, from + Dice.Between(Cheers[0], Cheers[1]));
}

}
