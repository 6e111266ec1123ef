#pragma once

#include "engine/maths/bounds.h"

namespace Engine {
class World;
}

namespace KelboGame::Family {

/// Whether a camera may show it: nobody comes or goes before one's eyes.
bool Watched(Engine::World& world, const Engine::Box& what);

}
