#pragma once

#include "engine/core/component.h"
#include "engine/navigation/navigation.h"
#include "game/family/members/sidling.h"
#include "game/family/members/way_round_car.h"

#include <optional>

namespace KelboGame::Family {

class FamilyNpc;

/// How a member gets somewhere: along the floor plan, round people and things. Whoever leads it calls Travel in each frame.
class FamilyWalk {
public:
    explicit FamilyWalk(FamilyNpc& member) : npc(member) {}

    bool Travel(Engine::Vec3 goal, float stop, float dt, bool run = false);    // true on arrival
    void StandStill(float dt);
    void ForgetPath();
    void GotOn();                  // by other means
    double ProgressAge() const;    // seconds since it last got on
    bool Reachable(Engine::Vec3 goal, bool beyondHome = false);
    bool Blocked(Engine::Vec3 direction, float distance, Engine::Vec3* wall = nullptr) const;    // where that looks
    std::optional<Engine::Vec3> FreeStep(Engine::Vec3 direction, float distance, float reach, float height) const;
    float TurnInto(Engine::Vec3 direction, float dt);    // how far it faces that way, 0 to 1
    bool PassThrough(const FamilyNpc& other);            // once it was in the way for long
    bool PassThroughPlayer();                            // in a door, say, when he has asked for something behind it
    void PassBy(Engine::Physics::Walker& other);
    void UpdatePassing();
    void ShowPassing() const;                    // in LateFrame
    std::uint32_t Areas() const;                 // where it may go
    Engine::Vec3 PastCars(Engine::Vec3 goal);    // where to go next, past those that park before it
    int detours = 0;
    Engine::Vec3 progressPosition;

private:
    static constexpr double DetourLasts = 2.2;    // seconds

    std::optional<Engine::Vec3> OntoPlan();
    bool Fits(Engine::Vec3 there) const;
    bool Replan(Engine::Vec3 goal);
    Engine::Vec3 WayOn(Engine::Vec3 goal, bool& last);
    double HeldUp();
    bool TryLocalDetour(Engine::Vec3 forward);

    // family_walk_people.cpp: past whoever is in the way
    bool GetsPast();
    bool GoalTaken() const;
    Engine::Vec3 WalkRound(Engine::Vec3 way);
    float KeepDistance(Engine::Vec3 way) const;
    bool Passes(const Engine::Physics::Walker* other) const;

    FamilyNpc& npc;
    WayRoundCar roundCar;
    Engine::Navigation::Path path, probe;
    std::size_t corner = 0;
    bool planned = false;    // the path leads to pathGoal
    bool astray = false;     // something stands between it and the floor plan
    Engine::Vec3 pathGoal, detourTarget;
    double nextPath = 0, lastProgressTime = 0, detourUntil = 0, nextDetour = 0, roundUntil = 0;
    float roundSide = 1;    // on which it walks round people
    int failedPlans = 0;    // in a row
    float leastLeft = 0;    // metres of the way, so far
    double nearerAt = 0;
    std::vector<Sidling> passing;    // people who don't stop it
    struct Block {
        double since = -1, last = -10;
    };
    double BlockedFor(Block& block) const;    // seconds
    Block byFamily, byPlayer;
};

}
