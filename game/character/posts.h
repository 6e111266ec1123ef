#pragma once

#include "engine/physics/space.h"

/// Posts and trunks are too slim to hide anybody for long: the camera passes them, and comes round when one is in its way.
namespace KelboGame::Character {

constexpr int PostLayer = 8;    // of their objects

inline bool PostBefore(Engine::World& world, Engine::Vec3 pivot, Engine::Vec3 way, float length)
{
    constexpr float Wide = 0.1f;    // metres that must be seen past it
    return bool(Engine::Physics::Space::Of(world).Sweep(Engine::Physics::Volume::Ball(pivot, Wide), way, length,
                                                        {1u << PostLayer, false, {}}));
}

}
