#pragma once

#include "engine/ui/box.h"

/// How things come and go on the comic screens. Times are seconds of unscaled time.
namespace KelboGame::Family {

inline float ComicEase(float t)    // quick at first; from 0 to 1
{
    const float left = 1 - Engine::Hold01(t);
    return 1 - left * left * left;
}

inline float ComicPop(float t)    // a scale that starts small, overshoots and settles at 1
{
    t = Engine::Hold01(t);
    return t < 0.65f ? 0.92f + 0.115f * ComicEase(t / 0.65f) : 1.035f - 0.035f * ComicEase((t - 0.65f) / 0.35f);
}

inline void PlaceIn(Engine::Ui::Box& box, float x, float y, float w, float h)    // from the parent's top-left corner
{
    box.position = Engine::Vec2{x, -y};
    box.extra = Engine::Vec2{w, h};
}

inline void SetScale(Engine::Ui::Box& box, float scale) { box.scale = Engine::Vec2{scale, scale}; }

}
