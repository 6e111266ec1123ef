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
/// A hand on its way to a cup: thumb and fingers already stand on different sides.
constexpr PoseDef Approaching{
    {0.5f, 0.35f, 0.8f}, {{{0, 8, 8}, {6, 9, 6}, {6, 10, 6}, {7, 11, 7}, {9, 12, 8}}}, {0, 3, 0, -2, -4}};
constexpr float Rim = 0.005f;    // metres that fingers may stand over a cup

void Show(Object& thing, bool seen)
{
    for (auto* part : thing.AllBelow<Render::Visible>(true)) part->hidden = !seen;
}

}

// What callers want

void FamilyArmIK::SetHand(Side side, HandPose pose, Aim frame)
{
    Shape& shape = shapes[side];
    shape.goal = pose != HandPose::Animated;
    if (pose == HandPose::Animated) return;
    if (shape.weight <= 0.01f) shape.now = PoseDef::Of(pose);
    shape.way = shape.weight <= 0.01f ? 1 : 0;
    shape.before = shape.turned;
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

Object* FamilyArmIK::Drop(Side side) { return LetGo(std::exchange(hands[side], {}).held); }
Object* FamilyArmIK::DropBoth() { return LetGo(std::exchange(twoHanded, {})); }

Object* FamilyArmIK::LetGo(Ref<Object> prop) const
{
    if (prop && unseen) Show(*prop, true);
    return prop.Get();
}

/// A camera that passes through somebody doesn't see him. His cup would float before it.
void FamilyArmIK::ShowProps()
{
    const bool was = std::exchange(unseen, body && body->hidden);
    if (!was && !unseen) return;
    for (const Ref<Object>& prop : {hands[Right].held, hands[Left].held, twoHanded})
        if (prop) Show(*prop, !unseen);
}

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
            const Place wrist = WristFor(side, to, to.axis(), to.rotation());
            return wrist.position + WayRound(side, wrist);
        },
        blend);
    wanted[side] = {std::move(axis), std::move(rotation), cup, yaw};
}

Vec3 FamilyArmIK::GripPoint(Side side) const
{
    return Ready() ? HandOf(side).Wrist() + HandOf(side).Along() * GripAhead : object.Position() + Up;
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
    const float speed =
        shape.goal > 0 ? ShapeSpeed : std::min(ShapeSpeed, arms[side].speed);    // it leaves with the arm
    shape.weight = Towards(shape.weight, shape.goal, speed * dt);
    shape.way = Towards(shape.way, 1, ShapeSpeed * dt);
    const Hand hand = HandOf(side);
    const Quat forearm = Forearm(side), fromFrame = Inverse(hand.Frame()) * hand.Bone().Rotation();
    shape.turned = Inverse(forearm) * hand.Bone().Rotation();
    const bool busy = hands[side].held ? HoldsCylinder(side) : wanted[side].axis && arms[side].weight > 0;
    if (busy || shape.weight <= 0) return;
    const float weight = Smooth(shape.weight);
    if (Quat frame;
        shape.frame && Ask(shape.frame, frame)) {    // wrists turn with their arms, or they'd wring on the way
        shape.turned = Hand::Turned(shape.before, Inverse(arms[side].there) * frame * fromFrame, Smooth(shape.way));
        hand.OrientHand(forearm * shape.turned * Inverse(fromFrame), weight);
    }
    hand.ApplyPose(PoseNow(side, dt), weight);
}

/// On its way to the wanted one.
const PoseDef& FamilyArmIK::PoseNow(Side side, float dt)
{
    PoseDef& now = shapes[side].now;
    const PoseDef& pose = PoseDef::Of(shapes[side].pose);
    for (std::size_t finger = 0; finger < 5; finger++) {
        for (std::size_t k = 0; k < 3; k++)
            now.curl[finger][k] = Towards(now.curl[finger][k], pose.curl[finger][k], CurlSpeed * dt);
        now.spread[finger] = Towards(now.spread[finger], pose.spread[finger], SpreadSpeed * dt);
    }
    now.thumb = Towards(now.thumb, pose.thumb, ThumbSpeed * dt);
    now.tucks = pose.tucks;
    return now;
}

// Cups and other things

Quat FamilyArmIK::GripFrame(Side side, const Cup& cup, Quat rotation, float yaw, Vec3 forearm) const
{
    const Grasp grasp = HandOf(side).Grasps();
    const Vec3 axis = rotation * Up;
    if (cup.Thin()) return grasp.Pinch(axis, forearm);
    Vec3 inward = OnPlane(-Outward(side), axis);
    if (Dot(inward, inward) < 1e-4f) inward = OnPlane(-Forward(), axis);
    return grasp.RoundCup(axis, Turn(side == Right ? -yaw : yaw, axis) * Normal(inward), forearm);
}

/// Where wrist and hand are when they hold a cup there.
Place FamilyArmIK::WristFor(Side side, const Wanted& to, Vec3 axis, Quat rotation)
{
    const Vec3 grip = HandOf(side).Grasps().GripIn(to.cup);
    Place wrist{axis, {}};
    for (int i = 0; i < 2; i++) {    // the forearm comes from where the wrist is
        const Vec3 forearm = wrist.position - BendTo(side, wrist.position).elbow;
        wrist.rotation = GripFrame(side, to.cup, rotation, to.yaw, forearm);
        wrist.position = axis - wrist.rotation * grip;
    }
    return wrist;
}

/// A hand comes to a cup over the edge of the table and from the side of its palm, or the fingers would run into both.
/// It waits there while the body has not leant far enough.
Vec3 FamilyArmIK::WayRound(Side side, const Place& wrist) const
{
    if (HoldsCylinder(side)) return {};
    const float way = WayToCup(side), over = 1 - Smooth((way - 0.2f) / 0.7f);
    const float missing = Distance(wrist.position, ShoulderPoint(side)) - ArmLength(side);
    const float beside = std::max(1 - Smooth((way - 0.65f) / 0.35f), Smooth(missing / 0.03f));
    const Vec3 palm = wrist.rotation * HandOf(side).Grasps().InFrame(0, 0, 1);
    return (Up * 0.2f - Forward() * 0.2f) * over - palm * (0.09f * beside);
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
    hand.OrientHand(GripFrame(side, grip.cup, rotation, yaw, hand.Forearm()), 1);
    const Vec3 middle = hand.Wrist() + hand.Frame() * hand.Grasps().GripIn(grip.cup);
    grip.held->SetPlace({middle - rotation * Up * grip.cup.grip, rotation});
    Close(side, grip.cup, middle, rotation, 1);
}

void FamilyArmIK::Close(Side side, const Cup& cup, Vec3 point, Quat rotation, float weight)
{
    if (cup.Thin()) return HandOf(side).ApplyPose(PoseDef::Of(HandPose::Pen), weight);
    if (weight <= 0) return;
    closed = {side, {point, rotation * Up, cup.radius, cup.grip + Rim, cup.length - cup.grip + Rim}};
    HandOf(side).CurlFingers(closed.second, weight);
}

std::string FamilyArmIK::GripDebug() const
{
    return Ready() && closed.second.radius > 0 ? HandOf(closed.first).Lies(closed.second) : "";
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
    const float arrived = Smooth(WayToCup(side) * 1.5f);
    const Hand hand = HandOf(side);
    const Place wrist = WristFor(side, to, axis, rotation);
    hand.OrientHand(wrist.rotation, arrived);
    hand.ApplyPose(Approaching, Smooth(WayToCup(side) * 2));
    const float away = Distance(hand.Wrist(), wrist.position);
    Close(side, to.cup, axis, rotation, arrived * (1 - Hold01((away - Closed) / Closes)));
}

}
