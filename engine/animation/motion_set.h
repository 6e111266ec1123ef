#pragma once

#include "engine/animation/clip.h"

namespace Engine::Animation {

/// What a figure can do: layers of states that play clips. A data asset, such as "motions/person".
struct MotionSet {
    struct State {
        std::string name;
        std::string clip;      // empty: the one of the same name
        std::string rate;      // the number that scales its speed, if any
        std::string slow;      // a clip of short steps, into which the other one turns as that number falls below 1
        bool inAir = false;    // its feet don't care for the ground

        const Clip *plays = nullptr, *slowly = nullptr;
        int number = -1;
        FIELDS(State, name, clip, rate, slow, inAir)
    };

    /// Lies over the layers before it. Without roles it moves the whole body.
    struct Layer {
        std::string name;
        std::vector<std::string> roles;
        std::vector<State> states;
        FIELDS(Layer, name, roles, states)
    };

    Asset<Clips> clips;
    std::vector<std::string> numbers;    // 1 at first
    std::vector<Layer> layers;

    void Check();    // finds what the names stand for
    FIELDS(MotionSet, clips, numbers, layers)
};

}
