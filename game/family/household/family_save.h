#pragma once

#include "game/family/members/family_needs.h"
#include "game/family/pet/pet_dialogue_memory.h"
#include "game/family/speech/family_conversation_variety.h"
#include "game/family/speech/street_dialogue_history.h"

#include <optional>

/// The file that keeps the household from one launch to the next.
namespace KelboGame::Family {

struct FamilyActorSave {
    std::string actorId;
    std::string pointId, resumePointId;
    FamilyNeeds needs;
    float remaining = 0, recordingCooldown = 0, invitationCooldown = 0;    // seconds
    int greetingIndex = 0, recordingIndex = 0;
    int completed = 0;
    std::vector<std::string> recentPointIds;    // the newest first

    FIELDS(FamilyActorSave, actorId, pointId, resumePointId, needs, remaining, recordingCooldown, invitationCooldown,
           greetingIndex, recordingIndex, completed, recentPointIds)
    bool operator==(const FamilyActorSave&) const = default;
};

struct FamilyConversationSave {
    std::string actorId;
    std::string lastTopic, remembered, lastAnswer;
    std::vector<std::string> asked;
    double rememberedAt = 0;    // game minutes
    float remainingAutoCooldown = 0;

    FIELDS(FamilyConversationSave, actorId, lastTopic, remembered, lastAnswer, asked, rememberedAt,
           remainingAutoCooldown)
    bool operator==(const FamilyConversationSave&) const = default;
};

struct FamilySave {
    static constexpr std::size_t LongestFile = 256'000, MostActors = 32, MostAsked = 128, MostRecent = 3;

    int version = 1;
    int launches = 0, nextBedroomLaunch = 0;
    std::string lastStart, lastVisitor;
    double minutes = 0;
    std::vector<FamilyActorSave> actors;
    std::vector<FamilyConversationSave> conversations;
    std::vector<FamilyTopicMemorySave> dialogueHistory;
    std::vector<StreetLineMemory> streetDialogue;
    PetDialogueMemory petDialogue;

    bool Valid() const;    // version, clock and number of members

    FIELDS(FamilySave, version, launches, nextBedroomLaunch, lastStart, lastVisitor, minutes, actors, conversations,
           dialogueHistory, streetDialogue, petDialogue)
    bool operator==(const FamilySave&) const = default;
};

/// None when the file is absent, too long, broken, or holds what no household can have; the last three are logged.
std::optional<FamilySave> ReadSave(const std::string& path);

/// Throws when ReadSave would refuse the file, so that two bad saves can't take the good file and its backup. What
/// can be spared goes first: lists beyond their limits, then the oldest lines of the street and the dog.
void WriteSave(const std::string& path, FamilySave save);

}
