#include "game/vehicles/lights/lamp_rules.h"

namespace KelboGame::Vehicles {

namespace {

constexpr Engine::Colour White{0.9f, 0.96f, 1, 1}, Amber{1, 0.3f, 0.02f, 1}, Red{1, 0, 0, 1};

}

bool LampRules::Works(float damage, double now, std::size_t number)
{
    if (damage > Dead) return false;
    const double i = double(number);
    return damage <= Flickers || std::sin(19 * now + 7 * i) + std::sin(31 * now + 3 * i) >= -0.4;
}

bool LampRules::Signals(const VehicleLamp& lamp, const LampState& state)
{
    return state.hazards || state.signal == (lamp.right ? VehicleSignal::Right : VehicleSignal::Left);
}

bool LampRules::Blinks(const VehicleLamp& lamp, const LampState& state)
{
    return lamp.indicator && state.blink && Signals(lamp, state);
}

/// A daytime lamp makes way for the indicator beside it.
bool LampRules::Lit(const VehicleLamp& lamp, const LampState& state)
{
    if (lamp.reverseOnly) return state.reverse;
    if (lamp.brakeOnly) return Rear(lamp) && state.braking;
    if (lamp.daytimeRunning) return (state.driver && !Signals(lamp, state)) || (state.traffic && state.headlights);
    if (lamp.indicator) return Blinks(lamp, state);
    return state.headlights || (Rear(lamp) && state.braking);
}

Engine::Colour LampRules::Tint(const VehicleLamp& lamp, const LampState& state)
{
    if (lamp.reverseOnly) return White;
    return Blinks(lamp, state) ? Amber : lamp.front ? White : Red;
}

float LampRules::Strength(const VehicleLamp& lamp, const LampState& state)
{
    const bool brakes = Rear(lamp) && state.braking;
    if (lamp.reverseOnly) return 1.2f;
    if (state.traffic) {
        if (Blinks(lamp, state)) return 1.1f;
        if (brakes) return 1.8f;
        return !lamp.front ? 0.22f : state.headlights ? 1.2f : 0.15f;
    }
    if (lamp.daytimeRunning) return state.headlights ? 0.7f : 2.4f;
    return brakes ? 2.5f : 1.5f;
}

float LampRules::Intensity(const VehicleLamp& lamp, const LampState& state)
{
    return lamp.indicator ? 2 : lamp.front ? 5 : state.braking ? 0.8f : 0.25f;
}

}
