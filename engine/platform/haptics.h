#pragma once

#include "engine/core/world.h"

#include <optional>

namespace Engine::Platform {

/// What the player feels in his hands. The game gives a pulse, the window passes it on to the devices that are there:
/// to a gamepad's motors, and to a phone, which buzzes once, also beside a gamepad.
class Haptics final : public System {
public:
    static Haptics& Of(World& world) { return world.Use<Haptics>(); }

    struct Pulse {
        float low = 0, high = 0;    // strengths of a gamepad's heavy and light motor, 0 to 1
        float seconds = 0;          // 0: its motors stop
    };
    void Give(const Pulse& pulse)    // in place of one that still runs
    {
        given = pulse;
        buzzes |= pulse.seconds > 0;
    }
    std::optional<Pulse> Take() { return std::exchange(given, {}); }
    bool TakeBuzz() { return std::exchange(buzzes, false); }

private:
    std::optional<Pulse> given;
    bool buzzes = false;
};

}
