#pragma once

#include <string>
#include <string_view>
#include <vector>

/// Spells Devanagari as people type it on phones: "क्या हाल है" is "kya haal hai".
namespace KelboGame::Family::FamilyRoman {

/// Words with a spelling of their own, "मम्मी|mummy". The first list holds; later ones change nothing.
void Load(const std::vector<std::string>& pairs);
void Reset();    // without any, until the next list

std::string Romanize(std::string_view text);

}
