#pragma once

#include "engine/core/component.h"
#include "engine/data/asset.h"
#include "engine/maths/rotation.h"
#include "engine/render/skin.h"
#include "game/character/talker.h"
#include "game/family/members/family_choice.h"
#include "game/family/members/family_walk.h"
#include "game/family/members/firework_watch.h"
#include "game/family/members/gaze.h"
#include "game/family/members/occasion.h"
#include "game/family/speech/family_voice_bank.h"

#include <optional>
#include <unordered_map>

namespace Engine::Animation {
class Figure;
}
namespace Engine::Physics {
class Collider;
class Walker;
}
namespace KelboGame::Character {
class Filming;
class MirvanRoomRoutine;
class ThirdPersonMotor;
}

namespace KelboGame::Family {

class FamilyActivityPoint;
class FamilyLife;
struct FamilyActorSave;

/// One member of the family: lives its day at the points of the house, as needs, habits and the others allow.
class FamilyNpc final : public Engine::Component, public Character::Talker {
public:
    // set in the scene
    Engine::Ref<FamilyLife> life;
    Engine::Asset<FamilyProfile> profile;
    Engine::Ref<FamilyActivityPoint> home;              // its own place
    Engine::Ref<FamilyActivityPoint> nightRestPoint;    // its own bed
    Engine::Ref<Character::ThirdPersonMotor> motor;     // when left out, the one beside it
    Engine::Ref<Character::MirvanRoomRoutine> desk;     // only the brother has one
    FamilyNeeds needs;
    Engine::Asset<FamilyVoiceBank> voiceBank;        // when left out, what was made on this machine
    Engine::Asset<FamilyBrainAsset> brain;           // the same
    Engine::Ref<Engine::Render::Skin> spectacled;    // its body, when that has glasses to take off for the night

    // The household calls these: at the start, on the member's turn, and for each save.
    void Initialize(const FamilyActorSave* saved);
    void BeginNight();    // who should sleep by now lies in bed already
    void Decide();
    FamilyActorSave Capture() const;

    // What it is doing.
    bool Ready() const { return initialized && Live(); }
    FamilyPhase Phase() const { return phase; }
    FamilyActivityPoint* Point() const { return point.Get(); }          // that it holds
    std::string Status() const;                                         // for the player
    const std::string& LastRecovery() const { return lastRecovery; }    // why it last gave something up
    bool IsPrivate() const;                                             // in the bathroom or in bed
    bool SleepDue() const;
    bool HeadingToBed() const;
    bool Asleep() const;
    float SeatWeight() const { return seatWeight; }    // 0 standing to 1 sitting or lying
    float Energy() const { return needs.energy; }
    int CompletedActivities() const { return completedActivities; }
    int PathFailures() const { return pathFailures; }
    int YieldCount() const { return yieldCount; }
    int LocalRecoveries() const { return legs.detours; }

    // What takes it out of that: one occasion at a time.
    bool FreeFor(Occasion::Kind who) const { return !occasion || Occasion::MayTake(who, occasion->At()); }
    template<class T, class... Args> T* Begin(Args&&... args);    // none when it can't be spared
    template<class T> T* On() const { return dynamic_cast<T*>(occasion.get()); }
    bool IsAt(std::uint32_t kinds) const { return occasion && occasion->At() & kinds; }
    bool Led() const { return occasion && occasion->Leads(); }
    void EndOccasion();    // and what waits for its end

    // For whoever leads it, in each frame.
    FamilyWalk legs{*this};
    void Face(Engine::Quat rotation, float dt);
    void LiveOn(float dt);    // its day, whatever that is at
    // And now and then.
    void SetPhase(FamilyPhase next);
    void SetOut();                               // on foot
    void BeginInteraction();                     // at its place, from where it stands
    void Leave(FamilyActivityPoint* next);       // its place; who sits gets up first
    void Rest(float seconds);                    // before it chooses what to do
    void Wait(const std::string& reason);        // the same, and its place is free again
    void FailPath(const std::string& reason);    // the same, and it doesn't go there for some time
    void Explain(const std::string& reason) { lastRecovery = reason; }

    // Where it is, for whoever needs room.
    float Clearance() const;                   // metres round it
    Engine::Vec3 OccupancyPosition() const;    // of its seat, when it sits
    Engine::Object* Head() const { return head.Get(); }
    bool VisibleFrom(Engine::Vec3 eye) const;

    // Requests; false when it can't.
    bool GoTo(FamilyActivityPoint* to);
    bool CanBreak() const;
    bool RequestBreak();
    bool RequestPrivacy();
    bool RequestSocialActivity(FamilyActivity activity);    // Walk or Garden
    FamilyActivityPoint* FindSocialActivity(FamilyActivity activity, bool fresh);
    bool TryYield(const FamilyNpc& requester, Engine::Vec3 direction);    // steps out of the way
    bool TryYieldToPlayer(Engine::Vec3 direction);
    void Look(Engine::Object* at, float seconds);
    void LookAt(Engine::Vec3 point, float seconds);

    void ReturnHome();

    // With the player. Lines, questions and turns are the household's.
    bool NearbyPlayer() const;         // he can see and hear it
    bool ConversationReady() const;    // whoever is there
    bool Approachable() const;         // whatever it is at
    bool CanTalk() const;              // to him, now
    bool CanAddressPlayer() const;     // also in the middle of small talk
    bool Talking() const override { return phase == FamilyPhase::Talking; }
    bool Speaking() const override;
    bool Talk();    // a greeting
    void HoldPlayerConversation();
    void FinishPlayerConversation();
    void InvitationDeclined();                  // it doesn't invite again for some time
    bool ApproachWelcome(Engine::Vec3 goal);    // when he comes home
    bool Welcoming() const { return IsAt(Occasion::Welcoming); }
    void CancelWelcome();

    // Among members.
    bool CanChatWith(const FamilyNpc& other) const;
    bool CanContinueChatWith(const FamilyNpc& other) const;
    bool ChatWith(FamilyNpc& other, const std::string& text);
    bool ReplyTo(FamilyNpc& other, const std::string& text);
    void ListenTo(FamilyNpc& other, float seconds);
    void FinishSocialConversation(const FamilyNpc& other);

    // Walking along with the player.
    bool Following() const { return IsAt(Occasion::Walk | Occasion::Boarding); }
    bool AskedOnTheWay() const;    // it does something for him, and then walks on with him
    void DropWish();               // then it does so at once
    bool CanFollow() const;
    bool RequestFollow(bool speak);    // speak: it answers with a line
    void CancelFollow();

    // On a drive with him. The town leads it to its door and seats it.
    bool OnDrive() const;       // on foot
    void PrepareLongDrive();    // it follows him already, and now does so beyond the gate
    bool ResumeLongDrive();     // after a ride, or where it was left
    bool ApproachPassengerDoor(Engine::Vec3 door);
    bool Boarding() const { return IsAt(Occasion::Boarding); }
    bool BeginRide();
    void EndRide();
    bool Riding() const { return IsAt(Occasion::Riding); }
    bool WaitsOutside() const;                         // in town, where he left it
    void WaitForService(const Engine::Object* car);    // watches it; none: no more
    bool WaitingForService() const { return IsAt(Occasion::Service); }

    // At the fireworks.
    FireworkWatch firework{*this};
    bool WatchingFirework() const { return firework.On(); }
    bool Celebrating() const;    // invited, or on the way there
    bool AtCelebrationSpot() const;

    void Created() override;
    void Enabled() override;
    void Frame() override;
    void LateFrame() override { legs.ShowPassing(); }
    void Disabled() override;
    void PoseBody();    // in its figure's pose pass

private:
    friend FamilyWalk;

    // family_npc.cpp: the day
    bool IsNoticed() const;    // seen, heard or in company
    void UpdateRoutine(float dt);
    void TakePart(float dt);
    void MakeRoomFor(Occasion::Kind next);
    void GoOnWith(const std::shared_ptr<Occasion>& before);
    bool StepOut();
    void BeActive(float dt);
    void ReleasePoint();
    void ReleasePending();

    // family_npc_choice.cpp
    FamilyActivity Scheduled() const;
    bool Resting() const;
    bool NightGaming() const;
    FamilyActivityPoint* PlaceDue();
    void Choose();
    bool IsFree(const FamilyActivityPoint& place) const;
    bool MayTake(const FamilyActivityPoint& place) const;
    FamilyActivityPoint* FindNear(FamilyActivity activity);
    void Glance();
    void Invite();

    // family_npc_walking.cpp
    bool Stands() const;
    bool MayRoam() const;    // beyond the gate

    // family_npc_yielding.cpp
    bool InPlayersWay() const;
    void MakeWayForPlayer();
    bool YieldFor(const Engine::Object& requester, Engine::Object* gaze, Engine::Vec3 direction);
    std::optional<Engine::Vec3> PlaceAtWall(Engine::Vec3 requester, Engine::Vec3 right) const;
    void Yield(float dt);
    void ResumeYield();

    // family_npc_talking.cpp
    void Converse(float dt);
    void BeginConversation(FamilyNpc* partner, float seconds);
    void ResumeConversation();
    void Attend(FamilyNpc& other, float seconds, float company);
    void Enjoy(float company);
    bool SeesFace(const FamilyNpc& other) const;
    bool TalksWith(const FamilyNpc& other) const;

    // family_npc_filming.cpp
    void RecordingReaction();
    void ApproachCamera(const Character::Filming& camera);

    void GoHome();    // family_npc_riding.cpp

    // family_npc_seating.cpp
    bool UsesSeatContact() const;
    bool SlipsIn() const;
    void SlipIn();
    Engine::Vec3 SeatContactPosition() const;
    float SeatTransition() const;    // seconds
    const std::string& RestState() const;
    void BeBusy(FamilyActivityPoint* at);    // with what one does there; none: no more
    void Align(float dt);
    void StartSitting();
    bool ApproachSeat(float dt);
    void GetUp(float dt);
    Engine::Quat OpenFacing(Engine::Quat preferred) const;
    void ShowTransition(bool on);    // off screen too

    // family_npc_body.cpp
    void MeasureBody();
    void PoseSeated();
    void StepIn();
    void MeetThings();    // with hands that work on what lies at the point
    void FallAsleep();    // or wake up
    void PoseGaze();
    float GazeGoal(Engine::Vec3& target);

    Engine::Ref<Engine::Animation::Figure> animator;
    Engine::Ref<Engine::Render::Skin> skin;
    Engine::Ref<Engine::Physics::Walker> capsule;
    Engine::Ref<Engine::Object> head;
    Engine::Ref<Character::CharacterFaceControls> face;
    bool initialized = false;
    std::shared_ptr<Occasion> occasion;    // none: its day
    std::shared_ptr<Occasion> later;       // a walk or fireworks, while it fulfils a wish

    float unlived = 0;    // seconds since its last step
    FamilyPhase phase = FamilyPhase::Waiting;
    float phaseTime = 0;                                // seconds
    Engine::Ref<FamilyActivityPoint> point, pending;    // held; to go to after leaving
    float remaining = 0;                                // seconds of the activity
    double nextChoice = 0;
    std::string lastRecovery;
    int completedActivities = 0, pathFailures = 0, yieldCount = 0;
    int greetingIndex = 0, recordingIndex = 0;    // of the next line
    double recordingAfter = 0, invitationAfter = 0;

    FamilyWhereabouts lately;
    bool startupDeparture = false;
    std::string resumePointId, failedPointId;
    double failedUntil = 0, nextBedAttempt = 0, nextGlance = 0;
    std::unordered_map<std::string, double> blockedTasks;    // point: until when
    struct Found {
        Engine::Ref<FamilyActivityPoint> point;
        double searchAfter = 0;
    };
    Found cachedWalk, cachedGarden;

    Engine::Ref<const Engine::Object> yieldRequester;
    Engine::Vec3 yieldTarget;
    FamilyPhase yieldResumePhase = FamilyPhase::Waiting;
    bool yieldArrived = false;
    int yieldAttempts = 0;    // since it set out
    double nextYield = 0, yieldHoldUntil = 0, playerBlockedSince = -1;

    Engine::Quat activityFacing;
    Engine::Ref<FamilyActivityPoint> busyAt;
    bool asleep = false;
    float settled = 0;    // at work there; 0: a seat poses hands and feet, 1: the clip does
    float seatProgress = 0, leavingSeatWeight = 0, seatWeight = 0;
    bool seatTransitionStarted = false, seatContactReached = false, hasSeatTransitions = false;
    bool seatCapsuleSuppressed = false, transitionAnimation = false, previousAlways = false;
    float seatedThigh = 0.4f, seatedCalf = 0.4f, seatedHipDrop = 0;    // metres

    FamilyPhase talkResumePhase = FamilyPhase::Waiting;
    Engine::Ref<FamilyNpc> conversationPartner;    // none: the player
    double talkUntil = 0, nextVlogAttempt = 0;
    bool recordedSession = false;    // it has spoken in this recording

    bool broughtAlong = false;    // beyond the gate, by him: else it goes home on foot
    double nextHomeLook = 0;

    Engine::Ref<Engine::Object> lookSource;
    Engine::Vec3 lookTarget;
    double lookUntil = 0;
    Gaze gaze;

public:
    FIELDS(FamilyNpc, life, profile, home, nightRestPoint, motor, desk, spectacled, needs, Phase, Status, LastRecovery,
           SeatWeight, CompletedActivities, PathFailures, YieldCount, LocalRecoveries, Following, Boarding, Riding,
           Speaking, Celebrating, AtCelebrationSpot, WatchingFirework)
};

template<class T, class... Args> T* FamilyNpc::Begin(Args&&... args)
{
    if (!Ready() || !FreeFor(T::Is)) return nullptr;
    const auto next = std::make_shared<T>(*this, std::forward<Args>(args)...);
    MakeRoomFor(T::Is);
    occasion = next;
    return next.get();
}

}
