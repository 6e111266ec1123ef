#pragma once

#include "engine/animation/goals.h"

namespace KelboGame::Challenges {

/// Feet of somebody whom the game moves about: each stands until he has gone too far from it, then it steps to where he
/// will be.
class Footwork {
public:
    /// lunge: metres that his body leans over his place; the right foot goes along.
    void Step(const Engine::Place& body, Engine::Vec3 lunge, float ankle, float seconds);
    void Pose(Engine::Animation::Goals& goals) const;

private:
    struct Foot {
        Engine::Place at, from, to;
        float way = 1;    // done of its step
        float seconds = 0.2f;
    };
    void Go(Foot& foot, const Engine::Place& home, float seconds) const;

    Foot feet[2];    // by Side
    Engine::Vec3 stood, velocity;
    bool known = false;
};

}
