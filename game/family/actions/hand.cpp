#include "game/family/actions/hand.h"

namespace KelboGame::Family::Actions {

using namespace Engine;
using Animation::Role;

namespace {

constexpr float Clearance = 0.004f;    // metres: bones are chords, and the flesh between two joints lies deeper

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
    Vec3 round_ = Cross(round.axis, ray);
    if (Dot(heading, round_) < 0) round_ = -round_;
    const auto on = [&](float along) {
        return foot + ray * along + round_ * std::sqrt(std::max(0.f, surface * surface - along * along));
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

/// The forearm takes half of the twist, or the skin wrings at the wrist.
void Hand::OrientHand(Quat frame, float weight) const
{
    if (weight <= 0) return;
    Object &hand = Bone(), &forearm = Limb(Role::LeftLowerArm);
    const auto twist = [&](Quat of) {
        const Quat turn = Inverse(forearm.Rotation()) * of;
        return 2 * std::atan2(turn.z, turn.w) * DegreesPerRadian;
    };
    const Quat wanted = Slerp(Quat{}, frame * Inverse(Frame()), weight) * hand.Rotation();
    const float wrung = Wrap(twist(wanted) - twist(hand.Rotation()));
    forearm.SetLocalRotation(forearm.LocalRotation() * Turn(wrung / 2, Forward));
    hand.SetRotation(wanted);
}

Vec3 Hand::ThumbOver(int finger) const
{
    Vec3 sum;
    for (int k = 0; k < 4; k++) sum += Joint(finger + k / 2, 1 + k % 2).Position();
    return Normal(sum / 4 + PalmNormal() * 0.014f - Joint(0, 0).Position());
}

void Hand::CurlFingers(const Cylinder& round, float weight) const
{
    if (weight <= 0) return;
    const Vec3 back = Normal(round.axis * 0.4f - Along() * 0.85f);    // against the fingers and up the cup
    Object& thumb = Joint(0, 0);
    AimBone(thumb, thumb.Rotation() * Forward, back, 0.8f * weight);
    for (int finger = 0; finger < 5; finger++) WrapFinger(finger, round, weight);
}

void Hand::WrapFinger(int finger, const Cylinder& round, float weight) const
{
    for (int k = 0; k < 3; k++) {
        Object& bone = Joint(finger, k);
        const float middle = Length(Joint(finger, 2).LocalPosition());
        const float length = k == 0 ? Length(Joint(finger, 1).LocalPosition()) : k == 1 ? middle : 0.85f * middle;
        const Vec3 along = bone.Rotation() * Forward;
        AimBone(bone, along, NextJoint(round, bone.Position(), length, along) - bone.Position(), weight);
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
