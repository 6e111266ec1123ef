#include "engine/core/frame_times.h"

#include "engine/core/marker.h"

#include <algorithm>
#include <cstdio>
#include <utility>

namespace Engine {

void FrameTimes::Add()
{
    for (const auto& [name, times] : Marker::all) {
        Phase& phase = phases[name];
        phase.frames.resize(count);    // frames before its first call cost nothing
        phase.frames.push_back(float(times.total - std::exchange(phase.before, times.total)));
    }
    count++;
}

std::string FrameTimes::Table() const
{
    std::string text = std::to_string(count) + " frames, milliseconds      mean      95 %     worst\n";
    for (const auto& [name, phase] : phases) {
        std::vector<float> sorted = phase.frames;
        std::sort(sorted.begin(), sorted.end());
        double sum = 0;
        for (const float frame : sorted) sum += frame;
        char line[128];
        std::snprintf(line, sizeof line, "%-28.*s%9.3f %9.3f %9.3f\n", int(name.size()), name.data(),
                      sum / double(sorted.size()), sorted[sorted.size() * 95 / 100], sorted.back());
        text += line;
    }
    return text;
}

}
