#include "game/challenges/poses/sports_kick_pose.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Challenges {

using namespace Engine;
using namespace Animation;

COMPONENT(SportsKickPose)

namespace {

constexpr float StepAhead = 0.55f;                                      // metres
constexpr float StepSeconds = 0.3f, StepsBack = 0.65f, Over = 1.1f;    // since the kick began
constexpr float WindUp = 0.18f, FollowThrough = 0.58f;

float Share(float time, float from, float to) { return Hold01((time - from) / (to - from)); }

}

void SportsKickPose::Created()
{
    animator = object.Get<Figure>();
    origin = object.Position();
    if (!animator->IsPerson()) return;
    leftFoot = animator->Bone(Role::LeftFoot)->Position();
    rightFoot = animator->Bone(Role::RightFoot)->Position();
}

void SportsKickPose::Kick() { timer = 0; }

void SportsKickPose::ResetPose()
{
    timer = -1;
    object.SetPosition(origin);
}

void SportsKickPose::Frame()
{
    if (timer < 0) return;
    timer += Clock().Delta();
    if (timer >= Over) return ResetPose();
    const float ahead = Smooth(Share(timer, 0, StepSeconds)) * (1 - Smooth(Share(timer, StepsBack, Over)));
    object.SetPosition(origin + object.Rotation() * Forward * (StepAhead * ahead));
}

void SportsKickPose::Pose(int layer)
{
    if (layer != 0 || timer < 0 || !animator->IsPerson()) return;
    const float opens = std::sin(3.14159265f * Share(timer, 0, StepsBack));
    const Affine& body = object.ToWorld();
    Goals& goals = animator->goals;
    goals.hand[LeftSide].position = body.Point({-0.28f - 0.15f * opens, 0.8f + 0.15f * opens, 0.1f * opens});
    goals.hand[RightSide].position = body.Point({0.28f + 0.15f * opens, 0.8f + 0.15f * opens, -0.15f * opens});
    for (Reach& hand : goals.hand) hand.positionWeight = opens;
    goals.look = {.point = ball, .overall = 0.45f};
    Legs(std::min(Share(timer, 0, 0.12f), Hold01((Over - timer) * 4)));
}

void SportsKickPose::Legs(float weight) const
{
    const Vec3 ahead = object.Rotation() * Forward, right = object.Rotation() * Right;
    Goals& goals = animator->goals;
    Vec3 planted = ball - ahead * 0.24f - right * 0.2f;
    planted.y = leftFoot.y;
    const Vec3 back = rightFoot - ahead * 0.25f + Up * 0.16f, meets = ball - ahead * 0.04f,
               through = meets + ahead * 0.38f + Up * 0.25f;
    const Vec3 swings = timer < WindUp    ? Lerp(rightFoot, back, timer / WindUp)
                        : timer < Contact ? Lerp(back, meets, Share(timer, WindUp, Contact))
                                          : Lerp(meets, through, Share(timer, Contact, FollowThrough));
    goals.foot[LeftSide] = {planted, object.Rotation(), weight, weight};
    goals.foot[RightSide] = {swings, object.Rotation(), weight, 0};
    goals.knee[RightSide] = {object.Position() + ahead * 0.55f + Up * 0.5f + right * 0.18f, 0.7f * weight};
}

}
