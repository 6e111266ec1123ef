#pragma once

#include "engine/animation/figure.h"

namespace KelboGame::Town {

/// The part of a thing that a hand closes round, wherever the thing is moved: the hand follows, never the thing.
struct Handle {
    float radius = 0.012f, length = 0.1f;    // metres
    Engine::Place place;                     // its middle, in the world, y along it towards the index finger
    Engine::Vec3 palm;                       // which way the palm looks, in the world

    /// For the Pose hook: the joint of the wrist.
    Engine::Animation::Reach Wrist(const Engine::Animation::Figure& figure, Engine::Animation::Side side,
                                   float weight) const;
    /// After the animation.
    void Close(const Engine::Animation::Figure& figure, Engine::Animation::Side side, float weight) const;
};

/// A hand that lies flat on something, the fingers together.
struct Surface {
    Engine::Place place;    // where its middle touches: y out of what it lies on, z along the fingers

    Engine::Animation::Reach Wrist(const Engine::Animation::Figure& figure, Engine::Animation::Side side,
                                   float weight) const;
};

/// Lets him lean ahead as far as his hands miss their goals, with his feet where they are.
void LeanToReach(Engine::Animation::Figure& figure, float most);

}
