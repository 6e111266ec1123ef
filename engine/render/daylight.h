#pragma once

#include "engine/core/component.h"
#include "engine/render/hours.h"

namespace Engine::Render {

/// Sun, sky, fog, ambient light and the finish of the picture, by the hour.
class Daylight final : public Component {
public:
    std::string hours = "settings/hours";    // a data asset
    float hour = 12;                         // 0 to 24
    float strength = 1;                      // of the sun's shadows

    static Daylight* Of(World& world);
    Hour Now() const;    // what holds at this hour

    FIELDS(Daylight, hours, hour, strength)
};

}
