#include "game/street/people/street_pedestrian_pose.h"

#include "engine/data/scene_file.h"
#include "game/street/people/street_pedestrian.h"

namespace KelboGame::Street {

using namespace Engine;
using Animation::LeftSide;
using Animation::RightSide;
using Animation::Role;

COMPONENT(StreetPedestrianPose)

namespace {

constexpr float Eyes = 1.5f, AboveHips = 1.05f;    // metres
constexpr float Attentive = 0.55f, Worried = 0.65f;
constexpr float TakesTurns = 2.1f;    // of a beat of 6.3: those who chat don't all speak at once
constexpr float Arm = 0.57f;          // metres that it reaches

// from him, to his right, up and ahead
constexpr Vec3 TalkingHand{0.24f, 1.18f, 0.45f}, Elbow{0.42f, 0.95f, 0.17f};

}

void StreetPedestrianPose::Created()
{
    animator = object.Get<Animation::Figure>();
    actor = object.Above<StreetPedestrian>();
}

void StreetPedestrianPose::Pose(int layer)
{
    if (layer != 0 || !actor || actor->Fallen() || !animator->IsPerson()) return;
    const float dt = animator->Passed();
    const bool allowed =
        actor->Rest && !actor->Busy() && !actor->Yielding() && actor->Activity != PedestrianActivity::None;
    const float rhythm = actor->Activity == PedestrianActivity::Talking ? 1.65f : 1.15f;
    const float beat =
        float(Clock().Now()) * rhythm + 0.9f * float(actor->GroupId()) + TakesTurns * float(actor->Personality() % 3);
    gestureWeight = Towards(gestureWeight, allowed ? 0.8f * Smooth(Hold01(1.4f * std::sin(beat))) : 0, 4 * dt);
    Look(dt);
    if (const float weight = actor->ReactionWeight(); weight > 0.001f) React(weight);
    else if (gestureWeight >= 0.001f) Gesture(allowed, beat);
}

void StreetPedestrianPose::Look(float dt)
{
    const Object& body = actor->object;
    const Object* at = actor->LookAt.Get();
    Vec3 point = body.Position() + body.Rotation() * Forward * 4 + Up * Eyes;
    if (at && at->Get<StreetPedestrian>()) point = at->Position() + Up * Eyes;
    else if (at) point = at->Position() + Up * (actor->Activity == PedestrianActivity::Talking ? 0 : AboveHips);
    if (actor->Alertness() > 0.1f) point = actor->GazeTarget();
    gazeWeight = Towards(gazeWeight, at ? Attentive : Worried * actor->Alertness(), 2 * dt);
    animator->goals.look = {point, gazeWeight, 0.08f, 0.7f, 0, 0.6f};
}

void StreetPedestrianPose::React(float weight)
{
    Animation::Goals& goals = animator->goals;
    const PedestrianEvasion evasion = actor->Evasion();
    const bool ducks = evasion == PedestrianEvasion::DuckAway;
    if (evasion == PedestrianEvasion::HopAside) goals.body.position += Up * actor->HopLift();
    if (ducks) {
        goals.body.position -= Up * (0.12f * weight);
        for (Animation::Reach& foot : goals.foot) foot.positionWeight = foot.rotationWeight = weight;
    }
    if (!ducks && evasion != PedestrianEvasion::Brace) return;
    const Vec3 head = goals.body.position + Up * (animator->BodySize() * (ducks ? 0.46f : 0.28f));
    Protect(LeftSide, weight * (actor->ReactionSide() < 0 ? 0.9f : 0.65f), head, ducks);
    Protect(RightSide, weight * (actor->ReactionSide() > 0 ? 0.9f : 0.65f), head, ducks);
}

void StreetPedestrianPose::Protect(Animation::Side side, float weight, Vec3 head, bool duck)
{
    const Quat turn = actor->object.Rotation();
    const float out = side == RightSide ? 1.f : -1.f;
    Animation::Goals& goals = animator->goals;
    goals.hand[side].position = head + turn * Vec3{0.19f * out, 0, duck ? 0.19f : 0.32f};
    goals.hand[side].positionWeight = weight;
    goals.elbow[side] = {head + turn * Vec3{0.35f * out, -0.22f, 0}, 0.6f * weight};
}

/// While he talks his hand goes up and down; at a stall it reaches for the counter.
void StreetPedestrianPose::Gesture(bool allowed, float beat)
{
    const Affine& body = actor->object.ToWorld();
    Animation::Reach& hand = animator->goals.hand[RightSide];
    hand.position = body.Point(TalkingHand);
    if (allowed && actor->Activity != PedestrianActivity::Talking) {
        const Vec3 shoulder = animator->Bone(Role::RightUpperArm)->Position();
        hand.position =
            shoulder + Shorten(actor->ActivityTarget - shoulder, Arm) + Up * (0.025f * std::sin(1.4f * beat));
    }
    hand.positionWeight = gestureWeight;
    animator->goals.elbow[RightSide] = {body.Point(Elbow), 0.5f * gestureWeight};
}

}
