#include "game/family/speech/family_conversation_variety.h"

#include "engine/maths/scalar.h"

namespace KelboGame::Family {

namespace {

constexpr float ApproachPause = 90, SameTopicPause = 600, FestivalPause = 180, OutdoorsPause = 90, OldestSaved = 1800;
constexpr int FestivalGap = 5, FirstFestival = 2, OutdoorsGap = 3;    // topics in between

}

int FamilyConversationVariety::Newest(FamilyTopicTheme theme) const
{
    int offset = 0;
    while (offset < count && Back(offset).theme != theme) offset++;
    return offset;
}

bool FamilyConversationVariety::FestivalIntroduced() const { return Newest(FamilyTopicTheme::Festival) < count; }

bool FamilyConversationVariety::CanApproach(std::string_view actor, float now) const
{
    for (int i = 0; i < count; i++)
        if (Back(i).Names(actor) && now - Back(i).time < ApproachPause) return false;
    return true;
}

bool FamilyConversationVariety::Allows(std::string_view actor, std::string_view topic, FamilyTopicTheme theme,
                                       float now) const
{
    const auto age = [&](int offset) { return std::max(now - Back(offset).time, 0.f); };
    for (int i = 0; i < count; i++) {
        if (Back(i).Names(actor) && Back(i).topic == topic && age(i) < SameTopicPause) return false;
        if (i < 2 && Back(i).theme == theme) return false;
    }
    const int newest = Newest(theme);
    const bool heard = newest < count;
    if (theme == FamilyTopicTheme::Festival)
        return heard ? newest >= FestivalGap && age(newest) >= FestivalPause : count >= FirstFestival;
    if (theme == FamilyTopicTheme::Outdoors) return !heard || (newest >= OutdoorsGap && age(newest) >= OutdoorsPause);
    return true;
}

int FamilyConversationVariety::Weight(FamilyTopicTheme theme) const { return std::min(Newest(theme), 5) + 3; }

int FamilyConversationVariety::TimesHeardThisSession(const std::string& actor, const std::string& topic) const
{
    const auto found = sessionPlays.find({actor, topic});
    return found == sessionPlays.end() ? 0 : found->second;
}

bool FamilyConversationVariety::HeardRecently(std::string_view actor, std::string_view topic) const
{
    for (int i = 0; i < count; i++)
        if (Back(i).topic == topic && Back(i).Names(actor)) return true;
    return false;
}

void FamilyConversationVariety::Remember(const std::string& actor, const std::string& topic, FamilyTopicTheme theme,
                                         float now, const std::string& partner)
{
    sessionPlays[{actor, topic}]++;
    if (!partner.empty() && partner != actor) sessionPlays[{partner, topic}]++;
    Write({actor, partner, topic, theme, now});
}

void FamilyConversationVariety::Write(Entry entry)
{
    entries[std::size_t(cursor)] = std::move(entry);
    cursor = (cursor + 1) % Capacity;
    count = std::min(count + 1, Capacity);
}

std::vector<FamilyTopicMemorySave> FamilyConversationVariety::Capture(float now) const
{
    std::vector<FamilyTopicMemorySave> saved;
    for (int i = count - 1; i >= 0; i--) {
        const Entry& e = Back(i);
        saved.push_back({e.actor, e.partner, e.topic, e.theme, Engine::Hold(now - e.time, 0, OldestSaved)});
    }
    return saved;
}

void FamilyConversationVariety::Restore(const std::vector<FamilyTopicMemorySave>& saved, float now)
{
    sessionPlays.clear();
    cursor = count = 0;
    for (std::size_t i = saved.size() - std::min<std::size_t>(saved.size(), Capacity); i < saved.size(); i++) {
        const FamilyTopicMemorySave& s = saved[i];
        if (s.actorId.empty() || s.topicId.empty() || !IsTheme(s.theme)) continue;
        if (s.ageSeconds >= 0 && s.ageSeconds <= OldestSaved)    // not for NaN
            Write({s.actorId, s.partnerId, s.topicId, s.theme, now - s.ageSeconds});
    }
}

}
