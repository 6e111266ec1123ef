#pragma once

#include "engine/maths/vector.h"

#include <string>
#include <vector>

namespace Engine::Render {

/// The light of one time of the day. Colours are linear; 1 shows a white surface as white.
struct Hour {
    std::string name;
    float hour = 12;
    Vec3 toSun{0, 1, 0}, sunLight{1, 1, 1};    // the moon by night
    float stars = 0;
    Vec3 zenith, horizon, below, cloud;                    // of the sky
    Vec3 outdoorsAbove, outdoorsBelow, outdoorsSunward;    // ambient light on what faces there
    Vec3 indoorsAbove, indoorsBelow;
    Vec3 windowLight;    // that a square metre of window sends into its room
    // Of rooms whose light was worked out ahead: what they get of the open sky and of lamps; how much of its colour light
    // keeps there, and how far eyes make up for its differences: 1 for all of them, below 0 they grow.
    Vec3 roomDay, roomLamps;
    float roomColour = 1, roomEvenness = 0.45f;
    Vec3 fogColour;
    float fogStart = 60, fogEnd = 300, fogShare = 0.5f;    // metres; how much it hides at its end
    float lampGlow = 0, windowGlow = 0;                    // shades and screens of rooms; panes and signs of the town
    Vec3 lampLight;                                        // at one metre
    float reflections = 1;
    float exposure = 1, contrast = 1, saturation = 1;
    Vec3 filter{1, 1, 1};

    FIELDS(Hour, name, hour, toSun, sunLight, stars, zenith, horizon, below, cloud, outdoorsAbove, outdoorsBelow,
           outdoorsSunward, indoorsAbove, indoorsBelow, windowLight, roomDay, roomLamps, roomColour, roomEvenness,
           fogColour, fogStart, fogEnd, fogShare, lampGlow, windowGlow, lampLight, reflections, exposure, contrast,
           saturation, filter)
};

/// A data asset: hours in rising order. What lies between two of them is blended, over midnight too.
struct Hours {
    std::vector<Hour> hours;

    Hour At(float hour) const;
    void Check() const;

    FIELDS(Hours, hours)
};

}
