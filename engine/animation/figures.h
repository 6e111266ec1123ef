#pragma once

#include "engine/core/world.h"

#include <vector>

namespace Engine::Animation {

class Figure;

/// Plays and poses all figures of a world, between the sequences of a frame and its LateFrame hooks.
class Figures final : public System {
public:
    explicit Figures(World& world) : world(world) {}
    static Figures& Of(World& world) { return world.Use<Figures>(world); }

    void Animate() override;

private:
    friend Figure;
    World& world;
    std::vector<Ref<Figure>> all;
};

}
