#include "game/vehicles/vehicle_profile.h"

namespace KelboGame::Vehicles {

Engine::Asset<VehicleProfile> VehicleProfile::Of(const std::string& vehicleId)
{
    const std::string file = "vehicles/" + vehicleId;
    return Engine::IsThere<VehicleProfile>(file) ? Engine::Load<VehicleProfile>(file) : Engine::Asset<VehicleProfile>();
}

float VehicleProfile::EngineTorque(float rpm) const
{
    constexpr float NewtonMetres = 9549.3f;    // of one kilowatt at one turn a minute
    const float share = electric ? 1 : torqueCurve.At(Engine::InverseLerp(idleRpm, redlineRpm, rpm));
    return std::min(Engine::Hold01(share) * peakTorqueNm, peakPowerKw * NewtonMetres / std::max(rpm, idleRpm));
}

}
