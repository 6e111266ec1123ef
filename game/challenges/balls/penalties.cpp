#include "game/challenges/balls/penalties.h"

#include "game/character/third_person_motor.h"

namespace KelboGame::Challenges {

using namespace Engine;

namespace {

constexpr const char* Goalkeeper = "Sports/Goalkeeper";

constexpr float BallHeight = 0.14f, RunUp = 1.1f;    // metres
constexpr float Aslant = 25;                         // degrees: from behind, one sees the ball beside him
constexpr float AimWidth = 4.1f, LowShot = 0.3f, HighShot = 2.4f;    // metres to the side; up, and that power adds
constexpr float SlowShot = 0.9f, Hurry = 0.4f;                       // seconds, and that power saves
constexpr float Rolls = 18, Spins = 16;                              // rad/s; of a full curve
constexpr int SaveDust = 8;

}

Penalties::Penalties(Round& round)
    : BallGame(round,
               {.phase = "Penalties",
                .scored = "GOALS",
                .result = "goals",
                .buttonPower = 0.55f,
                .windUp = SportsKickPose::Contact,
                .watched = 3.2f,
                .swerve = 0.85f,
                .zoom = 3,
                .kickShake = 0.18f},
               {round.spot.start->ToWorld().Point({0, 2.6f, -5.3f}), round.spot.finish->Position() + Up, 58}),
      kick(*round.player.animator)
{
    const Quat runs = start.rotation * Turn(Aslant, Up);
    round.player.object.SetPlace({start.position - runs * Forward * RunUp, runs});
    kick->ball = start.position + Up * BallHeight;
    World& world = round.root.world;
    if (world.scenes.CanOpen(Goalkeeper)) {
        keeper = world.Copy(world.scenes.Template(Goalkeeper), &round.root).Get<SportsGoalkeeper>();
        keeper->object.SetActive(true);
        keeper->Initialize(*round.spot.finish);
    }
    Begin();
}

void Penalties::Prepare()
{
    Rest(start.position + Up * BallHeight);
    kick->ResetPose();
    if (keeper) keeper->ResetKeeper();
    saved = false;
}

BallGame::Plan Penalties::PlanOf(const Shot& shot) const
{
    return {start.position + Up * BallHeight,
            finish.position + finish.rotation * Right * (shot.aim * AimWidth) + Up * (LowShot + HighShot * shot.power),
            SlowShot - Hurry * shot.power};
}

void Penalties::Launched(const Shot& shot)
{
    ball->SetSpin(start.rotation * Right * Rolls + Up * (Spins * shot.curve));
    if (keeper) keeper->React(*ball);
    if (round.feedback) round.feedback->Strike(start.position);
}

/// Through the plane of the goal, from the field.
void Penalties::Flew(Vec3 from, Vec3 to)
{
    const Quat into = Inverse(finish.rotation);
    const Vec3 a = into * (from - finish.position), b = into * (to - finish.position);
    if (scored || a.z >= 0 || b.z < 0) return;
    const Vec3 crossed = Lerp(a, b, -a.z / (b.z - a.z));
    if (std::fabs(crossed.x) > HalfGoal || crossed.y < Ground || crossed.y > Bar) {
        if (saved) return;
        round.message = "WIDE";
        return Say("WIDE");
    }
    round.message = "GOAL";
    Score("GOAL!", to);
    if (round.feedback) round.feedback->GoalCannons(*round.spot.finish);
}

void Penalties::Met(Physics::Collider& other)
{
    if (!Flying() || scored || saved || !other.object.Above<SportsGoalkeeper>()) return;
    saved = true;
    round.message = "SAVED";
    Say("SAVED!");
    if (round.feedback) round.feedback->Dust(keeper->object.Position(), SaveDust);
}

}
