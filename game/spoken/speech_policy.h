#pragma once

#include "engine/fields.h"

#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

namespace KelboGame::Family {

/// The words that the filter knows. The asset "FamilySpeech/BlockedPhrases".
struct SpeechPolicy {
    std::vector<std::string> words, phrases;
    std::vector<std::string> fuzzyWords;       // blocked also with one wrong letter
    std::vector<std::string> soundWords;       // and whatever sounds like them
    std::vector<std::string> compactWords;     // and split over several words
    std::vector<std::string> embeddedWords;    // and inside other words
    std::vector<std::string> safeWords;        // never blocked for likeness

    FIELDS(SpeechPolicy, words, phrases, fuzzyWords, soundWords, compactWords, embeddedWords, safeWords)
};

/// A policy made ready for quick look-ups. Words are UTF-16, in the plain form.
class BlockedWords {
public:
    using Word = std::u16string;
    using Words = std::vector<Word>;

    explicit BlockedWords(const SpeechPolicy& policy);    // BadData when it is at odds with itself

    bool Blocks(const Words& words) const;
    bool BlocksMasked(std::string_view text) const;    // "ap*le"

    /// One form for all ways to write a word: other alphabets, digits for letters, accents. BadData for broken UTF-8.
    static Words Plain(std::string_view text);

private:
    using Set = std::unordered_set<Word>;
    template<class Key> using Lists = std::unordered_map<Key, Words>;

    bool BlocksWord(const Word& word) const;
    bool BlocksPhrase(const Words& words, std::size_t at) const;
    bool BlocksSplit(const Words& words, std::size_t at) const;
    bool Similar(const Word& word) const;
    bool Embedded(const Word& word) const;
    bool Masked(std::u16string_view part, std::size_t mask) const;

    Set blocked, safe, fuzzy, sounds, compact, compactPrefixes, spelled;
    Lists<Word> deletions;    // a fuzzy word without one letter: the words it may be
    std::unordered_set<std::size_t> fuzzyLengths;
    std::unordered_map<Word, std::vector<Words>> phrases;    // by their first word
    Lists<char16_t> embedded;                                // by their first letter
    Lists<std::size_t> byLength;
};

}
