#pragma once

#include "engine/core/world.h"

namespace Engine::Animation {

/// Plays and poses all figures of a world, between the sequences of a frame and its LateFrame hooks.
class Figures final : public System {
public:
    explicit Figures(World& world) : world(world) {}
    static Figures& Of(World& world) { return world.Use<Figures>(world); }

    void Animate() override;

private:
    World& world;
};

}
