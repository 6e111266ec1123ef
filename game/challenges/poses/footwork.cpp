#include "game/challenges/poses/footwork.h"

#include "engine/maths/ground.h"

#include <utility>

namespace KelboGame::Challenges {

using namespace Engine;
using namespace Animation;

namespace {

constexpr Vec3 Stance[] = {{-0.2f, 0, 0.05f}, {0.2f, 0, -0.06f}};    // from him, by Side
constexpr float Splay[] = {-10, 14};                                 // degrees
constexpr float Follows[] = {0.25f, 1};                              // of a lunge
constexpr float Tolerates = 0.09f, InHaste = 0.03f;                  // metres that a foot may be off; more for each m/s
constexpr float SlowStep = 0.24f, FastStep = 0.13f, Hurries = 0.035f;    // seconds; less for each m/s
constexpr float Lifts = 0.045f, LiftsMore = 0.015f;                      // metres; more for each m/s
constexpr float Takes = 12;                                              // how fast the speed is noticed, a second
constexpr float Jump = 0.6f;                                             // metres: he was put elsewhere
constexpr float Decided = 0.6f;                                          // of a step
constexpr float Tilts = 24;                                              // degrees of a foot in the air

}

void Footwork::Step(const Place& body, Vec3 lunge, float ankle, float seconds)
{
    const Vec3 moved = Flat(body.position - stood);
    stood = body.position;
    Place home[2];
    for (const Side side : {LeftSide, RightSide})
        home[side] = {body.position + body.rotation * Stance[side] + Flat(lunge) * Follows[side] + Up * ankle,
                      body.rotation * Turn(Splay[side], Up)};
    if (!std::exchange(known, true) || Length(moved) > Jump) {
        velocity = {};
        for (const Side side : {LeftSide, RightSide}) feet[side] = {home[side], home[side], home[side]};
        return;
    }
    if (seconds <= 0) return;
    velocity += (moved / seconds - velocity) * Ease(Takes, seconds);
    const float speed = Length(velocity), most = Tolerates + InHaste * speed;
    const auto off = [&](Side side) { return GroundDistance(feet[side].at.position, home[side].position); };
    const Side worse = off(LeftSide) > off(RightSide) ? LeftSide : RightSide;
    const Foot& other = feet[worse == LeftSide ? RightSide : LeftSide];
    if (feet[worse].way >= 1 && off(worse) > most && other.way > (speed > 1.5f ? 0.7f : 0.99f))
        feet[worse] = {feet[worse].at, feet[worse].at, feet[worse].at, 0,
                       std::max(SlowStep - Hurries * speed, FastStep)};
    for (const Side side : {LeftSide, RightSide}) Go(feet[side], home[side], seconds);
}

/// It comes down as far ahead as he will go while it stands. Just before, it stays on its way.
void Footwork::Go(Foot& foot, const Place& home, float seconds) const
{
    if (foot.way >= 1) return;
    const float left = (1 - foot.way) * foot.seconds;
    if (foot.way < Decided) foot.to = {home.position + velocity * (left + 0.5f * foot.seconds), home.rotation};
    foot.way = std::min(foot.way + seconds / foot.seconds, 1.f);
    const float share = Smooth(foot.way), high = std::sin(foot.way * 3.14159265f);
    foot.at.position = Lerp(foot.from.position, foot.to.position, share);
    foot.at.position += Up * (high * (Lifts + LiftsMore * Length(velocity)));
    foot.at.rotation = Slerp(foot.from.rotation, foot.to.rotation, share) * Turn(high * Tilts, Right);
    if (foot.way >= 1) foot.at = foot.to;
}

void Footwork::Pose(Goals& goals) const
{
    for (const Side side : {LeftSide, RightSide})
        goals.foot[side] = {feet[side].at.position, feet[side].at.rotation, 1, 1};
}

}
