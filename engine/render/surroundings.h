#pragma once

#include "engine/render/air.h"
#include "engine/render/sun_map.h"

namespace Engine::Render {

/// The light around a camera: lamps that reach there, and shadows. Cameras that stand near each other share it.
struct Surroundings {
    explicit Surroundings(Gpu& gpu) : maps(gpu) { air.maps = &maps; }
    Surroundings(const Surroundings&) = delete;

    SunMaps maps;
    Air air;
    bool newShadows = true, newLamps = true;    // something that stands still has changed
    bool movers = false;                        // somebody who moves has cast a shadow since all were asked
    Vec3 sunAimed, lampsFrom;
    std::vector<Burning> standing;    // lamps of models, and windows
};

}
