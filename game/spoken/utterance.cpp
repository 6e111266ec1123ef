#include "game/spoken/utterance.h"

#include "game/spoken/entities.h"
#include "game/spoken/family_brain_model.h"
#include "game/spoken/tables/people.h"
#include "game/spoken/tables/speech.h"
#include "game/spoken/typed_hindi.h"
#include "game/spoken/words.h"

#include <algorithm>

namespace KelboGame::Family {

using Words::Cues;
using Words::Has;

namespace {

constexpr std::string_view AfterANoun[] = {"का", "की", "के", "को", "ने", "से", "पर", "में", "और", "या"};

}

bool IsNoAddress(std::string_view padded, std::string_view name)
{
    const auto words = Words::Split(padded);
    auto next = std::ranges::find(words, FamilyBrainModel::Normalize(name));
    if (next == words.end() || ++next == words.end()) return false;
    if (*next == "जी" && ++next == words.end()) return false;
    return Has(AfterANoun, *next);
}

std::string WithoutAddress(const std::string& normal, std::string_view speaker)
{
    auto words = Words::Split(normal);
    constexpr std::string_view anybody[] = {"भाई", "यार", "ब्रो", "अबे", "ओए", "हे", "अंकल", "आंटी"},
                               brothers[] = {"dovil", "mirvan"};
    const auto names = [&](std::string_view word) {
        return Has(anybody, word) || (word == "भैया" && Has(brothers, speaker)) ||
               std::ranges::any_of(Tables::Members,
                                   [&](const auto& one) { return one.id == speaker && one.hi == word; });
    };
    const std::size_t polite = words.size() > 1 && words[1] == "जी" ? 2 : 1;
    if (words.size() > polite && names(words.front()) && !Has(AfterANoun, words[polite]))
        words.erase(words.begin(), words.begin() + std::ptrdiff_t(polite));
    if (words.size() > 2 && words.back() == "जी" && names(words[words.size() - 2])) words.pop_back();
    if (words.size() > 1 && names(words.back())) words.pop_back();
    return Words::Join(words);
}

std::vector<std::string> ShorterForms(const std::string& normal)
{
    static const std::vector<std::string> leads = [] {
        std::vector<std::string> all = Cues(Tables::LeadFillers).All();
        std::ranges::stable_sort(all, std::greater(), &std::string::size);
        return all;
    }();
    static const std::vector<std::string> trails = Cues(Tables::TrailFillers).All();

    auto words = Words::Split(normal);
    const auto takeOff = [&](const std::vector<std::string>& fillers, bool fromStart) {
        const std::string left = Words::Join(words);
        for (const std::string& filler : fillers) {
            const bool there = fromStart ? left.starts_with(filler + " ") : left.ends_with(" " + filler);
            const auto count = std::ptrdiff_t(Words::Split(filler).size());
            const bool enough = std::ptrdiff_t(words.size()) - count >= 2;
            if (!there || (!enough && !fromStart)) continue;
            if (!enough) return false;
            if (fromStart) words.erase(words.begin(), words.begin() + count);
            else words.erase(words.end() - count, words.end());
            return true;
        }
        return false;
    };
    while (words.size() > 2 && takeOff(leads, true)) {}
    while (words.size() > 2 && takeOff(trails, false)) {}

    std::vector<std::string> found;
    if (std::string core = Words::Join(words); core != normal) found.push_back(std::move(core));
    if (words.size() < 4) return found;
    for (std::size_t at = words.size() - 3; at >= 1; at--) {
        if (!Has(Tables::ClauseSplit, words[at])) continue;
        const std::vector clause(words.begin() + std::ptrdiff_t(at) + 1, words.end());
        if (std::ranges::any_of(clause, [](auto word) { return Has(Tables::AnyQuestionWords, word); }))
            found.push_back(Words::Join(clause));
        break;
    }
    return found;
}

bool AsksForMore(std::string_view padded)
{
    static const Cues asks = Cues::Whole(Tables::AnyQuestionWords);
    const auto words = Words::Split(padded);
    constexpr std::string_view ended[] = {"है",  "हैं",    "हो",   "हूं",    "था",   "थी",   "थे",   "गया", "गई",
                                          "गए", "होगा", "होगी", "दिया", "लिया", "किया", "रहा", "रही"};
    constexpr std::string_view wanted[] = {"चाहिए", "करूं", "लाऊं", "दूं", "लूं", "बोलूं", "करें", "लाएं", "लोगे", "लोगी", "लेगा"};
    const auto onlyAsks = [&](std::size_t i) {    // "व्रत है क्या आपका", but "बर्थडे है, क्या चाहिए"
        const bool what = i + 2 == words.size() && Has(wanted, words.back());
        return words[i] == "क्या" && words.size() > 1 &&
               (i + 1 == words.size() || (i > 0 && Has(ended, words[i - 1]) && words.back() != "क्या" && !what) ||
                (i == 0 && (Has(Tables::OfHim, words[1]) || Has(Tables::OfYou, words[1]))));
    };
    for (std::size_t i = 0; i < words.size(); i++)
        if (!onlyAsks(i) && asks.In(" " + std::string(words[i]) + " ")) return true;
    return false;
}

bool AsksInEnglish(std::string_view heard)
{
    constexpr std::string_view begins[] = {
        "do",    "does",   "did",  "is",    "are", "am",   "was",   "were",  "can",   "could",  "will",  "would",
        "shall", "should", "have", "has",   "may", "what", "whats", "who",   "whos",  "whose",  "where", "wheres",
        "when",  "why",    "whys", "which", "how", "hows", "isnt",  "arent", "didnt", "doesnt", "wont",  "any"};
    const std::string normal = FamilyBrainModel::Normalize(heard);
    const auto words = Words::Split(normal);
    return words.size() > 1 && Has(begins, words[0]) && words[1] != "not" && words[1] != "a" &&
           TypedHindi::IsEnglish(heard);
}

Manner MannerOf(std::string_view heard, std::string_view padded)
{
    static const Cues asks = Cues::Whole(Tables::AnyQuestionWords), him = Cues::Whole(Tables::OfHim),
                      you = Cues::Whole(Tables::OfYou), never{" मत "};
    static const std::vector<std::string> after = Cues(Tables::AfterTheVerb).All(), orders = Cues(Tables::Orders).All(),
                                          noOrders = Cues(Tables::NoOrders).All();
    auto words = Words::Split(padded);
    while (words.size() > 1 && Has(after, words.back())) words.pop_back();
    const std::string_view verb = words.empty() ? std::string_view() : words.back();
    const auto ends = [&](const auto& endings) {
        return std::ranges::any_of(endings, [&](std::string_view ending) { return verb.ends_with(ending); });
    };
    constexpr std::string_view calls[] = {"ओ", "ो", "इए", "िए"}, mine[] = {"ूंगा", "ऊंगा", "ूं", "ऊं"},
                               yours[] = {"ओगे", "ोगे", "ओगी", "ोगी"};
    constexpr std::string_view done[] = {"किया", "दिया", "लिया", "पिया", "किए", "दिए", "लिए",
                                         "पिए",  "धोया", "खोला", "रखा",  "था",  "थी",  "थे"};
    Manner manner;
    static const Cues orNot{" कि नहीं ", " या नहीं "};
    manner.asks = heard.find('?') != heard.npos || asks.In(padded) || (orNot.In(padded) && padded.ends_with(" नहीं ")) ||
                  AsksInEnglish(heard);
    const auto said = Words::Split(padded);
    constexpr std::string_view happened[] = {"गया", "गई",   "गए",   "हुआ",  "हुई",  "दिया",  "लिया", "पाया", "आया",
                                             "आई",  "मिला", "मिली", "चला", "पूछा", "निकला", "पडा",  "बोला"};
    manner.whatIf = said.size() > 2 && said.back() == "तो" && Has(happened, said[said.size() - 2]) && !manner.asks;
    const bool fears = padded.find(" तो नहीं ") != padded.npos &&    // "they won't get lost, will they"
                       (verb.ends_with("गा") || verb.ends_with("गी") || verb.ends_with("गे")) && !AsksForMore(padded);
    manner.whatIf |= fears;
    manner.past = verb.ends_with("ाया") || Has(done, verb);
    const auto before = words.size() > 1 ? words[words.size() - 2] : std::string_view();
    manner.never = verb == "मत" || before == "मत" || (before == "नहीं" && verb == "चाहिए");
    manner.will = (verb.ends_with("ूंगा") || verb.ends_with("ऊंगा")) && padded.find(" नहीं ") == padded.npos;
    const bool thinks = padded.find(" सोच रहा ") != padded.npos;    // "I'm thinking of leaving"
    manner.offers = (verb.ends_with("ूं") || verb.ends_with("ऊं")) && verb != "हूं" && verb != "क्यूं" && !thinks &&
                    before != "ना" && before != "न";    // "I wouldn't stay a day"
    constexpr std::string_view called[] = {"तू", "तुम", "आप"};
    constexpr std::string_view nouns[] = {"खाना", "गाना",  "अपना", "कितना", "इतना", "उतना",  "सोना", "पुराना",
                                          "दाना", "जमाना", "सपना", "नाना",  "बिना", "जितना", "थाना", "रोजाना"};
    manner.bids = Has(called, words.empty() ? verb : words.front()) && verb.size() > std::string_view("ना").size() &&
                  verb.ends_with("ना") && !Has(nouns, verb) && !manner.asks;
    const bool felt = verb == "लगा" && him.In(padded);    // "मुझे बुरा लगा"
    static const Cues please{" दो ना ", " दे ना ", " करो ना ", " दीजिए ना "};
    manner.orders = manner.bids || never.In(padded) || please.In(padded) || (Has(orders, verb) && !felt) ||
                    (ends(calls) && !Has(noOrders, verb) && !Has(done, verb));
    manner.ofHim = him.In(padded) || ends(mine);
    manner.ofYou = you.In(padded) || (ends(yours) && verb != "होगी") || verb == "हो";
    return manner;
}

bool SpeaksOfAnother(std::string_view normal)
{
    static const std::vector<std::string> others = Cues(Tables::OfAnother).All();
    constexpr std::string_view own[] = {"खुद", "अपने", "अपना", "अपनी"}, his[] = {"मुझपर", "मुझमें", "हूं", "i", "im", "me"},
                               mine[] = {"ूं", "ऊं", "ूंगा", "ऊंगा", "ूंगी", "ऊंगी"}, all[] = {"सब", "सबने", "लोग"},
                               says[] = {"कह", "बोल", "लिख", "मैसेज", "स्टेटस", "says", "said"},
                               beside[] = {"से", "के", "का", "की", "पर", "में"};
    const auto words = Words::Split(normal);
    const auto another = [&](std::size_t i) {
        return i < words.size() && Has(others, words[i]) && (i + 1 == words.size() || !Has(beside, words[i + 1]));
    };
    bool found = false, quoted = false;
    for (std::size_t i = 0; i < words.size(); i++) {
        const auto begins = [&](std::string_view verb) { return words[i].starts_with(verb); };
        const auto ends = [&](std::string_view ending) { return words[i].ends_with(ending); };
        const bool ofHim = Has(Tables::OfHim, words[i]) || Has(his, words[i]) || std::ranges::any_of(mine, ends) ||
                           (!found && Has(own, words[i]));
        if (Has(Tables::OfYou, words[i]) || Has(all, words[i])) return false;
        if (ofHim && !quoted && !another(i + 1)) return false;    // but "my friend"
        found |= another(i);
        quoted |= found && std::ranges::any_of(says, begins);
    }
    return found;
}

std::string AsMeant(std::string_view heard) { return SttFix(TypedHindi::InDevanagari(heard)); }

std::string SttFix(std::string_view text)
{
    constexpr std::string_view Heard = "कर", Meant = "कार";
    constexpr std::string_view before[] = {"कौन सी",         "कौनसी",   "किस",   "न्यू",     "नई", "नयी",
                                           "अपनी",           "मेरी",     "हमारी", "तुम्हारी", "इस", "उस",
                                           "हाई क्वालिटी की", "प्रीमियम", "बड़ी"};
    constexpr std::string_view after[] = {" में", " से चल", " से घूम", " चलाना", " चलाओ", " चलानी", " खरीद", " धो"};
    std::string fixed(text);
    const auto bounds = [](char letter) { return letter == ' ' || letter == '\t' || letter == '\n'; };
    for (std::size_t at = 0; (at = fixed.find(Heard, at)) != fixed.npos; at += Heard.size()) {
        const std::string_view whole = fixed, left = whole.substr(0, at), right = whole.substr(at + Heard.size());
        if (!left.empty() && !bounds(left.back())) continue;
        const bool meansCar =
            std::ranges::any_of(after, [&](std::string_view words) { return right.starts_with(words); }) ||
            ((right.empty() || bounds(right.front())) && std::ranges::any_of(before, [&](std::string_view words) {
                 const std::string ending = std::string(words) + " ";
                 return left.ends_with(ending) &&
                        (left.size() == ending.size() || bounds(left[left.size() - ending.size() - 1]));
             }));
        if (meansCar) fixed.replace(at, Heard.size(), Meant);
    }
    return fixed;
}

}
