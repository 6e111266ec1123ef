#pragma once

#include <optional>
#include <string>
#include <string_view>

/// Decides whether a text may be shown and answered: what he says, what the family answers, what comes from a service.
/// Finds blocked words also when they are spelled, split, masked or misspelled. Without its list nothing passes.
namespace KelboGame::Family::FamilySpeechFilter {

constexpr std::size_t MaximumCharacters = 280;

/// What may be shown of it; none: it is refused.
std::optional<std::string> TryAccept(std::string_view text);

bool EmptyOrFiller(std::string_view text);    // "um", or nothing at all

void Reset();    // the list is read anew

}
