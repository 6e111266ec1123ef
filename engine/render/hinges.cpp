#include "engine/render/hinges.h"

#include "engine/render/model_file.h"

#include <algorithm>
#include <cmath>

namespace Engine::Render {

namespace {

constexpr float Bulge = 0.015f;    // of the upper limb's length, when it is bent by 60 degrees

}

std::vector<Hinge> Hinges(const ModelFile& file)
{
    std::vector<Hinge> hinges;
    if (file.skins.empty()) return hinges;
    const std::vector<int>& joints = file.skins[0].joints;
    for (std::size_t i = 0; i < joints.size(); i++) {
        const ModelFile::Node& node = file.nodes[std::size_t(joints[i])];
        if (!node.name.ends_with("LowerArm") && !node.name.ends_with("LowerLeg")) continue;
        const auto above = std::ranges::find(joints, node.parent);
        const auto after =
            std::ranges::find_if(joints, [&](int joint) { return file.nodes[std::size_t(joint)].parent == joints[i]; });
        if (above == joints.end() || after == joints.end()) continue;
        const auto at = [&](int joint) { return file.ToModel(joint).origin; };
        hinges.push_back(
            {std::uint8_t(above - joints.begin()), std::uint8_t(i), at(joints[i]), at(*above), at(*after)});
    }
    return hinges;
}

Affine Halfway(const Hinge& hinge, std::span<const Affine> joints)
{
    const Affine &a = joints[hinge.above], &b = joints[hinge.below];
    const auto turn = [](const Affine& of) { return FromAxes(Normal(of.x), Normal(of.y), Normal(of.z)); };
    const auto size = [](const Affine& of) { return std::cbrt(std::fabs(Dot(Cross(of.x, of.y), of.z))); };
    Affine half = Axes({{}, Slerp(turn(a), turn(b), 0.5f)}, One * ((size(a) + size(b)) / 2));
    const Vec3 at = (a.Point(hinge.at) + b.Point(hinge.at)) / 2, up = a.Point(hinge.before) - at;
    const Vec3 inwards = Normal(up) + Normal(b.Point(hinge.after) - at);
    half.origin = at - inwards * (Length(up) * Bulge) - half.Vector(hinge.at);
    return half;
}

}
