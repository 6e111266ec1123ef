#pragma once

#include "engine/core/component.h"
#include "engine/data/asset.h"
#include "engine/render/hours.h"
#include "engine/render/switches.h"

namespace Engine::Render {

/// Sun, sky, fog, ambient light, lamps and the finish of the picture, by the hour.
class Daylight final : public Component {
public:
    Asset<Hours> hours;                // "settings/hours"
    Asset<Switches> switches;          // "settings/switches"
    float hour = 12;                   // 0 to 24
    float fogStart = 0, fogEnd = 0;    // metres; nothing shows beyond the end. 0: as the hour has it

    Hour Now() const
    {
        Hour now = hours ? hours->At(hour) : Hour{};
        if (fogEnd > 0) now.fogStart = fogStart, now.fogEnd = fogEnd, now.fogShare = 1;
        return now;
    }

    FIELDS(Daylight, hours, switches, hour, fogStart, fogEnd)
};

}
