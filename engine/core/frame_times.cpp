#include "engine/core/frame_times.h"

#include "engine/core/marker.h"

#include <algorithm>
#include <cstdio>
#include <numeric>

namespace Engine {

void FrameTimes::Begin()
{
    for (const auto& [name, times] : Marker::all) {
        Phase& phase = phases[name];
        phase.frames.resize(count);    // frames before its first call cost nothing
        phase.before = times.total;
    }
}

void FrameTimes::Add()
{
    for (const auto& [name, times] : Marker::all) {
        Phase& phase = phases[name];
        phase.frames.resize(count);
        phase.frames.push_back(float(times.total - phase.before));
    }
    count++;
}

std::string FrameTimes::Table() const
{
    std::string text = std::to_string(count) + " frames, milliseconds      mean      95 %     worst\n";
    for (const auto& [name, phase] : phases) {
        std::vector<float> sorted = phase.frames;
        std::sort(sorted.begin(), sorted.end());
        char line[128];
        std::snprintf(line, sizeof line, "%-28.*s%9.3f %9.3f %9.3f\n", int(name.size()), name.data(),
                      double(phase.Mean()), sorted[sorted.size() * 95 / 100], sorted.back());
        text += line;
    }
    return text;
}

float FrameTimes::Phase::Mean() const
{
    return float(std::accumulate(frames.begin(), frames.end(), 0.) / double(frames.size()));
}

std::string FrameTimes::Worst() const
{
    constexpr std::size_t Shown = 10;
    const auto whole = phases.find("Frame");
    if (whole == phases.end()) return "";
    const std::vector<float>& frames = whole->second.frames;
    std::vector<std::size_t> order(frames.size());
    std::iota(order.begin(), order.end(), 0);
    const std::size_t shown = std::min(Shown, order.size());
    std::partial_sort(order.begin(), order.begin() + std::ptrdiff_t(shown), order.end(),
                      [&](std::size_t a, std::size_t b) { return frames[a] > frames[b]; });
    std::string text = "worst frames, milliseconds    more than usual\n";
    for (std::size_t i = 0; i < shown; i++) {
        char line[64];
        std::snprintf(line, sizeof line, "%12zu%9.3f         ", order[i], double(frames[order[i]]));
        text += line + Reasons(order[i]) + "\n";
    }
    return text;
}

std::string FrameTimes::Reasons(std::size_t frame) const
{
    constexpr std::size_t Most = 5;
    constexpr float Worth = 0.5f;    // milliseconds
    std::vector<std::pair<float, std::string_view>> reasons;
    for (const auto& [name, phase] : phases)
        if (const float more = phase.frames[frame] - phase.Mean(); more > Worth && name != "Frame")
            reasons.emplace_back(more, name);
    std::sort(reasons.rbegin(), reasons.rend());
    std::string text;
    for (std::size_t i = 0; i < std::min(Most, reasons.size()); i++) {
        char more[32];
        std::snprintf(more, sizeof more, " %.1f", double(reasons[i].first));
        text += (text.empty() ? "" : ", ") + std::string(reasons[i].second) + more;
    }
    return text;
}

}
