#include "game/family/members/family_npc.h"

#include "game/family/members/family_activity_point.h"

namespace KelboGame::Family {

FamilyDialogueContext FamilyDialogueContext::Capture(const FamilyNpc* actor)
{
    const FamilyActivityPoint* point = actor ? actor->Point() : nullptr;
    if (!point || !point->Supported() || actor->Following()) return {};
    const bool travelling = actor->Phase() == FamilyPhase::Travelling;
    if (!travelling && actor->Phase() != FamilyPhase::Active) return {};
    const FamilySpokenPlace place =
        point->householdZone == "grandparents-bedroom" ? FamilySpokenPlace::Room
        : point->householdZone == "upper-gallery"
            ? FamilySpokenPlace::Hall
            : FamilySpokenSituation::PlaceFor(point->pointId, point->householdZone, point->activity, point->seated);
    return {place, point->activity, true, travelling};
}

FamilySpokenSituation FamilySpokenSituation::Capture(const FamilyNpc& actor, bool recording)
{
    const auto* point = actor.Point();
    const FamilySpokenPlace there = point
                                        ? PlaceFor(point->pointId, point->householdZone, point->activity, point->seated)
                                        : FamilySpokenPlace::Hall;
    return {actor.Following() ? FamilySpokenPlace::Following : there, actor.Phase() == FamilyPhase::Travelling,
            recording};
}

}
