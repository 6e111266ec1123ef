#pragma once

#include "engine/core/event.h"
#include "engine/render/model.h"
#include "game/vehicles/city_vehicle_state.h"
#include "game/vehicles/damage/vehicle_impact_part.h"

namespace KelboGame::Vehicles {

class CityVehicle;

/// The lamps as far as blows concern them. VehicleLights answers; it stands on the vehicle's own object.
class DamagedLamps {
public:
    virtual void ShowLamp(std::string_view node, bool on) = 0;    // it broke off, or is back: all that glows with it
    virtual void Repaired() = 0;

protected:
    ~DamagedLamps() = default;
};

/// What blows do to a vehicle: dents, cracks, loose lids, broken lamps, smoke. It stands beside CityVehicle, on cars of
/// the player and of the traffic alike.
class VehicleDamage final : public Engine::Component {
public:
    static constexpr std::size_t MaxDents = 12;

    /// `inward` points into the vehicle. False when that was too weak, or too soon after the last one.
    bool Impact(Engine::Vec3 point, Engine::Vec3 inward, float metresPerSecond);

    Engine::Event<Engine::Vec3, float> Impacted;    // the point in the world, and its strength from 0 to 1
    Engine::Event<> SurfaceChanged;                 // the skin, or what hangs on it

    // what has become of it
    float LocalDamage(Engine::Vec3 point) const;    // 0 to 1, at a point in the vehicle's space
    int DentCount() const { return int(dents.size()); }
    int Damaged(VehicleImpactKind kind) const;    // so many of its parts
    std::vector<VehicleImpactPart> impactParts;

    /// Where a corner of a panel lies now, in the vehicle's space: for what sits in the metal. None before the panel's
    /// corners are known.
    std::optional<Engine::Vec3> CornerNow(std::string_view node, std::size_t corner) const;

    // kept, and made good
    void SaveTo(CityVehicleState& state) const;
    void LoadFrom(const CityVehicleState& state);    // its condition is the caller's
    void Repair();
    void ReleasePooledMeshes();    // of one of the traffic that is put away

private:
    std::vector<VehicleDent> dents;

public:
    FIELDS(VehicleDamage, impactParts, DentCount)
};

}
