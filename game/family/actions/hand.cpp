#include "game/family/actions/hand.h"

namespace KelboGame::Family::Actions {

using namespace Engine;
using Animation::Role;

namespace {

constexpr float Clearance = 0.004f;    // metres: bones are chords, and the flesh between two joints lies deeper

constexpr float ThumbThicker = 0.003f;
constexpr float ThumbRise = 0.15f;    // along the cup, for each metre round it

/// Where the next joint of a finger lands on a cylinder when its bone starts here and is that long.
Vec3 NextJoint(const Cylinder& round, Vec3 joint, float length, Vec3 natural)
{
    const Vec3 own = joint + natural * length;
    const float height = Dot(round.axis, joint - round.point);
    if (height < -round.below || height > round.above) return own;
    const Vec3 foot = round.point + round.axis * height, out = joint - foot;
    const float surface = round.radius + Hand::FingerRadius + Clearance, rise = Dot(natural, round.axis);
    const Vec3 heading = OnPlane(natural, round.axis);
    if (Length(out) < 0.9f * surface || Dot(heading, heading) < 1e-8f) return own;

    const float away = std::max(Length(out), surface), travel = length * std::sqrt(std::max(0.f, 1 - rise * rise));
    const Vec3 ray = Normal(out);
    Vec3 sideways = Cross(round.axis, ray);
    if (Dot(heading, sideways) < 0) sideways = -sideways;
    const auto on = [&](float along) {
        return foot + ray * along + sideways * std::sqrt(std::max(0.f, surface * surface - along * along));
    };
    const Vec3 up = round.axis * (rise * length);
    const float along = (surface * surface + away * away - travel * travel) / (2 * away);
    if (std::fabs(along) <= surface && surface >= away - travel) return on(along) + up;
    const Vec3 tangent = on(surface * surface / away);    // it falls short, and lies along the way there
    return joint + Normal(tangent - joint) * travel + up;
}

}

float Hand::PalmLength() const { return Hold(Length(Joint(2, 0).LocalPosition()), 0.05f, 0.13f); }

void Hand::AimBone(Object& bone, Vec3 from, Vec3 to, float weight)
{
    bone.SetRotation(Slerp(Quat{}, FromTo(from, to), weight) * bone.Rotation());
}

float Hand::Twist(Quat turn) { return Wrap(2 * std::atan2(turn.z, turn.w) * DegreesPerRadian); }

Quat Hand::Turned(Quat from, Quat to, float share)
{
    const float before = Twist(from), after = Twist(to);
    const Quat bent = Slerp(from * Turn(-before, Forward), to * Turn(-after, Forward), share);
    return bent * Turn(Lerp(before, after, share), Forward);
}

/// Forearm and wrist share the turn from elbow to hand, or the skin wrings at one of them.
void Hand::OrientHand(Quat frame, float weight) const
{
    if (weight <= 0) return;
    Object &hand = Bone(), &forearm = Limb(Role::LeftLowerArm);
    const Quat wanted = frame * Inverse(Frame()) * hand.Rotation();
    const float turned = Twist(forearm.LocalRotation()), rest = Twist(Inverse(forearm.Rotation()) * wanted);
    const float whole = Wrap(turned + rest);
    const Quat now = Slerp(hand.Rotation(), wanted, weight);
    forearm.SetLocalRotation(forearm.LocalRotation() * Turn((whole / 2 - turned) * weight, Forward));
    hand.SetRotation(now);
}

void Hand::ApplyPose(const PoseDef& pose, float weight) const
{
    const Vec3 along = Along(), across = Across(), palm = PalmNormal();
    for (const std::size_t finger : {1u, 2u, 3u, 4u, 0u}) {    // the thumb lies over the others
        Vec3 straight = Turn(side == Animation::RightSide ? pose.spread[finger] : -pose.spread[finger], palm) * along;
        if (finger == 0) {
            straight = Normal(along * pose.thumb.x + across * pose.thumb.y + palm * pose.thumb.z);
            if (pose.tucks) straight = Slerp(straight, ThumbOver(pose.tucks), weight);
        }
        float bent = 0;
        for (std::size_t k = 0; k < 3; k++) {
            Object& bone = Joint(int(finger), int(k));
            bent += pose.curl[finger][k];
            AimBone(bone, bone.Rotation() * Forward, Turn(bent, Cross(straight, palm)) * straight, weight);
        }
    }
}

Vec3 Hand::ThumbOver(int finger) const
{
    Vec3 sum;
    for (int k = 0; k < 4; k++) sum += Joint(finger + k / 2, 1 + k % 2).Position();
    return Normal(sum / 4 + PalmNormal() * 0.014f - Joint(0, 0).Position());
}

/// The fingers go round the front, the thumb round the other side.
void Hand::CurlFingers(const Cylinder& round, float weight) const
{
    if (weight <= 0) return;
    Cylinder thicker = round;
    thicker.radius += ThumbThicker;
    for (int finger = 0; finger < 5; finger++)
        for (int k = 0; k < 3; k++) WrapBone(finger, k, finger ? round : thicker, weight);
}

void Hand::WrapBone(int finger, int k, const Cylinder& round, float weight) const
{
    Object& bone = Joint(finger, k);
    const float middle = Length(Joint(finger, 2).LocalPosition());
    const float length = k == 0 ? Length(Joint(finger, 1).LocalPosition()) : k == 1 ? middle : 0.85f * middle;
    const Vec3 along = bone.Rotation() * Forward;
    Vec3 heading = along;
    if (finger == 0)    // up the cup a little, wherever it hung before
        heading = Normal(Normal(OnPlane(k == 0 ? PalmNormal() : along, round.axis)) + round.axis * ThumbRise);
    AimBone(bone, along, NextJoint(round, bone.Position(), length, heading) - bone.Position(), weight);
}

std::string Hand::Lies(const Cylinder& round) const
{
    const auto millimetres = [](float metres) { return std::to_string(std::lround(metres * 1000)); };
    std::string told = "thumb-wrap ";
    for (const int finger : {1, 2}) {
        told += "f" + std::to_string(finger) + "[k";
        for (const int k : {0, 1, 2})
            told += std::array{"", " m", " d"}[std::size_t(k)] +
                    millimetres(Length(OnPlane(Joint(finger, k).Position() - round.point, round.axis)));
        told += " h" + millimetres(Dot(Joint(finger, 0).Position() - round.point, round.axis)) + "] ";
    }
    return told;
}

void Hand::PoseFinger(int finger, const std::array<Quat, 3>& rest, Vec3 axis, float degrees) const
{
    constexpr float Bends[] = {1, 1.1f, 0.8f};    // backwards only the knuckle does
    for (int k = 0; k < 3; k++) Joint(finger, k).SetLocalRotation(rest[std::size_t(k)]);
    for (int k = 0; k < 3; k++) {
        Object& bone = Joint(finger, k);
        bone.SetRotation(Turn(Bends[k] * (k ? std::max(degrees, 0.f) : degrees), axis) * bone.Rotation());
    }
}

float Hand::FingerClearance(int finger, const Cylinder& round) const
{
    const Vec3 root = Joint(finger, 0).Position(), middle = Joint(finger, 1).Position(),
               last = Joint(finger, 2).Position();
    const Vec3 tip = last + Joint(finger, 2).Rotation() * Forward * (0.8f * Distance(last, middle));
    float least = 1;
    for (const Vec3 at : {(root + middle) / 2, middle, (middle + last) / 2, last, (last + tip) / 2, tip}) {
        const float height = Dot(at - round.point, round.axis);
        if (height < -round.below || height > round.above) continue;
        least = std::min(least, Length(OnPlane(at - round.point, round.axis)) - round.radius - FingerRadius);
    }
    return least;
}

}
