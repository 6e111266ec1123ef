#pragma once

#include "game/family/speech/family_dialogue.h"

#include <array>

namespace KelboGame::Family {

/// One remembered topic in the family's save.
struct FamilyTopicMemorySave {
    std::string actorId, partnerId, topicId;
    FamilyTopicTheme theme = FamilyTopicTheme::General;
    float ageSeconds = 0;

    FIELDS(FamilyTopicMemorySave, actorId, partnerId, topicId, theme, ageSeconds)
    bool operator==(const FamilyTopicMemorySave&) const = default;
};

/// What the household has talked about lately, so that nobody repeats himself. Times are seconds of game time.
class FamilyConversationVariety {
public:
    static constexpr int Capacity = 32;

    int Count() const { return count; }
    bool FestivalIntroduced() const;
    bool FestivalIntroductionDue() const { return count > 1 && !FestivalIntroduced(); }

    bool CanApproach(std::string_view actor, float now) const;
    bool Allows(std::string_view actor, std::string_view topic, FamilyTopicTheme theme, float now) const;
    int Weight(FamilyTopicTheme theme) const;    // 3, for what was just raised, to 8
    int TimesHeardThisSession(const std::string& actor, const std::string& topic) const;
    bool HeardRecently(std::string_view actor, std::string_view topic) const;

    void Remember(const std::string& actor, const std::string& topic, FamilyTopicTheme theme, float now,
                  const std::string& partner = "");

    std::vector<FamilyTopicMemorySave> Capture(float now) const;    // the oldest first
    void Restore(const std::vector<FamilyTopicMemorySave>& saved, float now);

private:
    struct Entry {
        std::string actor, partner, topic;
        FamilyTopicTheme theme = FamilyTopicTheme::General;
        float time = 0;

        bool Names(std::string_view who) const { return actor == who || partner == who; }
    };

    const Entry& Back(int offset) const
    {
        return entries[std::size_t((cursor - offset + 2 * Capacity - 1) % Capacity)];
    }
    int Newest(FamilyTopicTheme theme) const;    // its offset, or the count
    void Write(Entry entry);

    std::array<Entry, Capacity> entries;
    std::map<std::pair<std::string, std::string>, int> sessionPlays;    // by member and topic
    int cursor = 0, count = 0;
};

}
