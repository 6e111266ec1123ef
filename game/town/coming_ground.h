#pragma once

#include "engine/maths/vector.h"

namespace KelboGame::Town {

/// The parts of the world that come and go with the player, as those see them who put something down there. A component.
class ComingGround {
public:
    virtual ~ComingGround() = default;
    virtual bool GroundThere(Engine::Vec3 at) const = 0;    // and all that stands on it
};

}
