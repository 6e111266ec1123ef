#include "game/spoken/family_speech_filter.h"

#include "engine/core/at_start.h"
#include "engine/core/log.h"
#include "engine/data/asset.h"
#include "engine/data/letters.h"
#include "engine/data/text.h"
#include "game/spoken/family_hindi_intent.h"
#include "game/spoken/speech_policy.h"

#include <algorithm>
#include <memory>

namespace KelboGame::Family::FamilySpeechFilter {

using namespace Engine;

namespace {

constexpr std::size_t LongestFiller = 16;

struct Policy {
    std::unique_ptr<const BlockedWords> words;
    bool unavailable = false;
};
Policy policy;
const AtStart reset(AtStart::Reset, Reset);

const BlockedWords* Blocked()
{
    if (policy.words || policy.unavailable) return policy.words.get();
    try {
        const auto asset = Load<SpeechPolicy>("FamilySpeech/BlockedPhrases");
        if (!asset) throw BadData("it is missing");
        policy.words = std::make_unique<BlockedWords>(*asset);
    } catch (const BadData& e) {
        policy.unavailable = true;
        Log::Error("Family speech policy is unavailable; voice input rejected. " + std::string(e.what()));
    }
    return policy.words.get();
}

bool IsFiller(const BlockedWords::Words& words)
{
    static const std::vector<BlockedWords::Words> fillers = [] {
        std::vector<BlockedWords::Words> plain;
        for (const char* filler : {"um", "uh", "hmm", "hmmm", "हम्म", "हूँ", "अम्"})
            plain.push_back(BlockedWords::Plain(filler));
        return plain;
    }();
    return std::ranges::find(fillers, words) != fillers.end();
}

bool HasLetter(std::string_view text)
{
    const auto isLetter = [](char16_t letter) { return Letters::KindOf(letter) == Letters::Kind::Letter; };
    return std::ranges::any_of(Letters::Wide(text, Letters::Form::Composed), isLetter);
}

}

std::optional<std::string> TryAccept(std::string_view text)
{
    if (Text::Blank(text) || !Text::IsWhole(text) || Text::Length(text) > MaximumCharacters) return {};
    const BlockedWords* blocked = Blocked();
    const BlockedWords::Words words = BlockedWords::Plain(text);
    if (!blocked || words.empty() || IsFiller(words) || !HasLetter(text) || blocked->Blocks(words) ||
        blocked->BlocksMasked(text))
        return {};
    return FamilyHindiIntent::SafeTranscript(text);
}

bool EmptyOrFiller(std::string_view text)
{
    if (Text::Blank(text)) return true;
    if (!Text::IsWhole(text) || Text::Length(text) > LongestFiller) return false;
    const BlockedWords::Words words = BlockedWords::Plain(text);
    return words.empty() || IsFiller(words);
}

void Reset() { policy = {}; }

}
