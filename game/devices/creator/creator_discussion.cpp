#include "game/devices/creator/creator_discussion.h"

#include "engine/data/dates.h"
#include "game/devices/creator/creator_video.h"
#include "game/devices/creator/discussion_key.h"

#include <algorithm>
#include <cmath>
#include <functional>

/// Each period has three seats for comments. One or two of them come free at its first moment, the rest at its end:
/// these moments are the windows, counted from 1.
namespace KelboGame::Devices {

namespace Dates = Engine::Dates;

namespace {

constexpr std::int64_t Period = 1500;    // seconds
constexpr std::int64_t Seats = 3;
constexpr double LastSecond = double(Dates::Last / Dates::Second);
constexpr std::int32_t LeastViews = 12;    // before anybody writes

std::int32_t FirstDelay(std::uint32_t key, std::int32_t pair)
{
    return std::int32_t(Mix(key ^ std::uint32_t(pair)) % 301 + 600);
}

std::int32_t FirstSize(std::uint32_t key, std::int32_t pair)
{
    return std::int32_t((Mix(key + std::uint32_t(pair) + 91) & 1) + 1);
}

std::int32_t WindowsAt(std::uint32_t key, double seconds)
{
    const auto pair = std::int32_t(seconds / Period);
    return 2 * pair + (seconds - double(Period * pair) >= FirstDelay(key, pair));
}

std::int64_t SeatsThrough(std::uint32_t key, std::int32_t window)
{
    const std::int32_t pair = window / 2;
    return Seats * pair + (window % 2 ? FirstSize(key, pair) : 0);
}

}

CreatorDiscussion CreatorDiscussion::Start(std::int64_t utc)
{
    CreatorDiscussion discussion;
    discussion.started = utc;
    return discussion;
}

bool CreatorDiscussion::Valid() const
{
    const auto follows = [](const Delivery& a, const Delivery& b) {
        return a.firstComment < b.firstComment && a.firstWindow < b.firstWindow;
    };
    const bool ascending = std::ranges::adjacent_find(deliveries, std::not_fn(follows)) == deliveries.end();
    const bool positive = deliveries.empty() || (deliveries[0].firstComment >= 0 && deliveries[0].firstWindow > 0);
    return started > 0 && started <= Dates::Last && elapsed >= 0 && elapsed <= LastSecond && ascending && positive;
}

std::int32_t CreatorDiscussion::ViewBudget(const CreatorVideo& video)
{
    if (video.views < LeastViews) return 0;
    return std::int32_t((0.006 + 0.012 * double(video.interest)) * (video.views - LeastViews)) + 1;
}

void CreatorDiscussion::Advance(CreatorVideo& video, double seconds, std::int64_t utc, bool useWallClock)
{
    CreatorDiscussion& own = video.discussion;
    const double onTheWall = double(utc - own.started) / Dates::Second;
    // After the device's clock was set back, the calendar is behind for a long time: until then it goes on by itself.
    const bool byCalendar = useWallClock && onTheWall >= own.elapsed;
    const double now = std::min(byCalendar ? onTheWall : own.elapsed + seconds, LastSecond);
    const std::uint32_t key = KeyOf(video.id);
    const std::int32_t before = WindowsAt(key, own.elapsed), windows = WindowsAt(key, now);
    own.elapsed = now;
    if (windows <= before) return;

    const std::int64_t seat = SeatsThrough(key, before);
    const std::int64_t fresh =
        std::min(std::int64_t(ViewBudget(video)) - video.comments, SeatsThrough(key, windows) - seat);
    if (fresh <= 0) return;
    const auto next = [&](const Delivery& run) {
        return SeatsThrough(key, run.firstWindow - 1) + video.comments - run.firstComment;
    };
    if (own.deliveries.empty() || next(own.deliveries.back()) != seat)
        own.deliveries.push_back({video.comments, before + 1});
    video.comments += std::int32_t(fresh);
}

std::int64_t CreatorDiscussion::PostedTicks(const CreatorVideo& video, std::int32_t index)
{
    const CreatorDiscussion& own = video.discussion;
    const auto after = std::ranges::upper_bound(own.deliveries, index, {}, &Delivery::firstComment);
    if (index < 0 || index >= video.comments || after == own.deliveries.begin()) return 0;

    const Delivery& run = after[-1];
    const std::uint32_t key = KeyOf(video.id);
    const std::int64_t seat = SeatsThrough(key, run.firstWindow - 1) + index - run.firstComment;
    const auto pair = std::int32_t(seat / Seats);
    const std::int64_t offset = seat % Seats < FirstSize(key, pair) ? FirstDelay(key, pair) : Period;
    const std::int64_t second = std::min(Period * pair + offset, Dates::Last / Dates::Second);
    return own.started + std::min(Dates::Last - own.started, second * Dates::Second);
}

}
