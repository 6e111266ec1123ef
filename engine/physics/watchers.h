#pragma once

#include "engine/core/world.h"
#include "engine/maths/vector.h"

#include <vector>

namespace Engine::Physics {

/// Where somebody looks from. Wheels that are far from all of them feel the ground less often; as long as nobody has said
/// where that is, all are near.
struct Watchers final : System {
    std::vector<Vec3> eyes;

    static Watchers& Of(World& world) { return world.Use<Watchers>(); }
};

}
