#pragma once

#include "engine/core/component.h"
#include "engine/data/asset.h"
#include "game/family/family_choice.h"

#include <unordered_map>

namespace Engine::Animation {
class Figure;
}
namespace Engine::Physics {
class Collider;
class Walker;
}
namespace KelboGame::Character {
class MirvanRoomRoutine;
class ThirdPersonMotor;
}

namespace KelboGame::Family {

class FamilyActivityPoint;
class FamilyLife;
struct FamilyActorSave;

/// One member of the family: lives its day at the points of the house, as needs, habits and the others allow.
class FamilyNpc final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<FamilyLife> life;
    Engine::Asset<FamilyProfile> profile;
    Engine::Ref<FamilyActivityPoint> home;              // its own place
    Engine::Ref<FamilyActivityPoint> nightRestPoint;    // its own bed
    Engine::Ref<Character::ThirdPersonMotor> motor;     // when left out, the one beside it
    Engine::Ref<Character::MirvanRoomRoutine> desk;     // only the brother has one
    FamilyNeeds needs;

    // The household calls these: at the start, on the member's turn, and for each save.
    void Initialize(const FamilyActorSave* saved);
    void Decide();
    FamilyActorSave Capture() const;

    // What it is doing.
    FamilyPhase Phase() const { return phase; }
    FamilyActivityPoint* Point() const { return point.Get(); }    // that it holds
    std::string Status() const;                                   // for the player
    const std::string& LastRecovery() const { return lastRecovery; }
    bool IsPrivate() const;    // in the bathroom or in bed
    bool HeadingToBed() const;
    float SeatWeight() const { return seatWeight; }    // 0 standing to 1 sitting or lying
    float Energy() const { return needs.energy; }
    int CompletedActivities() const { return completedActivities; }
    int PathFailures() const { return pathFailures; }
    int YieldCount() const { return yieldCount; }
    int LocalRecoveries() const { return localRecoveries; }

    // Where it is, for whoever needs room.
    float Clearance() const;                   // metres round it
    Engine::Vec3 OccupancyPosition() const;    // of its seat, when it sits
    double ProgressAge() const;                // seconds since it last got on
    Engine::Object* Head() const { return head.Get(); }
    bool VisibleFrom(Engine::Vec3 eye) const;

    // Requests; false when it can't.
    bool GoTo(FamilyActivityPoint* to);
    bool CanBreak() const;
    bool RequestBreak();
    bool RequestPrivacy();
    bool RequestSocialActivity(FamilyActivity activity);    // Walk or Garden
    FamilyActivityPoint* FindSocialActivity(FamilyActivity activity, bool fresh);
    bool Reachable(Engine::Vec3 goal);
    bool TryYield(const FamilyNpc& requester, Engine::Vec3 direction);    // steps out of the way
    bool TryYieldToPlayer(Engine::Vec3 direction);
    bool PassThrough(FamilyNpc& other);    // after it was in the way for long
    void Look(Engine::Object* at, float seconds);

    void Created() override;
    void Enabled() override;
    void Frame() override;
    void LateFrame() override;
    void Disabled() override;
    void PoseBody();    // called by its figure's pose pass

private:
    // the day: family_npc.cpp
    void UpdateRoutine();
    void TakePhase(FamilyPhase next);
    void BeActive(float dt);
    void Wait(const std::string& reason);
    void ReleasePoint();
    bool SleepDue() const;
    bool NightGaming() const;

    // choosing: family_npc_choice.cpp
    void Choose();
    bool CanUse(const FamilyActivityPoint& candidate) const;
    bool TryAtNight(FamilyActivityPoint* to);

    // walking: family_npc_walking.cpp
    bool Travel(Engine::Vec3 goal, float stop, float dt, bool run = false);    // true on arrival
    bool Replan(Engine::Vec3 goal);
    bool Blocked(Engine::Vec3 direction, float distance) const;
    bool TryLocalDetour(Engine::Vec3 forward);
    bool FreeStep(Engine::Vec3 direction, float distance, float reach, float height, Engine::Vec3& spot) const;
    void StandStill(float dt);
    void ForgetPath();
    void FailPath(const std::string& reason);
    void UpdatePassing();

    // stepping aside: family_npc_yielding.cpp
    bool YieldFor(Engine::Object& requester, Engine::Object* gaze, Engine::Vec3 direction);
    void Yield(float dt);
    void ResumeYield();

    // seats and beds: family_npc_seating.cpp
    bool UsesSeatContact() const;
    Engine::Vec3 SeatContactPosition() const;
    float SeatTransition() const;
    std::string_view RestState() const;
    void BeginInteraction();
    void Align(float dt);
    bool ApproachSeat(float dt);
    void Leave(FamilyActivityPoint* next);
    void GetUp(float dt);
    void Face(Engine::Quat rotation, float dt);
    Engine::Quat OpenFacing(Engine::Quat preferred, bool fixed) const;

    // body and gaze: family_npc_body.cpp
    void MeasureBody();
    void PoseSeated();
    void PoseGaze();

    Engine::Ref<Engine::Animation::Figure> animator;
    Engine::Ref<Engine::Physics::Walker> capsule;
    Engine::Ref<Engine::Object> head;

    FamilyPhase phase = FamilyPhase::Waiting;
    Engine::Ref<FamilyActivityPoint> point, pending;    // held; to go to after leaving
    std::string lastRecovery;
    bool initialized = false;
    float seatWeight = 0;
    float remaining = 0, phaseTime = 0;    // seconds
    double nextChoice = 0;
    int completedActivities = 0, pathFailures = 0, yieldCount = 0, localRecoveries = 0;
    int greetingIndex = 0, recordingIndex = 0;    // of the next line
    double recordingAfter = 0, invitationAfter = 0;

    // choosing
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

public:
    FIELDS(FamilyNpc, life, profile, home, nightRestPoint, motor, desk, needs, Phase, Status, LastRecovery, SeatWeight,
           CompletedActivities, PathFailures, YieldCount, LocalRecoveries)
};

}
