#pragma once

#include "engine/physics/wheel.h"
#include "tools/figure_view/sketch.h"

/// What the solids of a world look like.
class Drawing {
public:
    explicit Drawing(Sketch& sketch) : sketch(sketch) {}

    void Solids(Engine::World& world);    // boxes, with the place at which they are drawn
    void Wheels(Engine::World& world);

private:
    void Box(const Engine::Place& place, Engine::Vec3 size, Engine::Colour colour);

    Sketch& sketch;
};
