#pragma once

#include "tools/figure_view/acts.h"
#include "tools/figure_view/flesh.h"

/// A hand and what it holds, large and from three sides, at many moments of an act.
class CloseUps {
public:
    CloseUps(float from, float to, float step);

    void Look(float time, const Actor& actor, const Flesh& flesh);    // after each frame
    bool Save(const std::string& path) const { return sketch.Save(path); }

private:
    static constexpr int Across = 8, Sides = 3;
    int Moments() const { return int((to - from) / step + 0.01f) + 1; }

    float from, to, step;    // seconds
    int size;                // pixels
    int drawn = 0;
    Sketch sketch;
};
