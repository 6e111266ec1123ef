/*
 * Respells Hindi as people write it in Latin letters, and builds verb forms. Typed romanises a
 * sentence, then takes each word either to the Short table or through the Habits, with dice
 * choosing, so the same sentence can come out differently from call to call. FormsOf stands apart
 * from that: it uses no dice and only joins endings to a stem.
 */
#include "tools/intents/typing.h"

#include "engine/data/text.h"
#include "game/spoken/family_roman.h"
#include "game/spoken/words.h"

#include <algorithm>
#include <map>

using namespace KelboGame::Family;

namespace {

// The key is a whole word as it comes from Romanize, in lower case; the value lists spellings with
// spaces between. A spelling listed twice is twice as likely: "hoon" becomes "hu" in two of four
// draws. Words found here skip Habits.
const std::map<std::string_view, std::string_view> Short = {{"hoon", "hu hun hoon hu"},
                                                            {"main", "main mai mein me"},
                                                            {"mein", "me mein mai main"},
                                                            {"hain", "hai hain h hain"},
                                                            {"hai", "hai hai h he"},
                                                            {"nahin", "nahi nhi nahi nai"},
                                                            {"kahan", "kaha kahan kha"},
                                                            {"yahan", "yaha yahan"},
                                                            {"wahan", "waha vahan"},
                                                            {"kya", "kya kya kia"},
                                                            {"yeh", "ye yeh"},
                                                            {"woh", "wo vo woh"},
                                                            {"haan", "haan ha han"},
                                                            {"aur", "aur or"},
                                                            {"mujhe", "mujhe muje"},
                                                            {"tumhara", "tumhara tumara"},
                                                            {"bahut", "bahut bohot bht"},
                                                            {"achha", "acha achha accha"},
                                                            {"kyon", "kyu kyun"},
                                                            {"raha", "raha rha"},
                                                            {"rahi", "rahi rhi"},
                                                            {"rahe", "rahe rhe"},
                                                            {"gaya", "gaya gya"},
                                                            {"kuch", "kuch kuchh"},
                                                            {"please", "please plz pls"},
                                                            {"karo", "karo kro"},
                                                            {"kar", "kar kr"},
                                                            {"abhi", "abhi abi"},
                                                            {"aap", "aap ap"},
                                                            {"pyas", "pyaas pyas"}};

struct Habit {
    float chance;
    std::string_view from, to;
};
// Tried from first to last, each with one draw for a word, so several can change the same word:
// "chhoo" may end as "chu".
constexpr Habit Habits[] = {{0.5f, "oo", "u"}, {0.5f, "ee", "i"}, {0.6f, "aa", "a"}, {0.4f, "chh", "ch"},
                            {0.5f, "ph", "f"}, {0.3f, "v", "w"},  {0.2f, "z", "j"}};

}

std::string Typed(std::string_view sentence, Engine::Random& dice)
{
    const auto happens = [&](float chance) { return dice.Between(0, 1) < chance; };
    std::string devanagari(sentence);
    // Must come before Romanize, while these letters can still be told from an ordinary r.
    if (happens(0.8f))
        Words::Replace(devanagari, "ड़", "ड"), Words::Replace(devanagari, "ढ़", "ढ");    // "thoda", not "thora"
    // Lower case, since the keys of Short are.
    const std::string roman = Engine::Text::Lower(FamilyRoman::Romanize(devanagari));
    std::vector<std::string> typed;
    for (const std::string_view written : Words::Split(roman)) {
        if (const auto usual = Short.find(written); usual != Short.end()) {
            const auto ways = Words::Split(usual->second);
            typed.emplace_back(ways[std::size_t(dice.Below(int(ways.size())))]);
            continue;
        }
        std::string word(written);
        for (const Habit& habit : Habits)
            if (happens(habit.chance)) Words::Replace(word, habit.from, habit.to);
        // Cuts "ein" to "e". "karein" becomes "kare" half the time, "karei" a quarter of the time
        // through the rule for a final n, and stays whole otherwise.
        if (happens(0.5f) && word.ends_with("ein")) word.resize(word.size() - 2);
        const auto isVowel = [](char letter) {
            return std::string_view("aeiou").find(letter) != std::string_view::npos;
        };
        // Drops a final n after a vowel, as from "jahan" to "jaha"; words of two letters keep
        // theirs.
        if (happens(0.5f) && word.size() > 2 && word.ends_with('n') && isVowel(word[word.size() - 2])) word.pop_back();
        typed.push_back(std::move(word));
    }
    return Words::Join(typed);
}

std::vector<std::string> FormsOf(std::string_view stem)
{
    // These five get no forms at all; the caller receives an empty list.
    constexpr std::string_view irregular[] = {"कर", "जा", "दे", "ले", "हो"};
    // The ending must suit the stem's last letter. After a consonant the vowel sign joins it, "चल"
    // and "ूंगा" giving "चलूंगा"; after "ा", "ो" or "आ" the vowel needs a letter of its own, "खा"
    // and "एगी" giving "खाएगी". Both kinds get 7 + 13 = 20 forms, while stems in "ी", "ू" or "े"
    // get just the 7 of the first list.
    constexpr std::string_view all[] = {"ना", "ने", "नी", "ता", "ती", "ते", "कर"},
                               afterConsonant[] = {"ा", "ी", "े", "ो", "ूं", "ूंगा", "ूंगी", "ोगे", "ोगी", "ेगा", "ेगी", "ेंगे", "ें"},
                               afterVowel[] = {"या", "ई",   "ए",   "ओ",   "ऊं",  "ऊंगा", "ऊंगी",
                                               "ओगे", "ओगी", "एगा", "एगी", "एंगे", "एं"},
                               vowels[] = {"ा", "ो", "आ"}, others[] = {"ी", "ू", "े"};
    const auto ends = [&](const auto& list) {
        return std::ranges::any_of(list, [&](std::string_view end) { return stem.ends_with(end); });
    };
    std::vector<std::string> forms;
    if (Words::Has(irregular, stem)) return forms;
    const auto add = [&](std::string_view ending) { forms.push_back(std::string(stem).append(ending)); };
    for (const std::string_view ending : all) add(ending);
    if (ends(vowels))
        for (const std::string_view ending : afterVowel) add(ending);
    else if (!ends(others))
        for (const std::string_view ending : afterConsonant) add(ending);
    return forms;
}
