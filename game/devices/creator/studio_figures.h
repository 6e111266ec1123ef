#pragma once

#include "game/devices/device_save.h"

#include <array>

/// What the studio tells about some videos, reckoned from what the channel keeps.
namespace KelboGame::Devices::Studio {

using Scope = std::vector<Shared<CreatorVideo>>;
constexpr int Bars = 7;

// In the last days of the game.
std::int64_t PeriodViews(const Scope& videos, int days);
double PeriodWatch(const Scope& videos, int days);                           // seconds
std::array<std::int64_t, Bars> ViewsChart(const Scope& videos, int days);    // equal parts of them, the oldest first

template<class T> std::int64_t Sum(const Scope& videos, T CreatorVideo::*count)
{
    std::int64_t sum = 0;
    for (const auto& video : videos) sum += (*video).*count;
    return sum;
}

/// A share in per cent, in which each view counts as much as any other: "4.3".
std::string Weighted(const Scope& videos, float CreatorVideo::*share);

}
