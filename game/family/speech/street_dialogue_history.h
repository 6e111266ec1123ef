#pragma once

#include "engine/fields.h"

#include <map>
#include <string>
#include <vector>

namespace KelboGame::Family {

/// One line of the street that was heard, in the family's save.
struct StreetLineMemory {
    std::string caption;
    int plays = 0;
    float cooldown = 0;    // seconds until it may come again; negative when it has been free for that long

    FIELDS(StreetLineMemory, caption, plays, cooldown)
    bool operator==(const StreetLineMemory&) const = default;
};

/// Which lines strangers have said, so that the street doesn't repeat itself. The household keeps it for the street.
class StreetDialogueHistory {
public:
    static constexpr std::size_t Capacity = 192;

    struct Heard {
        int plays = 0;
        float availableAt = 0;    // game time
    };
    std::map<std::string, Heard> Lines;    // by caption

    std::vector<StreetLineMemory> Capture(float now) const;    // what becomes free latest comes first
    void Restore(const std::vector<StreetLineMemory>& saved, float now);
};

}
