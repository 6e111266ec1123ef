#include "engine/animation/role.h"

#include <algorithm>
#include <array>

namespace Engine::Animation {

namespace {

using Names = std::array<std::string, std::size_t(Role::Count)>;

const Names& AllNames()
{
    static const Names all = [] {
        Names names{"Hips",          "LeftUpperLeg", "RightUpperLeg", "LeftLowerLeg", "RightLowerLeg", "LeftFoot",
                    "RightFoot",     "Spine",        "Chest",         "Neck",         "Head",          "LeftClavicle",
                    "RightClavicle", "LeftUpperArm", "RightUpperArm", "LeftLowerArm", "RightLowerArm", "LeftHand",
                    "RightHand",     "LeftToes",     "RightToes",     "LeftEye",      "RightEye",      "Jaw"};
        for (const Side side : {LeftSide, RightSide})
            for (int finger = 0; finger < 5; finger++)
                for (int joint = 0; joint < 3; joint++) {
                    static constexpr const char* fingers[] = {"Thumb", "Index", "Middle", "Ring", "Little"};
                    static constexpr const char* joints[] = {"Proximal", "Intermediate", "Distal"};
                    names[std::size_t(Finger(side, finger, joint))] =
                        std::string(side == LeftSide ? "Left" : "Right") + fingers[finger] + joints[joint];
                }
        names[std::size_t(Role::UpperChest)] = "UpperChest";
        return names;
    }();
    return all;
}

}

const std::string& NameOf(Role role) { return AllNames()[std::size_t(role)]; }

Role RoleNamed(std::string_view name)
{
    const Names& names = AllNames();
    return Role(std::find(names.begin(), names.end(), name) - names.begin());
}

}
