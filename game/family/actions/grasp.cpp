#include "game/family/actions/grasp.h"

namespace KelboGame::Family::Actions {

using namespace Engine;

namespace {

/// From the palm's centre a cup lies this much towards the fingers, or no thumb could get round it.
constexpr float Turned = 25;                        // degrees
constexpr float FingersUp = 20, FingersDown = 6;    // degrees; lower ones would go through the table

// A thin handle, as one holds a pen: where the fingertips meet, and which way it then points.
constexpr float PinchAlong = 1.05f, PinchAcross = 0.32f, PinchOut = 0.62f;    // in lengths of the palm
constexpr float PenAlong = 0.6f, PenAcross = -0.32f, PenOut = 0.73f;

}

/// The fingers wrap round its front, the index above the others. A wrist bends less when the hand lies on the cup a
/// little aslant.
Quat Grasp::RoundCup(Vec3 axis, Vec3 inward, Vec3 forearm) const
{
    const Vec3 round = side == Animation::RightSide ? Cross(axis, inward) : Cross(inward, axis);
    const Vec3 wish = OnPlane(Normal(forearm), inward);
    const float rise = Hold(90 - Angle(axis, wish), -FingersDown, FingersUp) * Hold01(Length(wish) * 2);
    return Turn(rise, Cross(round, axis)) * Look(Slerp(round, inward, Turned / 90), axis);
}

/// Round its length the hand turns as the wrist likes it best.
Quat Grasp::Pinch(Vec3 axis, Vec3 forearm) const
{
    const Vec3 along = Normal(axis * PenAlong + Normal(OnPlane(forearm, axis)) * std::sqrt(1 - PenAlong * PenAlong));
    return Look(along, OnPlane(axis, along)) * Inverse(Look(Forward, InFrame(0, PenAcross, PenOut)));
}

Vec3 Grasp::GripIn(const Cup& cup) const
{
    if (cup.Thin()) return InFrame(PinchAlong, PinchAcross, PinchOut) * palmLength;
    const float away = cup.radius + PalmThickness, turned = Turned / DegreesPerRadian;
    return InFrame(0.6f * palmLength + away * std::sin(turned), 0, away * std::cos(turned));
}

}
