#include "game/spoken/family_hindi_intent.h"

#include "engine/data/letters.h"
#include "engine/data/text.h"
#include "game/spoken/words.h"

#include <algorithm>

namespace KelboGame::Family::FamilyHindiIntent {

using namespace Engine;

namespace {

constexpr std::string_view Destination[] = {"kahan", "kaha", "kidhar", "kahaan", "कहाँ", "कहां", "किधर"};
constexpr std::string_view Food[] = {"khana",     "khaana", "khaya", "lunch", "dinner",
                                     "breakfast", "खाना",   "खाया",  "खाई",   "नाश्ता"};
constexpr std::string_view Vlog[] = {"vlog", "camera", "recording", "record", "dosto",    "guys",
                                     "कैमरा", "कैमरे",    "व्लॉग",      "व्लोग",   "रिकॉर्डिंग", "दोस्तों"};
constexpr std::string_view Activity[] = {"kar rahi", "kar rahe", "kar rhe", "kar rhi", "kya kar",  "kya kr",
                                         "kar kya",  "कर रही",   "कर रहे",   "क्या कर",  "kya chal", "क्या चल"};
constexpr std::string_view Wellbeing[] = {"kaisi", "kaise", "kaisa", "kaese", "theek",
                                          "thik",  "कैसी",   "कैसे",    "कैसा",   "ठीक"};
constexpr std::string_view Goodbye[] = {"bye", "alvida", "phir milte", "बाय", "अलविदा", "फिर मिलते"};
constexpr std::string_view Greeting[] = {"hello", "hi", "namaste", "hlo",      "hlw",     "oye",    "हेलो",   "हैलो",
                                         "नमस्ते",  "ओए", "सुनो",     "dorwenna", "dorvena", "दोर्वेना", "डोरवेना"};
constexpr std::string_view Others[] = {"mirvan", "मिर्वन", "dovil", "दोविल", "chachi", "चाची", "chacha", "चाचा",
                                       "dadi",   "दादी",  "dada",  "दादा",  "mummy",  "मम्मी", "papa",   "पापा"};

}

FamilySpokenIntent Recognize(std::string_view text)
{
    using enum FamilySpokenIntent;
    const std::pair<FamilySpokenIntent, std::span<const std::string_view>> inOrder[] = {
        {FamilySpokenIntent::Destination, FamilyHindiIntent::Destination},
        {FamilySpokenIntent::Food, FamilyHindiIntent::Food},
        {FamilySpokenIntent::Vlog, FamilyHindiIntent::Vlog},
        {FamilySpokenIntent::Activity, FamilyHindiIntent::Activity},
        {FamilySpokenIntent::Wellbeing, FamilyHindiIntent::Wellbeing},
        {FamilySpokenIntent::Goodbye, FamilyHindiIntent::Goodbye},
        {FamilySpokenIntent::Greeting, FamilyHindiIntent::Greeting}};
    const std::string normal = Normalize(text);
    for (const auto& [intent, terms] : inOrder)
        if (Has(normal, terms)) return intent;
    return Unknown;
}

bool NamesAnotherMember(std::string_view text) { return Has(Normalize(text), Others); }

std::string Normalize(std::string_view text)
{
    std::u16string normal = u" ";
    for (const char16_t letter : Letters::Wide(Text::Cut(text, MaximumCharacters), Letters::Form::Composed)) {
        const Letters::Kind kind = Letters::KindOf(letter);
        const bool counts = kind != Letters::Kind::Format && kind != Letters::Kind::Other;
        if (counts) normal += Letters::Lower(letter);
        else if (normal.back() != u' ') normal += u' ';
    }
    if (normal.back() != u' ') normal += u' ';
    return Letters::Narrow(normal);
}

bool Has(std::string_view normal, std::span<const std::string_view> terms)
{
    return std::ranges::any_of(
        terms, [&](std::string_view term) { return normal.find(" " + std::string(term) + " ") != normal.npos; });
}

std::string SafeTranscript(std::string_view text)
{
    std::string safe(Text::Cut(Text::Trimmed(text), MaximumCharacters));
    Words::Replace(safe, "<", "‹");
    Words::Replace(safe, ">", "›");
    return safe;
}

}
