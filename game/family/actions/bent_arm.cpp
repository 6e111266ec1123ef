#include "game/family/actions/bent_arm.h"

namespace KelboGame::Family::Actions {

using namespace Engine;

constexpr float ShortestReach = 0.02f;    // metres

BentArm BentArm::To(Vec3 shoulder, Vec3 point, float upper, float lower, Vec3 hint)
{
    const float reach = Hold(Distance(point, shoulder), std::max(ShortestReach, std::fabs(upper - lower)),
                             (upper + lower) * LongestReach);
    Vec3 line = Normal(point - shoulder);
    if (line == Vec3{}) line = Forward;
    Vec3 aside = Normal(OnPlane(hint - shoulder, line));
    if (aside == Vec3{}) aside = Normal(OnPlane(-Up, line) + OnPlane(Forward, line) * 0.001f);
    const float along = (upper * upper + reach * reach - lower * lower) / (2 * reach);
    const float off = std::sqrt(std::max(0.f, upper * upper - along * along));
    return {shoulder + line * along + aside * off, shoulder + line * reach, Cross(line, aside)};
}

}
