#include "game/devices/creator/creator_channel.h"

#include "engine/core/marker.h"
#include "engine/data/dates.h"
#include "engine/maths/scalar.h"
#include "game/devices/device_library.h"

#include <utility>

namespace KelboGame::Devices {

using Engine::Hold;

namespace {

constexpr float Shortest = 0.08f, Longest = 30;    // seconds of a video
constexpr std::int32_t MostViews = 10'000'000, MostImpressions = 100'000'000, MostEarned = 1'000'000;
constexpr double LongestStep = 7 * CreatorChannel::SecondsPerDay;
constexpr double UpdatePause = 0.5, SavePause = 10;    // seconds
constexpr double WatchedPerCoin = 120;                 // seconds

float Finite(float value, float otherwise) { return std::isfinite(value) ? value : otherwise; }

std::int32_t Capped(std::int64_t sum) { return std::int32_t(std::min<std::int64_t>(sum, INT32_MAX)); }

void Rate(CreatorVideo& video, float interest)
{
    video.interest = interest;
    video.ctr = 0.025f + 0.105f * interest;
    video.retention = 0.24f + 0.62f * interest;
}

}

CreatorChannel::CreatorChannel(DeviceLibrary& library) : CreatorChannel(library, Engine::Dates::Utc()) {}

CreatorChannel::CreatorChannel(DeviceLibrary& library, std::int64_t utc) : library(library)
{
    DeviceSave& data = library.data;
    for (const auto& clip : data.clips) {
        const auto isOfClip = [&](const auto& video) { return video->id == clip->id; };
        if (clip->published && !clip->photo && std::ranges::none_of(data.channel, isOfClip))
            data.channel.push_back(std::make_shared<CreatorVideo>(CreateStats(*clip, 0, utc)));
    }
    const std::int64_t updated = Engine::Dates::Read(data.channelUpdated).value_or(utc);
    UpdateVideos(std::max(double(utc - updated) / Engine::Dates::Second, 0.), false, utc, true);
}

const std::vector<Shared<CreatorVideo>>& CreatorChannel::Videos() const { return library.data.channel; }

std::int32_t CreatorChannel::Sum(std::int32_t CreatorVideo::*count) const
{
    std::int64_t sum = 0;
    for (const auto& video : Videos()) sum += (*video).*count;
    return Capped(sum);
}

double CreatorChannel::WatchSeconds() const
{
    double sum = 0;
    for (const auto& video : Videos()) sum += video->watchSeconds;
    return sum;
}

std::int32_t CreatorChannel::LikesFor(const CreatorVideo* video) const
{
    return video ? video->likes + (std::ranges::count(library.data.likedVideos, video->id) > 0) : 0;
}

void CreatorChannel::Tick(double seconds)
{
    library.PollSave();
    if (!std::isfinite(seconds) || seconds <= 0) return;
    pendingSeconds += std::min(seconds, LongestStep);
    if (pendingSeconds >= UpdatePause) Flush(true);
}

void CreatorChannel::Flush(bool persist)
{
    if (pendingSeconds > 0) UpdateVideos(std::exchange(pendingSeconds, 0), persist, Engine::Dates::Utc(), true);
}

void CreatorChannel::Advance(double seconds, bool persist) { Advance(seconds, persist, Engine::Dates::Utc()); }

void CreatorChannel::Advance(double seconds, bool persist, std::int64_t utc)
{
    if (std::isfinite(seconds) && seconds > 0) UpdateVideos(seconds, persist, utc, false);
}

/// Audiences grow by a week at most, however long the game was closed; comments come by the calendar.
void CreatorChannel::UpdateVideos(double seconds, bool persist, std::int64_t utc, bool useWallClock)
{
    const Engine::Marker timing("Kelbo.Creator.Advance");
    const double step = std::min(seconds, LongestStep);
    for (const auto& video : Videos()) {
        if (step > 0) GrowAudience(*video, step);
        if (video->discussion.Initialized()) {
            CreatorDiscussion::Advance(*video, seconds, utc, useWallClock);
        } else {
            video->comments = std::max(video->comments, CreatorDiscussion::ViewBudget(*video));
            video->discussion = CreatorDiscussion::Start(utc);
        }
    }
    library.data.channelUpdated = Engine::Dates::Write(utc);
    saveElapsed += step;
    if (!persist || saveElapsed < SavePause || Videos().empty()) return;    // the time alone is worth no write
    library.QueueSave();
    saveElapsed = 0;
}

std::int32_t CreatorChannel::Available(const Town::CityWallet* wallet) const
{
    std::int64_t sum = 0;
    if (wallet)
        for (const auto& video : Videos()) sum += std::max(video->earned - wallet->CreatorPaid(video->id), 0);
    return Capped(sum);
}

Town::BankAnswer CreatorChannel::Claim(Town::CityWallet* wallet)
{
    Flush(true);
    if (!wallet) return {false, "Bank is starting. Try again."};
    if (!library.data.Online()) return {false, "Connect to Wi-Fi to receive a payout."};
    if (!library.Save()) return {false, library.error};    // what is paid for must be known after a restart
    std::vector<Town::CityCreatorPayment> earned;
    for (const auto& video : Videos()) earned.push_back({video->id, video->earned});
    const Town::BankAnswer answer = wallet->CreditCreator(earned);
    if (!answer) return answer;
    if (answer.coins == 0) return {false, "No new earnings to withdraw."};
    return {true, Town::Coins(answer.coins) + " received in Bank", answer.coins};
}

std::int32_t CreatorChannel::ViewsAt(const CreatorVideo& video, double age)
{
    const float length = std::min(1.f, video.duration * 0.125f);
    const double interest = video.interest, pace = SecondsPerDay * (1.5 - 0.8 * interest);
    const double grown = 1 - std::exp(-std::max(age, 0.) / pace);
    const std::int32_t reach = 2500 + 12 * video.audience;
    const double views = std::floor((0.18 + 3.5 * interest) * reach * length * grown * video.ctr);
    return std::int32_t(std::min(views, double(MostViews)));
}

/// Each count comes from those before it, and none ever falls.
void CreatorChannel::GrowAudience(CreatorVideo& video, double seconds)
{
    const auto raise = [](auto& count, auto to) { count = std::max(count, to); };
    const double interest = video.interest;
    video.ageSeconds = std::min(video.ageSeconds + seconds, OldestAge);
    raise(video.views, ViewsAt(video, video.ageSeconds));
    raise(video.impressions,
          std::int32_t(std::min(std::floor(video.views / double(video.ctr)), double(MostImpressions))));
    raise(video.watchSeconds, double(video.duration * float(video.views)) * video.retention);
    raise(video.likes, std::int32_t((0.018 + 0.08 * interest) * video.views));
    raise(video.subscribers, std::int32_t((0.003 + 0.014 * interest) * video.views));
    raise(video.earned, std::int32_t(std::min(std::floor(video.watchSeconds / WatchedPerCoin), double(MostEarned))));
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
