#include "game/spoken/typed_hindi.h"

#include "engine/core/at_start.h"
#include "engine/data/asset.h"
#include "engine/data/text.h"
#include "game/spoken/tables/typing.h"
#include "game/spoken/words.h"

#include <algorithm>
#include <optional>
#include <ranges>
#include <unordered_map>
#include <unordered_set>

namespace KelboGame::Family::TypedHindi {

using namespace Engine;

namespace {

const AtStart reset(AtStart::Reset, Reset);

bool IsLetter(char letter) { return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z'); }
bool IsDigit(char letter) { return letter >= '0' && letter <= '9'; }
bool IsVowel(char letter) { return std::string_view("aeiou").find(letter) != std::string_view::npos; }

/// How far a spelling may be from the usual one.
enum Looseness { Exact, Close, NoNasals, NoShortVowels, NoBreath, Loosest = NoBreath };

/// What all spellings of a word share: "achha", "accha" and "acha" are "acha".
std::string Sound(std::string_view spelled, Looseness loose)
{
    std::string word = Text::Lower(spelled);
    if (loose == Exact) return word;    // "kam" isn't "kaam"
    for (const auto& [from, to] : Tables::AlikeTyped) Words::Replace(word, from, to);
    if (loose >= NoNasals) word.erase(std::unique(word.begin(), word.end()), word.end());
    if (word.size() > 2 && word.ends_with('y')) word.back() = 'i';
    if (word.size() > 2 && word.ends_with('h') && IsVowel(word[word.size() - 2])) word.pop_back();    // "yeh", "woh"
    if (loose >= NoNasals && word.size() > 2 && word.ends_with('n') && IsVowel(word[word.size() - 2])) word.pop_back();
    if (loose >= NoNasals && word.size() > 2 && word.ends_with("ei")) word.pop_back();
    if (loose >= NoNasals) Words::Replace(word, "ans", "as");    // "hasi" is "hansi"
    if (loose >= NoShortVowels)
        for (std::size_t at = 1; at + 1 < word.size(); at++)
            if (word[at] == 'a' && !IsVowel(word[at - 1]) && !IsVowel(word[at + 1])) word.erase(at, 1);
    if (loose >= NoBreath)
        for (std::size_t at = word.size(); at-- > 1;)
            if (word[at] == 'h' && !IsVowel(word[at - 1])) word.erase(at, 1);
    return word;
}

/// Looks words up. The loose ways are made ready when somebody spells so.
class Index {
public:
    explicit Index(Dictionary dictionary)
        : dictionary(std::move(dictionary)), english(this->dictionary.english.begin(), this->dictionary.english.end())
    {
        english.insert(std::begin(Tables::OnlyEnglish), std::end(Tables::OnlyEnglish));
        english.insert(std::begin(Tables::EnglishOrHindi), std::end(Tables::EnglishOrHindi));
    }

    bool IsEnglish(std::string_view typed) const { return english.contains(Text::Lower(typed)); }
    bool IsHindi(std::string_view typed)    // an English word only if it is spelled so
    {
        return Words::Has(Tables::TypedShort | std::views::transform(&Tables::Named::ro), Text::Lower(typed)) ||
               !Find(words, typed, Exact).empty() || (!IsEnglish(typed) && !Find(words, typed, Close).empty());
    }

    std::string_view Find(std::string_view typed)    // empty: nobody knows it
    {
        const auto usual = std::ranges::find(Tables::TypedShort, Text::Lower(typed), &Tables::Named::ro);
        if (usual != std::end(Tables::TypedShort)) return usual->hi;
        if (typed.size() > 3 && Text::Lower(typed).find_first_not_of("ha") == std::string::npos) return "हाहा";
        if (typed.ends_with('u'))    // "karu" is "karoon"
            if (const std::string_view found = Find(words, std::string(typed) + "n", Close); !found.empty())
                return found;
        const int loosest = typed.size() > 3 && IsEnglish(typed) ? Close : Loosest;    // "knee" is no "कहानी"
        for (int loose = Exact; loose <= loosest; loose++) {
            if (const std::string_view found = Find(words, typed, Looseness(loose)); !found.empty()) return found;
            if (loose == Exact) continue;
            if (const std::string_view found = Find(forms, typed, Looseness(loose)); !found.empty()) return found;
        }
        return {};
    }

private:
    struct Entries {
        const std::vector<std::string>& all;
        std::unordered_map<std::string, std::string_view> sounds[Loosest + 1];
    };

    static std::string_view Find(Entries& in, std::string_view typed, Looseness loose)
    {
        auto& found = in.sounds[loose];
        if (found.empty())
            for (const std::string_view entry : in.all)    // the first, most usual one holds
                if (const std::size_t bar = entry.find('|'); bar != entry.npos)
                    found.try_emplace(Sound(entry.substr(bar + 1), loose), entry.substr(0, bar));
        const auto word = found.find(Sound(typed, loose));
        return word == found.end() ? std::string_view() : word->second;
    }

    const Dictionary dictionary;
    Entries words{dictionary.words, {}}, forms{dictionary.forms, {}};
    std::unordered_set<std::string_view> english;
};
std::optional<Index> known;

Index& Known()
{
    if (!known) {
        constexpr const char* path = "spoken/typed";
        known.emplace(IsThere<Dictionary>(path) ? *Load<Dictionary>(path) : Dictionary());
    }
    return *known;
}

/// What a word means before the next one; empty when that changes nothing.
std::string_view Before(std::string_view typed, std::string_view next)
{
    const std::string word = Text::Lower(typed), follower = " " + Text::Lower(next) + " ";
    for (const Tables::TypedBefore& one : Tables::TypedWith)
        if (one.ro == word && one.followers.find(follower) != one.followers.npos) return one.hi;
    return {};
}

std::string WithoutApostrophes(std::string text)    // "don't" is one word
{
    for (const char* apostrophe : {"'", "’"}) Words::Replace(text, apostrophe, "");
    return text;
}

std::vector<std::string_view> LatinWords(std::string_view text)
{
    std::vector<std::string_view> typed;
    for (std::size_t at = 0; at < text.size(); at++) {
        const std::size_t from = at;
        while (at < text.size() && IsLetter(text[at])) at++;
        if (at > from) typed.push_back(text.substr(from, at - from));
    }
    return typed;
}

/// "Come", "phone" and "main" are both: what is only one of them decides.
bool IsEnglish(const std::vector<std::string_view>& typed)
{
    constexpr std::size_t Sentence = 3;
    int more = 0;
    bool surely = false;
    for (const std::string_view word : typed) {
        const bool only = Words::Has(Tables::OnlyEnglish, Text::Lower(word));
        const bool english = Known().IsEnglish(word), hindi = !only && Known().IsHindi(word);
        more += english && !hindi, more -= hindi && !english;
        surely |= only;
    }
    return more > 0 || (more == 0 && surely && typed.size() >= Sentence);
}

}

bool IsEnglish(std::string_view text)
{
    const std::vector typed = LatinWords(text);
    return !Words::HasDevanagari(text) && IsEnglish(typed);
}

std::string InDevanagari(std::string_view heard)
{
    const std::string joined = WithoutApostrophes(std::string(heard));
    const std::string_view text = joined;
    const std::vector typed = LatinWords(text);
    if (typed.empty() || (!Words::HasDevanagari(text) && IsEnglish(typed))) return joined;

    std::string written;
    const char* end = text.data();
    for (std::size_t i = 0; i < typed.size(); i++) {
        const std::string_view word = typed[i];
        const bool unit = word.data() > text.data() && IsDigit(word.data()[-1]);    // "100k"
        written.append(end, word.data());
        end = word.data() + word.size();
        std::string_view hindi = i + 1 < typed.size() ? Before(word, typed[i + 1]) : std::string_view();
        if (hindi.empty() && !unit) hindi = Known().Find(word);
        if (i == 0 && hindi == "में") hindi = "मैं";    // "me" is both, and "in" begins no sentence
        written += hindi.empty() ? word : hindi;
    }
    return written.append(end, text.data() + text.size());
}

std::string WithHindiNames(std::string_view text)
{
    static const auto names = [] {
        std::unordered_map<std::string_view, std::string> hindi;
        for (const std::string_view line : Words::Split(Tables::EnglishNames, '\n')) {
            const auto row = Words::Split(line);
            for (std::size_t i = 1; i < row.size(); i++) {
                std::string& name = hindi[row[i]] = row[0];
                Words::Replace(name, "_", " ");
            }
        }
        return hindi;
    }();
    if (!IsEnglish(text)) return std::string(text);
    const std::string joined = WithoutApostrophes(Text::Lower(text));
    const std::vector typed = LatinWords(joined);
    std::string named;
    for (std::size_t i = 0; i < typed.size(); i++) {
        auto name = names.end();
        if (i + 1 < typed.size()) name = names.find(std::string(typed[i]) + "_" + std::string(typed[i + 1]));
        if (name != names.end()) i++;
        else name = names.find(typed[i]);
        named.append(named.empty() ? "" : " ").append(name != names.end() ? std::string_view(name->second) : typed[i]);
    }
    return named;
}

void Learn(const Dictionary& dictionary) { known.emplace(dictionary); }

void Reset() { known.reset(); }

}
