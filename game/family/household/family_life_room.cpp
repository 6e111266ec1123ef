#include "game/family/household/family_life.h"

#include "engine/maths/ground.h"
#include "engine/physics/walker.h"
#include "game/character/third_person_motor.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/members/family_npc.h"

/// Who may stand, walk and settle where: members share floors, stairs and seats.
namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr float SameStorey = 1.2f, OtherStorey = 1.4f;    // metres of height

bool Near(Vec3 a, Vec3 b, float distance)
{
    return HeightBetween(a, b) < SameStorey && GroundDistance(a, b) < distance;
}

}

FamilyActivityPoint* FamilyLife::FindPoint(const std::string& pointId) const
{
    if (pointId.empty()) return nullptr;
    for (const auto& point : points)
        if (point && point->Live() && point->pointId == pointId) return point.Get();
    return nullptr;
}

int FamilyLife::IndexOf(const FamilyNpc& member) const
{
    const auto found = std::ranges::find_if(actors, [&](const auto& actor) { return actor.Get() == &member; });
    return found == actors.end() ? 0 : int(found - actors.begin());
}

bool FamilyLife::SpaceFree(const FamilyNpc& member, Vec3 position, bool outsideHome) const
{
    if (!outsideHome && !member.Celebrating() && !Inside(position)) return false;
    if (player && Near(player->object.Position(), position, 0.7f)) return false;
    return std::ranges::none_of(actors, [&](const auto& other) {
        return other && other.Get() != &member && other->Live() &&
               Near(other->OccupancyPosition(), position, member.Clearance() + other->Clearance() + 0.2f);
    });
}

bool FamilyLife::MayAdvance(FamilyNpc& member, Vec3 direction) const
{
    const Vec3 here = member.object.Position();
    const auto* his = player ? player->object.Get<Physics::Walker>() : nullptr;
    if (his && his->IsEnabled()) {    // one may come nearer to who sits at the table
        const Vec3 there = player->object.Position();
        if (Near(there, here, 0.65f) && Dot(Flat(there - here), direction) > 0 && !member.legs.PassThroughPlayer())
            return false;
    }
    for (const auto& other : actors) {
        if (!other || other.Get() == &member || !other->Live()) continue;
        const Vec3 there = other->OccupancyPosition();
        if (!Near(there, here, member.Clearance() + other->Clearance() + 0.12f)) continue;
        if (Dot(Flat(there - here), direction) <= 0.03f || member.legs.PassThrough(*other)) continue;
        const bool first = follower.Get() == &member || member.profile->actorId < other->profile->actorId;
        if (member.Phase() != FamilyPhase::Yielding && (first || other->Phase() == FamilyPhase::Active))
            other->TryYield(member, direction);
        return false;
    }
    return true;
}

/// One member at a time changes storeys, or they meet on the stairs.
bool FamilyLife::HouseholdRouteAvailable(const FamilyNpc& member, const FamilyActivityPoint& destination) const
{
    const auto elsewhere = [](const FamilyNpc& who, const FamilyActivityPoint& point) {
        return HeightBetween(who.object.Position(), point.approach->Position()) > OtherStorey;
    };
    if (!elsewhere(member, destination)) return true;
    return std::ranges::none_of(actors, [&](const auto& other) {
        if (!other || other.Get() == &member || !other->Live() || !other->Point() || other->legs.ProgressAge() >= 4)
            return false;
        const FamilyPhase phase = other->Phase();
        return (phase == FamilyPhase::Travelling || phase == FamilyPhase::Leaving || phase == FamilyPhase::Yielding) &&
               elsewhere(*other, *other->Point());
    });
}

bool FamilyLife::CanReserve(const FamilyNpc& member, const FamilyActivityPoint& destination) const
{
    if (!destination.approach) return false;
    return std::ranges::none_of(points, [&](const auto& point) {
        const FamilyNpc* owner = point ? point->Owner() : nullptr;
        return owner && owner != &member &&
               Near(point->approach->Position(), destination.approach->Position(),
                    member.Clearance() + owner->Clearance() + 0.3f);
    });
}

float FamilyLife::SocialInterestAt(const FamilyNpc& member, const FamilyActivityPoint& place) const
{
    using enum FamilyActivity;
    const float social = member.needs.social;
    const FamilyActivity activity = place.activity;
    if (social < 0.2f || place.seated || activity == Desk || activity == Study || activity == Rest ||
        activity == Privacy)
        return 0;
    const Vec3 there = place.approach->Position();
    const bool company = std::ranges::any_of(actors, [&](const auto& other) {
        if (!other || other.Get() == &member || !other->Live() || other->IsPrivate()) return false;
        const Vec3 at = other->object.Position();
        const float distance = Distance(at, there);
        return other->Phase() == FamilyPhase::Active && distance > 1.2f && distance < 2.1f &&
               HeightBetween(at, there) < 0.5f;
    });
    return company ? Hold01(social) + 0.5f : 0;
}

FamilyNpc* FamilyLife::Nearest(float distance) const
{
    if (!player) return nullptr;
    const Vec3 here = player->object.Position(), eyes = PlayerEyes();
    FamilyNpc* nearest = nullptr;
    for (const auto& actor : actors) {
        if (!actor || !actor->Live() || actor->IsPrivate() || actor->Riding()) continue;
        const Vec3 there = actor->object.Position();
        if (HeightBetween(here, there) >= 0.85f || Distance(here, there) >= distance || !actor->VisibleFrom(eyes))
            continue;
        nearest = actor.Get();
        distance = Distance(here, there);
    }
    return nearest;
}

}
