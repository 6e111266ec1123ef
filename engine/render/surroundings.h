#pragma once

#include "engine/render/lamp_map.h"
#include "engine/render/sun_map.h"

namespace Engine::Render {

/// The light around a camera: lamps that reach there, and shadows. Cameras that stand near each other share it.
struct Surroundings {
    explicit Surroundings(Gpu& gpu) : maps(gpu), streets(gpu) { air.maps = &maps, air.streets = &streets; }
    Surroundings(const Surroundings&) = delete;

    SunMaps maps;
    LampMap streets;
    Air air;
    bool newShadows = true, newLamps = true;    // something that stands still has changed
    bool movers = false;                        // somebody who moves has cast a shadow since all were asked
    Vec3 sunAimed, lampsFrom;
    std::vector<Burning> standing;    // lamps of models, and windows
};

}
