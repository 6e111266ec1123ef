#pragma once

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/maths/bounds.h"
#include "game/base/preparing.h"
#include "game/family/household/family_save.h"
#include "game/family/pet/pet_dialogue.h"
#include "game/family/speech/family_voice_bank.h"

#include <future>
#include <set>

namespace KelboGame::Character {
class Filming;
class ThirdPersonMotor;
}

namespace KelboGame::Family {

class FamilyActivityPoint;
class FamilyDialogueVoice;
class FamilyNpc;
class FamilyPet;
class MarketCompany;

/// Where the player may find himself when the game starts.
struct HouseArrivalSpot {
    std::string id;
    Engine::Vec3 position;
    Engine::Vec3 visitorPosition;    // where the member who welcomes him walks to
    Engine::Vec3 visitorStart;       // from where, at a bedroom start
    float yaw = 0;                   // degrees
    bool bedroom = false;

    FIELDS(HouseArrivalSpot, id, position, visitorPosition, visitorStart, yaw, bedroom)
};

/// The household: its clock, its people and places, who may go where, what is said, and its save.
class FamilyLife final : public Engine::Component, public Preparing {
public:
    // set in the scene
    std::vector<HouseArrivalSpot> arrivalSpots;
    Engine::Ref<Character::ThirdPersonMotor> player;
    std::vector<Engine::Ref<FamilyNpc>> actors;    // in the order of their turns
    std::vector<Engine::Ref<FamilyActivityPoint>> points;
    Engine::Ref<FamilyDialogueVoice> voice;                  // none: lines are only read
    Engine::Asset<FamilyVoiceBank> playerVoiceBank;          // when left out, what was made on this machine
    Engine::Box permittedArea{{8, 3, 6}, {11, 7.5f, 20}};    // house and yard
    float realMinutesPerDay = 45;                            // at least 10
    double gameMinutes = 480;                                // since 00:00 of day 1
    bool persist = true;                                     // reads and writes the save
    std::string saveDirectoryOverride;                       // instead of the game's own folder

    // The clock.
    float Hour() const;    // 0 to 24
    int Day() const;       // from 1
    double ScheduleMinutes() const;
    float GameMinutesPerSecond() const;

    // The player.
    bool Ready() const override { return ready; }
    bool PlayerInteractionBlocked() const;    // by a screen, a device, the dog or the town
    Engine::Object* PlayerHead() const { return playerHead.Get(); }
    Engine::Vec3 PlayerEyes() const;
    Character::Filming* Camera() const { return camera.Get(); }    // of his phone
    FamilyNpc* Nearest(float distance) const;                      // whom he sees
    bool PlayerStandsAbout() const;    // he neither goes on nor is at something: one may speak to him

    // His arrival.
    int LaunchCount() const { return launches; }
    const std::string& StartingLocation() const { return lastStart; }
    bool HouseArrivalPending() const;
    bool WaitsForArrival(const FamilyNpc& member) const;    // behind the loading screen
    void FinishHouseArrival(FamilyNpc* visitor);
    static int SelectArrival(const std::vector<HouseArrivalSpot>& spots, int launch, int nextBedroomLaunch,
                             const std::string& previous, int randomStart);    // -1: none

    // One member at a time walks along with him.
    FamilyNpc* Follower() const { return follower.Get(); }
    bool ClaimFollow(FamilyNpc& member);
    void ReleaseFollow(const FamilyNpc& member);
    bool MayApproachNaturally(const FamilyNpc* member) const;
    bool Invite(FamilyNpc& member);                           // to a walk
    FamilyNpc* Inviting() const { return inviting.Get(); }    // who waits for an answer
    void DeclineInvitation();

    // Room for everybody.
    FamilyActivityPoint* FindPoint(const std::string& pointId) const;
    bool Inside(Engine::Vec3 position) const { return permittedArea.Contains(position); }
    bool SpaceFree(const FamilyNpc& member, Engine::Vec3 position, bool outsideHome = false) const;
    bool MayAdvance(FamilyNpc& member, Engine::Vec3 direction) const;
    bool CanReserve(const FamilyNpc& member, const FamilyActivityPoint& destination) const;
    bool HouseholdRouteAvailable(const FamilyNpc& member, const FamilyActivityPoint& destination) const;
    float SocialInterestAt(const FamilyNpc& member, const FamilyActivityPoint& place) const;
    int IndexOf(const FamilyNpc& member) const;    // in the roster; 0 for strangers

    // What is said: one line at a time, with its subtitle. Each is refused while another one shows.
    bool Speak(FamilyNpc& member, const std::string& line, float seconds = 4);    // seconds: without a recording
    bool SpeakPlayer(const std::string& line);
    bool PlayerHasRecorded(const std::string& line) const;
    bool SpeakSynth(FamilyNpc* member, const std::string& line, Engine::Asset<Engine::Audio::Clip> clip,
                    FamilySpeechTrack track);                                                        // owns the clip
    void SayLine(FamilyNpc* member, const std::string& devanagari, const std::string& romanized);    // when it is quiet
    bool IsSpeaking(const FamilyNpc& member) const { return !subtitle.empty() && speakerActor.Get() == &member; }
    bool IsPlayerSpeaking() const { return !subtitle.empty() && playerSpeaker; }
    void StopSpeaking(const FamilyNpc& member);
    void StopPlayerSpeaking();
    void ClearDialogue();
    const std::string& Speaker() const { return speaker; }      // as players read it
    const std::string& Subtitle() const { return subtitle; }    // empty: nobody speaks
    float DialogueDuration() const { return dialogueDuration; }
    Engine::Event<> DialogueChanged;

    // The player talks with a member: it asks, he answers, it responds, two or three times over.
    bool AutoConversations = true;                  // also begin when he lingers beside one
    static constexpr double AnswerPatience = 90;    // seconds that a question waits
    bool CanBeginPlayerConversation(const FamilyNpc* member) const;
    bool BeginPlayerConversation(FamilyNpc& member);
    bool BeginAutomaticPlayerConversation(FamilyNpc& member);
    void CancelConversation() { EndPlayerConversation(false); }
    bool ReplyAvailable(int reply) const;
    bool ChooseReply(int reply);
    int SuggestReply(int availableMask) const;    // -1: none
    FamilyNpc* ConversationActor() const { return talk ? talk->actor.Get() : nullptr; }
    bool IsConversing(const FamilyNpc& member) const { return ConversationActor() == &member; }
    const FamilyQuestion* Question() const { return ConversationActor() && !talk->open ? &talk->question : nullptr; }
    int ChosenReply() const { return talk ? talk->chosen : -1; }    // -1: none yet
    bool Answering() const { return talk && talk->answered && !talk->responding; }
    bool Responding() const { return talk && talk->responding; }    // to the answer; also during the farewell
    bool ClosingConversation() const { return talk && talk->closing; }
    std::string Farewell() const { return talk ? talk->farewell : ""; }
    FamilyConversationPlace ConversationPlaceAt(Engine::Vec3 position) const;
    Engine::Event<> ConversationChanged;

    // A talk in his own words has no question: VoiceConversation leads it.
    bool BeginOpenConversation(FamilyNpc& member);
    void EndOpenConversation(bool speaksOn);    // its line may outlast the talk

    // Two members exchange a line each while he can hear them.
    bool IsSmallTalking(const FamilyNpc& member) const;
    void EndSmallTalk();
    int CompletedSmallTalks() const { return completedSmallTalks; }

    // What was talked about.
    struct ConversationMemory {
        std::set<std::string> asked;    // ids of questions
        FamilyReplyHistory repliesHeard;
        std::string lastTopic, remembered, lastAnswer;
        double after = 0;           // until then the member doesn't come by itself
        double rememberedAt = 0;    // game minutes
        bool entered = false;       // they have talked or walked since he came
    };
    ConversationMemory& Memory(const FamilyNpc& member);
    const ConversationMemory* FindMemory(const FamilyNpc& member) const;
    PetDialogue PiboDialogue{std::uint64_t(Engine::Random(Engine::Dice).FromTo(0, INT32_MAX))};
    Engine::Ref<FamilyPet> ActivePetConversation;    // the dog he talks with
    FamilyConversationVariety naturalDialogue;
    StreetDialogueHistory StreetDialogue;

    // The save.
    std::string SavePath() const;
    bool Save();    // on the disk when it returns true
    const std::string& SaveError() const { return saveError; }

    static constexpr int Order = -30;
    void Started() override;
    void Frame() override;
    void Disabled() override;
    void Paused(bool inBackground) override;
    void Quitting() override;

private:
    void DecideNext();    // family_life.cpp

    // family_life_say.cpp
    Engine::Sequence SayWhenFree(Engine::Ref<FamilyNpc> member, std::string devanagari, std::string romanized);

    // family_life_speech.cpp
    bool MaySpeak(const FamilyNpc* member, const std::string& line) const;
    void Show(FamilyNpc* member, const std::string& line, float seconds);
    static float ReadingTime(const std::string& line, float longest);    // seconds
    void ExpireDialogue();

    // family_life_talk.cpp
    enum class Asking { Begun, Refused, NothingLeft };
    Asking StartConversationTurn(FamilyNpc& member);
    void TickConversation();
    bool ConversationHolds();
    bool AwaitsReply() const;
    void GoOnTalking();
    void SayFarewell();
    void RememberFinishedReply();
    void EndPlayerConversation(bool applyReply, bool speaksOn = false);
    void ApplyReply(FamilyNpc& member, FamilyReplyAction action);
    void ScanForCompany();
    FamilyNpc* NearestToTalkWith() const;

    // family_life_small_talk.cpp
    void TickSmallTalk();
    void SeekSmallTalk();
    bool TrySmallTalk(FamilyNpc& first, FamilyNpc& second);

    // family_life_arrival.cpp
    void PrepareHouseArrival();
    void BeginHouseArrival();
    void TickHouseArrival();
    FamilyNpc* ChooseWelcomer() const;

    // family_life_save.cpp
    const std::string& SaveFolder() const;
    void Load();
    const FamilyActorSave* FindSave(const std::string& actorId) const;
    FamilySave Snapshot() const;
    void SaveInBackground();                      // frames don't wait for the disk
    bool ReportSave(const std::string& error);    // true when there is none
    std::vector<FamilyConversationSave> CaptureConversations() const;
    void RestoreConversations(const std::vector<FamilyConversationSave>& saved);

    Engine::Ref<Engine::Object> playerHead;
    Engine::Ref<MarketCompany> market;
    Engine::Ref<Character::Filming> camera;
    Engine::Ref<FamilyNpc> follower, inviting;
    double inviteUntil = 0, nextInvitation = 0;
    bool ready = false;
    double nextDecision = 0;
    std::size_t decisionActor = 0;    // whose turn it is

    int launches = 0, nextBedroomLaunch = 0;
    std::string lastStart, lastVisitor;
    std::optional<HouseArrivalSpot> arrival;    // in progress
    Engine::Ref<FamilyNpc> welcomeActor;
    double welcomeDeadline = 0;
    bool arrivalStarted = false;

    std::string speaker, subtitle;
    float dialogueDuration = 0;    // seconds
    double subtitleUntil = 0;
    Engine::Ref<FamilyNpc> speakerActor;
    bool playerSpeaker = false;

    struct Talk {    // with the player
        Engine::Ref<FamilyNpc> actor;
        FamilyQuestion question;    // with a borrowed goodbye where it has only two replies
        int authoredReplies = 0, topic = -1;
        int chosen = -1;
        bool open = false;    // without a question
        bool answered = false, responding = false, closing = false, remembered = false;
        std::string farewell;
        int turns = 0, limit = 2;    // questions asked and answered; asked in all
        double deadline = 0, nextTurn = 0, hiddenSince = 0, nextLook = 0;
        FamilyDialogueContext context;    // as it was at the first question
    };
    std::optional<Talk> talk;
    Engine::Ref<FamilyNpc> approachActor;    // whom he lingers beside
    double approachSince = 0, nextConversationScan = 0, nextAutoConversation = 0;

    struct SmallTalk {
        Engine::Ref<FamilyNpc> first, second;
        std::string answer;
        bool answered = false;
        double goesOn = 0;
    };
    SmallTalk smallTalk;
    double nextChat = 0;
    std::size_t nextSocialActor = 0;
    int completedSmallTalks = 0;
    std::map<std::string, std::size_t> socialTopics;    // by member id: the one to try first
    std::map<std::string, double> socialCooldowns;

    std::map<std::string, ConversationMemory> conversationMemory;    // by member id
    std::optional<FamilySave> loaded;
    std::future<std::string> saving;    // gives what went wrong
    std::string saveError;
    double nextSave = 0;

public:
    FIELDS(FamilyLife, arrivalSpots, player, actors, points, voice, realMinutesPerDay, gameMinutes, persist,
           saveDirectoryOverride, AutoConversations, Hour, Day, Ready, LaunchCount, StartingLocation, SaveError,
           Speaker, Subtitle, DialogueDuration, ChosenReply, Responding, ClosingConversation, CompletedSmallTalks)
};

}
