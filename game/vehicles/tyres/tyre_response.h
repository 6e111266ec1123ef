#pragma once

#include "game/vehicles/tyre_surface.h"

namespace KelboGame::Vehicles {

/// How a tyre moves over its ground.
struct TyreMotion {
    float speed = 0, wheelSpeed = 0;            // m/s along the ground, and of its tread: below 0 it turns backwards
    float sidewaysSlip = 0, forwardSlip = 0;    // as the physics tell them
    bool burnout = false;
    bool spotTurn = false;    // its vehicle turns where it stands
    float massKg = 1500;      // of that
};

/// What comes of that, each 0 to 1.
struct TyreResponse {
    float dust = 0, mark = 0;

    static TyreResponse Evaluate(TyreSurfaceKind surface, const TyreMotion& motion);
    static float SmokeOf(float mark) { return std::pow(Engine::Hold01(mark), 1.6f); }
};

}
