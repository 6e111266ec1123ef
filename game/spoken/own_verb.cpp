#include "game/spoken/own_verb.h"

#include "game/spoken/entities.h"
#include "game/spoken/family_brain_model.h"
#include "game/spoken/tables/intents.h"
#include "game/spoken/tables/people.h"
#include "game/spoken/tables/speech.h"
#include "game/spoken/words.h"

#include <algorithm>
#include <array>

namespace KelboGame::Family {

using Words::Has;
using Sentence = std::vector<std::string>;
using Endings = std::initializer_list<std::string_view>;

namespace {

constexpr std::size_t ShortestSaidBack = 3, LongestSaidBack = 7;    // words

/// Verbs that join another one: "ले जाना", "कर देना".
constexpr std::string_view Joining[] = {"दे", "ले", "जा", "आ", "ला", "डाल", "रख", "बैठ", "चल"};
/// Verbs that say too little, or something else, without the words before them.
constexpr std::string_view Hollow[] = {"हो", "लग", "रह", "पड", "पा", "बन", "चाह", "मान"};
/// What nobody agrees to without a thought.
constexpr std::string_view Rash[] = {"गिर", "हार", "डर",  "छोड", "तोड", "लड", "जला",
                                     "काट", "फेंक",  "फोड", "भूल",  "बेच",  "डूब"},
                           Harming[] = {"मर", "मार", "भाग", "भगा", "कूद", "पीट", "ठोक", "पटक", "लटक"};
constexpr std::string_view Been[] = {"है", "हैं", "हो", "था", "थी", "थे", "थीं"};
/// With one of these, the last verb isn't all he says.
constexpr std::string_view Clauses[] = {"या", "कि", "जो", "जब", "अगर", "जैसे", "काश", "वरना", "नहीं", "नही", "न", "ना"};

enum Address { Close, Usual, Polite };    // तू, तुम, आप
Address AddressBy(std::string_view speaker)
{
    constexpr std::string_view close[] = {"dadi", "neka", "chacha", "chachi", "dovil", "mirvan"};
    return Has(close, speaker) ? Close : speaker == "oskira" ? Polite : Usual;
}

bool Calls(std::string_view word, std::string_view member = "")    // or anybody
{
    return std::ranges::any_of(Tables::Members,
                               [&](const auto& one) { return one.hi == word && (member.empty() || one.id == member); });
}

/// Without what only follows the verb: "क्या", "ना", "दादी", "आपने".
Sentence Read(std::string_view text)
{
    constexpr std::string_view after[] = {"क्या", "ना", "न",   "यार", "प्लीज़", "प्लीज", "भाई", "जी",  "अभी", "फिर", "तो",
                                          "अब",  "आज", "कभी", "आप",  "तू",    "तुम",   "मैं",   "आपने", "तूने",  "तुमने"};
    std::string plain(text);
    for (const char* mark : {"।", ",", ".", "?", "!"}) Words::Replace(plain, mark, " ");
    Words::Replace(plain, "ँ", "ं");
    const auto words = Words::Split(plain);
    Sentence read(words.begin(), words.end());
    while (read.size() > 1 && (Has(after, read.back()) || Calls(read.back()))) read.pop_back();
    return read;
}

bool IsStem(std::string_view word)
{
    constexpr std::string_view alsoNouns[] = {"खेल", "मांग", "टांग", "लेट",  "मोड", "मल",
                                              "रंग", "सी",  "खोज", "घोल", "लूट",  "छू"};
    const std::string normal = FamilyBrainModel::Normalize(word);
    return Has(Tables::Verbs, normal) || Has(alsoNouns, normal);
}
bool Is(const auto& verbs, std::string_view stem) { return Has(verbs, FamilyBrainModel::Normalize(stem)); }

/// "पढ़" of "पढ़ूंगा"; empty where no verb ends so.
std::string StemOf(std::string_view word, Endings endings)
{
    constexpr std::string_view left[][2] = {{"द", "दे"}, {"ल", "ले"}, {"पि", "पी"}};    // "दूंगा"
    for (const std::string_view ending : endings) {
        if (!word.ends_with(ending)) continue;
        std::string_view stem = word.substr(0, word.size() - ending.size());
        for (const auto& [rest, whole] : left)
            if (stem == rest) stem = whole;
        if (IsStem(stem)) return std::string(stem);
    }
    return "";
}
std::string StemOfOrder(std::string_view word)
{
    if (word.starts_with("कीजिए")) return "कर";
    return StemOf(word, {"ना", "ीजिए", "ीजिएगा", "जिए", "जिएगा", "इए", "िए", "इएगा", "िएगा", "यो", "ओ", "ो", ""});
}

bool EndsInVowel(std::string_view stem)
{
    return std::ranges::any_of(Endings{"ा", "ो", "आ", "ू"}, [&](auto vowel) { return stem.ends_with(vowel); });
}
std::string Order(const std::string& stem, Address to)
{
    if (to == Close) return stem;
    if (stem == "दे" || stem == "ले") return stem == "दे" ? "दो" : "लो";
    return stem == "पी" ? "पियो" : stem + (EndsInVowel(stem) ? "ओ" : "ो");
}
std::string Promise(const std::string& stem, bool male)
{
    const std::string ending = male ? "गा" : "गी";
    if (stem == "दे" || stem == "ले") return (stem == "दे" ? "दूँ" : "लूँ") + ending;
    return (stem == "पी" ? "पिऊँ" : stem + (EndsInVowel(stem) ? "ऊँ" : "ूँ")) + ending;
}

/// What belongs to the last verb: "काट" to "दूंगा", "जाने" to "दो", "लेकर" to "आऊं", "लिया" to "करो".
std::string Before(const Sentence& words, const std::string& stem)
{
    if (words.size() < 2) return "";
    const std::string& before = words[words.size() - 2];
    const bool more = words.size() > 2 && IsStem(words[words.size() - 3]);    // "संभाल कर रखा", "पहन लिया करो"
    if (stem == "कर") {
        const bool often = before.ends_with("या") ||
                           (before.ends_with("ा") && !IsStem(before) && IsVerb(FamilyBrainModel::Normalize(before)));
        return often && !more ? before : "";
    }
    if (!Has(Joining, stem) || (before == "चला" && stem == "जा") || (before == "कर" && more)) return "";
    const bool lets = stem == "दे" && !StemOf(before, {"ने"}).empty();
    return IsStem(before) || before.ends_with("कर") || lets ? before : "";
}

FamilyVariant Said(const std::string& before, const std::string& last)
{
    return InBoth(before.empty() ? last : before + " " + last);
}

/// "काट दूं", "काट दूंगा": with another ending he is told to.
template<class Form> FamilyVariant Agreed(const Sentence& words, const std::string& stem, Form form)
{
    const std::string before = Before(words, stem);
    const std::string_view beside = words.size() > 1 ? std::string_view(words[words.size() - 2]) : "";
    const bool other = beside.ends_with("ता") || beside.ends_with("या");    // "लेता आऊंगा", "दिया करूंगा"
    for (const std::string& verb : {stem, before})
        if (stem.empty() || other || Is(Hollow, verb) || Is(Rash, verb) || Is(Harming, verb)) return {};
    return Said(before, form(stem));
}

/// What needs no deed: to leave something, to eat, to take care.
FamilyVariant Promised(Sentence words, bool male)
{
    const auto never = std::ranges::find(words, "मत");
    const auto behind = std::size_t(std::max<std::ptrdiff_t>(words.end() - never - 1, 0));
    const bool no = never != words.end();
    if (no) words.erase(never);
    if (words.size() > 1 && words.back() == "भी") words.pop_back();
    if (words.empty()) return {};
    const std::string stem = StemOfOrder(words.back());
    std::string before = Before(words, stem);
    if (stem.empty() || Is(Hollow, stem)) return {};
    if (no) {
        if (before.ends_with("कर")) before.clear();
        if (behind > (before.empty() ? 1u : 2u)) return {};    // "don't cry, drink some water"
        if (IsStem(before) && before != "ले") return Said("नहीं", Promise(before, male));    // "मत बता देना"
        return Said(before.empty() ? "नहीं" : "नहीं " + before, Promise(stem, male));
    }
    constexpr std::string_view care[] = {"याद", "ध्यान", "ख्याल", "ख़्याल", "खयाल", "ख़याल"}, nouns[] = {"खाना", "सोना"},
                               willing[] = {"खा", "पी", "सो", "सोच"};
    if (words.size() > 1 && Has(care, words[words.size() - 2]))
        return Said(words[words.size() - 2], Promise(stem, male));
    const bool may = Has(willing, before.empty() ? stem : before) || (stem == "कर" && !before.empty());
    return may && !Has(nouns, words.back()) ? Said(before, Promise(stem, male)) : FamilyVariant{};
}

struct Verb {
    Sentence words;       // "देख रही हैं"; none where it isn't plain
    std::string stem;     // of the one that is bent
    bool done = false;    // "खा लिया"
};
Verb VerbAtTheEnd(Sentence words)
{
    constexpr std::string_view irregular[][2] = {{"गया", "जा"},  {"गई", "जा"},  {"गए", "जा"},  {"गईं", "जा"},
                                                 {"किया", "कर"}, {"किए", "कर"}, {"लिया", "ले"}, {"ली", "ले"},
                                                 {"दिया", "दे"},  {"दी", "दे"},   {"दिए", "दे"}};
    constexpr std::string_view going[] = {"रहा", "रही", "रहे"},
                               parts[] = {"पता", "सुनाई", "दिखाई", "पसंद", "समझ", "नज़र", "नजर"};    // "पता चला"
    Verb verb;
    Sentence& all = verb.words;
    const auto take = [&] { all.insert(all.begin(), words.back()), words.pop_back(); };
    const bool been = words.size() > 1 && Has(Been, words.back());
    if (been) take();
    const std::string& bent = words.back();
    std::string before;
    if (been && words.size() > 1 && Has(going, bent)) {
        before = verb.stem = words[words.size() - 2];
        if (!IsStem(before)) return {};
    } else {
        if (been) verb.stem = StemOf(bent, {"ता", "ती", "ते"});
        if (verb.stem.empty()) {
            verb.done = true, verb.stem = StemOf(bent, {"या", "ई", "ए", "ा", "ी", "े"});
            for (const auto& [form, stem] : irregular)
                if (bent == form) verb.stem = stem;
        }
        before = Before(words, verb.stem);
        if (!before.empty() && verb.stem == "कर") return {};    // "सुनाया करते थे"
    }
    if (verb.stem.empty() || Is(Hollow, verb.stem) || Is(Hollow, before)) return {};
    take();
    if (!before.empty()) take();
    return std::ranges::any_of(words, [&](const std::string& word) { return Has(parts, word); }) ? Verb{} : verb;
}

/// "आप सुनते थे": सुनती थी.
FamilyVariant OfMyself(Sentence verb, bool male)
{
    constexpr std::string_view is[] = {"हो", "हैं", "है"}, went[] = {"गया", "गई", "गए", "गईं"};
    for (std::string& word : verb) {
        if (Has(is, word)) word = "हूँ";
        else if (Has(Been, word)) word = male ? "था" : "थी";
        else if (Has(went, word)) word = male ? "गया" : "गई";
        else if (!IsStem(word) && !word.ends_with("कर"))
            word.replace(word.size() - std::string_view("ा").size(), word.npos, male ? "ा" : "ी");
    }
    return InBoth(Words::Join(verb));
}

/// What the member does or has done, as he says.
FamilyVariant SoItIs(std::string_view text, const Sentence& words, bool male)
{
    constexpr std::string_view you[] = {"आप", "तू", "तुम"}, did[] = {"आपने", "तूने", "तुमने"},
                               others[] = {"ने", "मैंने", "उसने", "इसने", "उन्होंने", "सबने", "हमने"},
                               moves[] = {"जा", "आ", "मिल"};    // "what you taught me helped"
    const auto all = Words::Split(text);
    const auto names = [&](const auto& list) {
        return std::ranges::any_of(all, [&](std::string_view word) { return Has(list, word); });
    };
    const Verb verb = VerbAtTheEnd(words);
    if (verb.words.empty()) return {};
    if (names(did))
        return verb.done && !names(others) && !Has(moves, verb.stem) ? InBoth(Words::Join(verb.words))
                                                                     : FamilyVariant{};
    return names(you) && (!verb.done || verb.stem == "जा") ? OfMyself(verb.words, male) : FamilyVariant{};
}

}

std::string_view GroupOf(const OwnVerb& own)
{
    if (own.may) return "own>may";
    if (own.plan) return "own>plan";
    if (own.will) return "own>will";
    return own.so ? "own>so" : "";
}

OwnVerb OwnVerbIn(std::string_view text, const Manner& manner, const FamilyBrainAsset& speaker)
{
    OwnVerb own;
    Sentence words = Read(text);
    if (words.empty() || AsksForMore(Words::Padded(text)) ||
        std::ranges::any_of(words, [](const std::string& word) { return Has(Clauses, word); }))
        return own;
    const Address address = AddressBy(speaker.actorId);
    const auto order = [&](const std::string& stem) { return Order(stem, address); };
    const std::string last = words.back();
    const auto ends = [&](Endings endings) {
        return std::ranges::any_of(endings, [&](std::string_view ending) { return last.ends_with(ending); });
    };

    const std::string will = StemOf(last, {"ूंगा", "ऊंगा", "ूं", "ऊं"});
    own.harms = Is(Harming, will) || (!will.empty() && Is(Harming, Before(words, will)));
    if (ends({"ूंगा", "ऊंगा"})) {
        own.plan = Agreed(words, StemOf(last, {"ूंगा", "ऊंगा"}), [](const std::string& stem) { return stem + "ना"; });
    } else if (last == "हूं") {    // "मैं देख लेता हूं"
        words.pop_back();
        const std::string stem = words.empty() ? "" : StemOf(words.back(), {"ता"});
        if (Has(Joining, stem) || stem == "कर") own.may = Agreed(words, stem, order);
    } else if (ends({"ूं", "ऊं"})) {
        own.may = Agreed(words, StemOf(last, {"ूं", "ऊं"}), order);
    } else if (manner.orders || Has(words, "मत") || ends({"ना"})) {
        own.will = Promised(words, speaker.male);
    } else {
        own.so = SoItIs(text, words, speaker.male);
    }
    return own;
}

std::string SaidBack(std::string_view text, const Manner& manner, std::string_view speaker)
{
    if (manner.asks || manner.orders || manner.offers || manner.ofYou || manner.whatIf) return "";
    constexpr std::string_view opens[] = {"भैया",  "हे",   "सच",   "सच्ची", "अच्छा", "अरे",   "यार", "और",
                                          "तो",   "हां",  "मतलब", "लेकिन", "पर",   "बस",   "वैसे",  "अब",
                                          "चलो",  "सुनो", "भाई",  "फिर",  "जी",   "शायद", "हाय", "वाला",
                                          "वाली", "वाले", "का",   "की",   "के",    "को",   "ने",   "से"},
                               never[] = {"मैं",      "हम",  "हमने", "हमें",  "हमारा", "हमारी", "हमारे", "मुझसे",
                                          "मुझपर",   "मुझमें", "तुझसे", "तुमसे", "आपसे",   "सॉरी",  "थैंक",   "थैंक्स",
                                          "शुक्रिया", "माफ", "माफ़", "कसम", "यार",   "हाहा"};
    Sentence words = Read(text);
    if (words.size() > 1 && Calls(words.front(), speaker)) words.erase(words.begin());
    if (words.empty() || Has(opens, words.front())) return "";

    const Address address = AddressBy(speaker);
    const std::size_t count = words.size();
    if (count < ShortestSaidBack || count > LongestSaidBack) return "";
    bool told = words.back() == "हूं";
    if (told) {    // "ऑफिस जा रहा हूं"
        std::string& doing = words[count - 2];
        if ((doing != "रहा" && doing != "गया") || words[count - 3] == "हो") return "";
        if (address != Close) doing = doing == "रहा" ? "रहे" : "गए";
        words.back() = address == Close ? "है" : "हो";
        std::ranges::replace(words, "मैं", std::array{"तू", "तुम", "आप"}[address]);
    } else if (!Has(Been, words.back()) && VerbAtTheEnd(words).words.empty()) return "";
    for (std::string& word : words) {
        if (Has(never, word) || Has(Clauses, word) || Calls(word, speaker)) return "";
        const auto flip = std::ranges::find(Tables::FlipWords, std::string_view(word), &Tables::Flip::mine);
        told |= word == "ने" || flip != std::end(Tables::FlipWords);
        if (flip != std::end(Tables::FlipWords)) word = flip->yours[address];
    }
    return told ? Words::Join(words) : "";
}

}
