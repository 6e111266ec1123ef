#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace KelboGame::Family {

/// What a sentence is roughly about, for members without a brain.
enum class FamilySpokenIntent : std::int32_t {
    Unknown,
    Greeting,
    Activity,
    Destination,
    Wellbeing,
    Food,
    Vlog,
    Goodbye
};

namespace FamilyHindiIntent {

constexpr std::size_t MaximumCharacters = 280;    // of a sentence that is read

FamilySpokenIntent Recognize(std::string_view text);
bool NamesAnotherMember(std::string_view text);    // than Dorwenna

/// The words in lower case, one space around each. Spellings stay, unlike in FamilyBrainModel's form.
std::string Normalize(std::string_view text);
bool Has(std::string_view normal, std::span<const std::string_view> terms);

/// What may be shown of a sentence: trimmed and cut, without signs that labels would take for orders.
std::string SafeTranscript(std::string_view text);

}

}
