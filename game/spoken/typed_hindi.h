#pragma once

#include "engine/fields.h"

#include <string>
#include <string_view>
#include <vector>

/// Hindi that somebody typed in Latin letters, back in its own: "mummy kaha hai" is "मम्मी कहां है".
namespace KelboGame::Family::TypedHindi {

/// All words that the family knows, the most usual first, each with its spelling: "क्या|kya". The asset "spoken/typed".
struct Dictionary {
    std::vector<std::string> words;
    std::vector<std::string> forms;      // of verbs, where no word is spelled so
    std::vector<std::string> english;    // all words of the English sentences that were taught

    FIELDS(Dictionary, words, forms, english)
};

std::string InDevanagari(std::string_view text);    // English sentences and unknown words stay
std::string WithHindiNames(std::string_view text);    // an English sentence: "कहां है पापा" is looked up as any other
bool IsEnglish(std::string_view text);

void Learn(const Dictionary& dictionary);    // in place of the asset
void Reset();                                // the asset is read anew

}
