#include "game/vehicles/bodywork/vehicle_roof.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/damage/vehicle_damage.h"
#include "game/vehicles/damage/vehicle_loose_panel.h"

/// How damage is kept from one play to the next, and made good.
namespace KelboGame::Vehicles {

using Engine::Hold01;
using Engine::Vec3;

namespace {

constexpr float Farthest = 10;    // metres from the vehicle's origin; what is saved beyond is nonsense
constexpr float Widest = 2.5f;    // metres of a dent
bool Sound(Vec3 point)
{
    return std::isfinite(point.x) && std::isfinite(point.y) && std::isfinite(point.z) && Length(point) <= Farthest;
}

bool Sound(const VehicleDent& dent)
{
    const Vec3 way = dent.direction;
    return Sound(dent.point) && std::isfinite(dent.strength) && std::isfinite(Dot(way, way)) && Dot(way, way) >= 0.001f;
}

}

void VehicleDamage::SaveTo(CityVehicleState& state) const
{
    const float scale = std::max(savedBodyScale, 0.01f);
    state.dents = dents;
    for (VehicleDent& dent : state.dents) dent.point = dent.point / scale, dent.radius /= scale;
    state.brokenParts = std::int32_t(broken);
    if (const auto* roof = object.Get<IVehicleRoof>(); roof && roof->Available())
        state.hasRoofState = true, state.roofOpen = roof->OpenRequested();
    state.parts.clear();
    for (const VehicleImpactPart& part : impactParts)
        if (part.damage > 0) state.parts.push_back({part.id, part.damage, part.strike / scale, part.detached});
}

void VehicleDamage::LoadFrom(const CityVehicleState& state)
{
    ResetVisuals();
    if (auto* roof = object.Get<IVehicleRoof>(); roof && state.hasRoofState) roof->Restore(state.roofOpen);
    const float scale = std::max(savedBodyScale, 0.01f);
    for (const VehicleDent& saved : state.dents) {
        if (dents.size() == MaxDents) break;
        if (!Sound(saved)) continue;
        const float radius = std::isfinite(saved.radius) ? Engine::Hold(saved.radius * scale, 0, Widest) : 0;
        dents.push_back({saved.point * scale, Normal(saved.direction), Hold01(saved.strength), radius});
    }
    earlier = dents;
    broken = std::uint32_t(state.brokenParts);
    for (std::size_t i = 0; i < std::min(breakableParts.size(), MostLamps); i++)
        if (broken >> i & 1) BreaksOff(breakableParts[i]) ? Show(breakableParts[i], false) : void(broken &= ~(1u << i));
    for (const VehiclePartDamage& saved : state.parts) {
        const auto part = std::ranges::find(impactParts, saved.id, &VehicleImpactPart::id);
        if (part == impactParts.end() || !std::isfinite(saved.damage) || !Sound(saved.strike)) continue;
        part->damage = Hold01(saved.damage), part->strike = saved.strike * scale, part->detached = saved.detached;
        ApplyPart(*part);
    }
    if (Live()) GiveWay();
    SurfaceChanged();
}

void VehicleDamage::ResetVisuals()
{
    applying.Stop();
    dents.clear(), earlier.clear(), pending.clear(), sources.clear();
    broken = 0, nextImpact = 0, lastImpact = 0, smokeUntil = 0;
    for (const Cracks& crack : cracks)
        if (crack.overlay) Destroy(Engine::Ref(crack.overlay->object));
    cracks.clear();
    for (VehicleImpactPart& part : impactParts) {
        if (part.loosePanel) Destroy(Engine::Ref(part.loosePanel->object));
        part.loosePanel = {}, part.damage = 0, part.detached = false, part.strike = {};
    }
    for (Panel& panel : surfaces) {
        panel.dented = nullptr;
        if (!panel.model) continue;
        std::erase_if(panel.model->changes,
                      [&](const auto& change) { return change.node == panel.node && !panel.hidden; });
    }
    SeeFromAfar();
    if (engineBay) engineBay->SetActive(false);
    ClearDebris();
    effects.Stop();
    SurfaceChanged();
}

void VehicleDamage::Repair()
{
    if (vehicle) vehicle->condition = 1;
    ResetVisuals();
    Repaired();
}

void VehicleDamage::ReleasePooledMeshes()
{
    if (!object.InPlay() && (!dents.empty() || broken)) ResetVisuals();
}

}
