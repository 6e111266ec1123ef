#pragma once

#include "engine/animation/figure.h"
#include "engine/animation/rig.h"

namespace KelboGame::Character {

/// Bends fingers out of the flat hand, in a Pose hook.
class Fingers {
public:
    explicit Fingers(Engine::Animation::Figure& figure)
        : figure(figure), rig(Engine::Load<Engine::Animation::Rig>(figure.model))
    {}

    /// Joint 0 is the one at the palm. Share: of the way from where the clips have it.
    void Bend(Engine::Animation::Side side, int finger, int joint, Engine::Quat turn, float share = 1) const;

private:
    Engine::Animation::Figure& figure;
    const Engine::Asset<Engine::Animation::Rig> rig;
};

}
