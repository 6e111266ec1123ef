#pragma once

namespace Engine::Render {

/// What a picture may cost. Whoever changes it for a while puts back what he found.
struct RenderProfile {
    int samples = 1;    // of each pixel
    int lamps = 4;      // that light one thing, the brightest first; what the others give comes from all sides

    float shadowDistance = 58;    // metres ahead of the camera; 0: the sun throws none
    int cascades = 2;             // the second map of shadows lets the first one be finer
    int shadowMap = 2048;         // pixels along its sides
    int shadowSamples = 4;        // of its edges: 1 is hard, 4 soft
    float shadowStrength = 1;     // less lightens what lies in the shade out of doors
    bool movingShadows = true;    // of people, animals and cars

    float detail = 1;        // finer shapes serve up to so many times their usual distance
    int finestBody = 0;      // level of people that is ever drawn
    int textureLimit = 0;    // 0 to 2: so often the pictures of models are halved when they are loaded
    bool packed = false;     // they take an eighth of the memory, if the GPU can read that, and are a little less exact

    bool operator==(const RenderProfile&) const = default;
};

}
