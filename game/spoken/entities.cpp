#include "game/spoken/entities.h"

#include "engine/data/text.h"
#include "game/spoken/family_brain_model.h"
#include "game/spoken/family_roman.h"
#include "game/spoken/tables/food.h"
#include "game/spoken/tables/speech.h"
#include "game/spoken/words.h"

#include <algorithm>
#include <unordered_set>

namespace KelboGame::Family {

using namespace Engine;
using Words::Cues;
using Words::Has;

namespace {

constexpr std::size_t None = std::string_view::npos;
using Sentence = std::vector<std::string_view>;

std::size_t LastWhole(std::string_view padded, const std::string& word) { return padded.rfind(" " + word + " "); }

/// Long and short vowels, nasal signs: what recognisers mix up in names.
std::string Loose(std::string_view text)
{
    std::string loose(text);
    for (const auto& [from, to] : std::initializer_list<std::pair<const char*, const char*>>{
             {"ँ", ""}, {"ं", ""}, {"ई", "इ"}, {"ऊ", "उ"}, {"ण", "न"}, {"ी", "ि"}, {"ू", "ु"}})
        Words::Replace(loose, from, to);
    return loose;
}

/// The names of a list, ready to be found in a loosened sentence.
template<class List> std::vector<std::string> LooseNames(const List& members)
{
    std::vector<std::string> names;
    for (const Tables::Member& member : members) names.push_back(Loose(Words::Padded(member.hi)));
    return names;
}

const Tables::Member* NamedMember(std::string_view padded, std::string_view speaker)
{
    static const std::vector<std::string> names = LooseNames(Tables::Members);
    const std::string loose = Loose(padded);
    const Tables::Member* self = nullptr;
    for (std::size_t i = 0; i < names.size(); i++) {
        if (loose.find(names[i]) == None) continue;
        if (Tables::Members[i].id != speaker) return &Tables::Members[i];
        if (!self) self = &Tables::Members[i];
    }
    return self;
}

void FindThings(Entities& found, const FamilyReplyBook& book)
{
    std::size_t objectAt = 0, objectLength = 0;
    for (const FamilyLexEntry& entry : book.lexicon) {
        const auto heard = std::ranges::find_if(entry.alias, [&](const std::string& alias) {
            return !alias.empty() && LastWhole(found.norm, alias) != None;
        });
        if (heard == entry.alias.end()) continue;
        const std::size_t at = LastWhole(found.norm, *heard);
        if (entry.kind == "obj") {
            if (!found.obj || at > objectAt || (at == objectAt && heard->size() > objectLength))
                found.obj = &entry, objectAt = at, objectLength = heard->size();
        } else if (entry.kind == "dev" && !found.dev) {
            found.dev = &entry;
        } else if (entry.kind == "door" && !found.door) {
            found.door = &entry;
        } else if (entry.kind == "place" && !found.dest) {
            found.dest = &entry;
        }
    }
}

FamilyVariant EchoIn(std::string_view padded, const FamilyReplyBook& book)
{
    FamilyVariant echo;
    std::size_t latest = 0, longest = 0;
    for (const std::string& entry : book.echo) {
        const std::size_t bar = entry.find('|');
        if (bar == None || bar == 0) continue;
        const std::string cue = FamilyBrainModel::Normalize(std::string_view(entry).substr(0, bar));
        const std::size_t at = LastWhole(padded, cue);
        if (Text::Length(cue) < 2 || at == None || (echo && (at < latest || (at == latest && cue.size() <= longest))))
            continue;
        echo = {entry.substr(0, bar), entry.substr(bar + 1)};
        latest = at, longest = cue.size();
    }
    return echo;
}

int MealIn(std::string_view padded)
{
    static const Cues morning{" सुबह ", " नाश्त", " ब्रेकफास्ट", " मॉर्निंग"}, noon{" दोपहर", " लंच"},
        evening{" रात ", " डिनर", " शाम "};
    return morning.In(padded) ? 1 : noon.In(padded) ? 2 : evening.In(padded) ? 3 : 0;
}

int DayShiftIn(std::string_view padded)
{
    static const Cues past{" था ", " थी ", " थे ", "खाया", "किया", "बनाया"};
    return padded.find(" कल ") == None ? 0 : past.In(padded) ? -1 : 1;
}

bool IsStop(std::string_view word)
{
    static const std::unordered_set<std::string> words = [] {
        std::unordered_set<std::string> normal;
        for (const std::string_view word : Tables::Stop) normal.insert(FamilyBrainModel::Normalize(word));
        return normal;
    }();
    return words.contains(std::string(word));
}

bool VerbLike(std::string_view word)
{
    constexpr std::string_view endings[] = {"ना", "ने", "ता", "ती", "ते", "गा", "गी", "गे", "ूं", "ें"};
    return std::ranges::any_of(endings, [&](std::string_view ending) { return word.ends_with(ending); });
}

bool MeansSomething(std::string_view word)
{
    static const std::vector<std::string> never = Cues(Tables::NoTopic).All();
    return !IsStop(word) && !Has(never, word) && !Has(Tables::AnyQuestionWords, word) && !VerbLike(word) &&
           !IsVerb(word) && Text::Length(word) > 1 && Words::HasDevanagari(word.substr(0, 3));
}

/// The normal form drops dots that one hears: a topic is said back as it was written.
std::string AsWritten(std::string_view text, const Sentence& normal)
{
    std::vector<std::string> written;
    const auto tokens = Words::Split(text);
    for (const std::string_view word : normal) {
        const auto token = std::ranges::find_if(
            tokens, [&](std::string_view raw) { return FamilyBrainModel::Normalize(raw) == word; });
        std::string spelled(token == tokens.end() ? word : *token);
        for (const char* mark : {"।", ",", ".", "?", "!"}) Words::Replace(spelled, mark, "");
        written.push_back(std::move(spelled));
    }
    return Words::Join(written);
}

/// "क्रिकेट खेलने का मन": what stands before "का मन" or "का प्लान".
std::string ActIn(const Sentence& words)
{
    for (std::size_t k = 0; k + 2 < words.size(); k++) {
        if (words[k + 1] != "का" || (words[k + 2] != "मन" && words[k + 2] != "प्लान")) continue;
        std::size_t at = k + 1;
        while (at > 0 && IsStop(words[at - 1])) at--;
        if (at == 0) return "";
        const std::string_view act = words[at - 1];
        const bool withObject = at > 1 && act.ends_with("ने") && !IsStop(words[at - 2]) && !words[at - 2].ends_with("ने");
        return withObject ? Words::Join(std::vector{words[at - 2], act}) : std::string(act);
    }
    return "";
}

/// "वेक्समूर के घर": one or two words before "के".
FamilyVariant WhoIn(const Sentence& words)
{
    for (std::size_t k = 0; k + 2 < words.size(); k++) {
        if (words[k + 1] != "के" || (words[k + 2] != "यहां" && words[k + 2] != "वहां" && words[k + 2] != "घर")) continue;
        std::size_t from = k + 1;
        while (from > 0 && k + 1 - from < 2 && !IsStop(words[from - 1])) from--;
        std::string who =
            Words::Join(Sentence(words.begin() + std::ptrdiff_t(from), words.begin() + std::ptrdiff_t(k) + 1));
        if (who.empty()) return {};
        for (const std::string_view heard : Tables::NameFix)
            if (FamilyBrainModel::Normalize(heard) == who) who = Tables::Neighbour;
        FamilyVariant found = InBoth(std::move(who));
        Words::Replace(found.r, "aa", "a");
        std::vector<std::string> capital;
        for (const std::string_view word : Words::Split(found.r)) capital.push_back(Words::Capital(word));
        found.r = Words::Join(capital);
        return found;
    }
    return {};
}

/// "चाय बना दें": "चाय बना देते हैं".
std::string SuggestionIn(const Sentence& words)
{
    constexpr std::string_view give[] = {"दें", "दे", "दो", "देते", "देना", "दूं"};
    constexpr std::string_view take[] = {"लें", "ले", "लो", "लेते", "लेना", "लूं"};
    std::size_t at = words.size();
    while (at-- > 1) {
        const bool gives = Has(give, words[at]);
        if (!gives && !Has(take, words[at])) continue;
        std::size_t verbAt = at - 1;
        std::string verb(words[verbAt]);
        if (verb == "कर" && verbAt > 0) verb = std::string(words[--verbAt]) + " कर";
        if (IsStop(verb) || Text::Length(verb) < 2) return "";
        const auto fits = [&](std::size_t i) { return !IsStop(words[i]) && !VerbLike(words[i]); };
        std::string prefix;
        for (std::size_t i = verbAt; i-- > 0 && prefix.empty();)
            if (fits(i)) prefix = std::string(words[i]) + " ";
        if (at + 2 < words.size() && words[at + 1] == "चाहिए" && fits(at + 2))
            prefix = std::string(words[at + 2]) + " ";
        return prefix + verb + (gives ? " देते हैं" : " लेते हैं");
    }
    return "";
}

Sentence TopicIn(Sentence words, std::string_view speaker)
{
    for (const Tables::Member& one : Tables::Members)    // "Papa, the bill has come" is no talk of Papa
        if (one.id == speaker) std::erase(words, one.hi);
    Sentence longest;
    for (std::size_t at = 0; at < words.size(); at++) {
        Sentence run;
        while (at < words.size() && run.size() < 3 && MeansSomething(words[at])) run.push_back(words[at++]);
        if (run.size() > longest.size()) longest = run;
        if (run.size() == 3) at--;    // the next run may follow at once
    }
    return longest;
}

}

FamilyVariant InBoth(std::string text)
{
    std::string roman = FamilyRoman::Romanize(text);
    return {std::move(text), std::move(roman)};
}

/// "खो", "देखी", "सुनाओ": a topic is what these are about.
bool IsVerb(std::string_view word)
{
    constexpr std::string_view endings[] = {"",   "ा",   "ी",  "े",   "ो", "या", "यी", "ई",  "ए",  "ओ",
                                            "ाओ", "ाया", "ाई", "कर", "के", "ूं",   "नी", "वा", "वाओ"};
    return std::ranges::any_of(Tables::Verbs, [&](std::string_view verb) {
        return word.starts_with(verb) && Has(endings, word.substr(verb.size()));
    });
}

FamilyVariant LastFood(std::string_view padded)
{
    struct Dish {
        std::string normal;
        FamilyVariant named;
    };
    static const std::vector<Dish> dishes = [] {
        std::vector<Dish> all;
        const auto add = [&](std::string_view hi, std::string_view ro) {
            all.push_back({FamilyBrainModel::Normalize(hi), {std::string(hi), std::string(ro)}});
        };
        for (const Tables::Named& food : Tables::Foods) add(food.hi, food.ro);
        for (const Tables::Named& food : Tables::Foods)    // of "समोसा" one eats "समोसे"
            if (food.hi.ends_with("ा") && food.ro.ends_with('a'))
                add(std::string(food.hi.substr(0, food.hi.size() - std::string_view("ा").size())) + "े",
                    std::string(food.ro.substr(0, food.ro.size() - 1)) + "e");
        return all;
    }();
    const Dish* last = nullptr;
    std::size_t end = 0;
    for (const Dish& dish : dishes) {
        const std::size_t at = LastWhole(padded, dish.normal);
        if (at == None || at + dish.normal.size() < end) continue;
        if (at + dish.normal.size() == end && dish.normal.size() <= last->normal.size()) continue;
        last = &dish, end = at + dish.normal.size();
    }
    return last ? last->named : FamilyVariant{};
}

const Tables::Member* WeakMember(std::string_view padded)
{
    static const std::vector<std::string> names = LooseNames(Tables::WeakMembers);
    const std::string loose = Loose(padded);
    for (std::size_t i = 0; i < names.size(); i++)
        if (loose.find(names[i]) != None) return &Tables::WeakMembers[i];
    return nullptr;
}

Entities Extract(std::string_view text, const FamilyReplyBook& book, std::string_view speaker)
{
    FamilyRoman::Load(book.roman);
    Entities found;
    found.norm = Words::Padded(text);
    const Sentence words = Words::Split(found.norm);
    FindThings(found, book);
    found.food = LastFood(found.norm);
    found.echo = EchoIn(found.norm, book);
    found.member = NamedMember(found.norm, speaker);
    found.self = found.member && found.member->id == speaker;
    found.meal = MealIn(found.norm);
    found.dayShift = DayShiftIn(found.norm);
    found.act = InBoth(ActIn(words));
    found.who = WhoIn(words);
    found.sugg = InBoth(SuggestionIn(words));
    found.topic = InBoth(AsWritten(text, TopicIn(words, speaker)));
    return found;
}

}
