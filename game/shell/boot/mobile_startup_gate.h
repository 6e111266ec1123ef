#pragma once

#include "game/shell/budget/mobile_performance_window.h"

namespace KelboGame::Shell {

/// Decides when the game runs so evenly that the player may come in.
class MobileStartupGate {
public:
    static constexpr float MaximumWarmupSeconds = 8;

    /// One frame; true ends the wait. `graphicsRevision` changes whenever pictures get another size.
    bool Observe(float delta, int frameRate, bool initialized, bool uploading, bool focused, int graphicsRevision);

    MobilePerformanceWindow Window;
    bool Ready() const { return ready; }
    bool WarmupExpired() const { return expired; }    // it ended by the clock
    float WarmupSeconds() const { return sampled; }

private:
    bool ready = false, expired = false;
    float sampled = 0;    // seconds with focus
    int revision = -1, target = 0;
};

}
