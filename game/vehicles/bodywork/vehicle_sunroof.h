#pragma once

#include "game/vehicles/bodywork/vehicle_roof.h"

namespace KelboGame::Vehicles {

/// A pane in the roof that tilts, drops and slides back below it.
class VehicleSunroof final : public IVehicleRoof {
public:
    VehicleSunroof() { duration = 3.4f; }

    // set in the scene
    Engine::Ref<Engine::Object> panel;
    float frontEdge = 0;                               // metres from its middle to where it tilts
    Engine::Vec3 slide{0, 0.035f, -0.55f};             // metres; how high it goes follows from the heights below
    float tiltDegrees = -4;                            // either way means up at its rear
    std::string damagePartId = "sliding sunroof";      // what the vehicle's damage calls it
    Engine::Vec2 cassetteHeights{-0.035f, -0.045f};    // metres, where it begins to slide and where it ends

    bool Available() const override { return bool(panel); }
    bool DamageBlocked() const override;
    std::string Name() const override { return "Sunroof"; }
    std::string Refusal() const override { return DamageBlocked() ? "Repair sunroof at garage" : SlowDown(); }

private:
    void Learn() override { closed = panel->LocalPlace(); }
    void Arrange(float progress) const override;

    Engine::Place closed;

public:
    FIELDS(VehicleSunroof, panel, frontEdge, slide, tiltDegrees, damagePartId, cassetteHeights, duration,
           operatingSpeedKph, initiallyOpen, Progress, OpenRequested, Moving)
};

}
