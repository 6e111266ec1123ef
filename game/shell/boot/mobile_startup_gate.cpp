#include "game/shell/boot/mobile_startup_gate.h"

#include <cmath>

namespace KelboGame::Shell {

namespace {

constexpr float WindowSeconds = 2;

}

bool MobileStartupGate::Observe(float delta, int frameRate, bool initialized, bool uploading, bool focused,
                                int graphicsRevision)
{
    ready = expired = false;
    if (!initialized) sampled = 0;
    if (!initialized || !focused || !(delta > 0) || !std::isfinite(delta)) {
        Window.Reset();
        return false;
    }
    sampled += delta;
    if (sampled >= MaximumWarmupSeconds) return ready = expired = true;
    if (uploading || graphicsRevision != revision || frameRate != target) {
        Window.Reset();
        revision = graphicsRevision;
        target = frameRate;
        return false;
    }
    if (!Window.Add(delta, frameRate, WindowSeconds)) return false;
    ready = Window.Stable();
    if (!ready) Window.Reset();
    return ready;
}

}
