#pragma once

#include "engine/core/component.h"

namespace KelboGame::House {

/// Turns the blades below a ceiling.
class HouseCeilingFan final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<Engine::Object> rotor;
    float degreesPerSecond = 150;
    bool running = true;

    void SetRunning(bool on) { running = on; }
    void SetSpeed(float degrees) { degreesPerSecond = Engine::Hold(degrees, 0, Fastest); }
    void Configure(Engine::Object& blades, float speed) { rotor = blades, SetSpeed(speed); }

    void Frame() override;

private:
    static constexpr float Fastest = 360;

public:
    FIELDS(HouseCeilingFan, rotor, degreesPerSecond, running)
};

}
