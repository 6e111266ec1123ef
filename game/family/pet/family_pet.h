#pragma once

#include "engine/animation/figure.h"
#include "engine/audio/sound.h"
#include "engine/navigation/agent.h"
#include "game/family/household/family_life.h"
#include "game/family/members/way_round_car.h"
#include "game/family/pet/pet_body.h"
#include "game/vehicles/brake_hold.h"
#include "game/vehicles/bystander.h"

#include <optional>

namespace KelboGame::Vehicles {
class VehicleCabin;
}

namespace KelboGame::Family {

class Outings;

enum class PetActivity { Rest, Wander, Play, Approach, Request, Sniff, Bark, Eat };
enum class PetTrick { Jump, HighFive, Flip };

/// The family's dog: rests, sniffs about, roams the house, comes for attention and greets who comes home.
class FamilyPet final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<FamilyLife> family;
    Engine::Ref<Engine::Animation::Figure> animator;
    Engine::Ref<Engine::Audio::Sound> voice;    // none: he is silent
    std::vector<Engine::Asset<Engine::Audio::Clip>> whines, barks;
    std::vector<Engine::Ref<Engine::Object>> homePoints;    // where he likes to go
    float walkSpeed = 0.62f, runSpeed = 1.65f;              // m/s
    float walkCycleSpeed = 0.4f, runCycleSpeed = 0.9f;      // m/s that his steps cover at rate 1
    float attentionCooldown = 55;                           // seconds between two visits, at least
    float simulationDistance = 45;                          // metres from the player; farther away he stands still

    bool Ready() const { return ready; }
    PetActivity Activity() const { return activity; }
    float Speed() const;
    Engine::Object* Head() const { return animator ? animator->Bone("Head") : nullptr; }

    // Requests; false when he can't or doesn't want to.
    bool RequestAttention();    // he comes to the player
    bool TryBark();             // to greet him
    bool PerformPetTrick(PetTrick trick);
    bool HideFrom(Engine::Vec3 bang);    // far away in the house

    // Somebody feeds him: he waits for whoever comes with it, and then eats with his side to him.
    void AwaitFood(FamilyNpc& member);    // for as long as he is told so
    void Eat(Engine::Object& bowl, Engine::Vec3 stand);
    Engine::Vec3 OnHisBack(float share) const;    // from the hips to the shoulders, however he sits or stands

    bool CanPerformPetTrick(PetTrick trick) const;
    bool BusyPerforming() const { return Clock().Now() < trickUntil; }

    // He comes along when the player drives: family_pet_outing.cpp and family_pet_riding.cpp
    bool CanRequestPetOuting() const;
    bool InviteForRide();
    bool FollowingPlayer() const { return outing && !outing->stays; }
    bool Stays() const { return !outing && !agent->OnMesh(); }    // in town, where he was told to
    bool WaitsForCar() const;                                     // beside one, while the player makes up his mind
    bool BeginPetBoarding(Vehicles::VehicleCabin& cabin);         // in the line after the player
    bool PetBoarding() const { return outing && outing->boarding; }
    bool Riding() const { return outing && outing->ride; }
    void ExitPetVehicle(bool follow);        // beside the player, who just did; else the outing is over
    void StandBeside(Engine::Vec3 place);    // at once
    void LetPass(const Engine::Place& car, Engine::Vec2 reach);    // so many metres to both sides, and ahead

    // The player talks with him: he says something, the player has up to three replies, and he answers.
    bool BeginConversation();    // true when one is open then
    bool ChoosePetReply(int reply);
    void ClosePetConversation();
    void HoldRideReplies();    // the player wants to answer
    bool ConversationOpen() const { return conversationOpen; }
    const std::string& ConversationLine() const { return line; }
    bool PlayerSpeaks() const { return pendingReply >= 0; }    // the line is his
    int ChosenPetReply() const { return pendingReply; }        // -1: none waits for an answer
    bool CanTalk() const;
    bool PetModalBlocked() const;    // something else has the screen or the player
    bool RepliesReady() const;
    std::string_view ReplyLabel(int reply) const;    // empty: it isn't offered
    int SuggestedPetReply() const;                   // that fits here and now; -1: none

    static constexpr int Order = 20;    // after the people
    static constexpr bool OnePerObject = true;
    using Needs = Engine::Types<Engine::Navigation::Agent>;
    void Created() override;
    void Enabled() override;
    void Started() override;
    void Frame() override;
    void LateFrame() override;
    void Disabled() override;

private:
    // family_pet.cpp: what he does
    void Freeze(bool paused, bool far);
    void TickActivity();
    bool TickApproach();
    void TickRoute();
    void ChooseActivity();
    bool Night() const;
    bool SeekAttention();
    void SetPause(PetActivity next, float seconds, bool clearVisitor = true);
    void Animate();
    void Face(const Engine::Object* person, float degreesPerSecond);
    void LookAbout();
    const Engine::Object* Speaker() const;

    // family_pet_meal.cpp
    bool MayEat() const;
    void TickMeal();

    // family_pet_ways.cpp: where he goes
    bool TryRoam();
    bool TryVisit(Engine::Object& target, FamilyNpc* member);
    bool VisitorAvailable() const;
    std::optional<Engine::Vec3> VisitDestination(const Engine::Object& target) const;
    std::optional<Engine::Vec3> Sample(Engine::Vec3 candidate) const;
    bool Navigate(Engine::Vec3 target, float speed);
    void AbandonRoute();
    bool TryDetour();
    bool StepAside();
    bool MakeWay();

    // family_pet_senses.cpp: what is around him
    bool ClearOfPeople(Engine::Vec3 point) const;
    bool PersonInPath() const;
    const Character::ThirdPersonMotor* WhoComesTowardsHim() const;
    bool SolidInPath() const;
    bool SolidInDirection(Engine::Vec3 direction, float distance) const;
    bool ClearSight(const Engine::Object& target, Engine::Vec3 aside = {}) const;
    bool SeenWhole(const Engine::Object& by) const;
    bool PlayerWithin(float distance) const;

    // family_pet_voice.cpp
    using Clips = std::vector<Engine::Asset<Engine::Audio::Clip>>;
    static Engine::Asset<Engine::Audio::Clip> Another(const Clips& clips, int& last);
    bool MayMakeSound() const;
    void TryWhine();
    void MakeSound(const Engine::Asset<Engine::Audio::Clip>& clip, float pitch, float volume, bool near = false);
    void PlayReplySound(bool soft);
    void TickReplySound();

    // family_pet_tricks.cpp
    void EndTrick();

    // family_pet_outing.cpp
    bool TickOuting();    // true while it takes all of him
    void FollowPlayer();
    bool MayWaitHere() const;
    bool LeftOnRoad() const;    // by the player, who has crossed it
    Engine::Vec3 PlaceBehindPlayer() const;
    bool StandsOnRoad() const;
    bool CarsDrive(Engine::Vec3 there) const;
    bool Hinders(Engine::Vec3 there) const;    // a car that has asked him to let it pass
    void WaitAlone();
    void StayHere();
    void MoveTo(Engine::Vec3 goal, float stop);
    float OutingSpeed(float left) const;
    bool PlanWay(Engine::Vec3 goal);
    bool Squeezes();
    void StepTowards(Engine::Vec3 goal, float speed);
    bool FindFloor();
    void CatchUp(Engine::Vec3 place);
    void GoHomeUnseen();
    void EndOuting(bool closeConversation);
    Vehicles::Bystander Self() const;
    void Tell(const std::string& text) const;    // on the player's phone

    // family_pet_riding.cpp
    Engine::Vec3 DoorOf(const Vehicles::VehicleCabin& cabin) const;
    void KeepBoarding();
    void SitDown();
    void KeepRiding();
    void RideRemark(const PetDialogue::Exchange* alert);
    void CarImpact(Engine::Vec3 point, float strength);
    void FollowSeat();
    bool CanSuggestPetPawHere() const;    // not while the car drives: the driver would look aside

    // family_pet_talk.cpp
    bool TickConversation();    // true while it takes all of him
    PetDialogue::Place PetPlace() const;
    bool PetPlayerInReach() const;
    void OpenPetTopic();
    void Present(const PetDialogue::Exchange& next);
    void CloseIn(double seconds);
    PetTrick OfferedTrick() const;
    void ShowPetLine(const std::string& says, bool soft);
    void AdvancePetReply();
    void GoOnTalking();
    void ClearPendingPetReply();
    bool Recorded(const std::string& label) const;

    Engine::Ref<Engine::Navigation::Agent> agent;
    Engine::Ref<PetBody> body;
    bool ready = false, suspended = false, audioPaused = false;

    PetActivity activity = PetActivity::Rest;
    bool settles = false;    // he rests long enough to sit or lie down, or for good
    double nextDecision = 0, activityUntil = 0, nextAttention = 0;
    Engine::Ref<Engine::Object> visitor;      // whom he comes to, asks or barks at
    Engine::Ref<FamilyNpc> visitingFamily;    // none: the player
    Engine::Ref<Engine::Object> bowl;         // that he eats from
    bool playerWasNearby = false;

    Engine::Navigation::Path path;
    Engine::Vec3 destination, resumeDestination;
    bool arrived = true, detouring = false, aside = false;    // the last: he waits at a wall
    double nextPath = 0, nextDetour = 0, detourUntil = 0;
    Engine::Vec3 lastProgress;
    double progressTime = 0;
    int routeIndex = -1;                      // the home point he goes to
    std::vector<double> routeBlockedUntil;    // for each home point
    std::array<int, 3> recentPoints{-1, -1, -1};
    std::size_t recentCursor = 0;

    double nextVoice = 0, nextBark = 0;
    int lastWhine = -1, lastBark = -1;
    Engine::Asset<Engine::Audio::Clip> pendingSound;    // of the conversation
    bool pendingSoundSoft = false;
    double nextSound = 0, soundDeadline = 0;    // the latter in real time

    double trickUntil = 0;    // 0: none has begun
    int nextTrick = 0, offeredTrick = 0;

    bool conversationOpen = false, awaitsReply = false;
    const PetDialogue::Exchange* exchange = nullptr;
    FamilyDialogueSeason season{};
    std::string line;
    int pendingReply = -1, suggestedReply = -1;
    bool engageRecorded = false, leaveRecorded = false;
    double repliesReadyAt = 0, answersAt = 0, closedUntil = 0;
    double nextTopicAt = 0, closesAt = 0;    // 0: not planned
    double besideHimAt = 0;                  // when the player was last near enough to answer

    struct Outing {    // with the player, from the invitation on
        struct Boarding {
            Boarding(Vehicles::VehicleCabin& cabin, Engine::Vec3 door, double until);

            Engine::Ref<Vehicles::VehicleCabin> cabin;
            Vehicles::BrakeHold brake;
            Engine::Vec3 door;
            double until = 0;
            double beside = 0;    // seconds that he has been at the car
        };
        struct Ride {
            Ride() {}    // or clang finds no emplace() for it in here
            Engine::Ref<Vehicles::VehicleCabin> cabin;
            bool drawnAlways = false;    // his figure, before
            double nextSample = 0, nextRemark = 0, nextWarning = 0, nextImpact = 0;
            float fastFor = 0, slowFor = 0;    // seconds
            bool warned = false;
        };
        struct Car {    // that wants to drive here
            Engine::Place from;
            Engine::Vec2 reach;    // metres to both sides, and ahead
            double until = 0;
        };
        Outing() {}    // as Ride's
        std::optional<Boarding> boarding;
        std::optional<Ride> ride;
        Car car;
        std::optional<Engine::Vec3> refuge;    // from cars
        Engine::Vec3 lastSafe;                 // where he got in
        double nextPlan = 0, nextBoarding = 0;
        std::optional<double> stays;    // was told to, on a road: until then he may look for a way off it
        bool direct = false;            // no floor plan leads there
        float pace = 0;                 // m/s, then
        WayRoundCar round;
        Engine::Vec3 was;                  // where he last got on
        double gotOn = 0, squeezes = 0;    // when that was; until when he minds no crowd
        double farSince = 0;               // from the player; 0: he is near, or comes nearer
        Engine::Vec3 passed;               // on the way to him
    };
    std::optional<Outing> outing;
    Engine::Ref<Outings> outings;    // none: nobody drives
    double nextHomeLook = 0;

    std::string_view currentAnimation;    // empty: the next one fades in anew
    Engine::Quat facing;                  // a frame ago

public:
    FIELDS(FamilyPet, family, animator, voice, whines, barks, homePoints, walkSpeed, runSpeed, walkCycleSpeed,
           runCycleSpeed, attentionCooldown, simulationDistance, Ready, Activity, Speed, CanTalk, ConversationOpen,
           ConversationLine, RepliesReady, BusyPerforming, FollowingPlayer, PetBoarding, Riding)
};

}
