#pragma once

namespace Engine::Animation {

struct Clip;

/// Single clips that lie over everything a body does otherwise. Whoever sets them keeps them loaded.
struct Overlay {
    struct Part {
        const Clip* clip = nullptr;
        float seconds = 0;    // into it
        float share = 0;      // of both
    };
    Part parts[2];
    float weight = 0;
};

}
