/*
 * Two rules that react to measurements fed in from outside. Frame times gather in a window, and
 * each full one either lowers the scale at once or adds to the healthy time that must pass before
 * a step up. A change of loading or of target pace throws away what was gathered, as it was
 * measured under other conditions. Heat reports switch a limit on at Severe and lift it only after
 * a cool stretch.
 */
#include "game/shell/budget/mobile_resolution_policy.h"

#include "engine/maths/scalar.h"

#include <algorithm>

namespace KelboGame::Shell {

void MobileResolutionPolicy::Configure(float start, float least, float most)
{
    minimum = least, maximum = most;
    scale = Engine::Hold(start, least, most);
    Suspend();
}

void MobileResolutionPolicy::Suspend()
{
    window.Reset();
    fast = 0;
}

bool MobileResolutionPolicy::Observe(float delta, int frameRate, bool loading, bool allowRecovery)
{
    if (loading != wasLoading || frameRate != lastTarget) Suspend();
    wasLoading = loading, lastTarget = frameRate;
    if (!window.Add(delta, frameRate, loading ? 1.f : 2.f)) return false;
    const float before = scale;
    if (window.Overloaded()) {
        fast = 0;
        scale = std::max(minimum, scale - StepDown);
    } else {
        fast += window.Seconds();
        // Healthy seconds go on adding up while recovery is not allowed, so the step up can come
        // with the first good window after it is allowed again.
        if (allowRecovery && !loading && scale < maximum && fast >= SecondsBeforeStepUp) {
            scale = std::min(maximum, scale + StepUp);
            fast = 0;
        }
    }
    window.Reset();
    return !Engine::Alike(scale, before);
}

void MobileThermalPolicy::Observe(int status, double now)
{
    if (status < 0) return;
    last = status;
    if (status >= Severe) limited = true;
    // Moderate neither sets nor lifts the limit, but starts the cool time afresh: once limited, a
    // 2 at second 120 and a 1 at 125 keep it until 155 at the earliest.
    if (status >= Moderate) coolSince = -1;
    else if (limited && coolSince < 0) coolSince = now;
    else if (limited && now - coolSince >= SecondsToCool) limited = false, coolSince = -1;
}

}
