#pragma once

#include "engine/animation/role.h"
#include "engine/data/asset.h"
#include "engine/maths/bounds.h"

#include <array>
#include <vector>

namespace Engine::Render {
struct ModelFile;
}

namespace Engine::Animation {

/// Where something in `above` stands, seen from outside of it.
inline Place Within(const Place& above, const Place& inside)
{
    return {above.position + above.rotation * inside.position, above.rotation * inside.rotation};
}
inline Place Seen(const Place& from, const Place& thing)    // the way back
{
    const Quat back = Inverse(from.rotation);
    return {back * (thing.position - from.position), back * thing.rotation};
}

/// The bones of a model in the axes that goals rest on. In the reference pose trunk and legs have x right, y up and z
/// ahead. A hand has z towards the middle knuckle and y out of its back; arms and fingers have z along the bone, and a
/// positive turn about x closes a finger.
class Rig {
public:
    struct Bone {
        std::string name;
        int parent = -1;    // stands before it in the list
        Place rest;         // in the parent
    };

    std::vector<Bone> bones;         // in the order of the model's skin
    std::vector<Place> reference;    // the same pose, in the figure's space
    std::vector<Affine> unbind;      // from there into the bone
    std::vector<Quat> axes;          // our bone is the file's times this
    std::vector<int> trunk;          // what lies between the root and head, hands and feet, with these

    Rig() { roles.fill(-1); }                       // of nothing
    explicit Rig(const Render::ModelFile& file);    // BadData when a rule is broken

    int operator[](Role role) const { return roles[std::size_t(role)]; }    // -1 when there is none
    int Find(std::string_view name) const;                                  // of a role or of the file
    bool IsPerson() const { return (*this)[Role::LeftUpperArm] >= 0; }      // animals have no arms
    float BodySize() const;
    float AnkleHeight(Side side) const;

private:
    std::array<int, std::size_t(Role::Count)> roles;

    Vec3 At(Role role) const { return reference[std::size_t((*this)[role])].position; }
    std::array<Vec3, 4> Joints(Side side, int finger) const;    // with the tip
    void CheckPerson() const;
    void TurnArms();
};

}

/// Load<Rig>("models/people/dadi")
template<> struct Engine::AssetFile<Engine::Animation::Rig> {
    static constexpr const char* Ending = ".glb";
    static Animation::Rig Read(const std::string&, const std::string& path);
};
