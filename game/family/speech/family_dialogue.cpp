#include "game/family/speech/family_dialogue.h"

#include "engine/data/text.h"
#include "game/family/household/family_festival_settings.h"

#include <algorithm>

namespace KelboGame::Family {

using Engine::Text::Blank;

namespace {

constexpr double FreshestMemory = 30, OldestMemory = 180;    // game minutes

bool TimeFits(FamilyConversationTime time, float hour)
{
    switch (time) {
    case FamilyConversationTime::Morning: return hour >= 5 && hour < 12;
    case FamilyConversationTime::Evening: return hour >= 17 && hour < 23;
    case FamilyConversationTime::Day: return hour >= 7 && hour < 17;
    default: return true;
    }
}

}

bool IsTheme(FamilyTopicTheme theme)
{
    return theme >= FamilyTopicTheme::General && theme <= FamilyTopicTheme::Vehicles;
}

bool FamilyReply::Closes() const
{
    return action == FamilyReplyAction::ReturnToRoutine || action == FamilyReplyAction::ResumeActivity;
}

bool FamilyQuestion::Valid() const
{
    return !Blank(id) && !Blank(prompt) && (replies.size() == 2 || replies.size() == 3) &&
           std::ranges::none_of(replies, [](const FamilyReply& r) { return Blank(r.answer) || Blank(r.response); });
}

bool FamilyQuestion::Matches(float hour, FamilyConversationPlace currentPlace, std::string_view memory,
                             double memoryAge) const
{
    return FamilyFestivalSettings::Allows(season) && TimeFits(time, hour) &&
           (place == FamilyConversationPlace::Any || place == currentPlace) &&
           (requiredMemory.empty() ||
            (requiredMemory == memory && memoryAge >= FreshestMemory && memoryAge <= OldestMemory));
}

bool FamilyQuestion::MatchesContext(const FamilyDialogueContext& context) const
{
    if (speakerPlace == FamilySpokenPlace::Any && speakerMotion == FamilySpokenMotion::Any && !matchSpeakerActivity)
        return true;
    return context.known && (speakerPlace == FamilySpokenPlace::Any || speakerPlace == context.place) &&
           (speakerMotion == FamilySpokenMotion::Any ||
            context.travelling == (speakerMotion == FamilySpokenMotion::Travelling)) &&
           (!matchSpeakerActivity || speakerActivity == context.activity);
}

bool FamilySmallTalk::Valid() const { return !Blank(id) && !Blank(question) && !Blank(answer); }

bool FamilySmallTalk::Matches(float hour) const
{
    return FamilyFestivalSettings::Allows(season) && TimeFits(time, hour);
}

int FamilyReplyHistory::Suggest(const std::vector<FamilyReply>& rows, int authoredCount, int availableMask,
                                int topicIndex) const
{
    if (rows.empty() || availableMask == 0) return -1;
    int count = authoredCount;
    if (count < 1 || (availableMask & ((1 << count) - 1)) == 0) count = int(rows.size());
    const int start = (std::max(topicIndex, 0) + int(timesHeard.size())) % count;
    int best = -1, bestHeard = 0;
    for (int i = 0; i < count; i++) {
        const int k = (start + i) % count;
        if ((availableMask >> k & 1) == 0) continue;
        const FamilyReply& reply = rows[std::size_t(k)];
        const auto found = timesHeard.find(reply.response);
        const int heard = found == timesHeard.end() ? 0 : found->second;
        if (heard == 0 && !reply.Closes()) return k;
        if (best < 0 || heard < bestHeard ||
            (heard == bestHeard && rows[std::size_t(best)].Closes() && !reply.Closes()))
            best = k, bestHeard = heard;
    }
    return best;
}

FamilySpokenPlace FamilySpokenSituation::PlaceFor(std::string_view pointId, std::string_view zone,
                                                  FamilyActivity activity, bool seated)
{
    using enum FamilySpokenPlace;
    if (zone.starts_with("terrace")) return Terrace;
    if (zone == "studio-kitchen" || pointId.find("kitchen") != pointId.npos) return Kitchen;
    if (pointId == "lounge-rest-2") return Television;
    if (seated && (zone == "living-sofa" || zone == "studio-lounge")) return Sofa;
    if (activity == FamilyActivity::Garden || zone == "courtyard") return Garden;
    if (zone == "upper-overlook" || pointId == "upper-overlook") return Balcony;
    if (zone == "basement-garage") return Garage;
    if (zone == "basement-office") return Office;
    if (zone == "bedroom-floor" || zone == "guest-room") return Room;
    if (zone == "studio" || zone == "upper-gallery") return Studio;
    return Hall;
}

}
