#include "engine/animation/rig.h"

#include "engine/data/named.h"
#include "engine/render/model_file.h"

namespace Engine::Animation {

namespace {

[[noreturn]] void Refuse(const std::string& why) { throw BadData("its skeleton is refused, since " + why); }

std::string FileName(Role role)    // files number the finger joints
{
    std::string name = NameOf(role);
    int number = 1;
    for (const char* joint : {"Proximal", "Intermediate", "Distal"}) {
        if (name.ends_with(joint)) name.replace(name.rfind(joint), name.npos, std::to_string(number));
        number++;
    }
    return name;
}

Quat FileRotation(const Render::ModelFile& file, int node)
{
    const auto& n = file.nodes[std::size_t(node)];
    return n.parent < 0 ? n.place.rotation : FileRotation(file, n.parent) * n.place.rotation;
}

}

Rig::Rig(const Render::ModelFile& file)
{
    roles.fill(-1);
    if (file.skins.empty()) Refuse("there is no skeleton");
    const std::vector<int>& joints = file.skins[0].joints;
    for (const int joint : joints) {
        const auto& node = file.nodes[std::size_t(joint)];
        if (Find(node.name) >= 0) Refuse("two bones are called " + node.name);
        const auto parent = std::find(joints.begin(), joints.end(), node.parent);
        const int above = parent == joints.end() ? -1 : int(parent - joints.begin());
        if (above >= std::ssize(bones)) Refuse(node.name + " stands before its parent");
        bones.push_back({node.name, above, {}});
        reference.push_back({file.ToModel(joint).origin, {}});
    }
    for (int role = 0; role < int(Role::Count); role++) roles[std::size_t(role)] = Find(FileName(Role(role)));
    if (IsPerson()) CheckPerson(), TurnArms();

    for (std::size_t i = 0; i < bones.size(); i++) {
        const int parent = bones[i].parent;
        bones[i].rest = parent < 0 ? reference[i] : Seen(reference[std::size_t(parent)], reference[i]);
        axes.push_back(Inverse(FileRotation(file, joints[i])) * reference[i].rotation);
        unbind.push_back(Axes(Seen(reference[i], {})));
    }
    std::vector<bool> needed(bones.size());
    for (const Role end : {Role::Head, Role::LeftHand, Role::RightHand, Role::LeftFoot, Role::RightFoot})
        for (int bone = (*this)[end]; bone >= 0; bone = bones[std::size_t(bone)].parent)
            needed[std::size_t(bone)] = true;
    for (std::size_t i = 0; i < bones.size(); i++)
        if (needed[i]) trunk.push_back(int(i));
}

int Rig::Find(std::string_view name) const
{
    for (std::size_t i = 0; i < bones.size(); i++)
        if (bones[i].name == name) return int(i);
    const Role role = RoleNamed(name);
    return role == Role::Count ? -1 : (*this)[role];
}

float Rig::BodySize() const { return (*this)[Role::Hips] < 0 ? 0 : At(Role::Hips).y; }
float Rig::AnkleHeight(Side side) const { return (*this)[Role::LeftFoot] < 0 ? 0 : At(Role::LeftFoot + side).y; }

void Rig::CheckPerson() const
{
    for (int role = 0; role < int(Role::Count); role++)
        if (roles[std::size_t(role)] < 0 && (role < int(Role::LeftEye) || role > int(Role::Jaw)))
            Refuse("there is no bone " + NameOf(Role(role)));
    if (At(Role::Head).y < At(Role::Hips).y + 0.2f) Refuse("it does not stand upright");
    for (const Side side : {LeftSide, RightSide}) {
        if (At(Role::LeftToes + side).z < At(Role::LeftFoot + side).z + 0.03f) Refuse("its toes do not point ahead");
        if ((At(Role::LeftHand + side).x < 0) != (side == LeftSide)) Refuse("left and right are exchanged");
        if (std::fabs(AnkleHeight(side) - 0.09f) > 0.02f) Refuse("its ankles are not 0.09 m above the soles");
        for (int finger = 0; finger < 5; finger++) {
            const auto joint = Joints(side, finger);
            if (Angle(joint[1] - joint[0], joint[2] - joint[1]) > 25 ||
                Angle(joint[2] - joint[1], joint[3] - joint[2]) > 25)
                Refuse("its fingers are bent");
        }
    }
}

std::array<Vec3, 4> Rig::Joints(Side side, int finger) const
{
    const int last = (*this)[Finger(side, finger, 2)];
    const auto tip = std::find_if(bones.begin(), bones.end(), [&](const Bone& bone) { return bone.parent == last; });
    if (tip == bones.end()) Refuse("a finger has no tip");
    return {At(Finger(side, finger, 0)), At(Finger(side, finger, 1)), At(Finger(side, finger, 2)),
            reference[std::size_t(tip - bones.begin())].position};
}

/// The axes are found from where the joints are, not from what the file calls x, y and z.
void Rig::TurnArms()
{
    for (const Side side : {LeftSide, RightSide}) {
        const auto aim = [&](Role role, Vec3 to, Vec3 up) {
            reference[std::size_t((*this)[role])].rotation = Look(to - At(role), up);
        };
        const Vec3 wrist = At(Role::LeftHand + side), knuckle = Joints(side, 2)[0], little = Joints(side, 4)[0];
        const Vec3 across = (Joints(side, 1)[0] - little) * (side == LeftSide ? 1.f : -1.f);
        const Vec3 back = Normal(Cross(knuckle - wrist, across));

        // straight sideways, so that broad and sloping shoulders share one rotation
        reference[std::size_t((*this)[Role::LeftClavicle + side])].rotation = Look(side == LeftSide ? -Right : Right);
        aim(Role::LeftUpperArm + side, At(Role::LeftLowerArm + side), back);
        aim(Role::LeftLowerArm + side, wrist, back);
        aim(Role::LeftHand + side, knuckle, back);
        for (int finger = 0; finger < 5; finger++) {
            const auto joints = Joints(side, finger);
            // a thumb closes over the other fingers, towards a point in front of the little one's root
            const Vec3 up = finger ? back : joints[1] - little + back * 0.06f;
            for (int k = 0; k < 3; k++) aim(Finger(side, finger, k), joints[std::size_t(k) + 1], up);
        }
    }
    for (std::size_t i = 0; i < bones.size(); i++)    // tips go on as their joints
        if (const int parent = bones[i].parent; parent >= 0 && bones[i].name.ends_with("Tip"))
            reference[i].rotation = reference[std::size_t(parent)].rotation;
}

}

namespace Engine {

Animation::Rig AssetFile<Animation::Rig>::Read(const std::string&, const std::string& path)
{
    const auto file = Load<Render::ModelFile>(path);    // skins want it too
    if (!file) throw BadData(path + " has no skeleton that can be read");
    return Named(path, [&] { return Animation::Rig(*file); });
}

}
