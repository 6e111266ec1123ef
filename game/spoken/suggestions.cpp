#include "game/spoken/suggestions.h"

#include "game/spoken/family_brain_model.h"
#include "game/spoken/family_roman.h"
#include "game/spoken/tables/intents.h"
#include "game/spoken/tables/people.h"
#include "game/spoken/words.h"

#include <algorithm>

namespace KelboGame::Family {

namespace {

constexpr std::size_t Most = 3;

std::span<const std::string_view> HintsAfter(std::string_view intent)
{
    for (const Tables::Suggestions& row : Tables::SuggestTable)
        for (const std::string_view one : row.intents)
            if (one == intent || (one.ends_with('_') && intent.starts_with(one))) return row.texts;
    return Tables::SuggestChat;
}

std::string Subtitle(std::string_view hint)
{
    std::string roman = Words::Capital(FamilyRoman::Romanize(hint));
    for (const auto& [from, to] : std::initializer_list<std::pair<const char*, const char*>>{
             {"Kophi", "Coffee"}, {"Mammi", "Mummy"}, {"Tivi", "TV"}})
        Words::Replace(roman, from, to);
    return roman;
}

}

std::vector<FamilyVariant> SuggestionsFor(std::string_view lastIntent, std::string_view lastSaid,
                                          std::string_view actorId, int turn, bool askedYesOrNo, bool cried)
{
    std::vector<std::string_view> hints;
    if (askedYesOrNo) hints = {"हाँ", "नहीं, रहने दो"};
    const auto self = std::ranges::find(Tables::Household, actorId, &Tables::Relative::id);
    const std::string_view ownName = self == std::end(Tables::Household) ? std::string_view() : self->hi;
    const std::string last = FamilyBrainModel::Normalize(lastSaid);
    using Hints = std::span<const std::string_view>;
    const std::vector<Hints> sources =
        cried ? std::vector<Hints>{Tables::HelpHints} : std::vector<Hints>{HintsAfter(lastIntent), Tables::SuggestChat};
    for (const Hints source : sources)
        for (std::size_t i = 0; i < source.size() && hints.size() < Most; i++) {
            const std::string_view hint = source[(i + std::size_t(turn)) % source.size()];
            const bool aboutSelf = !ownName.empty() && hint.find(ownName) != hint.npos;
            if (!aboutSelf && !Words::Has(hints, hint) && FamilyBrainModel::Normalize(hint) != last)
                hints.push_back(hint);
        }
    std::vector<FamilyVariant> said;
    for (const std::string_view hint : hints) said.push_back({std::string(hint), Subtitle(hint)});
    return said;
}

}
