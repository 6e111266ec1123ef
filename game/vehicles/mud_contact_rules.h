#pragma once

#include <cmath>

namespace KelboGame::Vehicles {

/// What mud does to one wheel.
struct MudResponse {
    float gripScale = 1;            // of both stiffnesses of the tyre
    float resistanceNewtons = 0;    // against its way over the ground
    float spray = 0;                // 0 to 1

    bool operator==(const MudResponse&) const = default;
};

namespace MudContactRules {

MudResponse Evaluate(bool grounded, float softness, float capability, float loadNewtons, float groundSpeed,
                     float wheelSpeed);                               // speeds in m/s
float Blend(float current, float target, float dt, float seconds);    // never gives back what is no number
float Unit(float value);                                              // held within 0 and 1; 0 for no number

}

/// Notices a vehicle that spins its wheels in the mud and gets nowhere.
class MudStuckDetector {
public:
    struct Wheels {
        bool inMud = false;    // a driven one
        bool free = false;     // controls on, no brakes, no recovery, and there is fuel
        float throttle = 0;
        float progress = 0, speed = 0;    // m/s over the ground, and of the driven wheels
    };
    bool Step(float dt, const Wheels& wheels);    // gives Suggested
    void Reset() { *this = {}; }

    bool Suggested() const { return suggested; }    // help
    float TryingSeconds() const { return tryingSeconds; }

private:
    float tryingSeconds = 0;
    bool suggested = false;
};

}
