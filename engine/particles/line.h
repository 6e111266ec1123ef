#pragma once

#include "engine/maths/colour.h"
#include "engine/render/effect.h"

#include <vector>

namespace Engine::Particles {

/// A band through some points that always faces the viewer: ropes, cables, lightning. Its points may be rewritten in
/// every frame. Its film repeats along it, as long as it is wide.
class Line final : public Render::Effect {
public:
    std::vector<Vec3> points;    // two at least
    bool local = false;          // they lie in the object's axes, else in the world
    float startWidth = 0.1f, endWidth = 0.1f;
    Colour startColour, endColour;
    int roundness = 3;    // corners of each end; 0: cut off straight

    Box Bounds() const override;
    void Draw(Render::Sprites& to) const override;

private:
    struct Cut {    // across the band
        Vec3 at, half;
        float length;    // up to there
    };
    void Join(Render::Sprites& to, const Cut& from, const Cut& end, float whole) const;
    void Round(Render::Sprites& to, const Cut& from, Vec3 outwards, float whole) const;
    Vec3 At(std::size_t point) const { return local ? object.ToWorld().Point(points[point]) : points[point]; }

public:
    FIELDS(Line, hidden, film, sortOffset, points, local, startWidth, endWidth, startColour, endColour, roundness)
};

}
