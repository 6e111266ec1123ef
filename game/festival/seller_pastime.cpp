/*
 * Animates a seller between free hands and work with his tool. Frame moves busy towards 0 while a
 * visitor is near and towards 1 otherwise. From that, Pose places the tool and sets goals for
 * hands and gaze, blending the right hand with the goal already there. PutTool also leaves the
 * handle that Pose and then LateFrame use for the wrist and the fingers, so it has to run before
 * both.
 */
#include "game/festival/seller_pastime.h"

#include "engine/data/enum_names.h"
#include "engine/data/scene_file.h"
#include "game/town/shopkeeper_greeting.h"

namespace KelboGame::Festival {

using namespace Engine;
using namespace Animation;

COMPONENT(SellerPastime)

namespace {

constexpr float Turns = 0.8f;           // seconds from work to free hands
constexpr float LongestLean = 0.18f;    // metres

// In his own space; he faces the counter.
constexpr Vec3 OverGoods{0.46f, 1.34f, 0.4f}, OnPage{0.1f, 1.012f, 0.46f};
constexpr Vec3 OtherHand[] = {{-0.3f, 1.005f, 0.4f}, {-0.17f, 1.012f, 0.44f}};    // by work: where it lies

// The tools as their models stand: a duster's handle goes up and its feathers down, a pencil's point is at its origin.
constexpr Vec3 DusterGrip{0, 0.04f, 0}, PencilWay{0.3f, 0.8f, -0.52f};
constexpr float PencilGrip = 0.045f;

/// One wish after another, as if each had moved the hand.
Reach Over(const Reach& first, const Reach& then)
{
    // The later wish takes its full weight and the earlier one keeps what is left. With 0.5 and
    // 0.5, left is 0.25, all is 0.75 and the result lies two thirds of the way to the later one.
    const float left = first.positionWeight * (1 - then.positionWeight), all = left + then.positionWeight;
    if (all <= 0) return first;
    const float share = then.positionWeight / all;
    return {Lerp(first.position, then.position, share), Slerp(first.rotation, then.rotation, share), all, all};
}

}

void SellerPastime::Created()
{
    animator = object.Get<Figure>();
    greeting = object.Get<Town::ShopkeeperGreeting>();
    // Read before anything here moves the tool, since PutTool brings it back to this place.
    if (tool) rest = tool->WorldPlace();
}

void SellerPastime::Frame()
{
    const bool served = greeting && greeting->VisitorNearby();
    busy = Towards(busy, served ? 0 : 1, Clock().Delta() / Turns);
    // Time stands still unless he is fully at work, so after a customer the movement goes on from
    // where it stopped.
    if (busy == 1) time += Clock().Delta();
}

Place SellerPastime::AtWork() const
{
    const Quat facing = object.Rotation();
    if (work == Work::Dusting) {    // along the goods and back, with a flick of the wrist
        const float along = std::sin(time * 0.9f), flick = std::sin(time * 8) * 9;
        const Quat tilt = facing * Turn(-28 * along, Up) * Turn(flick, Forward) * Turn(-52, Right);
        // Subtracting the turned grip puts the grip on the path, not the model's origin, so the
        // duster turns about his hand.
        return {Own(OverGoods + Vec3{0.16f * along, 0.03f * std::sin(time * 4), 0}) - tilt * DusterGrip, tilt};
    }
    // A line takes 3.2 seconds and the fifth is followed by the first. At 7 seconds row is 2 and
    // line is about 0.19.
    const float line = std::fmod(time / 3.2f, 1.f), row = std::fmod(std::floor(time / 3.2f), 5.f);
    const float writes = line < 0.8f ? 1 : 0, back = line < 0.8f ? line / 0.8f : (1 - line) / 0.2f;
    const Vec3 stroke{0.09f * back + 0.002f * std::sin(time * 17), 0.004f * (1 - writes) + 0.001f * std::sin(time * 13),
                      0.03f - 0.012f * row + 0.004f * std::sin(time * 23)};
    return {Own(OnPage + stroke), facing};
}

void SellerPastime::PutTool()
{
    // The second half of busy carries the tool: at 0.75 the argument is 0.5. The first half is for
    // the hand to reach it where it lies.
    const float carried = Smooth(busy * 2 - 1);
    const Place at = AtWork();
    const Place now{Lerp(rest.position, at.position, carried), Slerp(rest.rotation, at.rotation, carried)};
    tool->SetPlace(now);
    if (work == Work::Dusting) {
        const Quat feathersFirst = now.rotation * Turn(180, Forward);
        handle = {0.0125f, 0.1f, {now.position + now.rotation * DusterGrip, feathersFirst}, object.Rotation() * -Right};
    } else {
        const Vec3 way = now.rotation * Normal(PencilWay);
        handle = {0.0037f, 0.04f, {now.position + way * PencilGrip, FromTo(Up, -way)}, object.Rotation() * -Right};
    }
}

void SellerPastime::Pose(int layer)
{
    if (layer != 0 || !tool || !animator->IsPerson()) return;
    // Comes before the test for free hands, so that the tool also gets its resting place in the
    // frame in which he lets go.
    PutTool();
    const float holds = Smooth(busy * 2), works = Smooth(busy * 2 - 1);
    if (holds <= 0) return;
    Goals& goals = animator->goals;
    goals.hand[RightSide] = Over(goals.hand[RightSide], handle.Wrist(*animator, RightSide, holds));
    const Town::Surface counter{{Own(OtherHand[int(work)]), object.Rotation() * Turn(25, Up)}};
    goals.hand[LeftSide] = counter.Wrist(*animator, LeftSide, works);
    if (works > 0) goals.look = {tool->Position() - Up * 0.2f, 0.7f * works, 0.15f, 0.8f, 0.3f, 0.5f};
    Town::LeanToReach(*animator, LongestLean);
}

void SellerPastime::LateFrame()
{
    // Closes the fingers by the same share as Pose uses for the right hand, so grip and reach keep
    // together.
    if (tool && busy > 0 && animator->IsPerson() && !animator->Hidden())
        handle.Close(*animator, RightSide, Smooth(busy * 2));
}

}
