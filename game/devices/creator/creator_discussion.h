#pragma once

#include "engine/fields.h"

#include <cstdint>
#include <string>
#include <vector>

namespace KelboGame::Devices {

struct CreatorVideo;

/// What a viewer wrote below a video.
struct ViewerComment {
    std::string Handle, Text;
    bool Positive = false;
    std::int64_t UtcTicks = 0;    // when it was posted; 0 when nobody knows
};

/// When the viewers of a video wrote their comments. The comments themselves are never stored: the video's id, its
/// topic and a comment's number always give the same one.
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

    // All of these are about the video's own discussion.
    static std::int32_t ViewBudget(const CreatorVideo& video);    // comments that its views allow
    static void Advance(CreatorVideo& video, double seconds, std::int64_t utc, bool useWallClock);
    static std::int64_t PostedTicks(const CreatorVideo& video, std::int32_t index);
    static ViewerComment Read(const CreatorVideo& video, std::int32_t index);    // 0 is the oldest

private:
    std::int64_t started = 0;    // a date
    double elapsed = 0;          // seconds since then
    std::vector<Delivery> deliveries;

public:
    FIELDS(CreatorDiscussion, started, elapsed, deliveries)
    bool operator==(const CreatorDiscussion&) const = default;
};

}
