#pragma once

#include "engine/maths/vector.h"
#include "engine/render/drawable.h"
#include "engine/render/light.h"

namespace KelboGame::Vehicles {

enum class VehicleSignal : std::int32_t { Off, Left, Right, Hazard };

/// A lamp as the vehicle's template lists it. Several may share a surface, which shines as the brightest of them.
struct VehicleLamp {
    std::vector<Engine::Ref<Engine::Render::Drawable>> surfaces;    // its glass
    std::vector<std::string> emissionMaterialNames;                 // what of that glows; empty: all
    Engine::Ref<Engine::Render::Light> light;                       // that it throws by day; most throw none
    Engine::Vec3 localContact;                                      // on its glass, in the vehicle's space

    bool front = false, right = false;
    bool indicator = false, daytimeRunning = false, brakeOnly = false, reverseOnly = false;
    bool emissionOnlySurface = false;    // lit glass that lies before the dark one, and shows only while it is lit

    bool Lit = false;

    FIELDS(VehicleLamp, surfaces, emissionMaterialNames, light, localContact, front, right, indicator, daytimeRunning,
           brakeOnly, reverseOnly, emissionOnlySurface)
};

}
