#pragma once

#include "engine/fields.h"

#include <string>

namespace KelboGame::Devices {

/// What a recording shows.
struct VlogContentProfile {
    float travel = 0;                    // metres walked meanwhile
    float variety = 0, people = 0;       // 0 to 1
    float stability = 1;                 // 1 for a steady camera
    std::string topic = "Daily vlog";    // or "Family moments", "City exploration"

    FIELDS(VlogContentProfile, travel, variety, people, stability, topic)
    bool operator==(const VlogContentProfile&) const = default;
};

}
