#pragma once

#include "engine/maths/vector.h"

#include <array>

namespace KelboGame::Family::Actions {

enum class HandPose { Animated, Relaxed, Open, Fist, Point, ThumbsUp, Pinch, Phone, Pen };

/// A shape that a hand takes. Degrees; thumb first, little finger last.
struct PoseDef {
    Engine::Vec3 thumb;    // its aim: along the fingers, across towards the index, out of the palm
    std::array<std::array<float, 3>, 5> curl;    // of each joint, from the palm on
    std::array<float, 5> spread;                 // towards the index finger's side
    int tucks = 0;                               // the first of two bent fingers over which the thumb lies

    static const PoseDef& Of(HandPose pose);
};

}
