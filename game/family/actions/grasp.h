#pragma once

#include "engine/animation/role.h"
#include "engine/maths/rotation.h"

namespace KelboGame::Family::Actions {

/// A cup, or a handle, that stands on its origin with y along it. `grip` is how far above that a hand holds it.
struct Cup {
    float radius = 0, grip = 0, length = 0;
    bool Thin() const { return radius < 0.012f; }    // held between thumb and fingers, not in the palm
};

/// How a hand stands to what it holds. A hand's frame has z along the fingers and y from the little finger to the index.
struct Grasp {
    Engine::Animation::Side side;
    float palmLength;    // metres

    static constexpr float PalmThickness = 0.021f;    // metres between the bones and what lies on the palm

    Engine::Quat RoundCup(Engine::Vec3 axis, Engine::Vec3 inward, Engine::Vec3 forearm) const;
    Engine::Quat Pinch(Engine::Vec3 axis, Engine::Vec3 forearm) const;
    Engine::Vec3 GripIn(const Cup& cup) const;    // the held point in the frame, from the wrist

    /// Along the fingers, across towards the index, out of the palm.
    Engine::Vec3 InFrame(float along, float across, float palm) const
    {
        return {side == Engine::Animation::RightSide ? -palm : palm, across, along};
    }
};

}
