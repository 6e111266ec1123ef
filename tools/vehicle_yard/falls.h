#pragma once

#include "engine/core/world.h"

/// Throws people about the yard, twenty ways. 1 when somebody ended in the ground, in a wall, or never came to rest.
int Fall(Engine::World& world, const char* file);
