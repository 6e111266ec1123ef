#include "game/shell/streaming/house_gpu_quality_budget.h"

#include "engine/data/scene_file.h"
#include "engine/render/picture.h"
#include "game/base/day_light.h"
#include "game/base/loading.h"
#include "game/base/mobile_device_quality.h"
#include "game/base/mobile_preferences.h"

namespace KelboGame::Streaming {

using namespace Engine;
using Render::Picture, Render::RenderProfile;

COMPONENT(HouseGpuQualityBudget)

namespace {

constexpr int LowSoftness = 2;                // samples of a shadow's edge
constexpr float LeastCascadeDistance = 30;    // metres; nearer shadows are fine enough to keep theirs

}

void HouseGpuQualityBudget::Enabled()
{
    started = false;
    previous.clear();
    for (const char* name : {MatteLighting, MatteKeyword, FoliageKeyword})
        previous.emplace_back(name, Picture::Of(world).globals.Get(name));
}

void HouseGpuQualityBudget::LateFrame()
{
    const DayLight* cycle = DayLight::Instance.Get();
    started |= !Loading && cycle && cycle->Ready();
    if (!started) return;
    const bool lowest = MobilePreferences::EffectiveGraphics() == MobileDeviceQuality::Low;
    const bool plain = lowest || (budgetRoughSurfacesOnConstrainedHardware &&
                                  MobileDeviceQuality::Recommended() == MobileDeviceQuality::Low);
    Render::Values& globals = Picture::Of(world).globals;
    globals.Set(MatteLighting, plain && simpleMatteLighting);
    globals.Set(MatteKeyword, plain && simpleMatteLighting);
    globals.Set(FoliageKeyword, plain && simpleFoliageLighting);
    SaveShadows(lowest);
}

void HouseGpuQualityBudget::SaveShadows(bool lowest)
{
    Picture& picture = Picture::Of(world);
    RenderProfile profile = picture.Profile();
    if (lowest && lowSoftShadows && profile.shadowSamples > LowSoftness)
        previousSoft = std::exchange(profile.shadowSamples, LowSoftness);
    else if (!(lowest && lowSoftShadows) && previousSoft) profile.shadowSamples = *std::exchange(previousSoft, {});
    const bool single = lowest && singleLowCascade && profile.shadowDistance >= LeastCascadeDistance;
    if (single && profile.cascades > 1) {
        previousCascades = std::exchange(profile.cascades, 1);
        ownedDistance = profile.shadowDistance;
    }
    picture.SetProfile(profile);
    if (!single) RestoreCascade();
}

/// Unless somebody else has set the shadows meanwhile.
void HouseGpuQualityBudget::RestoreCascade()
{
    const std::optional<int> cascades = std::exchange(previousCascades, {});
    Picture& picture = Picture::Of(world);
    RenderProfile profile = picture.Profile();
    if (!cascades || profile.cascades != 1 || profile.shadowDistance != ownedDistance) return;
    profile.cascades = *cascades;
    picture.SetProfile(profile);
}

void HouseGpuQualityBudget::Disabled()
{
    Picture& picture = Picture::Of(world);
    for (const auto& [name, value] : previous) {
        if (value) picture.globals.Set(name, *value);
        else picture.globals.Clear(name);
    }
    RestoreCascade();
    if (!previousSoft) return;
    RenderProfile profile = picture.Profile();
    profile.shadowSamples = *std::exchange(previousSoft, {});
    picture.SetProfile(profile);
}

}
