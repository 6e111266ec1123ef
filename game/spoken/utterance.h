#pragma once

#include <string>
#include <string_view>
#include <vector>

/// What a sentence gives away by its words alone. Normal ones are in FamilyBrainModel's form, padded ones have a space
/// at both ends.
namespace KelboGame::Family {

/// In its own letters, and without what recognisers are known to mishear.
std::string AsMeant(std::string_view heard);
std::string SttFix(std::string_view text);    // "do" where a car is meant

/// "Dadi, how are you" asks her the same as "how are you".
std::string WithoutAddress(const std::string& normal, std::string_view speaker);
bool IsNoAddress(std::string_view padded, std::string_view name);    // "Papa ne", not "Papa, ..."

/// Without what opens and closes it; and its last clause, when that is a question.
std::vector<std::string> ShorterForms(const std::string& normal);

/// Whom a sentence is about and what it is after, as far as its words and endings show.
struct Manner {
    bool asks = false, orders = false;
    bool bids = false;      // "you come along tomorrow"
    bool past = false;      // it is done already
    bool never = false;     // "no tea for me", "don't make any"
    bool will = false;      // "I'll bring it back"
    bool offers = false;    // "shall I cut the onions"
    bool whatIf = false;    // "and if I fail", "I won't fail, will I"
    bool ofHim = false, ofYou = false;
};
/// "Do we have guests", "where is it": its first word tells.
bool AsksInEnglish(std::string_view heard);
/// "What did he say?" wants more than a yes or no. At the end, or before whom it is about, that word only asks.
bool AsksForMore(std::string_view padded);
Manner MannerOf(std::string_view heard, std::string_view padded);

/// "My friend wants to die", "she said I'll jump": somebody else, and not himself.
bool SpeaksOfAnother(std::string_view normal);

}
