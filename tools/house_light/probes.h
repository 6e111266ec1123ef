#pragma once

#include "tools/house_light/baking.h"

namespace HouseLight {

/// The light in the middle of rooms and around the house, for all that moves; as JSON, with the marks of the maps.
std::string Probes(const House& house, const Baking& baking, const std::vector<std::string>& names);

}
