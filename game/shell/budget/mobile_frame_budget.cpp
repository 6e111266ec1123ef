#include "game/shell/budget/mobile_frame_budget.h"

#include "engine/core/log.h"
#include "engine/data/scene_file.h"
#include "engine/data/text.h"
#include "engine/platform/device.h"
#include "engine/render/picture.h"
#include "game/shell/boot/mobile_boot.h"
#include "game/shell/budget/mobile_memory_policy.h"
#include "game/street/traffic/city_traffic.h"

namespace KelboGame::Shell {

using namespace Engine;

COMPONENT(MobileFrameBudget)

namespace {

constexpr float LeastShare[] = {0.75f, 0.875f, 1};        // of the most pixels, for each tier
constexpr float LoadingScale[] = {0.6f, 0.75f, 0.75f};    // where it begins while the game loads
constexpr double WarmupSeconds = 0.5, ThermalSeconds = 5;

}

float MobileFrameBudget::MaximumScale(Vec2 screen)
{
    const float shorter = std::max(std::min(screen.x, screen.y), 1.f);
    const float longer = std::max(std::max(screen.x, screen.y), 1.f);
    return Hold(std::min(720 / shorter, 1280 / longer), 0.1f, 1);
}

float MobileFrameBudget::AdaptiveMinimumScale(int quality, Vec2 screen)
{
    return LeastShare[std::clamp(quality, 0, 2)] * MaximumScale(screen);
}

void MobileFrameBudget::Configure(int tier, int requestedFrameRate)
{
    const Vec2 size = Render::Picture::Of(world).Size();
    const bool same = tier == quality && size == screen && requestedFrameRate == targetFrameRate;
    quality = tier, targetFrameRate = requestedFrameRate;
    ApplyThermalLimit();
    if (!same) Fit(Loading ? LoadingScale[std::clamp(tier, 0, 2)] : 1);
}

void MobileFrameBudget::Fit(float start)
{
    Render::Picture& picture = Render::Picture::Of(world);
    screen = picture.Size();
    const float least = AdaptiveMinimumScale(quality, screen);
    resolution.Configure(memoryPressure ? least : start, least, MaximumScale(screen));
    picture.SetScale(resolution.Scale());
    Resume();
}

void MobileFrameBudget::ConstrainMemory()
{
    memoryPressure = true;
    if (quality >= 0) Fit(0);
}

/// The first frames after a change say nothing about the next ones.
void MobileFrameBudget::Resume()
{
    warmup = Clock().Unscaled() + WarmupSeconds;
    resolution.Suspend();
    revision++;
}

void MobileFrameBudget::Enabled()
{
    if (quality < 0) return;
    nextThermalPoll = 0;
    ApplyThermalLimit();
    Resume();
}

void MobileFrameBudget::Disabled()
{
    if (targetFrameRate > 0) Clock().targetRate = targetFrameRate;
}

void MobileFrameBudget::Frame()
{
    if (quality < 0) return;
    PollThermal();
    Render::Picture& picture = Render::Picture::Of(world);
    if (picture.Size() != screen) Fit(resolution.Scale());
    const bool judged = Clock().scale > 0 && Clock().Unscaled() >= warmup && world.HasFocus() &&
                        (!Loading || MobileBoot::SamplingFrames);
    if (!judged) return resolution.Suspend();
    const bool changed = resolution.Observe(Clock().UnscaledDelta(), Clock().targetRate, Loading, !memoryPressure);
    if (!changed) return;
    picture.SetScale(resolution.Scale());
    revision++;
}

void MobileFrameBudget::Report(float frameTime, float lateFraction) const
{
    const auto* traffic = world.First<Street::CityTraffic>();
    const MobileMemoryPolicy::Held memory = MobileMemoryPolicy::HeldNow();
    Log::Message(
        "[MobileBudget] frameMs=" + Text::Decimal(frameTime * 1000, 1) + " late=" + Text::Decimal(lateFraction, 2) +
        " scale=" + Text::Decimal(RenderScale(), 3) + " size=" + std::to_string(int(screen.x)) + "x" +
        std::to_string(int(screen.y)) + " trafficLimit=" + std::to_string(traffic ? traffic->BudgetPopulation() : 0) +
        " requestedFPS=" + std::to_string(targetFrameRate) + " effectiveFPS=" + std::to_string(Clock().targetRate) +
        " thermal=" + std::to_string(thermal.Status()) + " allocatedMiB=" + Text::Decimal(memory.allocated, 1) +
        " heapMiB=" + Text::Decimal(memory.heap, 1));
}

void MobileFrameBudget::PollThermal()
{
    if (!world.HasFocus() || Clock().Real() < nextThermalPoll) return;
    nextThermalPoll = Clock().Real() + ThermalSeconds;
    const bool before = thermal.Limited();
    thermal.Observe(Platform::Device::Of(world).heat, Clock().Real());
    ApplyThermalLimit();
    if (thermal.Limited() != before) Resume();
}

void MobileFrameBudget::ApplyThermalLimit()
{
    if (Live() && targetFrameRate > 0) Clock().targetRate = thermal.FrameRate(targetFrameRate);
}

}
