#include "engine/maths/ground.h"
#include "engine/maths/random.h"
#include "engine/navigation/navigation.h"
#include "game/family/actions/family_house.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "game/family/tasks/exercise_moves.h"
#include "game/family/tasks/family_action_tasks.h"
#include "game/family/tasks/mime.h"

/// Walks through the house, runs, jumps and a workout.
namespace KelboGame::Family::Actions {

using namespace Engine;

namespace {

constexpr float Turns = 1.2f;                                        // seconds at most until it looks at the player
constexpr float Patience = 14, Beside = 4.5f;                        // seconds, metres: on a walk together
constexpr float RunsFar[] = {5.5f, 4, 2.5f};                         // metres: as far as there is room
constexpr float OffMesh = 0.8f, Level = 0.4f;                        // metres
constexpr float RunsAside[] = {0, 50, -50, 100, -100, 180};          // degrees off the way from the player
constexpr float Lands = 0.35f, LandsAtLast = 1.6f, Rests = 0.35f;    // seconds

constexpr float SquatFade = 0.45f, JackSeconds = 0.9f;

void JumpingJack(FamilyTask& t)
{
    const auto mime = std::make_shared<Mime>();
    const auto jump = [&t, mime](FamilyNpc& m, float dt) {
        auto& body = FamilyTaskQueue::Of(m);
        if (FamilyActionTasks::FirstTick(t)) body.TaskJump(dt);
        else m.legs.StandStill(dt);
        mime->Show(body.Arms(), Exercise::JumpingJack(t.StepTime()));
        return t.StepTime() > JackSeconds && body.TaskGrounded();
    };
    t.Then("jumping jack", jump, nullptr, nullptr, 3);
}

bool IsElder(const FamilyNpc& m) { return m.profile->actorId == "dadi" || m.profile->actorId == "dada"; }

}

FamilyActionTasks::Task FamilyActionTasks::HouseWalk(FamilyNpc&, bool withPlayer)
{
    const auto t =
        std::make_shared<FamilyTask>(withPlayer ? "walk together around the house" : "walk around the house");
    const auto waits = [t = t.get()](FamilyNpc& m, float dt) {
        m.legs.StandStill(dt);
        FamilyTaskQueue::Of(m).TaskFace(Player(m), dt);
        if (t->StepTime() > Patience) {
            t->Fail("he did not come");
            m.life->SayLine(&m, "तुम तो आए ही नहीं! चलो, मैं वापस जा रही हूँ।",
                            "Tum to aaye hi nahi! Chalo, main waapas ja rahi hoon.");
        }
        return GroundDistance(Player(m), m.object.Position()) < Beside;
    };
    for (std::size_t i = 0; i < FamilyHouse::Tour.size(); i++) {
        Go(
            *t, "tour " + std::to_string(i), [i](FamilyNpc&) { return FamilyHouse::Tour[i]; }, false, 0.5f, 60);
        if (withPlayer) t->Then("wait for him", waits, nullptr, nullptr, Patience + 2);
        else LookAround(*t, Dice.Between(1.2f, 2.4f));
    }
    return t;
}

FamilyActionTasks::Task FamilyActionTasks::RunAround(FamilyNpc&)
{
    struct Way {
        Vec3 start, far;
    };
    const auto way = std::make_shared<Way>();
    const auto t = std::make_shared<FamilyTask>("run");
    t->Do("plan", [way](FamilyNpc& m) {
        const Vec3 here = m.object.Position(), off = Flat(here - Player(m));
        const Vec3 away = Normal(Length(off) < 0.1f ? Flat(m.object.Rotation() * Forward) : off);
        *way = {here, here};
        const auto& map = Navigation::Map::Of(m.world);
        for (const float far : RunsFar)
            for (const float turn : RunsAside) {
                const auto spot = map.Nearest(here + Turn(turn, Up) * away * far, OffMesh, Navigation::Ways);
                if (!spot || HeightBetween(*spot, here) >= Level || !map.Clear(here, *spot, Navigation::Ways)) continue;
                way->far = *spot;
                return;
            }
    });
    Go(
        *t, "run out", [way](FamilyNpc&) { return way->far; }, true, 0.35f, 20);
    Go(
        *t, "run back", [way](FamilyNpc&) { return way->start; }, true, 0.35f, 20);
    Face(*t, Player, Turns);
    t->Do("say", [way](FamilyNpc& m) {
        if (way->far != way->start) Remark(m, "उफ़्फ़, साँस फूल गई!", "Uff, saans phool gayi!");
    });
    return t;
}

FamilyActionTasks::Task FamilyActionTasks::Jump(FamilyNpc&)
{
    const auto t = std::make_shared<FamilyTask>("jump");
    MakeRoom(*t, ForArms);
    Face(*t, Player, Turns);
    const auto left = std::make_shared<bool>();
    const auto jump = [t = t.get(), left](FamilyNpc& m, float dt) {
        auto& body = FamilyTaskQueue::Of(m);
        if (FirstTick(*t)) return body.TaskJump(dt), false;
        m.legs.StandStill(dt);
        if (!body.TaskGrounded()) *left = true;
        return (*left && body.TaskGrounded() && t->StepTime() > Lands) || t->StepTime() > LandsAtLast;
    };
    for (int i = 0; i < 2; i++) {
        t->Then("jump", jump, [left](FamilyNpc&) { *left = false; });
        Wait(*t, Rests);
    }
    return t;
}

FamilyActionTasks::Task FamilyActionTasks::Spin(FamilyNpc&)
{
    const auto t = std::make_shared<FamilyTask>("spin");
    MakeRoom(*t, ForArms);
    Face(*t, Player, Turns);
    const auto spins = [t = t.get(), faces = 0.f](FamilyNpc& m, float time) mutable {
        if (FirstTick(*t)) faces = Heading(m.object.Rotation() * Forward);
        m.object.SetRotation(Turn(faces + Exercise::SpinAt(time), Up));
        return Exercise::Spin();
    };
    Show(*t, "spin", Exercise::SpinSeconds + 0.2f, spins);
    return Clip(*t, "yes", 0, 1.2f), t;
}

FamilyActionTasks::Task FamilyActionTasks::Exercise(FamilyNpc& member)
{
    const bool elder = IsElder(member);
    const auto t = std::make_shared<FamilyTask>("exercise");
    MakeRoom(*t, ForArms);
    Face(*t, Player, Turns);
    Show(*t, "stretch", 3, [elder](FamilyNpc&, float time) { return Exercise::Stretch(time, elder); });
    const auto squat = [t = t.get()](FamilyNpc& m, float time) {
        auto& clips = FamilyTaskQueue::Of(m).Clips();
        if (FirstTick(*t)) clips.Play(FamilyActionLibrary::Find("crouch"), SquatFade);
        if (time > Exercise::SquatDown && clips.Playing()) clips.Stop(SquatFade);
        return Exercise::Squat();
    };
    for (int i = 0; i < (elder ? 2 : 3); i++) Show(*t, "squat", 2 * Exercise::SquatDown, squat);
    for (int i = 0; i < (elder ? 0 : 3); i++) JumpingJack(*t);
    Show(
        *t, "breathe", 1.8f, [](FamilyNpc&, float time) { return Exercise::CatchBreath(time); }, Player);
    return Say(*t, "बस, आज के लिए इतना काफी है!", "Bas, aaj ke liye itna kaafi hai!"), t;
}

}
