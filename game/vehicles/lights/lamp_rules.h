#pragma once

#include "game/vehicles/lights/vehicle_lamp.h"

namespace KelboGame::Vehicles {

/// What a vehicle does, as far as its lamps tell others.
struct LampState {
    bool headlights = false, driver = false, braking = false, reverse = false;
    bool hazards = false;
    VehicleSignal signal = VehicleSignal::Off;
    bool blink = false;      // the bright half, while something blinks
    bool traffic = false;    // one of many, whose lamps are weaker
    bool beams = false;      // real lights may burn: by day, and near the viewer

    bool operator==(const LampState&) const = default;
};

/// When a lamp burns, and how.
class LampRules {
public:
    static constexpr float Flickers = 0.25f, Dead = 0.85f;    // from so much damage on, 0 to 1

    static bool Works(float damage, double now, std::size_t number);    // at this moment
    static bool Lit(const VehicleLamp& lamp, const LampState& state);
    static Engine::Colour Tint(const VehicleLamp& lamp, const LampState& state);
    static float Strength(const VehicleLamp& lamp, const LampState& state);     // of its glass
    static float Intensity(const VehicleLamp& lamp, const LampState& state);    // of its light

private:
    static bool Rear(const VehicleLamp& lamp) { return !lamp.indicator && !lamp.front; }
    static bool Signals(const VehicleLamp& lamp, const LampState& state);
    static bool Blinks(const VehicleLamp& lamp, const LampState& state);
};

}
