#include "game/devices/creator/studio_figures.h"

#include "engine/data/text.h"
#include "game/devices/creator/creator_channel.h"

namespace KelboGame::Devices::Studio {

namespace {

double AgeBefore(const CreatorVideo& video, double days)
{
    return std::max(video.ageSeconds - days * CreatorChannel::SecondsPerDay, 0.);
}

std::int32_t ViewsIn(const CreatorVideo& video, int days)
{
    return std::max(video.views - CreatorChannel::ViewsAt(video, AgeBefore(video, days)), 0);
}

}

std::int64_t PeriodViews(const Scope& videos, int days)
{
    std::int64_t sum = 0;
    for (const auto& video : videos) sum += ViewsIn(*video, days);
    return sum;
}

double PeriodWatch(const Scope& videos, int days)
{
    double sum = 0;
    for (const auto& video : videos) sum += double(video->duration * float(ViewsIn(*video, days)) * video->retention);
    return sum;
}

std::array<std::int64_t, Bars> ViewsChart(const Scope& videos, int days)
{
    std::array<std::int64_t, Bars> bars{};
    for (const auto& video : videos) {
        const auto viewsAtEndOf = [&](int bar) {
            return CreatorChannel::ViewsAt(*video, AgeBefore(*video, double(days * (Bars - 1 - bar)) / Bars));
        };
        for (int bar = 0; bar < Bars; bar++)
            bars[std::size_t(bar)] += std::max(viewsAtEndOf(bar) - viewsAtEndOf(bar - 1), 0);
    }
    return bars;
}

std::string Weighted(const Scope& videos, float CreatorVideo::*share)
{
    double views = 0, sum = 0;
    for (const auto& video : videos) {
        views += video->views;
        sum += double((*video).*share * 100) * video->views;
    }
    return Engine::Text::Decimal(views > 0 ? sum / views : 0, 1);
}

}
