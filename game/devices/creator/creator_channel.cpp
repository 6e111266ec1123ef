#include "game/devices/creator/creator_channel.h"

#include "engine/data/dates.h"
#include "engine/maths/scalar.h"

namespace KelboGame::Devices {

using Engine::Hold;

namespace {

constexpr float Shortest = 0.08f, Longest = 30;    // seconds of a video
constexpr std::int32_t MostViews = 10'000'000, MostImpressions = 100'000'000, MostEarned = 1'000'000;

float Finite(float value, float otherwise) { return std::isfinite(value) ? value : otherwise; }

void Rate(CreatorVideo& video, float interest)
{
    video.interest = interest;
    video.ctr = 0.025f + 0.105f * interest;
    video.retention = 0.24f + 0.62f * interest;
}

}

float CreatorChannel::Interest(const DeviceClip& clip)
{
    const auto share = [](float value) { return Engine::Hold01(Finite(value, 0)); };
    const VlogContentProfile shown = clip.content ? *clip.content : VlogContentProfile();
    const float content = 0.12f + 0.18f * share(clip.duration / 20) + 0.24f * share(shown.travel / 25) +
                          0.23f * share(shown.variety) + 0.23f * share(shown.people);
    return Engine::Hold01(content * (0.35f + 0.65f * share(shown.stability)));
}

CreatorVideo CreatorChannel::CreateStats(const DeviceClip& clip, std::int32_t audience, std::int64_t utc)
{
    CreatorVideo video;
    video.id = clip.id;
    video.title = clip.title;
    video.published = Engine::Dates::Write(utc);
    if (clip.content) video.topic = clip.content->topic;
    video.duration = Hold(Finite(clip.duration, Shortest), Shortest, Longest);
    video.audience = std::clamp(audience, 0, MostAudience);
    Rate(video, Interest(clip));
    return video;
}

CreatorVideo CreatorChannel::Create(const DeviceClip& clip, std::int32_t audience)
{
    const std::int64_t now = Engine::Dates::Utc();
    CreatorVideo video = CreateStats(clip, audience, now);
    video.discussion = CreatorDiscussion::Start(now);
    return video;
}

void CreatorChannel::Normalize(CreatorVideo& video)
{
    video.duration = Hold(Finite(video.duration, 1), Shortest, Longest);
    Rate(video, Engine::Hold01(Finite(video.interest, 0.2f)));
    video.ageSeconds = std::isfinite(video.ageSeconds) ? std::clamp(video.ageSeconds, 0., OldestAge) : 0;
    video.watchSeconds = std::isfinite(video.watchSeconds) ? std::max(video.watchSeconds, 0.) : 0;
    video.audience = std::clamp(video.audience, 0, MostAudience);
    video.views = std::clamp(video.views, 0, MostViews);
    video.impressions = std::clamp(video.impressions, video.views, MostImpressions);
    for (std::int32_t* count : {&video.likes, &video.comments, &video.subscribers})
        *count = std::clamp(*count, 0, video.views);
    video.earned = std::clamp(video.earned, 0, MostEarned);
    if (!video.discussion.Valid()) video.discussion = {};    // the next update starts a new one
}

}
