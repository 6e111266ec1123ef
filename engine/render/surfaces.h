#pragma once

#include <cstdint>

/// The compiled materials, as the build leaves them.
namespace Engine::Render::Surfaces {

// clang-format off
inline constexpr std::uint8_t Solid[] = {
#include "solid.inc"
};
inline constexpr std::uint8_t Masked[] = {
#include "masked.inc"
};
inline constexpr std::uint8_t Matte[] = {    // solid and masked ones that mirror nothing
#include "matte.inc"
};
inline constexpr std::uint8_t Leaves[] = {
#include "leaves.inc"
};
inline constexpr std::uint8_t BakedSolid[] = {    // and the same four with a lightmap
#include "baked_solid.inc"
};
inline constexpr std::uint8_t BakedMasked[] = {
#include "baked_masked.inc"
};
inline constexpr std::uint8_t BakedMatte[] = {
#include "baked_matte.inc"
};
inline constexpr std::uint8_t BakedLeaves[] = {
#include "baked_leaves.inc"
};
inline constexpr std::uint8_t Clear[] = {
#include "clear.inc"
};
inline constexpr std::uint8_t Person[] = {
#include "person.inc"
};
inline constexpr std::uint8_t Contact[] = {
#include "contact.inc"
};
inline constexpr std::uint8_t Sprite[] = {
#include "sprite.inc"
};
inline constexpr std::uint8_t Film[] = {
#include "film.inc"
};
inline constexpr std::uint8_t Caster[] = {
#include "caster.inc"
};
inline constexpr std::uint8_t Sky[] = {
#include "sky.inc"
};
inline constexpr std::uint8_t Board[] = {
#include "board.inc"
};
inline constexpr std::uint8_t Screen[] = {
#include "screen.inc"
};
inline constexpr std::uint8_t Overlay[] = {
#include "overlay.inc"
};
// clang-format on

}
