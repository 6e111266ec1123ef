#pragma once

#include "engine/maths/colour.h"

/// Of the workshop's window.
namespace KelboGame::Town::GarageColours {

using Engine::Colour;

inline constexpr Colour Dark{0.045f, 0.05f, 0.065f, 0.92f}, Light{0.96f, 0.97f, 1, 1}, Muted{0.72f, 0.77f, 0.82f, 1};
inline constexpr Colour Accent{1, 0.79f, 0.17f, 1}, Amber{1, 0.4f, 0.24f, 1};

}
