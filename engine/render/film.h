#pragma once

#include "engine/render/texture.h"

namespace Engine::Render {

/// A data asset: what particles, lines and thin layers wear. No shadow falls on it, and lamps light particles alone.
struct Film {
    std::string picture;    // "particles/rope", 256 x 256 pixels, others are brought to that size; white without one
    int cells = 1;          // so many pictures in a row and as many rows: each particle takes one of them
    bool relief = false;    // the picture tells which way its parts face, as normal maps do, and not their colour

    bool adds = false;    // its light to what is behind it, instead of covering it
    float glow = 0;       // so many times its own colour; 0: it has the light of its surroundings
    float heat = 0;       // 0 to 1: how white its brightest parts are, as the glints on glass and water

    // On meshes.
    bool twoSided = true;
    bool cracks =
        false;            // instead of its picture: in glass, from uv (0, 0) on in metres; uv2: their reach, any number
    bool ages = false;    // uv2 of each corner says when it was made, in game time, and how many seconds it lasts
    int nearer = 0;       // steps of depth: 1 for what lies on a road

    void Check() const
    {
        if (picture.empty()) return;
        if (!IsThere<Texture>(picture)) throw BadData("there is no picture \"" + picture + "\"");
        Prepare<Texture>(picture);    // so that it is there when something wears it
    }
    FIELDS(Film, picture, cells, relief, adds, glow, heat, twoSided, cracks, ages, nearer)
};

}
