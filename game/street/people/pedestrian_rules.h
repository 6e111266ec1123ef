#pragma once

#include "engine/maths/ground.h"

namespace KelboGame::Street {

/// What somebody does who gets out of the way of a vehicle.
enum class PedestrianEvasion { StepAside, HurryAway, Brace, DuckAway, HopAside };

/// How people on foot meet vehicles. Speeds are metres a second.
struct PedestrianRules {
    static constexpr float Slowest = 1.4f;    // that one gets out of the way of

    /// Metres before the front of a vehicle at which one reacts.
    static float ReactionReach(float speed)
    {
        const float seconds = 0.6f + 0.25f * Engine::Hold01((speed - 2) / 18);
        return std::min(speed * seconds, 12.f);
    }
    static bool ReactionDue(float speed, float front) { return speed >= Slowest && front <= ReactionReach(speed); }

    /// Nobody reacts twice in the same way.
    static PedestrianEvasion SelectEvasion(int identity, int encounter, float speed)
    {
        const int style = (identity + 3 * encounter) % 5;
        if (speed < 4) return style % 2 ? PedestrianEvasion::Brace : PedestrianEvasion::StepAside;
        const auto wanted = PedestrianEvasion(style);
        return wanted == PedestrianEvasion::HopAside && speed < 8 ? PedestrianEvasion::HurryAway : wanted;
    }

    static constexpr float KnocksDown = 2.6f;    // closing speed

    /// Of somebody whom a vehicle strikes.
    static Engine::Vec3 ImpactVelocity(Engine::Vec3 closing)
    {
        const float speed = Engine::Hold(Engine::Length(closing), 0, 45);
        return Engine::Normal(closing) * std::min(0.52f * speed, 21.f) +
               Engine::Up * Engine::Hold(0.35f + 0.12f * speed, 0.5f, 4.5f);
    }
};

}
