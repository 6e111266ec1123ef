#include "game/spoken/whereabouts.h"

#include "game/spoken/tables/people.h"
#include "game/spoken/words.h"

#include <algorithm>

namespace KelboGame::Family {

using namespace Tables;

namespace {

constexpr std::size_t MostPlaces = 4;    // that one sentence names

int DayPart(float hour)
{
    return hour >= 5 && hour < 11 ? 0 : hour >= 11 && hour < 16 ? 1 : hour >= 16 && hour < 21 ? 2 : 3;
}

Named PlaceOf(std::string_view actorId, std::optional<FamilySpokenPlace> seen, float hour)
{
    if (seen && *seen != FamilySpokenPlace::Any)
        return *seen == FamilySpokenPlace::Following ? Outside
               : *seen == FamilySpokenPlace::Room    ? OwnRoom
                                                     : Places[std::size_t(*seen)];
    const auto routine = std::ranges::find(Routines, actorId, &Routine::id);
    return routine == std::end(Routines) ? Home : routine->places[DayPart(hour)];
}

struct Group {
    Named place;
    std::vector<const Relative*> members;
};

std::vector<Group> ByPlace(const FamilyBrainContext& context, std::string_view speaker)
{
    std::vector<Group> groups;
    for (const Relative& relative : Household) {
        if (relative.id == speaker) continue;
        const auto seen = context.locateMember ? context.locateMember(relative.id) : std::nullopt;
        const Named place = PlaceOf(relative.id, seen, context.hour);
        auto group = std::ranges::find_if(groups, [&](const Group& g) { return g.place.hi == place.hi; });
        if (group == groups.end()) group = groups.insert(group, {place, {}});
        group->members.push_back(&relative);
    }
    std::ranges::stable_sort(groups, {}, [](const Group& group) { return group.members.size(); });
    if (groups.size() <= MostPlaces) return groups;
    Group rest{Home, {}};
    for (std::size_t i = MostPlaces - 1; i < groups.size(); i++)
        rest.members.insert(rest.members.end(), groups[i].members.begin(), groups[i].members.end());
    groups.resize(MostPlaces - 1);
    groups.push_back(std::move(rest));
    return groups;
}

/// The place with its "in" or "on".
Named In(const Named& place, bool several, std::string& hi, std::string& ro)
{
    if (place.hi == Outside.hi) return place;
    if (place.hi == Places[0].hi) return {"यहीं", "yaheen"};
    if (place.hi == Roof.hi) return {"छत पर", "chhat par"};
    const Named where = place.hi == OwnRoom.hi && several ? Named{"अपने अपने कमरे", "apne apne kamre"} : place;
    hi = std::string(where.hi) + " में", ro = std::string(where.ro) + " mein";
    return {hi, ro};
}

Named Sleeps(bool many, bool woman)
{
    if (woman) return many ? Named{"सो रही होंगी", "so rahi hongi"} : Named{"सो रही होगी", "so rahi hogi"};
    return many ? Named{"सो रहे होंगे", "so rahe honge"} : Named{"सो रहा होगा", "so raha hoga"};
}

FamilyVariant Names(const Group& group)
{
    FamilyVariant names;
    for (const Relative* member : group.members) {
        if (names) names.t += " और ", names.r += " aur ";
        names.t += member->hi, names.r += member->ro;
    }
    return names;
}

}

FamilyVariant MemberPlace(std::string_view actorId, std::optional<FamilySpokenPlace> seen, float hour)
{
    const Named place = PlaceOf(actorId, seen, hour);
    return {std::string(place.hi), std::string(place.ro)};
}

FamilyVariant FamilyWhere(const FamilyBrainContext& context, std::string_view speaker, bool askedSleep)
{
    const std::vector<Group> groups = ByPlace(context, speaker);
    if (groups.empty()) return {};
    const bool late = context.hour < 5 || context.hour >= 22;
    FamilyVariant said;
    if (late) said = {"इतनी रात हो गई है, ", "Itni raat ho gayi hai, "};
    for (const Group& group : groups) {
        const bool last = &group == &groups.back(), alone = groups.size() == 1;
        const bool several = alone || group.members.size() > 1;
        const bool many = several || group.members.front()->respected;
        const FamilyVariant who = alone             ? FamilyVariant{"सब", "sab"}
                                  : last && several ? FamilyVariant{"बाकी सब", "baaki sab"}
                                                    : Names(group);
        const bool room = group.place.hi == OwnRoom.hi;
        const bool asleep = room && (late || (askedSleep && context.hour >= 21));
        const Named verb = asleep ? Sleeps(many, !several && group.members.front()->woman)
                           : many ? Named{"हैं", "hain"}
                                  : Named{"है", "hai"};
        std::string hi, ro;
        const Named where = In(group.place, several, hi, ro);
        said.t += who.t + " " + std::string(where.hi) + " " + std::string(verb.hi) + (last ? "।" : ", ");
        said.r += who.r + " " + std::string(where.ro) + " " + std::string(verb.ro) + (last ? "." : ", ");
    }
    if (!late) said.t += " किसी को बुलाना है?", said.r += " Kisi ko bulana hai?";
    said.r = Words::Capital(said.r);
    return said;
}

}
