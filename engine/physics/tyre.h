#pragma once

#include "engine/physics/rigid.h"
#include "engine/physics/wheel.h"

namespace Engine::Physics {

/// A wheel as the simulation sees it.
struct Tyre {
    explicit Tyre(const Wheel& wheel) : wheel(wheel) {}

    const Wheel& wheel;
    Rigid* rigid = nullptr;    // whom it carries

    struct Stance {
        float drop = 0, steer = 0, turned = 0;    // m below the hub, degrees, radians
    };
    Stance now, before;    // after the last two steps
    float spin = 0;        // rad/s

    const Solid* ground = nullptr;
    V3 point{0, 0, 0}, normal{0, 1, 0}, ahead{0, 0, 1}, right{1, 0, 0};
    int since = 0;                         // steps since it last felt the ground
    float squeeze = 0, load = 0;           // m of the spring, N
    float slip = 0, sideSlip = 0;          // as others read it
    float bendAhead = 0, bendRight = 0;    // m, of the tread
};

}
