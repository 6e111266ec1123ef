#pragma once

#include "engine/maths/vector.h"
#include "game/family/actions/family_action_library.h"
#include "game/family/actions/family_player_actions.h"
#include "game/family/tasks/family_task_queue.h"
#include "game/family/tasks/gesture_moves.h"

#include <array>
#include <optional>

namespace KelboGame::Family::Actions {

/// How each deed is done that one can ask of the family: a function gives a member's task. A source for each theme.
class FamilyActionTasks {
public:
    using Task = std::shared_ptr<FamilyTask>;
    using Where = std::function<Engine::Vec3(FamilyNpc&)>;    // asked again in every frame: people move
    using During = std::function<void(FamilyNpc&, float stepTime)>;
    static constexpr auto RH = FamilyArmIK::Right, LH = FamilyArmIK::Left;
    static constexpr float LongestTalk = 900;    // seconds that a step waits until the player has talked

    // Steps: family_action_steps.cpp. Each is added to the task, which comes back.
    static FamilyTask& Go(FamilyTask& t, const std::string& name, Where where, bool run, float stop, float timeout);
    static FamilyTask& GoToWork(FamilyTask& t, const std::string& name, Engine::Vec3 stand, float stop);
    static FamilyTask& GoToPlayer(FamilyTask& t, float distance, float timeout);
    static bool BringsHim(const FamilyTask* task);               // it leads to him; may be none
    static FamilyTask& StepIn(FamilyTask& t, float distance);    // at arm's length, to hand him something
    static float StepCloser(FamilyNpc& member, Engine::Vec3 to, float distance, float dt);
    static constexpr float ForArms = 1.1f;
    static FamilyTask& MakeRoom(FamilyTask& t, float metres = 0.7f);    // to whoever stands beside him
    static FamilyTask& Face(FamilyTask& t, Where point, float longest);
    static FamilyTask& Wait(FamilyTask& t, float seconds, During during = nullptr, Where face = nullptr);
    static FamilyTask& Clip(FamilyTask& t, const std::string& id, float seconds = 0, float speed = 1,
                            During during = nullptr, Where face = nullptr, float startAt = 0);
    static FamilyTask& Say(FamilyTask& t, const std::string& devanagari, const std::string& romanized);
    static void Remark(FamilyNpc& member, const std::string& devanagari, const std::string& romanized);
    static FamilyTask& LookAround(FamilyTask& t, float seconds);
    /// Arms and upper body follow a posture while the legs stand.
    static FamilyTask& Show(FamilyTask& t, const std::string& name, float seconds,
                            std::function<Posture(FamilyNpc&, float stepTime)> posture, Where face = nullptr);

    // What steps ask: family_action_places.cpp
    static bool FirstTick(FamilyTask& t);    // once in each step
    static FamilyArmIK& Arms(FamilyNpc& member) { return FamilyTaskQueue::Of(member).Arms(); }
    static float ClipLength(const std::string& id);
    static Engine::Object* Spawn(FamilyNpc& member, const std::string& thing, Engine::Vec3 at,
                                 Engine::Quat rotation = {});
    static Engine::Vec3 Player(FamilyNpc& member);
    static Engine::Vec3 PlayerHead(FamilyNpc& member);
    static Engine::Vec3 FreeSpot(FamilyNpc& member, Engine::Vec3 middle, Engine::Vec3 ahead, float distance);
    static Where WhileFree(Where choose);
    static Engine::Vec3 InFrontOfPlayer(FamilyNpc& member, float distance);
    static Engine::Vec3 LevelSpot(FamilyNpc& member, float distance);    // the same, but never on stairs
    static std::optional<Engine::Vec3> BesideHisChair();                 // while he sits at the table
    static Engine::Vec3 NearChair(FamilyNpc& member, Engine::Vec3 beside);
    static Engine::Vec3 NearPerson(FamilyNpc& from, FamilyNpc& who);
    static Engine::Vec3 OnMesh(FamilyNpc& member, Engine::Vec3 point, float radius);

    /// A place by the names that one gives it.
    struct Place {
        std::vector<std::string> words;
        Engine::Vec3 at;
        std::string hi, ro;
    };
    static const std::array<Place, 7> Places;
    static int PlaceIn(const std::string& norm);    // that a sentence names; -1: none

    // Deeds: family_action_places.cpp
    static Task GoPlace(FamilyNpc& member, int place);
    static Task StepAside(FamilyNpc& member);
    static Task Look(FamilyNpc& member);
    static constexpr float TalksFrom = 1.1f, ShowsFrom = 2;    // metres from him
    static Task Come(FamilyNpc& member, const std::string& arriveHi = "", const std::string& arriveRo = "",
                     float distance = TalksFrom);

    // family_gestures.cpp: how a member answers
    static Task Gesture(FamilyNpc& member, GestureKind kind, float seconds, bool alone = true);
    static Task Nod(FamilyNpc& member, bool yes);
    static Task ShakeHands(FamilyNpc& member);
    static Task PhoneCall(FamilyNpc& member, float seconds, const std::string& hi = "", const std::string& ro = "",
                          FamilyTask::Act after = nullptr);
    static Task CallOut(FamilyNpc& member, FamilyNpc* who, const std::string& hi, const std::string& ro,
                        FamilyTask::Act after = nullptr);
    static Task Guide(FamilyNpc& member, int place);

    // family_movement.cpp
    static Task HouseWalk(FamilyNpc& member, bool withPlayer);
    static Task RunAround(FamilyNpc& member);
    static Task Jump(FamilyNpc& member);
    static Task Spin(FamilyNpc& member);
    static Task Exercise(FamilyNpc& member);

    // family_dance.cpp
    static Task Dance(FamilyNpc& member, float seconds, float delay);
    // Things for the player: family_gifts.cpp, family_drinks.cpp, family_meals.cpp
    struct Item {
        std::vector<std::string> words;
        std::string FamilyActionLibrary::*thing;
        std::string hi, ro, label;
        Engine::Vec3 from;    // where it lies; nowhere: in a pocket
    };
    static const std::array<Item, 4> Items;
    static const Item* ItemFor(const std::string& norm);    // that a sentence names; may be none
    static Task GiveItem(FamilyNpc& member, const Item& item);
    static Task BringCup(FamilyNpc& member, FamilyPlayerActions::OfferKind kind);
    static Task ServeFood(FamilyNpc& member, int dish);    // -1: what one eats at this hour

    // family_chores.cpp
    static FamilyTask& Cook(FamilyTask& t, const std::string& name, float seconds, FamilyTask::Act ready = nullptr);
    static Task FeedPet(FamilyNpc& member);
    static Task Record(FamilyNpc& member);
    static Task MakeBed(FamilyNpc& member, Engine::Vec3 stand, Engine::Vec3 bed);
    static Task WakeMember(FamilyNpc& member, FamilyNpc& other, const std::string& hi, const std::string& ro);
    static Task Clean(FamilyNpc& member);
    static Task WaterPlants(FamilyNpc& member);
    static Task Device(FamilyNpc& member, Where stand, Engine::Vec3 fitting, std::function<void()> press);
};

}
