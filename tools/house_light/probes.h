#pragma once

#include "tools/house_light/baking.h"

#include <span>

namespace HouseLight {

/// The light in the middle of rooms and around the house, for all that moves; as JSON, with the marks of the maps.
/// Halls need fewer, none around them, and say how each is `shown`.
std::string Probes(const House& house, const Baking& baking, const std::vector<std::string>& names,
                   const std::function<void(std::span<Light>)>& shown = {});

}
