#include "game/challenges/poses/sports_throw_pose.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Challenges {

using namespace Engine;
using namespace Animation;

COMPONENT(SportsThrowPose)

namespace {

constexpr Vec3 Held{0.08f, 1.25f, 0.42f}, Raised{0.08f, 1.9f, 0.42f};    // the ball, from him
constexpr float Palms = 0.125f, Pushes = 0.18f;                          // metres
constexpr float LetsGo = 0.7f, Over = 1.3f;                              // seconds since the throw began

}

void SportsThrowPose::Created() { animator = object.Get<Figure>(); }

void SportsThrowPose::Throw() { timer = 0; }
void SportsThrowPose::ResetPose() { timer = -1; }

Vec3 SportsThrowPose::HoldPosition() const
{
    return object.ToWorld().Point(Lerp(Held, Raised, timer / Release));
}

Vec3 SportsThrowPose::ReleasePosition() const { return object.ToWorld().Point(Raised); }

void SportsThrowPose::Frame()
{
    if (timer >= 0) timer += Clock().Delta();
}

void SportsThrowPose::Pose(int layer)
{
    if (layer != 0 || !animator->IsPerson()) return;
    const float weight = timer < LetsGo ? 1 : Hold01((Over - timer) / (Over - LetsGo));
    const Vec3 ahead = object.Rotation() * Forward, right = object.Rotation() * Right;
    const Vec3 hold = HoldPosition() + ahead * (Pushes * Hold01((timer - Release) / Pushes));
    Goals& goals = animator->goals;
    for (const Side side : {LeftSide, RightSide}) {
        const float out = side == LeftSide ? -1.f : 1.f;
        const Quat palm = Look(Normal(ahead + Up), right * out);    // the palms face each other
        goals.hand[side] = {hold + right * (out * Palms) - palm * Forward * 0.09f, palm, weight, weight};
        goals.elbow[side] = {object.ToWorld().Point({0.3f * out, 1.1f, 0.2f}), 0.6f * weight};
    }
    goals.look = {.point = object.Position() + ahead * 6 + Up * 3, .overall = 0.5f * weight};
}

}
