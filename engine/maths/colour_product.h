#pragma once

#include "engine/maths/colour.h"

namespace Engine {

// All four parts.
inline Colour Times(const Colour& a, const Colour& b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
inline Colour Times(const Colour& a, float by) { return {a.r * by, a.g * by, a.b * by, a.a * by}; }

}
