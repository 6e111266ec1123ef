#pragma once

#include "engine/fields.h"

#include <string>

namespace Engine::Render {

/// A data asset: the global values by which, above 0, surfaces save what they can do without.
struct Switches {
    std::string matte;          // solid ones mirror nothing
    std::string matteLeaves;    // nor do leaves and what else has holes
    std::string openNooks;      // it is no darker below tables and cars

    FIELDS(Switches, matte, matteLeaves, openNooks)
};

}
