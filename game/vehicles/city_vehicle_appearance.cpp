#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Vehicles {

void CityVehicle::ApplyAppearance() {}

void CityVehicle::LateFrame()
{
    if (recoveryHeld || body->Asleep()) return;
    for (std::size_t i = 0; i < wheelVisuals.size() && i < visualWheelIndices.size(); i++) {
        const auto index = std::size_t(visualWheelIndices[i]);
        if (index >= wheels.size() || !wheelVisuals[i]) continue;
        const Engine::Place pose = wheels[index]->Pose();
        wheelVisuals[i]->SetPlace({pose.position, pose.rotation * visualOffsets[i]});
    }
}

}
