#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Engine::Animation {

/// What a bone is in a body. The numbers stand in content and must stay.
enum class Role : std::uint8_t {
    Hips,
    LeftUpperLeg,
    RightUpperLeg,
    LeftLowerLeg,
    RightLowerLeg,
    LeftFoot,
    RightFoot,
    Spine,
    Chest,
    Neck,
    Head,
    LeftClavicle,
    RightClavicle,
    LeftUpperArm,
    RightUpperArm,
    LeftLowerArm,
    RightLowerArm,
    LeftHand,
    RightHand,
    LeftToes,
    RightToes,
    LeftEye,
    RightEye,
    Jaw,
    LeftThumbProximal,    // then intermediate and distal, index, middle, ring and little finger
    RightThumbProximal = 39,
    UpperChest = 54,
    Count
};

enum Side { LeftSide, RightSide };

/// The same part of the other side comes next: Role::LeftFoot + side.
constexpr Role operator+(Role role, int steps) { return Role(int(role) + steps); }

/// Joint 0 is the one at the palm; finger 0 is the thumb, 4 the little one.
constexpr Role Finger(Side side, int finger, int joint)
{
    return Role::LeftThumbProximal + (side * 15 + finger * 3 + joint);
}

const std::string& NameOf(Role role);     // "LeftIndexProximal"
Role RoleNamed(std::string_view name);    // Count when there is none

}
