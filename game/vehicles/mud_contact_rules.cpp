#include "game/vehicles/mud_contact_rules.h"

#include "engine/maths/scalar.h"

namespace KelboGame::Vehicles {

using Engine::Hold;

namespace {

float Finite(float value) { return std::isfinite(value) ? value : 0; }

}

float MudContactRules::Unit(float value) { return Hold(Finite(value), 0, 1); }

MudResponse MudContactRules::Evaluate(bool grounded, float softness, float capability, float loadNewtons,
                                      float groundSpeed, float wheelSpeed)
{
    constexpr float HeaviestLoad = 20000;
    if (!grounded || !std::isfinite(softness) || softness <= 0) return {};
    const float soft = std::min(softness, 1.f), weakness = 1 - Unit(capability);
    const float load = Hold(Finite(loadNewtons), 0, HeaviestLoad);
    const float ground = std::fabs(Finite(groundSpeed)), wheel = std::fabs(Finite(wheelSpeed));
    return {.gripScale = 1 - soft * (0.26f + 0.29f * weakness),
            .resistanceNewtons = soft * load * (0.035f + 1.6f * weakness * weakness),
            .spray = soft * Unit(ground / 5 + std::max(wheel - ground, 0.f) / 9)};
}

float MudContactRules::Blend(float current, float target, float dt, float seconds)
{
    if (!std::isfinite(target)) return std::isfinite(current) ? current : 1;
    if (!std::isfinite(current)) return target;
    if (!std::isfinite(dt) || dt <= 0) return current;
    const float lag = std::isfinite(seconds) ? std::max(seconds, 0.01f) : 0.22f;
    return current + (target - current) * Engine::Ease(1 / lag, dt);
}

bool MudStuckDetector::Step(float dt, const Wheels& wheels)
{
    constexpr float Patience = 3;    // seconds
    constexpr float LeastThrottle = 0.3f, Crawl = 0.42f, Moving = 0.8f, LeastSlip = 0.6f;
    if (!std::isfinite(dt) || dt <= 0) return suggested;
    const bool finite = std::isfinite(wheels.throttle) && std::isfinite(wheels.speed) && std::isfinite(wheels.progress);
    if (!wheels.inMud || !wheels.free || !finite || wheels.progress > Moving) {
        Reset();
        return false;
    }
    dt = std::min(dt, 0.1f);
    const bool stuck = std::fabs(wheels.throttle) > LeastThrottle && wheels.progress < Crawl &&
                       std::fabs(wheels.speed) - wheels.progress > LeastSlip;
    tryingSeconds = stuck ? tryingSeconds + dt : std::max(tryingSeconds - 2 * dt, 0.f);
    suggested = tryingSeconds >= Patience || (suggested && tryingSeconds > 0);
    return suggested;
}

}
