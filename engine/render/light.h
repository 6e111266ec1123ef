#pragma once

#include "engine/core/component.h"
#include "engine/maths/colour.h"

namespace Engine::Render {

/// A lamp of the scene. The sun belongs to Daylight.
class Light final : public Component {
public:
    enum class Kind { Point, Spot };

    Kind kind = Kind::Point;
    Colour colour{1, 0.8f, 0.55f, 1};    // display values
    float intensity = 1;                 // 1: a white surface one metre away shows this colour
    float reach = 4;                     // metres; nothing beyond
    float angle = 60;                    // of a spot's cone, degrees
    bool afterDark = false;              // burns as bright as the hour lets the lamps of houses burn

    FIELDS(Light, kind, colour, intensity, reach, angle, afterDark)
};

}
