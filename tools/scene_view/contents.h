#pragma once

#include "engine/core/world.h"

/// What the screen's last picture consisted of, the heaviest first: " gate 1200/3" has so many triangles and draws.
std::string Contents(Engine::World& world, std::size_t most);
