#pragma once

#include "engine/animation/figure.h"

/// The player's body, which nobody moves but the test.
inline Engine::Animation::Figure& Tavren(Engine::World& world)
{
    Engine::Object& man = world.Create("Tavren");
    man.SetActive(false);    // until it knows what it is
    auto& figure = man.Add<Engine::Animation::Figure>();
    figure.model = "models/people/tavren_himalayan-tee";
    figure.motions = "motions/person";
    man.SetActive(true);
    return figure;
}
