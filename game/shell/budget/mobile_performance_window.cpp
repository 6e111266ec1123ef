#include "game/shell/budget/mobile_performance_window.h"

#include <algorithm>
#include <cmath>

namespace KelboGame::Shell {

bool MobilePerformanceWindow::Add(float delta, int frameRate, float duration)
{
    if (!(delta > 0) || !std::isfinite(delta)) {
        Reset();
        return false;
    }
    frameRate = std::clamp(frameRate, 30, 60);
    if (frameRate != target) {
        Reset();
        target = frameRate;
    }
    frames++;
    seconds += delta;
    longest = std::max(longest, delta);
    late += delta > 1.25f / float(frameRate);
    return seconds >= duration && frames >= frameRate / 2;
}

bool MobilePerformanceWindow::Overloaded() const
{
    return frames > 0 && (Mean() > 1.12f / float(target) || LateFraction() > 0.15f);
}

bool MobilePerformanceWindow::Stable() const
{
    return frames > 0 && Mean() <= 1.1f / float(target) && LateFraction() <= 0.05f && longest <= 2 / float(target);
}

}
