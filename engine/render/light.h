#pragma once

#include "engine/core/component.h"
#include "engine/maths/colour.h"

namespace Engine::Render {

/// A lamp of the scene; models bring their own besides. The sun belongs to Daylight.
class Light final : public Component {
public:
    Colour colour{1, 0.8f, 0.55f, 1};    // display values
    float intensity = 1;
    float reach = 4;           // metres; nothing beyond
    bool afterDark = false;    // burns as the lamps of houses do at this hour
    bool leads = false;        // surfaces that take few lamps take this one first, however far it is

    FIELDS(Light, colour, intensity, reach, afterDark, leads)
};

}
