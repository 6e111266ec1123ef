#include "game/spoken/family_roman.h"

#include "engine/core/at_start.h"
#include "engine/data/letters.h"
#include "game/spoken/words.h"

#include <unordered_map>

namespace KelboGame::Family::FamilyRoman {

using namespace Engine;

namespace {

constexpr char16_t Nukta = 0x093c, Virama = 0x094d, Moon = 0x0901, Dot = 0x0902, Danda = 0x0964, DoubleDanda = 0x0965;

struct Spelling {
    char16_t letter;
    std::string_view text;
};
constexpr Spelling Vowels[] = {{u'ऑ', "o"},  {u'अ', "a"},  {u'आ', "aa"}, {u'इ', "i"},  {u'ई', "ee"}, {u'उ', "u"},
                               {u'ऊ', "oo"}, {u'ऋ', "ri"}, {u'ए', "e"},  {u'ऐ', "ai"}, {u'ओ', "o"},  {u'औ', "au"}};
constexpr Spelling Signs[] = {{0x093e, "aa"}, {0x093f, "i"},  {0x0940, "ee"}, {0x0941, "u"},
                              {0x0942, "oo"}, {0x0943, "ri"}, {0x0947, "e"},  {0x0948, "ai"},
                              {0x094b, "o"},  {0x094c, "au"}, {0x0949, "o"},  {0x0945, "e"}};
constexpr Spelling Consonants[] = {{u'क', "k"},   {u'ख', "kh"}, {u'ग', "g"},  {u'घ', "gh"}, {u'ङ', "n"},  {u'च', "ch"},
                                   {u'छ', "chh"}, {u'ज', "j"},  {u'झ', "jh"}, {u'ञ', "n"},  {u'ट', "t"},  {u'ठ', "th"},
                                   {u'ड', "d"},   {u'ढ', "dh"}, {u'ण', "n"},  {u'त', "t"},  {u'थ', "th"}, {u'द', "d"},
                                   {u'ध', "dh"},  {u'न', "n"},  {u'प', "p"},  {u'फ', "ph"}, {u'ब', "b"},  {u'भ', "bh"},
                                   {u'म', "m"},   {u'य', "y"},  {u'र', "r"},  {u'ल', "l"},  {u'व', "v"},  {u'श', "sh"},
                                   {u'ष', "sh"},  {u'स', "s"},  {u'ह', "h"}};
constexpr Spelling WithNukta[] = {{u'क', "q"}, {u'ख', "kh"}, {u'ग', "gh"}, {u'ज', "z"},
                                  {u'ड', "r"}, {u'ढ', "rh"}, {u'फ', "f"}};

/// None when the letter isn't there; no spelling is empty.
template<class List> std::string_view Of(const List& list, char16_t letter)
{
    for (const Spelling& one : list)
        if (one.letter == letter) return one.text;
    return {};
}

bool IsDevanagari(char16_t letter)
{
    return letter >= 0x0900 && letter <= 0x097f && letter != Danda && letter != DoubleDanda;
}

/// One written syllable.
struct Syllable {
    std::string_view consonant, vowel, nasal;
    bool inherent = false;    // its vowel isn't written, and may be silent

    bool MayFallSilent() const { return inherent && nasal.empty(); }
    void FallSilent() { vowel = {}, inherent = false; }
};

std::vector<Syllable> Syllables(std::u16string_view word)
{
    std::vector<Syllable> found;
    for (std::size_t at = 0; at < word.size(); at++) {
        const char16_t letter = word[at];
        const auto next = [&] { return at + 1 < word.size() ? word[at + 1] : char16_t(0); };
        if (std::string_view consonant = Of(Consonants, letter); !consonant.empty()) {
            if (next() == Nukta) {
                at++;
                if (const std::string_view other = Of(WithNukta, letter); !other.empty()) consonant = other;
            }
            const std::string_view sign = Of(Signs, next());
            if (next() == Virama) found.push_back({consonant}), at++;
            else if (!sign.empty()) found.push_back({consonant, sign}), at++;
            else found.push_back({consonant, "a", {}, true});
        } else if (letter == Moon || letter == Dot) {
            if (found.empty()) found.push_back({{}, "n"});
            else found.back().nasal = "n";
        } else if (const std::string_view vowel = Of(Vowels, letter); !vowel.empty()) {
            found.push_back({{}, vowel});
        } else if (const std::string_view sign = Of(Signs, letter); !sign.empty()) {
            found.push_back({{}, sign});
        }
    }
    return found;
}

bool IsVowel(char letter) { return std::string_view("aeiou").find(letter) != std::string_view::npos; }

/// From doubled letters to what people type.
std::string Typed(std::string text)
{
    if (text.size() < 3) return text;
    std::string rest = text.substr(2);
    Words::Replace(rest, "aa", "a");
    text = text.substr(0, 2) + rest;
    const auto ending = [&](std::string_view from, std::string_view to) {
        if (text.ends_with(from)) text.replace(text.size() - from.size(), from.size(), to);
    };
    ending("ee", "i");
    ending("ie", "iye");
    if (text.size() > 3 && !IsVowel(text[text.size() - 3])) ending("en", "ein");
    Words::Replace(text, "chchh", "chh");    // "achchhaa" has one h too many for the next line
    Words::Replace(text, "chch", "chh");
    Words::Replace(text, "aao", "ao");
    Words::Replace(text, "aae", "aye");
    Words::Replace(text, "aai", "ai");
    return text;
}

const AtStart reset(AtStart::Reset, Reset);

std::unordered_map<std::string, std::string>& Overrides()
{
    static std::unordered_map<std::string, std::string> overrides;
    return overrides;
}

std::string Word(std::u16string_view word)
{
    if (const auto own = Overrides().find(Letters::Narrow(word)); own != Overrides().end()) return own->second;
    std::vector<Syllable> syllables = Syllables(word);
    if (syllables.size() >= 2 && syllables.back().MayFallSilent()) syllables.back().FallSilent();
    for (std::size_t at = syllables.size(); at-- > 2;) {    // from the right, so that two neighbours never both do
        Syllable& middle = syllables[at - 1];
        if (middle.MayFallSilent() && !syllables[at - 2].vowel.empty() && !syllables[at].vowel.empty())
            middle.FallSilent();
    }
    std::string text;
    for (const Syllable& one : syllables) text.append(one.consonant).append(one.vowel).append(one.nasal);
    return Typed(std::move(text));
}

}

void Load(const std::vector<std::string>& pairs)
{
    if (!Overrides().empty()) return;
    for (const std::string& pair : pairs)
        if (const std::size_t bar = pair.find('|'); bar != pair.npos && bar > 0)
            Overrides()[Letters::Narrow(Letters::Wide(pair.substr(0, bar), Letters::Form::Composed))] =
                pair.substr(bar + 1);
}

void Reset() { Overrides().clear(); }

std::string Romanize(std::string_view text)
{
    const std::u16string letters = Letters::Wide(text, Letters::Form::Composed);
    std::string roman;
    std::u16string_view left = letters;
    while (!left.empty()) {
        std::size_t length = 0;
        while (length < left.size() && IsDevanagari(left[length])) length++;
        if (length) roman += Word(left.substr(0, length));
        else if (left.front() == Danda) roman += '.', length = 1;
        else {
            while (length < left.size() && !IsDevanagari(left[length]) && left[length] != Danda) length++;
            roman += Letters::Narrow(left.substr(0, length));
        }
        left.remove_prefix(length);
    }
    return roman;
}

}
