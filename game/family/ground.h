#pragma once

#include "engine/maths/vector.h"

/// People keep apart and find their way on the ground; storeys are told by heights alone.
namespace KelboGame::Family {

inline Engine::Vec3 Flat(Engine::Vec3 v) { return {v.x, 0, v.z}; }
inline float GroundDistance(Engine::Vec3 a, Engine::Vec3 b) { return Engine::Length(Flat(a - b)); }
inline float HeightBetween(Engine::Vec3 a, Engine::Vec3 b) { return std::fabs(a.y - b.y); }

}
