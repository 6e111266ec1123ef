#pragma once

#include "tools/house_light/baking.h"

namespace HouseLight {

/// A part of the open around a house, and how high people stand there.
struct Ground {
    Vec3 low, high;
};

/// The light in the middle of rooms and around the house, for all that moves; as JSON, with the marks of the maps.
std::string Probes(const House& house, const Baking& baking, const std::vector<std::string>& names,
                   const std::vector<Ground>& around = {});

}
