#include "game/town/services/handle.h"

#include "game/family/actions/hand.h"

namespace KelboGame::Town {

using namespace Engine;
using namespace Animation;
using Family::Actions::Cup;
using Family::Actions::Grasp;
using Family::Actions::Hand;
using Family::Actions::HandPose;
using Family::Actions::PoseDef;

namespace {

constexpr float StraightArm = 0.97f;    // of its length
constexpr float Bow = 45;               // degrees, at most

/// A hand's frame has y from the little finger to the index; its bone has y out of the back.
Quat BoneOf(Quat frame, Side side) { return frame * Turn(side == RightSide ? -90 : 90, Forward); }

Cup CupOf(const Handle& handle) { return {handle.radius, handle.length / 2, handle.length}; }

}

Reach Handle::Wrist(const Figure& figure, Side side, float weight) const
{
    const Hand hand(figure, side);
    const Grasp grasp = hand.Grasps();
    const Vec3 axis = place.rotation * Up, forearm = place.position - hand.Limb(Role::LeftUpperArm).Position();
    const Quat frame =
        CupOf(*this).Thin() ? grasp.Pinch(axis, forearm) : grasp.RoundCup(axis, Normal(OnPlane(palm, axis)), forearm);
    return {place.position - frame * grasp.GripIn(CupOf(*this)), BoneOf(frame, side), weight, weight};
}

void Handle::Close(const Figure& figure, Side side, float weight) const
{
    const Hand hand(figure, side);
    if (CupOf(*this).Thin()) hand.ApplyPose(PoseDef::Of(HandPose::Pen), weight);
    else hand.CurlFingers({place.position, place.rotation * Up, radius, length / 2, length / 2}, weight);
}

Reach Surface::Wrist(const Figure& figure, Side side, float weight) const
{
    const float palm = Hand(figure, side).PalmLength();
    const Vec3 middle = place.rotation * Vec3{0, Grasp::PalmThickness, -palm};
    return {place.position + middle, place.rotation, weight, weight};
}

void LeanToReach(Figure& figure, float most)
{
    Goals& goals = figure.goals;
    const Vec3 hips = figure.Bone(Role::Hips)->Position(), shift = goals.body.position - hips;
    const Vec3 ahead = figure.object.Rotation() * Forward;
    float missing = 0, back = 0.4f;
    for (const Side side : {LeftSide, RightSide}) {
        const Reach& hand = goals.hand[side];
        if (hand.positionWeight <= 0) continue;
        const auto length = [&](Role role) { return Length(figure.Bone(role + side)->LocalPosition()); };
        const float arm = StraightArm * (length(Role::LeftLowerArm) + length(Role::LeftHand));
        const Vec3 shoulder = figure.Bone(Role::LeftUpperArm + side)->Position() + shift,
                   way = hand.position - shoulder;
        const float along = Dot(way, ahead),
                    reach = std::sqrt(std::max(arm * arm + along * along - Dot(way, way), 0.f));
        missing = std::max(missing, (along - reach) * hand.positionWeight);
        back = std::max(shoulder.y - hips.y - shift.y, 0.2f);
    }
    missing = std::min(missing, most);
    if (missing <= 0) return;
    const float bow = std::min(std::asin(std::min(missing / back, 1.f)) * DegreesPerRadian, Bow);
    for (const Role role : {Role::Spine, Role::Chest})
        if (const Object* bone = figure.Bone(role)) goals.SetBone(role, Turn(bow / 2, Right) * bone->LocalRotation());
}

}
