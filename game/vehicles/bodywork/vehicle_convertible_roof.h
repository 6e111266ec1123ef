#pragma once

#include "engine/render/drawable.h"
#include "game/vehicles/bodywork/vehicle_roof.h"

namespace KelboGame::Vehicles {

/// Cloth on two bows that folds behind the seats, after the side windows went down.
class VehicleConvertibleRoof final : public IVehicleRoof {
public:
    VehicleConvertibleRoof() { initiallyOpen = true; }

    // set in the scene
    Engine::Ref<Engine::Object> rearBow, frontBow, sideWindows;    // the front one hangs on the rear one
    Engine::Vec2 foldedBowAngles{-158, -203};                      // degrees: rear, front
    Engine::Vec2 stowedTravel{-0.19f, -0.124f};                    // metres: height, length

    bool Available() const override { return rearBow && frontBow && sideWindows; }
    std::string Name() const override { return "Convertible roof"; }
    std::string Refusal() const override { return SlowDown(); }

private:
    void Learn() override;
    void Arrange(float progress) const override;

    std::vector<Engine::Ref<Engine::Render::Drawable>> roofSurfaces, panes;    // out of sight once they are away
    Engine::Place rear, front;
    Engine::Vec3 windows;
    float bowLength = 1;    // metres from the rear one to the front one

public:
    FIELDS(VehicleConvertibleRoof, rearBow, frontBow, sideWindows, duration, operatingSpeedKph, initiallyOpen,
           foldedBowAngles, stowedTravel, Progress, OpenRequested, Moving)
};

}
