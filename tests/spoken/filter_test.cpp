#include "engine/data/asset.h"
#include "game/spoken/family_speech_filter.h"
#include "game/spoken/speech_policy.h"

#include <gtest/gtest.h>

using namespace Engine;
using namespace KelboGame::Family;

namespace {

constexpr const char* Policy = "FamilySpeech/BlockedPhrases";

}

TEST(SpeechFilter, FindsWordsInDisguise)
{
    SpeechPolicy policy;
    policy.words = {"apple", "banana"}, policy.phrases = {"green sour plum"};
    policy.fuzzyWords = {"banana"}, policy.compactWords = {"apple"}, policy.embeddedWords = {"pear"}, policy.safeWords = {"pearl"};
    const auto kept = Replace(Policy, policy);
    FamilySpeechFilter::Reset();
    for (const char* text : {"I like apple", "I like APPLE!", "I like аpple", "I like 4pple", "bananna", "banaan", "bandana",
                             "a p p l e", "ap ple", "ap*le", "a*p*ple", "spearhead", "zzzzzzz", "hmm", "um", "123", "", "  ",
                             "a green, sour plum", "\xff"})
        EXPECT_FALSE(FamilySpeechFilter::TryAccept(text)) << text;
    EXPECT_FALSE(FamilySpeechFilter::TryAccept(std::string(281, 'a') + " b"));
    for (const char* text : {"banner", "pearl", "green plum", "नमस्ते"}) EXPECT_EQ(FamilySpeechFilter::TryAccept(text), text);
    EXPECT_EQ(FamilySpeechFilter::TryAccept(" a <b> c "), "a ‹b› c");

    EXPECT_TRUE(FamilySpeechFilter::EmptyOrFiller("हूँ…"));
    EXPECT_FALSE(FamilySpeechFilter::EmptyOrFiller("हाँ"));
}

TEST(SpeechFilter, LetsNothingPassWithoutASoundList)
{
    SpeechPolicy policy;
    policy.words = policy.safeWords = {"apple"};
    {
        const auto kept = Replace(Policy, policy);
        FamilySpeechFilter::Reset();
        EXPECT_FALSE(FamilySpeechFilter::TryAccept("नमस्ते"));
    }
    FamilySpeechFilter::Reset();
}
