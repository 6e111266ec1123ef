#include "game/family/actions/family_clip_layer.h"
#include "game/family/tasks/chore_hands.h"
#include "game/family/tasks/dance_moves.h"
#include "game/family/tasks/exercise_moves.h"
#include "game/family/tasks/gesture_moves.h"
#include "tools/figure_view/acts.h"

using namespace Engine;
using namespace KelboGame::Family;
using namespace KelboGame::Family::Actions;

/// What the family does when it is asked. The player stands before it, and so does what it works at.
namespace {

constexpr Vec3 Player{0, 0, 1.2f}, PlayersHead{0, 1.545f, 1.2f};
constexpr float FromHisLeft = 15, FromTheSide = 65;    // degrees

Actor::Act Makes(GestureKind kind)
{
    const Gesturing gesture{kind, Gesturing::Usual(kind), true};
    return {"gesture " + std::string(Gesturing::Name(kind)),
            nullptr,
            gesture.seconds + 0.4f,
            FromHisLeft,
            2,
            {},
            false,
            nullptr,
            nullptr,
            [gesture](Actor&, float t) { return t < gesture.seconds ? gesture.At(t, PlayersHead) : Posture{}; }};
}

/// The same move twice, then the arms sink.
Actor::Act Dances(DanceMove move)
{
    const DanceRoutine dance{3.8f, 118, {move, move, move}};
    return {std::string("dances ") + NameOf(move),
            nullptr,
            dance.seconds,
            FromHisLeft,
            2.2f,
            {},
            false,
            nullptr,
            "dance",
            [dance, faces = 0.f](Actor& actor, float t) mutable {
                faces =
                    TurnTowards(t > 0 ? faces : 0, dance.SwayAt(t), DanceRoutine::TurnSpeed * actor.Clock().Delta());
                actor.object.SetRotation(Turn(faces + dance.SpinAt(t), Up));
                return dance.At(t);
            }};
}

Actor::Act Works(const char* name, float seconds, std::function<Posture(float)> posture, const char* clip = nullptr,
                 std::vector<Actor::Box> things = {})
{
    return {name,    nullptr,
            seconds, FromTheSide,
            2,       std::move(things),
            false,   nullptr,
            clip,    [posture = std::move(posture)](Actor&, float t) { return posture ? posture(t) : Posture{}; }};
}

}

std::vector<Actor::Act> Actor::Asked()
{
    const std::vector<Box> bed{{{-1, 0.3f, 0.35f}, {1, 0.5f, 1.6f}}};
    const std::vector<Box> stove{{{-0.6f, 0.85f, 0.44f}, {0.6f, 0.925f, 1.1f}}};
    const std::vector<Box> dog{{{-0.14f, 0.25f, 0.6f}, {0.14f, 0.5f, 1.2f}}};
    std::vector<Act> acts{
        Works("shakes hands", 2.6f, [](float t) { return ShakingHands(HandshakeMiddle({}, Player * 0.7f, t)); }),
        Works("points upstairs", 2.6f,
              [](float) {
                  return PointingAlong(Normal(Vec3{0, 0.52f, 1}));
              }),
        Works("stretches", 3, [](float t) { return Exercise::Stretch(t, false); }),
        Works(
            "squats", 1.5f, [](float) { return Exercise::Squat(); }, "crouch"),
        Works("jumping jack", 0.9f, Exercise::JumpingJack),
        Works("catches its breath", 1.8f, Exercise::CatchBreath),
        Works("films", 4.2f, [](float) { return Chores::FilmsWithPhone(); }),
        Works(
            "makes the bed", 4.5f,
            [](float t) {
                return Chores::SmoothsSheet({0, 0.5f, 0.55f}, t);
            },
            nullptr, bed),
        Works(
            "sets down a bowl", 1.5f,
            [](float) {
                return Chores::SetsDownBowl({0, 0, 0.5f});
            },
            "crouch"),
        Works(
            "strokes the dog", 2.4f,
            [](float t) {
                return Chores::Strokes({0, 0.5f, 0.75f + 0.12f * std::cos(2.6f * t)});
            },
            "crouch", dog),
        Works(
            "wakes a sleeper", 1.6f,
            [](float t) {
                return Chores::Wakes({0, 0.62f, 0.7f}, 55, t);
            },
            nullptr, bed),
        Works(
            "stirs", 4.5f,
            [](float t) {
                return Chores::Stirs({0, 0.925f, 0.56f}, t);
            },
            nullptr, stove),
        Works("wipes the floor", 4.8f, nullptr, "fix_kneel"),
        Works("waters plants", 4, nullptr, "watering"),
        Works("telephones", 4, nullptr, "phone"),
        Works("calls out", 2.4f, nullptr, "call_out"),
        Works("presses a button", 1.8f, nullptr, "interact"),
        Works("nods", 1.8f, nullptr, "yes"),
        Works("shakes its head", 2.4f, nullptr, "no")};
    for (const GestureKind gesture : Gesturing::All()) acts.push_back(Makes(gesture));
    for (const DanceMove move : DanceStyle::Of("").moves) acts.push_back(Dances(move));
    for (Act& act : acts) act.play = &Actor::Mimes;
    return acts;
}

Sequence Actor::Mimes()
{
    static const auto clips = Load<Animation::Clips>("motions/people");
    if (act->clip) FamilyClipLayer::On(object).Play(clips->Find(act->clip), 0.25f);
    Mime mime;
    for (float t = 0; t < act->seconds; t += Clock().Delta()) {
        mime.Show(*arms, act->posture(*this, t));
        co_await NextFrame();
    }
    FamilyClipLayer::On(object).Stop(0.3f);
}
