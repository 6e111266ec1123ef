#pragma once

#include "engine/core/world.h"

/// Prints what a step takes with cars and people in the yard.
void Cost(Engine::World& world);
