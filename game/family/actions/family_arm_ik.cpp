#include "game/family/actions/family_arm_ik.h"

#include "engine/core/log.h"
#include "engine/data/scene_file.h"

namespace KelboGame::Family::Actions {

using namespace Engine;
using Animation::Role;

COMPONENT(FamilyArmIK)

namespace {

constexpr float TwistSpeed = 220, LeanSpeed = 160, BowSpeed = 120, HeadSpeed = 90;    // degrees a second
constexpr float BackBends = 32, LowestBow = 100;                                      // degrees
constexpr float ShortestBlend = 0.05f;                                                // seconds
constexpr float ElbowSpeed = 2.5f;                                                    // metres a second, of a hint

constexpr Vec3 Lips{0, 0.105f, 0.39f};    // from the joint of the head, as shares of the way to its top

/// Share of a blend after which an arm is where it wants to be when it takes a cup; the rest is the way round the cup.
constexpr float ComesRound = 0.65f;

float Rate(float blend) { return 1 / std::max(blend, ShortestBlend); }

}

FamilyArmIK& FamilyArmIK::On(Object& person)
{
    const auto* figure = person.Below<Animation::Figure>();
    return (figure ? figure->object : person).Add<FamilyArmIK>();
}

// What callers want

void FamilyArmIK::Reach(Side side, Spot where, float blend)
{
    Arm& arm = arms[side];
    if (arm.weight > 0) arm.start = arm.point, arm.way = 0;
    arm.target = std::move(where);
    arm.goal = 1;
    arm.speed = Rate(blend);
    wanted[side] = {};
    Shape& shape = shapes[side];
    if (shape.goal <= 0) SetHand(side, HandPose::Relaxed);
    else if (arm.weight > 0) shape.before = shape.turned, shape.way = 0;    // a wrist is seen from where its arm goes
}

void FamilyArmIK::Reach(Side side, Vec3 point, float blend)
{
    Reach(
        side, [point] { return point; }, blend);
}

void FamilyArmIK::SetElbow(Side side, Spot hint) { arms[side].pole = std::move(hint); }

void FamilyArmIK::Release(Side side, float blend)
{
    arms[side].goal = 0;
    arms[side].speed = Rate(blend);
    arms[side].pole = nullptr;
    shapes[side].goal = 0;
}

void FamilyArmIK::ReleaseAll(float blend)
{
    Release(Right, blend);
    Release(Left, blend);
    HeadPitch = BodyTwist = BodyLean = BodyBow = 0;
}

// Where the body is

Object* FamilyArmIK::Bone(Role role) const { return animator ? animator->Bone(role) : nullptr; }
Hand FamilyArmIK::HandOf(Side side) const
{
    return {*animator, side == Right ? Animation::RightSide : Animation::LeftSide};
}

Vec3 FamilyArmIK::Forward() const
{
    Vec3 ahead = object.Rotation() * Engine::Forward;
    ahead.y = 0;
    return Dot(ahead, ahead) > 0.001f ? Normal(ahead) : Engine::Forward;
}
Vec3 FamilyArmIK::RightDir() const { return Cross(Up, Forward()); }

Vec3 FamilyArmIK::ChestPoint() const
{
    const Object* chest = Bone(Role::UpperChest);
    return chest ? chest->Position() : object.Position() + Up * 1.25f;
}
Vec3 FamilyArmIK::HeadPoint() const
{
    const Object* head = Bone(Role::Head);
    return head ? head->Position() : object.Position() + Up * 1.6f;
}
Vec3 FamilyArmIK::MouthPoint() const
{
    const Object *head = Bone(Role::Head), *top = head ? head->Child("HeadTip") : nullptr;
    return top ? head->ToWorld().Point(Lips * top->LocalPosition().y) : HeadPoint() + Forward() * 0.095f + Up * 0.012f;
}
Vec3 FamilyArmIK::ShoulderPoint(Side side) const
{
    return Ready() ? HandOf(side).Limb(Role::LeftUpperArm).Position() : ChestPoint() + Outward(side) * 0.18f;
}
float FamilyArmIK::ArmLength(Side side) const
{
    if (!Ready()) return 0.55f;
    const Vec3 elbow = HandOf(side).Limb(Role::LeftLowerArm).Position();
    return Distance(ShoulderPoint(side), elbow) + Distance(elbow, HandOf(side).Wrist());
}

float FamilyArmIK::BowTo(Side side, Vec3 wrist, float twist) const
{
    float bow = 0;
    if (!Ready()) return bow;
    const Vec3 hips = Bone(Role::Hips)->Position(), spine = Bone(Role::Spine)->Position(), chest = ChestPoint();
    const Vec3 shoulder = chest + Turn(twist, Up) * (ShoulderPoint(side) - chest), right = RightDir();
    for (; bow < LowestBow; bow += 3) {
        const float back = std::min(bow, BackBends);
        const Vec3 upper = spine + Turn(back / 2, right) * (chest - spine) + Turn(back, right) * (shoulder - chest);
        if (Distance(hips + Turn(bow - back, right) * (upper - hips), wrist) < ArmLength(side)) break;
    }
    return bow;
}

// After the animation

void FamilyArmIK::Created()
{
    animator = object.Below<Animation::Figure>();
    body = object.Below<Render::Visible>();
}

void FamilyArmIK::LateFrame()
{
    if (!animator) Created();
    if (!Ready() || !animator->Live()) return;
    const float dt = Clock().Delta();
    TurnBody(dt);
    TurnHead(dt);    // before the arms, since they bring things to the mouth
    for (const Side side : {Right, Left}) MoveArm(side, dt);
    for (const Side side : {Right, Left}) ShapeHand(side, dt);
    for (const Side side : {Right, Left}) MoveProp(side);
    if (twoHanded)
        twoHanded->SetPlace({(GripPoint(Right) + GripPoint(Left)) / 2 + Upright() * twoHandedOffset, Upright()});
    ShowProps();
}

void FamilyArmIK::TurnBody(float dt)
{
    twistApplied = Towards(twistApplied, BodyTwist, TwistSpeed * dt);
    leanApplied = Towards(leanApplied, BodyLean, LeanSpeed * dt);
    bowApplied = Towards(bowApplied, BodyBow, BowSpeed * dt);
    if (std::fabs(twistApplied) + std::fabs(leanApplied) + std::fabs(bowApplied) <= 0.05f) return;
    if (bowApplied > BackBends) BendHips(bowApplied - BackBends);
    const float back = std::min(bowApplied, BackBends);
    const Quat half = Turn(twistApplied / 2, Up) * Turn(-leanApplied / 2, Forward()) * Turn(back / 2, RightDir());
    for (const Role role : {Role::Spine, Role::UpperChest}) Bone(role)->SetRotation(half * Bone(role)->Rotation());
}

/// A back bends only so far. Then the hips do, on legs that stay where they are.
void FamilyArmIK::BendHips(float degrees)
{
    Object &hips = *Bone(Role::Hips), &left = *Bone(Role::LeftUpperLeg), &right = *Bone(Role::RightUpperLeg);
    const Place legs[] = {left.WorldPlace(), right.WorldPlace()};
    hips.SetRotation(Turn(degrees, RightDir()) * hips.Rotation());
    hips.SetPosition(hips.Position() + legs[0].position - left.Position());
    left.SetPlace(legs[0]);
    right.SetPlace(legs[1]);
}

void FamilyArmIK::TurnHead(float dt)
{
    headPitchApplied = Towards(headPitchApplied, HeadPitch, HeadSpeed * dt);
    if (std::fabs(headPitchApplied) <= 0.01f) return;
    Object& head = *Bone(Role::Head);
    head.SetRotation(Turn(-headPitchApplied, RightDir()) * head.Rotation());
}

/// Hands swing round the shoulder: on the straight line an elbow would fold. Cups are carried straight.
Vec3 FamilyArmIK::OnItsWay(Side side, Vec3 target) const
{
    const Arm& arm = arms[side];
    const float done = Smooth(arm.way);
    if (wanted[side].axis) return Lerp(arm.start, target, done);
    const Vec3 shoulder = ShoulderPoint(side);
    return shoulder + Slerp(arm.start - shoulder, target - shoulder, done);
}

void FamilyArmIK::MoveArm(Side side, float dt)
{
    Arm& arm = arms[side];
    const Vec3 hint = ElbowWanted(side);
    arm.hint = arm.weight > 0 ? Towards(arm.hint, hint, ElbowSpeed * dt) : hint;
    arm.weight = Towards(arm.weight, arm.goal, arm.speed * dt);
    if (arm.weight <= 0) {
        arm.way = 1;
        arm.there = Forearm(side);
        return;
    }
    arm.way = Towards(arm.way, 1, arm.speed * dt);
    Vec3 target;
    if (arm.target && Ask(arm.target, target)) arm.point = arm.way < 1 ? OnItsWay(side, target) : target;
    else arm.goal = 0, target = arm.point;    // it fades out from where it is
    arm.there = Forearm(side, BendTo(side, target));
    Solve(side, arm.point, Smooth(arm.weight / (wanted[side].axis ? ComesRound : 1)));
}

/// From the shoulder, in his own directions.
Vec3 FamilyArmIK::ElbowWanted(Side side)
{
    Vec3 hint;
    if (arms[side].pole && Ask(arms[side].pole, hint)) return Inverse(Upright()) * (hint - ShoulderPoint(side));
    return {side == Right ? 0.3f : -0.3f, -0.5f, -0.25f};
}

BentArm FamilyArmIK::BendTo(Side side, Vec3 point)
{
    const Vec3 shoulder = ShoulderPoint(side), elbow = HandOf(side).Limb(Role::LeftLowerArm).Position();
    return BentArm::To(shoulder, point, Distance(elbow, shoulder), Distance(HandOf(side).Wrist(), elbow),
                       shoulder + Upright() * arms[side].hint);
}

Quat FamilyArmIK::Forearm(Side side, const BentArm& bent) const
{
    return Look(bent.wrist - bent.elbow, side == Right ? bent.hinge : -bent.hinge);
}

Quat FamilyArmIK::Forearm(Side side) const
{
    const Object& lower = HandOf(side).Limb(Role::LeftLowerArm);
    return lower.Rotation() * Turn(-Hand::Twist(lower.LocalRotation()), Engine::Forward);
}

/// Elbows bend about the y of their bones. The forearm keeps its own turn, and with it the palm.
void FamilyArmIK::Solve(Side side, Vec3 target, float weight)
{
    const Hand hand = HandOf(side);
    Object &upper = hand.Limb(Role::LeftUpperArm), &lower = hand.Limb(Role::LeftLowerArm);
    const BentArm bent = BendTo(side, target);
    const Quat upperTurn = Look(bent.elbow - upper.Position(), side == Right ? bent.hinge : -bent.hinge);
    const Quat lowerTurn = Forearm(side, bent) * Turn(Hand::Twist(lower.LocalRotation()), Engine::Forward);
    const Quat inUpper = Slerp(lower.LocalRotation(), Inverse(upperTurn) * lowerTurn, weight);
    upper.SetRotation(Slerp(upper.Rotation(), upperTurn, weight));
    lower.SetLocalRotation(inUpper);
}

}
