#include "engine/maths/ground.h"
#include "engine/maths/random.h"
#include "game/character/character_face_controls.h"
#include "game/family/actions/family_player_actions.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "game/family/tasks/chore_hands.h"
#include "game/family/tasks/family_action_tasks.h"
#include "game/family/tasks/mime.h"
#include "game/family/tasks/offering.h"

/// What a member answers with its body: gestures, a handshake, calls across the house.
namespace KelboGame::Family::Actions {

using namespace Engine;

namespace {

constexpr float Turns = 1.2f;    // seconds at most until it looks at somebody
constexpr float ShakesFrom = 0.8f, ArrivesAt = 0.06f, WalksAfter = 1.8f;    // metres
constexpr float LongestQueue = 60;                                          // seconds
constexpr float Shakes = 2.6f, Points = 2.6f, Shouts = 2.4f;                // seconds
constexpr float Still = 0.1f;                                               // m/s
constexpr float Hesitates = 0.7f;                                           // seconds
constexpr float Looks = 0.3f;                                               // seconds
constexpr float PointsUp = 0.15f, Lowest = -0.5f, Highest = 0.7f;           // of the way, for each metre of height
constexpr Vec3 PhoneGrip{0, -0.03f, -0.018f};
constexpr float PhoneLeans = 35;    // degrees: its foot is before the mouth

/// Between the two, or before him while he sits at the table.
Vec3 HandsMeet(FamilyNpc& m, float time)
{
    const auto* player = FamilyPlayerActions::Get(m.life.Get());
    const Vec3 here = m.object.Position();
    return player && player->Seated() ? player->BeforeHim(here) + Up * HandshakeRise(time)
                                      : HandshakeMiddle(here, FamilyActionTasks::Player(m), time);
}

}

FamilyActionTasks::Task FamilyActionTasks::Gesture(FamilyNpc&, GestureKind kind, float seconds, bool alone)
{
    const Gesturing gesture{kind, seconds, Dice.Between(0, 1) < 0.5f};
    const auto t = std::make_shared<FamilyTask>(std::string(Gesturing::Name(kind)));
    if (!alone) Wait(*t, Dice.Between(0, Hesitates), nullptr, Player);    // or ten people would wave as one
    MakeRoom(*t);
    Face(*t, Player, Turns);
    const auto posture = [gesture](FamilyNpc& m, float time) { return gesture.At(time, PlayerHead(m)); };
    return Show(*t, "gesture", seconds, posture, Player), t;
}

FamilyActionTasks::Task FamilyActionTasks::Nod(FamilyNpc&, bool yes)
{
    const auto t = std::make_shared<FamilyTask>(yes ? "nod" : "shake head");
    MakeRoom(*t);
    Face(*t, Player, Turns);
    const auto smile = [](FamilyNpc& m, float) {
        if (auto* face = m.object.Get<Character::CharacterFaceControls>()) face->Beam(0.8f);
    };
    return yes ? Clip(*t, "yes", 0, 1, smile) : Clip(*t, "no", 2.4f), t;
}

FamilyActionTasks::Task FamilyActionTasks::ShakeHands(FamilyNpc&)
{
    const auto t = std::make_shared<FamilyTask>("shake hands");
    GoToPlayer(*t, ShakesFrom, 80);
    const auto stepIn = [](FamilyNpc& m, float dt) {    // one after the other: he has one right hand
        auto& body = FamilyTaskQueue::Of(m);
        const auto* actions = FamilyPlayerActions::Get(m.life.Get());
        const bool sits = actions && actions->Seated();    // then it stands beside his chair
        if (!sits && GroundDistance(m.object.Position(), Player(m)) > WalksAfter) {    // he has gone on
            bool ignored = false;
            body.TaskGo(InFrontOfPlayer(m, ShakesFrom), dt, ignored, 0.2f);
            return false;
        }
        if (actions && actions->Busy()) return m.legs.StandStill(dt), false;
        if (sits) return m.legs.StandStill(dt), true;
        return StepCloser(m, Player(m), ShakesFrom, dt) <= ArrivesAt && body.TaskSpeed() < Still;
    };
    t->Then("step in", stepIn, nullptr, nullptr, LongestQueue);
    const auto between = [](FamilyNpc& m) { return HandsMeet(m, 0); };
    Face(*t, between, Turns);
    const auto shake = [t = t.get()](FamilyNpc& m, float time) {
        if (FirstTick(*t))
            if (auto* actions = FamilyPlayerActions::Get(m.life.Get())) {
                const auto middle = [who = Ref(m), began = m.Clock().Now(), last = Vec3{}]() mutable {
                    if (who) last = HandsMeet(*who, float(who->Clock().Now() - began));
                    return last;
                };
                actions->ShakeHand(middle, Shakes);
            }
        m.LookAt(PlayerHead(m), Looks);
        Posture posture = ShakingHands(HandsMeet(m, time));
        posture.bow = Offering::Bows(m);
        return posture;
    };
    Show(*t, "handshake", Shakes, shake, between);
    return Clip(*t, "yes", 0, 1.2f), t;
}

FamilyActionTasks::Task FamilyActionTasks::PhoneCall(FamilyNpc&, float seconds, const std::string& hi,
                                                     const std::string& ro, FamilyTask::Act after)
{
    const auto t = std::make_shared<FamilyTask>("phone call");
    MakeRoom(*t);
    t->Do("take phone", [](FamilyNpc& m) {
        FamilyArmIK& arms = Arms(m);
        const auto* library = FamilyActionLibrary::Get();
        if (Object* phone = library ? Spawn(m, library->phone, arms.GripPoint(RH)) : nullptr)
            arms.Hold(RH, phone, PhoneGrip, [&arms] {    // the screen at his ear
                return Engine::Look(-arms.RightDir(), Turn(-PhoneLeans, arms.RightDir()) * Up);
            });
    });
    if (!hi.empty()) Say(*t, hi, ro);
    const auto mime = std::make_shared<Mime>();
    Clip(*t, "phone", seconds, 1, [mime](FamilyNpc& m, float) { mime->Show(Arms(m), Chores::Telephones()); });
    t->Do("put phone away", [after = std::move(after)](FamilyNpc& m) {
        if (Object* phone = Arms(m).Drop(RH)) Destroy(*phone);
        Arms(m).ReleaseAll(0.4f);
        if (after) after(m);
    });
    return t;
}

FamilyActionTasks::Task FamilyActionTasks::CallOut(FamilyNpc&, FamilyNpc* who, const std::string& hi,
                                                   const std::string& ro, FamilyTask::Act after)
{
    const auto t = std::make_shared<FamilyTask>("call out");
    MakeRoom(*t);
    Face(
        *t, [who = Ref(who)](FamilyNpc& m) { return who ? who->object.Position() : Player(m); }, Turns);
    Say(*t, hi, ro);
    Clip(*t, "call_out", Shouts);
    t->Do("called", [after = std::move(after)](FamilyNpc& m) {
        if (after) after(m);
    });
    return t;
}

FamilyActionTasks::Task FamilyActionTasks::Guide(FamilyNpc&, int place)
{
    const auto way = [to = Places[std::size_t(place)].at](FamilyNpc& m) {
        const Vec3 left = to - m.object.Position();
        return Normal(Normal(Flat(left)) + Up * Hold(PointsUp * left.y, Lowest, Highest));
    };
    const auto t = std::make_shared<FamilyTask>("show the way");
    MakeRoom(*t);
    Face(
        *t, [way](FamilyNpc& m) { return m.object.Position() + way(m); }, Turns);
    const auto point = [way](FamilyNpc& m, float) {
        m.LookAt(m.object.Position() + way(m) * 4 + Up * 1.4f, Looks);
        return PointingAlong(Inverse(Arms(m).Upright()) * way(m));
    };
    Show(*t, "point", Points, point);
    return Face(*t, Player, Turns), t;
}

}
