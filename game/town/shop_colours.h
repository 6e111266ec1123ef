#pragma once

#include "engine/maths/colour.h"

/// Of the shops' window.
namespace KelboGame::Town::ShopColours {

using Engine::Colour;

inline constexpr Colour Dark{0.045f, 0.065f, 0.075f, 0.96f}, Light{0.96f, 0.97f, 0.94f, 1};
inline constexpr Colour Muted{0.65f, 0.72f, 0.73f, 1}, Accent{0.96f, 0.76f, 0.34f, 1};
inline constexpr Colour Selected{0.14f, 0.23f, 0.24f, 1}, RowColour{0.075f, 0.11f, 0.12f, 0.96f};

}
