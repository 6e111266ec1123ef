#pragma once

#include "game/vehicles/bodywork/vehicle_roof.h"

namespace KelboGame::Vehicles {

/// A hard top over the front seats, which is lifted off while the vehicle is parked, and laid behind them.
class VehicleRemovableRoof final : public IVehicleRoof {
public:
    VehicleRemovableRoof() { duration = 5.8f, operatingSpeedKph = 5; }

    // set in the scene
    Engine::Ref<Engine::Object> panel;
    Engine::Vec3 storedOffset{0, 0.085f, -1.12f};    // metres
    float storedPitch = 0;                           // degrees
    float lift = 0.22f;                              // metres above all that is in its way

    bool Available() const override { return bool(panel); }
    std::string Name() const override { return "Removable roof"; }
    std::string Refusal() const override { return SpeedBlocked() ? "Park to remove or refit the roof" : ""; }

private:
    void Learn() override { closed = panel->LocalPlace(); }
    void Arrange(float progress) const override;

    Engine::Place closed;

public:
    FIELDS(VehicleRemovableRoof, panel, storedOffset, storedPitch, lift, duration, operatingSpeedKph, Progress,
           OpenRequested, Moving)
};

}
