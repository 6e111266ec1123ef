#pragma once

#include "engine/maths/colour.h"
#include "engine/render/daylight.h"

/// Light that a review paints itself: a record of one hour, made from the scene's own.
namespace KelboGame::Review {

using Engine::Render::Hour;

Engine::Vec3 Light(Engine::Colour shown);                  // display values as light
float Strength(Engine::Vec3 light);                        // its brightest part
Engine::Asset<Engine::Render::Hours> Always(Hour hour);    // for Daylight, at any time

/// The same place after dark: a weak blue sun, little light from elsewhere, hardly any sky.
Hour AtNight(Hour day);

struct Weather {
    float cloud = 0;       // 0 to 1
    float flash = 0;       // of lightning, 0 to 1
    float daylight = 1;    // the sun's strength on a clear day
};
Hour Under(const Weather& weather, Hour clear);

}
