#include "game/town/city_showroom_seat_pose.h"

#include "engine/data/scene_file.h"
#include "game/town/city_showroom_reception.h"

namespace KelboGame::Town {

using namespace Engine;
using namespace Animation;

COMPONENT(CityShowroomSeatPose)

namespace {

constexpr float Changes = 0.25f;    // seconds

float SeatWeight(const Figure::Playing& playing)
{
    if (playing.state == CityShowroomSeatPose::Seated) return 1;
    const float way = Smooth(Hold01(float(playing.share)));
    return playing.state == CityShowroomSeatPose::SitDown   ? way
           : playing.state == CityShowroomSeatPose::StandUp ? 1 - way
                                                            : 0;
}

}

void CityShowroomSeatPose::Created()
{
    animator = object.Get<Figure>();
    animator->SetNumber(CityShowroomReception::VisitorPresent, 0);
    animator->Play(Seated);
}

void CityShowroomSeatPose::Frame()
{
    if (animator->Fading()) return;
    const auto [state, share] = animator->Now();
    const bool visitor = animator->Number(CityShowroomReception::VisitorPresent) > 0;
    if (state == Seated && visitor) animator->Fade(StandUp, Changes);
    else if (state == StandUp && share >= 1) animator->Fade(CityShowroomReception::Standing, Changes);
    else if (state == CityShowroomReception::Standing && !visitor) animator->Fade(SitDown, Changes);
    else if (state == SitDown && share >= 1) animator->Fade(Seated, Changes);
}

float CityShowroomSeatPose::Sits() const
{
    const float now = SeatWeight(animator->Now());
    return animator->Fading() ? Lerp(now, SeatWeight(animator->Next()), animator->FadeShare()) : now;
}

void CityShowroomSeatPose::Pose(int)
{
    if (!animator) return;    // the figure may pose before this is created
    const Object* frame = chair ? chair->Parent() : nullptr;
    const Object* hips = animator->Bone(Role::Hips);
    const float weight = frame && hips ? Sits() : 0;
    if (weight <= 0) return;
    const auto along = [&](Vec3 way) { return frame->ToWorld().Vector(way); };
    Goals& goals = animator->goals;
    const Vec3 seat = chair->ToWorld().Point({0, 0.5f, -0.045f}) + along({0, 0.075f, 0});
    goals.body.position += (seat - hips->Position()) * weight;
    for (const Side side : {LeftSide, RightSide}) {
        const float out = side == LeftSide ? -1.f : 1.f;
        const Quat turned = chair->Rotation() * Turn(6 * out, Up);
        goals.foot[side] = {chair->Position() + along({0.14f * out, 0.095f, 0.47f}), turned, weight, weight};
    }
    RestHands(weight);
}

/// A finger taps on the tablet now and then.
void CityShowroomSeatPose::RestHands(float weight)
{
    Vec3 left{-0.19f, 0.54f, 0.3f}, right{0.19f, 0.54f, 0.3f};
    if (workTablet) {
        const float tap = std::max(0.f, float(std::sin(2.6 * Clock().Now())));
        left = {-0.14f, 0.02f, -0.035f};
        right = {0.13f, 0.018f + 0.025f * tap * tap * tap, -0.025f};
        animator->goals.look = {workTablet->Position(), 0.45f * weight, 0.08f, 0.8f, 0.25f, 0.45f};
    }
    const Object& from = workTablet ? *workTablet : *chair;
    for (const auto& [side, way] : {std::pair(LeftSide, left), std::pair(RightSide, right)}) {
        Reach& hand = animator->goals.hand[side];
        hand.position = from.Position() + chair->Parent()->ToWorld().Vector(way);
        hand.positionWeight = 0.8f * weight;
    }
}

}
