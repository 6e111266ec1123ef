#pragma once

#include "engine/maths/vector.h"

/// The world is a square round its origin; at its rim rise the foothills.
namespace KelboGame::WorldEdge {

inline constexpr float FoothillStart = 582;    // metres

inline float Distance(Engine::Vec3 position)    // from the origin, along x or z
{
    return std::max(std::fabs(position.x), std::fabs(position.z));
}
inline bool InFoothills(Engine::Vec3 position) { return Distance(position) >= FoothillStart; }

}
