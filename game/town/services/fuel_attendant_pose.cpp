#include "game/town/services/fuel_attendant_pose.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Town {

using namespace Engine;
using namespace Animation;

COMPONENT(FuelAttendantPose)

namespace {

constexpr float WorkHeight = 1.15f, DeepestCrouch = 0.36f, CrouchAhead = 0.35f;    // metres; of the crouch
constexpr Vec3 ElbowOut{0.6f, 0.9f, -0.15f};
constexpr float LongestLean = 0.3f;                // metres
constexpr float Stands = 0.05f, Hurries = 2.2f;    // m/s
constexpr float Changes = 0.15f;                   // seconds

}

void FuelAttendantPose::Created() { animator = object.Get<Figure>(); }

void FuelAttendantPose::Arrive()
{
    animator->Restart();
    gait = "Idle";
    animator->Play(gait);
    animator->Evaluate(0);
}

void FuelAttendantPose::Walk(float metresPerSecond)
{
    const std::string wanted = metresPerSecond < Stands ? "Idle" : metresPerSecond < Hurries ? "Walk" : "Run";
    if (gait != wanted) animator->Fade(gait = wanted, Changes);
    if (wanted != "Idle") animator->SetNumber("GaitRate", metresPerSecond / std::max(animator->Pace(wanted), 0.01f));
}

void FuelAttendantPose::Pose(int layer)
{
    if (layer != 0 || !animator || !animator->IsPerson()) return;
    Goals& goals = animator->goals;
    if (bending > 0) {
        const float hand = object.PointToLocal(nozzle.place.position).y;
        const float crouch = Hold(WorkHeight - hand, 0, DeepestCrouch) * bending;
        goals.body.position += object.Rotation() * Vec3{0, -crouch, CrouchAhead * crouch};
        for (Reach& foot : goals.foot) foot.positionWeight = foot.rotationWeight = 1;
    }
    goals.look = {lookTarget, 0.7f, 0.18f, 0.85f, 0, 0.5f};
    if (working > 0) {
        goals.hand[RightSide] = nozzle.Wrist(*animator, RightSide, working);
        goals.elbow[RightSide] = {object.ToWorld().Point(ElbowOut), 0.7f * working};
    }
    if (leftHandWeight > 0) goals.hand[LeftSide] = filler.Wrist(*animator, LeftSide, leftHandWeight);
    LeanToReach(*animator, LongestLean * bending);
}

void FuelAttendantPose::LateFrame()
{
    if (!animator || !animator->IsPerson()) return;
    if (gripAmount > 0) nozzle.Close(*animator, RightSide, gripAmount);
    if (leftGripAmount > 0) filler.Close(*animator, LeftSide, leftGripAmount);
}

}
