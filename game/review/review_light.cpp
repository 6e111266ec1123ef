/*
 * Makes night and storm out of the light that a scene has by day. AtNight scales the given hour
 * down, while Under mixes it with fixed storm colours as far as the clouds go and lets lightning
 * brighten it for a moment. Colours written as display values go through Light first, since the
 * mixing is done on light. Both take the hour by value, so the caller's own stays as it was.
 */
#include "game/review/review_light.h"

namespace KelboGame::Review {

using Engine::Colour;
using Engine::Lerp;
using Engine::Vec3;

namespace {

constexpr float NightSun = 0.13f, NightAmbient = 0.24f, NightSky = 0.12f;    // shares of the day's
constexpr Colour Moonlight{0.52f, 0.64f, 0.88f, 1};

constexpr Colour StormFog{0.41f, 0.46f, 0.51f, 1}, StormAmbient{0.46f, 0.5f, 0.55f, 1};
constexpr Colour StormZenith{0.3f, 0.34f, 0.39f, 1}, StormHorizon{0.5f, 0.55f, 0.6f, 1},
    StormCloud{0.4f, 0.44f, 0.49f, 1};
constexpr float StormFogStart = 19, StormFogEnd = 132;    // metres
constexpr float SunLost = 0.68f, AmbientLost = 0.78f, SunOfFlash = 0.85f, SkyOfFlash = 0.46f;

}

Vec3 Light(Colour shown)
{
    // Half of full display brightness is about 0.22 of the light.
    const auto light = [](float part) { return std::pow(part, 2.2f); };
    return {light(shown.r), light(shown.g), light(shown.b)};
}

float Strength(Vec3 light) { return std::max({light.x, light.y, light.z}); }

Engine::Asset<Engine::Render::Hours> Always(Hour hour)
{
    return Engine::Asset<Engine::Render::Hours>(Engine::Render::Hours{{std::move(hour)}});
}

Hour AtNight(Hour day)
{
    // Of the day's sun only the strength is kept, not the colour: a strength of 2 becomes 0.26
    // times the moonlight.
    day.sunLight = Light(Moonlight) * (Strength(day.sunLight) * NightSun);
    for (Vec3* ambient : {&day.outdoorsAbove, &day.outdoorsBelow, &day.outdoorsSunward})
        *ambient = *ambient * NightAmbient;
    for (Vec3* sky : {&day.zenith, &day.horizon, &day.below, &day.cloud, &day.fogColour}) *sky = *sky * NightSky;
    return day;
}

Hour Under(const Weather& weather, Hour clear)
{
    // A flash takes some of the storm out of the sky: with full cloud and full flash, 0.54 of it
    // remains. Fog and ambient light go by the cloud alone.
    const float cloud = weather.cloud, storm = Engine::Hold01(cloud - SkyOfFlash * weather.flash);
    clear.zenith = Lerp(clear.zenith, Light(StormZenith), storm);
    clear.horizon = Lerp(clear.horizon, Light(StormHorizon), storm);
    clear.cloud = Lerp(clear.cloud, Light(StormCloud), storm);

    // Full cloud leaves 0.32 of a daylight of 1, and a full flash raises that to 1.17.
    const float sun = SunOfFlash * weather.flash + weather.daylight * (1 - SunLost * cloud);
    // Scaled so that the brightest part is 1 before sun is applied, which keeps the colour and
    // sets the strength. The floor avoids dividing by zero when there is no sunlight.
    clear.sunLight = Normal(clear.sunLight) / std::max(Strength(Normal(clear.sunLight)), 0.001f) * sun;

    clear.fogColour = Lerp(clear.fogColour, Light(StormFog), cloud);
    clear.fogStart = Lerp(clear.fogStart, StormFogStart, cloud);
    clear.fogEnd = Lerp(clear.fogEnd, StormFogEnd, cloud);
    clear.fogShare = Lerp(clear.fogShare, 1, cloud);
    for (Vec3* ambient : {&clear.outdoorsAbove, &clear.outdoorsBelow})
        *ambient = Lerp(*ambient, Light(StormAmbient), AmbientLost * cloud);
    clear.outdoorsSunward = clear.outdoorsSunward * (1 - AmbientLost * cloud);
    return clear;
}

}
