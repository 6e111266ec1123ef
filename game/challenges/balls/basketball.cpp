#include "game/challenges/balls/basketball.h"

#include "game/character/third_person_motor.h"

namespace KelboGame::Challenges {

using namespace Engine;

namespace {

constexpr const char *Scored = "BASKET", *Cheer = "BASKET!", *Wide = "WIDE", *TooWeak = "TOO WEAK  -  SWIPE LONGER",
                     *TooStrong = "TOO STRONG  -  SWIPE SHORTER";
constexpr float Medium = 0.65f;                            // power that ends in the hoop
constexpr float AimWidth = 0.9f, FartherByPower = 2.8f;    // metres
constexpr float FlightSeconds = 1.28f;
constexpr float Backspin = 12, Spins = 8;             // rad/s; of a full curve
constexpr float LeavingHands = 3;                     // m/s, as it sounds
constexpr float KeptAside = 0.2f, KeptDown = 0.7f;    // of its speed, by the net
constexpr float KeptByRing = 0.45f;                   // of its speed
constexpr float HoopReach = 1, RingReach = 0.1f;      // metres from the hoop

Vec2 OffBy(const Shot& shot) { return {shot.aim * AimWidth, (shot.power - Medium) * FartherByPower}; }

}

Basketball::Basketball(Round& round)
    : BallGame(round,
               {.phase = "Basketball",
                .scored = "BASKETS",
                .result = "baskets",
                .buttonPower = Medium,
                .windUp = SportsThrowPose::Release,
                .watched = 3.3f,
                .swerve = 0.26f,
                .zoom = 5,
                .kickShake = 0.09f},
               {round.spot.start->ToWorld().Point({0.7f, 2.25f, -3.1f}), round.spot.finish->Position(), 49}),
      pose(*round.player.animator)
{
    round.player.object.SetPlace(start);
    for (SportsNet* one : round.root.world.All<SportsNet>())
        if (Distance(one->object.Position(), finish.position) < HoopReach) net = one;
    Begin();
}

void Basketball::Prepare()
{
    pose->ResetPose();
    Rest(pose->HoldPosition());
    round.aim = 0;
}

BallGame::Plan Basketball::PlanOf(const Shot& shot) const
{
    const Vec2 off = OffBy(shot);
    return {pose->ReleasePosition(),
            finish.position + finish.rotation * Right * off.x + start.rotation * Forward * off.y, FlightSeconds};
}

void Basketball::Launched(const Shot& shot)
{
    off = OffBy(shot);
    ball->SetSpin(Up * (Spins * shot.curve) - start.rotation * Right * Backspin);
    if (round.feedback) round.feedback->Bounce(ball->object.Position(), LeavingHands);
}

/// Down through the hoop.
void Basketball::Flew(Vec3 from, Vec3 to)
{
    const float height = finish.position.y;
    if (scored || from.y <= height || to.y > height) return;
    Vec3 away = Lerp(from, to, (from.y - height) / std::max(from.y - to.y, 0.0001f)) - finish.position;
    away.y = 0;
    if (Dot(away, away) >= Clean * Clean) return void(round.message = WhyMissed());
    round.message = Scored;
    Score(Cheer, finish.position);
    FallThroughNet();
}

/// He learns from it how long a swipe must be.
const char* Basketball::WhyMissed() const
{
    if (std::fabs(off.x) > std::fabs(off.y)) return Wide;
    return off.y < 0 ? TooWeak : TooStrong;
}

/// The ring gives way a little: who was almost right sees it roll in.
void Basketball::Met(Physics::Collider& other)
{
    if (Flying() && Distance(other.object.Position(), finish.position) < RingReach)
        ball->SetVelocity(ball->Velocity() * KeptByRing);
}

/// The cords hold it back, so that it drops below them.
void Basketball::FallThroughNet()
{
    const Vec3 speed = ball->Velocity();
    if (net) net->Touch(net->object.Position() - Up * 0.2f, speed);
    ball->SetVelocity({speed.x * KeptAside, speed.y * KeptDown, speed.z * KeptAside});
}

}
