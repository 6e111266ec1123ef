#pragma once

#include "engine/core/component.h"
#include "engine/maths/bounds.h"
#include "game/family/family_save.h"
#include "game/shell/preparing.h"

#include <future>
#include <set>

namespace KelboGame::Character {
class ThirdPersonMotor;
}
namespace KelboGame::Devices {
class DigitalLife;
}
namespace KelboGame::Town {
class CityCommerce;
}

namespace KelboGame::Family {

class FamilyActivityPoint;
class FamilyNpc;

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

/// The household: its clock, its people and places, who may go where, and its save.
class FamilyLife final : public Engine::Component, public Shell::Preparing {
public:
    // set in the scene
    std::vector<HouseArrivalSpot> arrivalSpots;
    Engine::Ref<Character::ThirdPersonMotor> player;
    Engine::Ref<Devices::DigitalLife> devices;     // may be none
    std::vector<Engine::Ref<FamilyNpc>> actors;    // in the order of their turns
    std::vector<Engine::Ref<FamilyActivityPoint>> points;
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
    bool PlayerInteractionBlocked() const;    // by a screen, a device or the town
    Engine::Object* PlayerHead() const { return playerHead.Get(); }
    FamilyNpc* Nearest(float distance) const;    // whom he sees

    // His arrival.
    int LaunchCount() const { return launches; }
    const std::string& StartingLocation() const { return lastStart; }
    bool HouseArrivalPending() const;
    void FinishHouseArrival(FamilyNpc* visitor);
    static int SelectArrival(const std::vector<HouseArrivalSpot>& spots, int launch, int nextBedroomLaunch,
                             const std::string& previous, int randomStart);    // -1: none

    // One member at a time walks along with him.
    FamilyNpc* Follower() const { return follower.Get(); }
    bool ClaimFollow(FamilyNpc& member);
    void ReleaseFollow(const FamilyNpc& member);
    bool MayApproachNaturally(const FamilyNpc* member) const;

    // Room for everybody.
    FamilyActivityPoint* FindPoint(const std::string& pointId) const;
    bool Inside(Engine::Vec3 position) const { return permittedArea.Contains(position); }
    bool SpaceFree(const FamilyNpc& member, Engine::Vec3 position, bool outsideHome = false) const;
    bool MayAdvance(FamilyNpc& member, Engine::Vec3 direction) const;
    bool CanReserve(const FamilyNpc& member, const FamilyActivityPoint& destination) const;
    bool HouseholdRouteAvailable(const FamilyNpc& member, const FamilyActivityPoint& destination) const;
    float SocialInterestAt(const FamilyNpc& member, const FamilyActivityPoint& place) const;
    int IndexOf(const FamilyNpc& member) const;    // in the roster; 0 for strangers

    // What was talked about.
    struct ConversationMemory {
        std::set<std::string> asked;    // ids of questions
        FamilyReplyHistory repliesHeard;
        std::string lastTopic, remembered, lastAnswer;
        double after = 0;           // until then the member doesn't come by itself
        double rememberedAt = 0;    // game minutes
        bool entered = false;       // they have talked in this run
    };
    ConversationMemory& Memory(const FamilyNpc& member);
    const ConversationMemory* FindMemory(const FamilyNpc& member) const;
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
    Engine::Ref<Town::CityCommerce> commerce;
    Engine::Ref<FamilyNpc> follower;
    bool ready = false;
    double nextDecision = 0;
    std::size_t decisionActor = 0;    // whose turn it is

    int launches = 0, nextBedroomLaunch = 0;
    std::string lastStart, lastVisitor;
    std::optional<HouseArrivalSpot> arrival;    // in progress
    Engine::Ref<FamilyNpc> welcomeActor;
    double welcomeDeadline = 0;
    bool arrivalStarted = false;

    std::map<std::string, ConversationMemory> conversationMemory;    // by member id
    PetDialogueMemory petDialogue;
    std::optional<FamilySave> loaded;
    std::future<std::string> saving;    // gives what went wrong
    std::string saveError;
    double nextSave = 0;

public:
    FIELDS(FamilyLife, arrivalSpots, player, devices, actors, points, realMinutesPerDay, gameMinutes, persist,
           saveDirectoryOverride, Hour, Day, Ready, LaunchCount, StartingLocation, SaveError)
};

}

// Looking for one by its type needs what its fields refer to.
#include "game/character/third_person_motor.h"
#include "game/devices/digital_life.h"
#include "game/family/family_activity_point.h"
#include "game/family/family_npc.h"
