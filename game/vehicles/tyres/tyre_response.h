#pragma once

#include "game/vehicles/tyre_surface.h"

namespace KelboGame::Vehicles {

/// How a tyre moves over its ground.
struct TyreMotion {
    float speed = 0, wheelSpeed = 0;            // m/s along the ground, and of its tread
    float sidewaysSlip = 0, forwardSlip = 0;    // as the physics tell them
    bool burnout = false, spotTurn = false;
    float massKg = 1500;    // of its vehicle
};

/// What comes of that, each 0 to 1.
struct TyreResponse {
    float dust = 0, smoke = 0, mark = 0;

    static TyreResponse Evaluate(TyreSurfaceKind surface, const TyreMotion& motion);
    static float SmokeOf(float mark);
};

}
