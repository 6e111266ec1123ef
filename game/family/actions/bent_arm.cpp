#include "game/family/actions/bent_arm.h"

namespace KelboGame::Family::Actions {

using namespace Engine;

namespace {

constexpr float ShortestReach = 0.02f;    // metres
constexpr float LongestReach = 0.999f;    // of an arm's length: a straight elbow has no side to bend to
constexpr float Softly = 0.03f;           // the last part of it

/// An elbow would snap open and shut when its hand passes the end of its reach.
float Soft(float distance, float length)
{
    const float soft = length * Softly, beyond = distance - (length - soft);
    return beyond > 0 ? length - soft * std::exp(-beyond / soft) : distance;
}

}

BentArm BentArm::To(Vec3 shoulder, Vec3 point, float upper, float lower, Vec3 hint)
{
    const float reach = std::max(
        {ShortestReach, std::fabs(upper - lower), Soft(Distance(point, shoulder), (upper + lower) * LongestReach)});
    Vec3 line = Normal(point - shoulder);
    if (line == Vec3{}) line = Forward;
    Vec3 aside = Normal(OnPlane(hint - shoulder, line));
    if (aside == Vec3{}) aside = Normal(OnPlane(-Up, line) + OnPlane(Forward, line) * 0.001f);
    const float along = (upper * upper + reach * reach - lower * lower) / (2 * reach);
    const float off = std::sqrt(std::max(0.f, upper * upper - along * along));
    return {shoulder + line * along + aside * off, shoulder + line * reach, Cross(line, aside)};
}

}
