#pragma once

#include "engine/core/component.h"
#include "engine/data/asset.h"
#include "engine/render/hours.h"

namespace Engine::Render {

/// Sun, sky, fog, ambient light, lamps and the finish of the picture, by the hour.
class Daylight final : public Component {
public:
    Asset<Hours> hours;    // "settings/hours"
    float hour = 12;       // 0 to 24

    Hour Now() const { return hours ? hours->At(hour) : Hour{}; }

    FIELDS(Daylight, hours, hour)
};

}
