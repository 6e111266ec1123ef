#pragma once

#include "engine/fields.h"

#include <cstdint>
#include <vector>

namespace KelboGame::Devices {

/// When the viewers of a video wrote their comments. The comments themselves are never stored.
class CreatorDiscussion {
public:
    struct Delivery {
        std::int32_t firstComment = 0;    // of a run without a gap
        std::int32_t firstWindow = 0;     // the moment at which it begins

        FIELDS(Delivery, firstComment, firstWindow)
        bool operator==(const Delivery&) const = default;
    };

    static CreatorDiscussion Start(std::int64_t utc);
    bool Initialized() const { return started > 0; }
    bool Valid() const;    // what was stored can have happened

private:
    std::int64_t started = 0;    // a date
    double elapsed = 0;          // seconds since then
    std::vector<Delivery> deliveries;

public:
    FIELDS(CreatorDiscussion, started, elapsed, deliveries)
    bool operator==(const CreatorDiscussion&) const = default;
};

}
