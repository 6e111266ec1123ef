#include "engine/maths/ground.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "game/family/tasks/family_action_tasks.h"
#include "game/family/tasks/family_commands.h"
#include "game/family/tasks/mime.h"

namespace KelboGame::Family::Actions {

using namespace Engine;

namespace {

constexpr float OnTheSpot = 0.1f;    // metres: then there is nobody to turn to
constexpr float ArmsSink = 0.35f;    // seconds
constexpr float HalfTheClip = 2;     // seconds: one half begins with arms up, the other one with a bulb to screw in

/// One member, from beat to beat.
struct Dancer {
    DanceRoutine routine;
    Mime mime;
    float faces = 0;    // degrees, without the turns of a twirl

    void Frame(FamilyNpc& m, float time)
    {
        const Vec3 way = Flat(FamilyActionTasks::Player(m) - m.object.Position());
        const float towards = Length(way) > OnTheSpot ? Heading(way) : faces;
        faces = TurnTowards(faces, towards + routine.SwayAt(time), DanceRoutine::TurnSpeed * m.Clock().Delta());
        m.object.SetRotation(Turn(faces + routine.SpinAt(time), Up));
        mime.Show(FamilyActionTasks::Arms(m), routine.At(time));
    }
};

}

FamilyActionTasks::Task FamilyActionTasks::Dance(FamilyNpc& member, float seconds, float delay)
{
    const std::string& id = member.profile->actorId;
    const DanceStyle& style = DanceStyle::Of(id);
    const auto dancer = std::make_shared<Dancer>();
    dancer->routine = {seconds, Dice.Between(style.slowest, style.fastest),
                       FamilyCommands::Of(*member.life).dances.Choose(id, member.Clock().Now(), Dice)};
    Log::Development("[FamilyAction] " + id + " dance: " + dancer->routine.Told());

    const auto t = std::make_shared<FamilyTask>("dance");
    if (delay > 0) Wait(*t, delay, nullptr, Player);
    MakeRoom(*t, ForArms);
    Face(*t, Player, 1.2f);
    const auto frame = [dancer, t = t.get()](FamilyNpc& m, float time) {
        if (FirstTick(*t)) dancer->faces = Heading(m.object.Rotation() * Forward);
        dancer->Frame(m, time);
    };
    Clip(*t, "dance", seconds, dancer->routine.ClipSpeed(), frame, nullptr, Dice.Below(2) ? HalfTheClip : 0);
    t->Do("hands down", [](FamilyNpc& m) { Arms(m).ReleaseAll(ArmsSink); });
    return Clip(*t, "yes", 0, 1.2f), t;
}

}
