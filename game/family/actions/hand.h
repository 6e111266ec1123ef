#pragma once

#include "engine/animation/figure.h"
#include "game/family/actions/grasp.h"
#include "game/family/actions/hand_pose.h"

namespace KelboGame::Family::Actions {

/// What a hand closes round: a cup, a glass, a handle. Its surface goes as far below and above the point on its axis.
struct Cylinder {
    Engine::Vec3 point, axis;
    float radius = 0, below = 0, above = 0;
};

/// The bones of one hand, as they are now.
class Hand {
public:
    Hand(const Engine::Animation::Figure& figure, Engine::Animation::Side side) : figure(figure), side(side) {}

    static constexpr float FingerRadius = 0.0085f;    // metres

    Engine::Vec3 Wrist() const { return Bone().Position(); }
    Engine::Vec3 Along() const { return Bone().Rotation() * Engine::Forward; }    // to the middle knuckle
    Engine::Vec3 PalmNormal() const { return Bone().Rotation() * -Engine::Up; }
    Engine::Vec3 Across() const { return Across(Bone().Rotation()); }    // from the little finger to the index
    Engine::Quat Frame() const { return Engine::Look(Along(), Across()); }
    Engine::Vec3 Forearm() const    // its way
    {
        return Wrist() - Limb(Engine::Animation::Role::LeftLowerArm).Position();
    }
    float PalmLength() const;
    Engine::Vec3 PalmCentre() const { return Wrist() + Along() * (0.6f * PalmLength()); }
    Grasp Grasps() const { return {side, PalmLength()}; }

    void ApplyPose(const PoseDef& pose, float weight) const;
    void OrientHand(Engine::Quat frame, float weight) const;
    void CurlFingers(const Cylinder& round, float weight) const;
    float FingerClearance(int finger, const Cylinder& round) const;    // metres to the surface; 1 beyond its ends
    /// How index and middle finger lie on it: millimetres of each joint from the axis, and of the knuckle along it.
    std::string Lies(const Cylinder& round) const;
    /// A finger bends by so many degrees from its rest, which is that of each joint on the one before.
    void PoseFinger(int finger, const std::array<Engine::Quat, 3>& rest, Engine::Vec3 axis, float degrees) const;

    Engine::Object& Bone() const { return Limb(Engine::Animation::Role::LeftHand); }
    Engine::Object& Limb(Engine::Animation::Role left) const { return *figure.Bone(left + side); }
    Engine::Object& Joint(int finger, int joint) const
    {
        return *figure.Bone(Engine::Animation::Finger(side, finger, joint));
    }

    static float Twist(Engine::Quat turn);    // degrees about z
    /// Between two turns of a hand on its forearm. The short way can be one that no wrist takes.
    static Engine::Quat Turned(Engine::Quat from, Engine::Quat to, float share);
    /// Turns a bone by as much of the shortest turn between two directions.
    static void AimBone(Engine::Object& bone, Engine::Vec3 from, Engine::Vec3 to, float weight);

private:
    Engine::Vec3 Across(Engine::Quat hand) const
    {
        return hand * (side == Engine::Animation::LeftSide ? Engine::Right : -Engine::Right);
    }
    Engine::Vec3 ThumbOver(int finger) const;    // the way of a thumb that lies over this bent finger and the next
    void WrapBone(int finger, int joint, const Cylinder& round, float weight) const;

    const Engine::Animation::Figure& figure;
    const Engine::Animation::Side side;
};

}
