#pragma once

#include "engine/maths/vector.h"

/// On the ground people keep apart and find their way; storeys are told by heights alone.
namespace Engine {

inline Vec3 Flat(Vec3 v) { return {v.x, 0, v.z}; }
inline float GroundDistance(Vec3 a, Vec3 b) { return Length(Flat(a - b)); }
inline float HeightBetween(Vec3 a, Vec3 b) { return std::fabs(a.y - b.y); }

}
