#pragma once

#include "engine/core/component.h"

namespace KelboGame::Vehicles {
class CityVehicle;
class VehicleCabin;
}

namespace KelboGame::Street {

/// The wheels of light vehicles as one sees them, and on a bicycle the pedals with the rider's feet.
class TrafficCycle final : public Engine::Component {
public:
    // set in the scene
    std::vector<Engine::Ref<Engine::Object>> wheels;
    float radius = 0.3f;                   // metres
    Engine::Ref<Engine::Object> cranks;    // none: nobody pedals

    void Created() override;
    void Frame() override;

private:
    Engine::Ref<Vehicles::CityVehicle> vehicle;
    Engine::Ref<Vehicles::VehicleCabin> cabin;
    float rolled = 0, phase = 0;    // degrees

public:
    FIELDS(TrafficCycle, wheels, radius, cranks)
};

}
