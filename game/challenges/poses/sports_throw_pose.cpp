/*
 * Places the ball of a throw and lays both hands on it. Everything hangs on the timer of the base
 * class: the ball rises from the chest to above the head while it runs towards the release, and
 * the hands are solved from that same ball position, so they cannot drift apart.
 */
#include "game/challenges/poses/sports_throw_pose.h"

#include "engine/data/scene_file.h"
#include "game/town/services/handle.h"

namespace KelboGame::Challenges {

using namespace Engine;
using namespace Animation;

COMPONENT(SportsThrowPose)

namespace {

constexpr Vec3 Held{0.08f, 1.25f, 0.42f}, Raised{0.08f, 1.9f, 0.42f};      // the ball, from him
constexpr float BallRadius = 0.12f;                                        // metres
constexpr Vec3 Palms[] = {{-0.93f, 0, -0.36f}, {0.62f, -0.3f, -0.72f}};    // from the ball: the right one pushes
constexpr float LetsGo = 0.1f;                                             // seconds after the release
constexpr Vec3 Hoop{0, 3, 6};                                              // from him
constexpr float Watches = 0.5f;

}

/// Faster and faster, until it flies.
Vec3 SportsThrowPose::HoldPosition() const
{
    // Before a throw the timer is -1, which gives share 0 and the ball at the chest. Halfway, at
    // 0.225 s, share is 0.5 and its square lifts the ball only a quarter of the way.
    const float share = Hold01(timer / Release);
    return object.ToWorld().Point(Lerp(Held, Raised, share * share));
}

Vec3 SportsThrowPose::ReleasePosition() const { return object.ToWorld().Point(Raised); }

void SportsThrowPose::Pose(int layer)
{
    if (layer != 0 || !animator->IsPerson()) return;
    Goals& goals = animator->goals;
    goals.look = {.point = object.ToWorld().Point(Hoop), .overall = Watches};
    // 1 up to the release, also while he stands ready, then 0.5 at 0.5 s and 0 at 0.55 s, so the
    // hands come off gradually.
    const float holds = Hold01((Release + LetsGo - timer) / LetsGo);
    if (holds <= 0) return;
    for (const Side side : {LeftSide, RightSide}) {
        const Vec3 out = object.Rotation() * Normal(Palms[side]);
        const Town::Surface ball{{HoldPosition() + out * BallRadius, Look(OnPlane(Up, out), out)}};
        goals.hand[side] = ball.Wrist(*animator, side, holds);
    }
}

}
