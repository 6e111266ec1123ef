#include "game/family/pet/pet_dialogue.h"

#include <algorithm>

namespace KelboGame::Family {

namespace {

constexpr int Turns = 3, SeasonTurns = 2;
constexpr int MostPlays = 1'000'000;    // from a save, so that counting on can't run over

bool HasLines(FamilyDialogueSeason season)
{
    return season >= FamilyDialogueSeason::Winter && season <= FamilyDialogueSeason::Autumn;
}
std::size_t IndexOf(FamilyDialogueSeason season)
{
    return std::size_t(season) - std::size_t(FamilyDialogueSeason::Winter);
}

int CountOf(const std::map<const PetDialogue::Exchange*, int>& counts, const PetDialogue::Exchange& exchange)
{
    const auto known = counts.find(&exchange);
    return known == counts.end() ? 0 : known->second;
}

}

PetDialogue::Place PetDialogue::Exchange::Setting() const
{
    if (Topic >= PetTopic::Window) return Place::Passenger;
    return Topic >= PetTopic::WalkTogether ? Place::Following : Place::Ground;
}

int PetDialogue::Exchange::Suggest(bool firstRecorded, bool secondRecorded, bool canInvite, bool trickFits) const
{
    const bool engage = firstRecorded && (Topic != PetTopic::Outing || canInvite);
    const bool leave = secondRecorded || AsksToStay();
    if (PreferredReply == 2 && trickFits) return 2;
    if (leave && (PreferredReply == 1 || !engage)) return 1;
    return engage ? 0 : -1;
}

const PetDialogue::Exchange& PetDialogue::Next(FamilyDialogueSeason season, Place setting, const Around& around)
{
    Turn& place = turns[std::size_t(setting)];
    if (place.season != season) {
        place.season = season;
        place.turn = 0;
    }
    const auto& lines = HasLines(season) && place.turn < SeasonTurns ? Seasons[IndexOf(season)] : Everyday;
    place.turn = (place.turn + 1) % Turns;

    const Exchange* chosen = Choose(lines, setting, around);
    if (!chosen) chosen = Choose(Everyday, setting, around);
    timesHeard[chosen]++;
    place.lastTopic = chosen->Topic;
    return *chosen;
}

/// One of those heard least, each with the same chance. Whatever is left out, every set has one for every place by day, and
/// that of every day at night.
const PetDialogue::Exchange* PetDialogue::Choose(const std::vector<Exchange>& lines, Place setting,
                                                 const Around& around)
{
    const Exchange* chosen = nullptr;
    int fewest = 0, equals = 0;
    for (const Exchange& exchange : lines) {
        if (exchange.Setting() != setting || exchange.Topic == turns[std::size_t(setting)].lastTopic ||
            (exchange.Topic == PetTopic::Outing && !around.canInvite) || (exchange.ByDay && around.dark) ||
            (exchange.Closed && around.open))
            continue;
        const int heard = CountOf(timesHeard, exchange);
        if (chosen && heard > fewest) continue;
        equals = chosen && heard == fewest ? equals + 1 : 1;
        fewest = heard;
        if (random.Below(equals) == 0) chosen = &exchange;
    }
    return chosen;
}

std::string PetDialogue::Opening(const Exchange& exchange)
{
    const int count = int(exchange.Prompts.size());
    if (count == 1) return exchange.Prompts[0];
    const auto known = nextOpening.find(&exchange);
    const int now = known == nextOpening.end() ? random.Below(count) : known->second;
    nextOpening[&exchange] = (now + 1) % count;
    return exchange.Prompts[std::size_t(now)];
}

std::string PetDialogue::TrickResponse(FamilyDialogueSeason season, int trickIndex)
{
    return HasLines(season) ? TrickResponses[IndexOf(season)].at(std::size_t(trickIndex)) : "Dekha mera kartab?";
}

std::vector<const PetDialogue::Exchange*> PetDialogue::AuthoredExchanges()
{
    std::vector<const Exchange*> all;
    for (const auto& lines : Seasons)
        for (const Exchange& exchange : lines) all.push_back(&exchange);
    for (const Exchange& exchange : Everyday) all.push_back(&exchange);
    all.insert(all.end(), {&Boarded, &SpeedWarning, &ImpactWarning, &Settled});
    return all;
}

PetDialogueMemory PetDialogue::Capture() const
{
    PetDialogueMemory memory;
    for (const Exchange* exchange : AuthoredExchanges())
        if (CountOf(timesHeard, *exchange) || nextOpening.contains(exchange))
            memory.lines.push_back(
                {exchange->Prompts[0], CountOf(timesHeard, *exchange), CountOf(nextOpening, *exchange)});
    for (const Turn& place : turns) {
        memory.turns.push_back(place.turn);
        memory.lastTopics.push_back(int(place.lastTopic));
        memory.seasons.push_back(place.season);
    }
    return memory;
}

/// Whatever was stored, the dog goes on talking.
void PetDialogue::Restore(const PetDialogueMemory& saved)
{
    timesHeard.clear();
    nextOpening.clear();
    turns = {};
    for (std::size_t i = 0; i < turns.size(); i++) {
        if (saved.turns.size() == turns.size()) turns[i].turn = std::clamp(saved.turns[i], 0, Turns - 1);
        if (saved.seasons.size() == turns.size()) turns[i].season = saved.seasons[i];
        if (saved.lastTopics.size() != turns.size()) continue;
        const int topic = saved.lastTopics[i];
        if (topic >= 0 && topic <= int(PetTopic::Settled)) turns[i].lastTopic = PetTopic(topic);
    }
    const std::vector<const Exchange*> all = AuthoredExchanges();
    for (std::size_t i = 0; i < std::min(saved.lines.size(), all.size()); i++) {
        const PetDialogueMemory::Line& line = saved.lines[i];
        const auto known =
            std::ranges::find(all, line.opening, [](const Exchange* exchange) { return exchange->Prompts[0]; });
        if (known == all.end() || line.plays < 0) continue;
        if (line.plays > 0) timesHeard[*known] = std::min(line.plays, MostPlays);
        const int last = int((*known)->Prompts.size()) - 1;
        if (last > 0) nextOpening[*known] = std::clamp(line.nextVariant, 0, last);
    }
}

}
