#include "engine/core/log.h"
#include "game/family/actions/family_arm_ik.h"

/// The hands of FamilyArmIK, and what is in them.
namespace KelboGame::Family::Actions {

using namespace Engine;

namespace {

constexpr float ShapeSpeed = 5;                                        // of its weight, a second
constexpr float CurlSpeed = 650, SpreadSpeed = 120, ThumbSpeed = 5;    // degrees a second; shares for the thumb
constexpr float Closes = 0.1f, Closed = 0.015f;                        // metres from the grip
constexpr float GripAhead = 0.055f;                                    // metres from the wrist
constexpr float Rim = 0.005f;                                          // metres that fingers may stand over a cup

Cylinder Around(const FamilyArmIK::Cup& cup, Vec3 point, Quat rotation)
{
    return {point, rotation * Up, cup.radius, cup.grip + Rim, cup.length - cup.grip + Rim};
}

}

// What callers want

void FamilyArmIK::SetHand(Side side, HandPose pose, Aim frame)
{
    Shape& shape = shapes[side];
    shape.goal = pose != HandPose::Animated;
    if (pose == HandPose::Animated) return;
    if (shape.weight <= 0.01f) shape.now = PoseDef::Of(pose);
    shape.pose = pose;
    shape.frame = std::move(frame);
}

void FamilyArmIK::SetHands(HandPose pose)
{
    SetHand(Right, pose);
    SetHand(Left, pose);
}

Quat FamilyArmIK::PalmFrame(Side side, Vec3 fingers, Vec3 palm) const
{
    const Vec3 along = Normal(fingers);
    palm = OnPlane(palm, along);
    if (Dot(palm, palm) < 1e-6f) palm = OnPlane(-Outward(side), along);
    palm = Normal(palm);
    return Look(along, side == Right ? Cross(palm, along) : Cross(along, palm));
}

void FamilyArmIK::Hold(Side side, Ref<Object> prop, Vec3 gripOffset, Aim rotation)
{
    if (prop) hands[side] = {prop, std::move(rotation), gripOffset, {}, nullptr};
}

void FamilyArmIK::HoldCylinder(Side side, Ref<Object> prop, Cup cup, Aim rotation, Degrees yaw)
{
    if (prop) hands[side] = {prop, std::move(rotation), {}, cup, std::move(yaw)};
}

void FamilyArmIK::HoldBoth(Ref<Object> prop, Vec3 offset)
{
    twoHanded = prop;
    twoHandedOffset = offset;
}

Object* FamilyArmIK::Drop(Side side) { return std::exchange(hands[side], {}).held.Get(); }
Object* FamilyArmIK::DropBoth() { return std::exchange(twoHanded, {}).Get(); }

Object* FamilyArmIK::Held(Side side) const { return hands[side].held ? hands[side].held.Get() : twoHanded.Get(); }

void FamilyArmIK::DestroyProps()
{
    for (Object* prop : {Drop(Right), Drop(Left), DropBoth()})
        if (prop) Destroy(*prop);
}

void FamilyArmIK::ReachGrip(Side side, Spot axis, Aim rotation, Cup cup, float yaw, float blend)
{
    Reach(
        side,
        [this, side] {
            const Wanted& to = wanted[side];
            return WristFor(side, to.axis(), to.rotation(), to.cup.radius, to.yaw);
        },
        blend);
    wanted[side] = {std::move(axis), std::move(rotation), cup, yaw};
}

Vec3 FamilyArmIK::GripPoint(Side side) const
{
    return ready ? HandOf(side).Wrist() + HandOf(side).Along() * GripAhead : object.Position() + Up;
}

Vec3 FamilyArmIK::HeldGripPoint(Side side) const
{
    const Grip& grip = hands[side];
    return grip.held ? grip.held->Position() + grip.held->Rotation() * Up * grip.cup.grip : GripPoint(side);
}

// Shapes

void FamilyArmIK::ShapeHand(Side side, float dt)
{
    Shape& shape = shapes[side];
    shape.weight = Towards(shape.weight, shape.goal, ShapeSpeed * dt);
    const bool busy = hands[side].held ? HoldsCylinder(side) : wanted[side].axis && arms[side].weight > 0;
    if (busy || shape.weight <= 0) return;
    const float weight = Smooth(shape.weight);
    if (Quat frame; shape.frame && Ask(shape.frame, frame)) HandOf(side).OrientHand(frame, weight);
    ApplyPose(side, weight, dt);
}

void FamilyArmIK::ApplyPose(Side side, float weight, float dt)
{
    const Hand hand = HandOf(side);
    Shape& shape = shapes[side];
    const PoseDef& pose = PoseDef::Of(shape.pose);
    PoseDef& now = shape.now;
    const Vec3 along = hand.Along(), across = hand.Across(), palm = hand.PalmNormal();
    for (const std::size_t finger : {1u, 2u, 3u, 4u, 0u}) {    // the thumb lies over the others
        for (std::size_t k = 0; k < 3; k++)
            now.curl[finger][k] = Towards(now.curl[finger][k], pose.curl[finger][k], CurlSpeed * dt);
        now.spread[finger] = Towards(now.spread[finger], pose.spread[finger], SpreadSpeed * dt);
        Vec3 straight = Turn(side == Right ? now.spread[finger] : -now.spread[finger], palm) * along;
        if (finger == 0) {
            now.thumb = Towards(now.thumb, pose.thumb, ThumbSpeed * dt);
            straight = Normal(along * now.thumb.x + across * now.thumb.y + palm * now.thumb.z);
            if (shape.pose == HandPose::Fist || shape.pose == HandPose::Point)
                straight = Slerp(straight, hand.ThumbOver(shape.pose == HandPose::Fist ? 1 : 2), weight);
        }
        const Vec3 hinge = Cross(straight, palm);
        float bent = 0;
        for (std::size_t k = 0; k < 3; k++) {
            Object& bone = hand.Joint(int(finger), int(k));
            bent += now.curl[finger][k];
            Hand::AimBone(bone, bone.Rotation() * Engine::Forward, Turn(bent, hinge) * straight, weight);
        }
    }
}

// Cups and other things

/// How a hand stands that holds a cup: the fingers wrap round its front, the index above the others.
Quat FamilyArmIK::GripFrame(Side side, Quat cup, float yaw) const
{
    const Vec3 axis = cup * Up;
    Vec3 towards = OnPlane(-Outward(side), axis);
    if (Dot(towards, towards) < 1e-4f) towards = OnPlane(-Forward(), axis);
    towards = Turn(side == Right ? -yaw : yaw, axis) * Normal(towards);
    return Look(side == Right ? Cross(axis, towards) : Cross(towards, axis), axis);
}

Vec3 FamilyArmIK::WristFor(Side side, Vec3 axis, Quat cup, float radius, float yaw) const
{
    const Quat frame = GripFrame(side, cup, yaw);
    const Vec3 along = frame * Engine::Forward, across = frame * Up;
    const Vec3 palm = side == Right ? Cross(along, across) : Cross(across, along);
    return axis - palm * (radius + Hand::PalmThickness) - along * (0.6f * HandOf(side).PalmLength());
}

void FamilyArmIK::MoveProp(Side side)
{
    const Grip& grip = hands[side];
    if (HoldsCylinder(side)) return CarryCup(side);
    if (!grip.held) return CloseRound(side);
    const Quat rotation = HeldRotation(side);
    grip.held->SetPlace({GripPoint(side) - rotation * grip.offset, rotation});
}

Quat FamilyArmIK::HeldRotation(Side side)
{
    Quat rotation = Upright();
    if (hands[side].rotation) Ask(hands[side].rotation, rotation);
    return rotation;
}

void FamilyArmIK::CarryCup(Side side)
{
    Grip& grip = hands[side];
    const Quat rotation = HeldRotation(side);
    float yaw = 0;
    if (grip.yaw) Ask(grip.yaw, yaw);
    const Hand hand = HandOf(side);
    hand.OrientHand(GripFrame(side, rotation, yaw), 1);
    const Vec3 middle = hand.PalmCentre() + hand.PalmNormal() * (grip.cup.radius + Hand::PalmThickness);
    grip.held->SetPlace({middle - rotation * Up * grip.cup.grip, rotation});
    hand.CurlFingers(Around(grip.cup, middle, rotation), 1);
}

void FamilyArmIK::CloseRound(Side side)
{
    Wanted& to = wanted[side];
    if (!to.axis || arms[side].weight <= 0) return;
    Vec3 axis;
    Quat rotation;
    if (!Ask(to.axis, axis) || !Ask(to.rotation, rotation)) {
        to.axis = nullptr;
        return;
    }
    const float arrived = Smooth(arms[side].weight);
    const Hand hand = HandOf(side);
    hand.OrientHand(GripFrame(side, rotation, to.yaw), arrived);
    const float away = Distance(hand.Wrist(), WristFor(side, axis, rotation, to.cup.radius, to.yaw));
    hand.CurlFingers(Around(to.cup, axis, rotation), arrived * (1 - Hold01((away - Closed) / Closes)));
}

}
