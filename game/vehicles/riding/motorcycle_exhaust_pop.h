#pragma once

#include "engine/audio/sound.h"
#include "engine/particles/emitter.h"

namespace KelboGame::Vehicles {

class CityVehicle;

/// A crack and some sparks from the exhaust, for riders who want to be looked at.
class MotorcycleExhaustPop final : public Engine::Component {
public:
    static constexpr float CooldownSeconds = 1.5f;
    static constexpr int SparkCount = 17;

    Engine::Ref<Engine::Object> outlet;    // its z leads out of the exhaust

    bool Available() const { return Live() && sparks; }
    bool Ready() const;
    float Charge() const;    // 0 to 1
    bool TryPop();

    double LastPopTime() const { return lastPop; }    // below all others until the first one
    Engine::Vec3 LastPopPosition() const { return lastPlace; }

    static constexpr bool OnePerObject = true;
    void Started() override;
    void Disabled() override;

private:
    Engine::Ref<CityVehicle> bike;
    Engine::Ref<Engine::Audio::Sound> crack;
    Engine::Ref<Engine::Particles::Emitter> sparks;
    double readyAt = 0, lastPop = -INFINITY;
    Engine::Vec3 lastPlace;

public:
    FIELDS(MotorcycleExhaustPop, outlet, Ready, Charge)
};

}
