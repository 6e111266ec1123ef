#pragma once

#include "engine/fields.h"
#include "game/spoken/family_activity.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

/// What the family can say, as its profiles hold it. Texts are romanized Hindi and the keys of their recordings.
namespace KelboGame::Family {

class FamilyNpc;

enum class FamilyDialogueSeason : std::int32_t { None, Radodo, Winter, Spring, Summer, Monsoon, Autumn };

enum class FamilyTopicTheme : std::int32_t {
    General,
    DailyLife,
    Work,
    Leisure,
    Food,
    Rest,
    Outdoors,
    Family,
    Vlog,
    Shopping,
    Festival,
    Hobbies,
    Vehicles
};
bool IsTheme(FamilyTopicTheme theme);

enum class FamilyReplyAction : std::int32_t {
    None,
    WalkTogether,
    ReturnToRoutine,
    TakeWalk,
    VisitGarden,
    ResumeActivity
};
enum class FamilyConversationTime : std::int32_t { Any, Morning, Evening, Day };    // the last: while the sun is up
enum class FamilyConversationPlace : std::int32_t { Any, Home, Market };
enum class FamilyRideEvent : std::int32_t {
    Boarded,
    Cruise,
    Fast,
    OffRoad,
    NearCollision,
    Crash,
    SevereCrash,
    Repair,
    BackOnRoad,
    Slowed,
    ReplySafe,
    ReplyScenic
};

/// What a vehicle must have for a remark to be true in it.
enum class FamilyRideVehicle : std::int32_t {
    Any,
    Car,       // doors, belts, a steering wheel
    Closed,    // windows and a roof
    Open,      // wind in one's hair
    Petrol     // and an engine that one hears
};

/// Switches of the released game.
struct FamilyReleaseFeatures {
    static inline bool VoiceInputEnabled = false;    // developers set it with --spoken
    static inline bool VoiceInputBuilt = true;       // and this one with --deaf: the game has no ear, and says so
    static inline bool ReplyHintsEnabled = false;    // and this with --hints
};

/// Where a member is and what it does while a question is looked for.
struct FamilyDialogueContext {
    FamilySpokenPlace place = FamilySpokenPlace::Any;
    FamilyActivity activity = FamilyActivity::Desk;
    bool known = false;    // otherwise the rest says nothing
    bool travelling = false;

    static FamilyDialogueContext Capture(const FamilyNpc* actor);
    bool operator==(const FamilyDialogueContext&) const = default;
};

/// The same for the spoken conversation.
struct FamilySpokenSituation {
    FamilySpokenPlace place = FamilySpokenPlace::Any;
    bool travelling = false;
    bool recording = false;    // the player films

    static FamilySpokenSituation Capture(const FamilyNpc& actor, bool recording);
    static FamilySpokenPlace PlaceFor(std::string_view pointId, std::string_view zone, FamilyActivity activity,
                                      bool seated);
};

struct FamilyReply {
    std::string answer, response;    // the player's line, then the member's
    FamilyReplyAction action = FamilyReplyAction::None;
    std::string remember;    // a key that later questions may ask for

    bool Closes() const;    // the talk is over after it
    FIELDS(FamilyReply, answer, response, action, remember)
};

struct FamilyQuestion {
    std::string id, prompt;
    std::vector<FamilyReply> replies;    // two or three
    FamilyConversationTime time = FamilyConversationTime::Any;
    FamilyConversationPlace place = FamilyConversationPlace::Any;
    std::string requiredMemory;
    FamilyDialogueSeason season = FamilyDialogueSeason::None;
    FamilyTopicTheme theme = FamilyTopicTheme::General;
    bool introduceWhenFresh = false;
    FamilySpokenPlace speakerPlace = FamilySpokenPlace::Any;
    FamilySpokenMotion speakerMotion = FamilySpokenMotion::Any;
    bool matchSpeakerActivity = false;
    FamilyActivity speakerActivity = FamilyActivity::Desk;

    bool Valid() const;
    bool Matches(float hour, FamilyConversationPlace currentPlace, std::string_view memory, double memoryAge) const;
    bool MatchesContext(const FamilyDialogueContext& context) const;

    FIELDS(FamilyQuestion, id, prompt, replies, time, place, requiredMemory, season, theme, introduceWhenFresh,
           speakerPlace, speakerMotion, matchSpeakerActivity, speakerActivity)
};

/// Two members exchange it: one asks, the other answers.
struct FamilySmallTalk {
    std::string id, question, answer;
    FamilyConversationTime time = FamilyConversationTime::Any;
    FamilyDialogueSeason season = FamilyDialogueSeason::None;
    FamilyTopicTheme theme = FamilyTopicTheme::General;

    bool Valid() const;
    bool Matches(float hour) const;
    FIELDS(FamilySmallTalk, id, question, answer, time, season, theme)
};

/// A situation may have several, each for another vehicle.
struct FamilyRideLine {
    FamilyRideEvent situation = FamilyRideEvent::Boarded;
    std::vector<std::string> variants;
    FamilyRideVehicle vehicle = FamilyRideVehicle::Any;

    FIELDS(FamilyRideLine, situation, variants, vehicle)
};

/// Which answers of a member were heard in this run.
struct FamilyReplyHistory {
    std::map<std::string, int, std::less<>> timesHeard;    // by response

    void Record(const std::string& response) { timesHeard[response]++; }
    /// The reply to highlight, or -1. Bit i of the mask says that reply i can be chosen; rows beyond authoredCount
    /// are borrowed and come last.
    int Suggest(const std::vector<FamilyReply>& rows, int authoredCount, int availableMask, int topicIndex) const;
};

}
