#include "game/festival/yard/radodo_gathering.h"

#include "engine/maths/ground.h"
#include "engine/navigation/navigation.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/celebration.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/pet/family_pet.h"
#include "game/festival/fireworks/purchased_firework_handle.h"

namespace KelboGame::Festival {

using namespace Engine;
using Family::FamilyNpc;
using Family::FamilyPhase;

namespace {

constexpr float SameLevel = 1.45f, Noticed = 18;                        // metres of height; away
constexpr float Intrudes = 0.7f, Retreats = 1.15f, SecondTry = 1.6f;    // metres beyond what he keeps from it
constexpr float StillSafe = 0.75f, Safe = 0.8f;                       // the same, for a spot that he has and a new one
constexpr float AtSpot = 0.24f, FromPlace = 1, InTheRing = 1.8f;      // metres
constexpr float NotThere = 0.35f, Stuck = 0.12f;                      // metres from his spot; since the last search
constexpr double SearchPause = 1, Announced = 10;                     // seconds
constexpr float Apart = 1.3f, PlacesApart = 1.45f, Margin = 0.12f;    // metres between people; round a firework
constexpr int Angles = 13;
constexpr float AngleStep = 15;    // degrees

constexpr float LawnEnds = -24, YardBegins = -14.2f;    // z: the lane lies between

bool OnTheLane(Vec3 point) { return point.z > LawnEnds && point.z < YardBegins; }

bool Level(Vec3 a, Vec3 b) { return HeightBetween(a, b) < SameLevel; }

bool TooClose(const PurchasedFireworkWorld::Unit& unit, Vec3 point, float margin)
{
    return Level(unit.Position, point) && GroundDistance(unit.Position, point) < unit.WatchRadius + margin;
}

}

bool RadodoGathering::ClearSpot(Vec3 point, float margin) const
{
    return std::ranges::none_of(*fireworks,
                                [&](const auto& unit) { return unit->Live() && TooClose(*unit, point, margin); });
}

/// One may walk away from what burns or is about to, never nearer to it than people keep.
bool RadodoGathering::ClearPath(Vec3 from, Vec3 to, float clearance) const
{
    const Vec3 way = Flat(to - from);
    return std::ranges::none_of(*fireworks, [&](const auto& unit) {
        const bool burns = unit->Lit() || unit->Id == lighting;
        if (!unit->Live() || !burns || !Level(unit->Position, from)) return false;
        const Vec3 off = Flat(unit->Position - from);
        const float nearest = Length(way * Hold01(Dot(way, off) / std::max(Dot(way, way), 0.001f)) - off);
        const float passes = nearest * nearest + 0.005f, keeps = unit->WatchRadius + clearance;
        return passes < keeps * keeps && passes < Dot(off, off);
    });
}

void RadodoGathering::UpdateSpectators()
{
    if (fireworks->empty() && !hadFireworks) return;
    hadFireworks = !fireworks->empty();
    for (int i = 0; i < Count(); i++)
        if (FamilyNpc* const member = Member(i)) Watch(i, *member);
    const Vec3 player = family->player->object.Position();
    for (const auto& unit : *fireworks) {
        if (!unit->Live() || !unit->Lit()) continue;
        if (pet) pet->HideFrom(unit->Position);
        if (!unit->WarningGiven && Clock().Now() >= unit->AttentionUntil && TooClose(*unit, player, 0))
            voices->Warn(*unit);
    }
    if (!hadFireworks) lighting = 0;
}

/// What was lit last; among those that wait, what is about to be.
const RadodoGathering::Unit* RadodoGathering::Better(const Unit* watched, const Unit* other) const
{
    if (!watched || watched->Lit() != other->Lit()) return !watched || other->Lit() ? other : watched;
    if (other->Lit()) return other->Handle->IgnitionFrame() >= watched->Handle->IgnitionFrame() ? other : watched;
    return watched->Id == lighting ? watched : other;
}

RadodoGathering::Sight RadodoGathering::Look(int index, const FamilyNpc& member) const
{
    const Vec3 here = member.object.Position();
    Sight sight;
    float worst = 0;
    for (const auto& unit : *fireworks) {
        const float distance = GroundDistance(unit->Position, here);
        if (!unit->Live() || !Level(unit->Position, here) || distance > Noticed) continue;
        if (!unit->Lit() && !Invited(index) && Clock().Now() > unit->AttentionUntil) continue;
        const float keeps = unit->WatchRadius + member.Clearance() + Intrudes;
        if (const float intrusion = keeps * keeps - distance * distance; intrusion > worst)
            worst = intrusion, sight.hazard = unit.get();
        sight.watched = Better(sight.watched, unit.get());
    }
    return sight;
}

void RadodoGathering::Watch(int index, FamilyNpc& member)
{
    const Vec3 here = member.object.Position();
    const auto [watched, hazard] = Look(index, member);
    const bool invited = Invited(index);
    bool there = invited && (member.Phase() == FamilyPhase::Aligning || member.Phase() == FamilyPhase::Active);
    const auto fromPlace = [&] { return GroundDistance(here, guests[std::size_t(index)].place->object.Position()); };

    if (invited && !there && !hazard && member.WatchingFirework() &&
        GroundDistance(here, member.firework.Spot()) <= AtSpot) {
        there = Settle(index, member, watched);
        if (!there && fromPlace() > FromPlace) return member.firework.Stop();
    }
    if (!watched || !member.firework.MayWatch() || !outdoors.Outdoors(here)) return member.firework.Stop();

    Vec3 spot = member.firework.Spot();
    if (hazard) spot = KeepAway(index, member, *hazard);
    else if (!member.WatchingFirework() && (!there || fromPlace() > FromPlace)) return;    // still on his way there
    else if (!ClearSpot(spot, member.Clearance())) spot = here;
    member.firework.Watch(spot, watched->Position + Up * watched->LookHeight);
}

/// Where he has stepped back to is as good as his place in the ring.
bool RadodoGathering::Settle(int index, FamilyNpc& member, const Unit* watched)
{
    const Vec3 here = member.object.Position();
    if (!watched || watched->Id != centreUnit || GroundDistance(here, watched->Position) > ringRadius + InTheRing ||
        !ClearSpot(here, member.Clearance() + Margin) || !Spaced(index, here, PlacesApart) ||
        (OnFrontPlot(centre->Position()) && !OnFrontPlot(here)))
        return false;
    guests[std::size_t(index)].place->object.SetPosition(here);
    member.On<Family::Celebration>()->Settle();
    return true;
}

/// Where he stands safely: looked for at once, and again when he doesn't get there.
Vec3 RadodoGathering::KeepAway(int index, const FamilyNpc& member, const Unit& hazard)
{
    const double now = Clock().Now();
    const Vec3 here = member.object.Position(), spot = member.firework.Spot();
    Guest& guest = guests[std::size_t(index)];
    if (now < guest.nextSpotSearch) return spot;
    const bool stuck = GroundDistance(here, spot) > NotThere && GroundDistance(here, guest.lastWatchPosition) < Stuck;
    guest.nextSpotSearch = now + SearchPause;
    guest.lastWatchPosition = here;
    const bool good = !stuck && member.WatchingFirework() && ClearSpot(spot, member.Clearance() + StillSafe) &&
                      ClearPath(here, spot, member.Clearance());
    return good ? spot : TryRetreat(index, member, hazard).value_or(here);
}

std::optional<Vec3> RadodoGathering::TryRetreat(int index, const FamilyNpc& member, const Unit& hazard) const
{
    const Vec3 here = member.object.Position();
    Vec3 away = Flat(here - hazard.Position);
    if (Length(away) < 0.1f) away = Flat(member.object.Rotation() * Forward);
    away = Normal(away);
    const float clearance = member.Clearance();
    const bool outing = member.OnDrive();    // where the household's map has ended
    const auto taken = [&](Vec3 spot) {
        for (int i = 0; i < Count(); i++)
            if (const FamilyNpc* const other = Member(i); i != index && other && other->WatchingFirework() &&
                                                          GroundDistance(other->firework.Spot(), spot) < Apart)
                return true;
        return !Spaced(index, spot, PlacesApart);
    };
    for (int i = 0; i < 2 * Angles; i++) {
        const int k = i % Angles;
        const float angle = AngleStep * float(k % 2 ? (k + 1) / 2 : -k / 2);
        const float distance = hazard.WatchRadius + clearance + Retreats + float(i / Angles) * SecondTry;
        const Vec3 wish = hazard.Position + Turn(angle, Up) * away * distance;
        auto spot = Navigation::Map::Of(world).Nearest(wish, 0.36f, Navigation::Household);
        if (!spot && outing) spot = Vec3{wish.x, here.y, wish.z};
        if (spot && HeightBetween(*spot, here) <= 0.42f && outdoors.Outdoors(*spot) && !OnTheLane(*spot) &&
            family->SpaceFree(member, *spot, outing || OnFrontPlot(*spot) || member.Celebrating()) &&
            ClearSpot(*spot, clearance + Safe) && !taken(*spot) && ClearPath(here, *spot, clearance) &&
            member.firework.CanReach(*spot))
            return spot;
    }
    return std::nullopt;
}

bool RadodoGathering::ClearToLight(Unit& unit)
{
    const double now = Clock().Now();
    lighting = unit.Id;
    unit.AttentionUntil = now + Announced;
    if (pet) pet->HideFrom(unit.Position);
    for (int i = 0; i < Count(); i++) {
        const FamilyNpc* const member = Member(i);
        if (!member || member->Riding()) continue;
        const Vec3 there = member->OccupancyPosition();
        if (!TooClose(unit, there, member->Clearance()) || !outdoors.Outdoors(there)) continue;
        voices->Warn(unit);
        return false;
    }
    if (audience > 0 && TooClose(unit, family->player->object.Position(), 0)) voices->Warn(unit);
    return true;
}

}
