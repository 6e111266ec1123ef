#pragma once

#include "engine/maths/random.h"
#include "game/family/speech/family_conversation_variety.h"

#include <set>

namespace KelboGame::Family {

struct FamilyVoiceBank;

/// Chooses what a member asks the player: what was asked least in this run, then what was never asked, the season's before
/// the rest, and themes that were not heard for long.
struct FamilyQuestionChoice {
    const std::string& actorId;
    const FamilyVoiceBank* bank;    // questions with a recording come before all others
    const std::set<std::string>& asked;
    std::string_view lastTopic, remembered;
    double memoryAge;    // game minutes since that was remembered
    FamilyConversationPlace place;
    FamilyDialogueContext context;
    float hour;
    float now;    // game seconds
    const FamilyConversationVariety& variety;

    const FamilyQuestion* Choose(const std::vector<FamilyQuestion>& questions,
                                 Engine::Random& dice) const;    // or none

private:
    bool Eligible(const FamilyQuestion& question, bool recorded) const;
    int Priority(const FamilyQuestion& question) const;    // lower ones first
    int Weight(const FamilyQuestion& question) const;
};

/// A question with two replies gets a third from the pool: the first goodbye that isn't among them.
FamilyQuestion WithThreeReplies(const FamilyQuestion& question, const std::vector<FamilyQuestion>& pool);

/// What a member says when the talk has lasted long enough.
std::string FarewellLine(const std::vector<FamilyQuestion>& questions, const std::string& busyLine);

}
