#pragma once

#include "game/devices/creator/creator_discussion.h"

#include <string>

namespace KelboGame::Devices {

/// How a published video does. It outlives its clip.
struct CreatorVideo {
    std::string id, title;    // of the clip
    std::string published;    // UTC, as Dates::Write has it
    std::string topic = "Daily vlog";
    double ageSeconds = 0, watchSeconds = 0;
    float duration = 0;                            // seconds
    float interest = 0, ctr = 0, retention = 0;    // shares: liking, clicking and watching
    std::int32_t audience = 0;                     // it began with
    std::int32_t views = 0, impressions = 0, likes = 0, comments = 0, subscribers = 0;
    std::int32_t earned = 0;    // coins
    CreatorDiscussion discussion;

    FIELDS(CreatorVideo, id, title, published, topic, ageSeconds, watchSeconds, duration, interest, ctr, retention,
           audience, views, impressions, likes, comments, subscribers, earned, discussion)
    bool operator==(const CreatorVideo&) const = default;
};

}
