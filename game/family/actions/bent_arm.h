#pragma once

#include "engine/maths/rotation.h"

namespace KelboGame::Family::Actions {

/// Two bones that reach for a point: shoulder, elbow, wrist and a hint for the elbow lie in one plane.
struct BentArm {
    Engine::Vec3 elbow, wrist;
    Engine::Vec3 hinge;    // across that plane

    /// A point that is too far or too near is met in its direction.
    static BentArm To(Engine::Vec3 shoulder, Engine::Vec3 point, float upper, float lower, Engine::Vec3 hint);
};

}
