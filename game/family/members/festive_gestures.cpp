#include "game/family/members/festive_gestures.h"

namespace KelboGame::Family {

using namespace Engine;
using Animation::Goals;
using Animation::Side;

namespace {

constexpr float Quiet = 0.49f, Speaking = 0.77f;    // how far a hand waves
constexpr float Sway = 0.012f;                      // metres
constexpr float Comes = 0.35f;                      // seconds until the hands are there, and gone
constexpr float Claps = 17, Bounces = 9;            // radians a second

float Outwards(Side side) { return side == Animation::RightSide ? 1.f : -1.f; }

/// Shares of his height, from his feet.
Vec3 At(const FestiveGestures::Person& person, Vec3 shares)
{
    return person.feet.position + person.feet.rotation * shares * person.head;
}

}

void FestiveGestures::Pose(Animation::Figure& figure, const Person& person, double now) const
{
    const float weight = Smooth(Hold01(float(std::min(now - begins, ends - now)) / Comes));
    const float t = float(now) + person.offset;
    if (weight <= 0) return Wave(figure.goals, person, float(now));
    if (person.child) ThrowArmsUp(figure.goals, person, t, weight);
    else Clap(figure.goals, person, t, weight);
}

void FestiveGestures::Wave(Goals& goals, const Person& person, float now) const
{
    const float t = person.offset + now * (0.87f + 0.035f * person.offset);
    const Side side = std::sin(0.4f * t) > 0 ? Animation::RightSide : Animation::LeftSide;
    const float raised = Smooth((std::sin(t) - 0.45f) * 1.85f) * (person.speaks ? Speaking : Quiet);
    const Quat open = person.feet.rotation * Turn(-75, Right);    // fingers up, the palm ahead
    goals.hand[side] = {At(person, {0.16f * Outwards(side), 0.73f, 0.25f}), open, raised, raised};
    goals.body.position += person.feet.rotation * Right * (std::sin(0.72f * t) * Sway);
}

void FestiveGestures::Clap(Goals& goals, const Person& person, float now, float weight) const
{
    const float apart = 0.018f + 0.05f * (0.5f + 0.5f * std::sin(now * Claps));
    for (const Side side : {Animation::LeftSide, Animation::RightSide}) {
        const float out = Outwards(side);
        const Quat palm =
            person.feet.rotation * Turn(-50, Right) * Turn(-90 * out, Forward);    // towards the other one
        goals.hand[side] = {At(person, {apart * out, 0.74f, 0.21f}), palm, weight, weight};
        goals.elbow[side] = {At(person, {0.28f * out, 0.58f, 0.05f}), weight};
    }
}

void FestiveGestures::ThrowArmsUp(Goals& goals, const Person& person, float now, float weight) const
{
    const float bounce = std::fabs(std::sin(now * Bounces / 2)) * 0.05f;
    for (const Side side : {Animation::LeftSide, Animation::RightSide}) {
        const float out = Outwards(side);
        const Quat palm = person.feet.rotation * Turn(-90, Right);
        goals.hand[side] = {At(person, {0.3f * out, 1.1f + bounce, 0.08f}), palm, weight, weight};
        goals.elbow[side] = {At(person, {0.36f * out, 0.85f, 0.1f}), weight};
    }
    goals.body.position += Up * (bounce * weight * 0.5f);
}

}
