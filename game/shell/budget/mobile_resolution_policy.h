#pragma once

#include "game/shell/budget/mobile_performance_window.h"

namespace KelboGame::Shell {

/// How finely the world is drawn: coarser at once when frames come late, finer again only after a good while.
class MobileResolutionPolicy {
public:
    static constexpr float StepDown = 0.05f, StepUp = 0.025f;
    static constexpr float SecondsBeforeStepUp = 20;

    float Scale() const { return scale; }
    void Configure(float start, float least, float most);
    void Suspend();    // what was seen so far says nothing any more

    /// One more frame; true when the scale has changed.
    bool Observe(float delta, int frameRate, bool loading, bool allowRecovery);

private:
    MobilePerformanceWindow window;
    float scale = 0, minimum = 0, maximum = 0;
    float fast = 0;    // seconds of healthy windows in a row
    bool wasLoading = false;
    int lastTarget = 0;
};

/// Halves the pace while the phone is too hot, until it has been cool for a while.
class MobileThermalPolicy {
public:
    static constexpr int Moderate = 2, Severe = 3;    // as phones tell it; negative: unknown
    static constexpr double SecondsToCool = 30;

    bool Limited() const { return limited; }
    int Status() const { return last; }      // as last told; -1: never
    void Observe(int status, double now);    // now: seconds
    int FrameRate(int requested) const { return limited && requested > 30 ? 30 : requested; }

private:
    bool limited = false;
    int last = -1;
    double coolSince = -1;
};

}
