#include "game/vehicles/bodywork/vehicle_sunroof.h"

#include "engine/data/scene_file.h"
#include "game/vehicles/damage/vehicle_damage.h"

namespace KelboGame::Vehicles {

using Engine::Quat;
using Engine::Vec3;

COMPONENT(VehicleSunroof)

bool VehicleSunroof::DamageBlocked() const
{
    constexpr float Jams = 0.75f;
    const auto* damage = object.Get<VehicleDamage>();
    const auto broken = [this](const VehicleImpactPart& part) {
        return part.id == damagePartId && part.damage >= Jams;
    };
    return damage && std::ranges::any_of(damage->impactParts, broken);
}

void VehicleSunroof::Arrange(float progress) const
{
    constexpr float Below = -0.032f;    // metres: lower than the roof's skin
    const float tilts = Stage(progress, 0, 0.17f), drops = Stage(progress, 0.1f, 0.31f);
    const float slides = Stage(progress, 0.24f, 1);
    const float height = slides < 0.5f ? Engine::Lerp(Below, cassetteHeights.x, 2 * slides)
                                       : Engine::Lerp(cassetteHeights.x, cassetteHeights.y, 2 * slides - 1);
    const Quat tilt = Engine::Turn((1 - drops) * tilts * std::fabs(tiltDegrees), Engine::Right);
    const Vec3 edge = Engine::Forward * frontEdge;
    const Vec3 about = closed.rotation * (edge - tilt * edge);
    panel->SetLocalPlace(
        {closed.position + about + Vec3{slides * slide.x, drops * height, slides * slide.z}, closed.rotation * tilt});
}

}
