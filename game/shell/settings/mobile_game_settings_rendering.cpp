#include "engine/audio/mixer.h"
#include "engine/core/log.h"
#include "engine/platform/device.h"
#include "engine/render/camera.h"
#include "engine/render/daylight.h"
#include "engine/render/picture.h"
#include "game/character/orbit_camera.h"
#include "game/shell/budget/mobile_frame_budget.h"
#include "game/shell/budget/mobile_render_budget.h"
#include "game/shell/settings/mobile_game_settings.h"

namespace KelboGame::Shell {

using namespace Engine;

namespace {

constexpr const char* Api = "OpenGL";            // on all devices
constexpr float LongestFrame = 0.08f;            // seconds
constexpr float Warmth = 5, Vignette = 0.18f;    // of the play scene
constexpr float LookPriority = 100, BrightnessPriority = -10000;

}

void MobileGameSettings::Apply()
{
    if (taken) {    // it counts when the menu closes
        settingsDirty = true;
        actionCaption->text = "Apply";
        return UpdateGraphicsDescription();
    }
    Values& now = MobilePreferences::Current();
    MobilePreferences::Validate(now);
    Audio::Mixer::Of(world).volume = now.volume;
    if (previewMobile || Platform::Device::Of(world).phone) {
        ConfigureRendering();
        Render::Picture& picture = Render::Picture::Of(world);
        Render::RenderProfile profile = picture.Profile();
        if (const int samples = now.msaa2x ? 2 : 1; std::exchange(profile.samples, samples) != samples)
            Log::Development("[MobileAntiAliasing] msaa=" + std::to_string(samples) + " fxaa=off");
        picture.SetProfile(profile);
        const int quality = MobilePreferences::EffectiveGraphics();
        if (quality != appliedQuality) ApplyGraphicsPreset(quality);
        appliedQuality = quality;
        object.Get<MobileFrameBudget>()->Configure(quality, now.frameRate);
        ApplyBrightness(now.brightness);
    }
    UpdateGraphicsDescription();
}

/// Once: notes what it finds, so that the scene's end can put it back.
void MobileGameSettings::ConfigureRendering()
{
    if (found) return;
    const Render::Picture& picture = Render::Picture::Of(world);
    const Render::Camera* camera = orbit ? orbit->object.Get<Render::Camera>() : nullptr;
    const Render::Daylight* daylight = world.First<Render::Daylight>();
    found = {.profile = picture.Profile(),
             .surfaceBudget = picture.globals.Get(SurfaceBudget),
             .longestFrame = Clock().longestFrame,
             .farClip = camera ? camera->farthest : 0,
             .fogStart = daylight ? daylight->fogStart : 0,
             .fogEnd = daylight ? daylight->fogEnd : 0};
    Clock().longestFrame = std::min(Clock().longestFrame, LongestFrame);
    ConfigureBrightness();
    look = object.Add<Render::Grading>();
    look->priority = LookPriority;
    look->warmth = Warmth, look->vignette = Vignette;
    object.Add<MobileFrameBudget>();
    object.Add<MobileRenderBudget>().Initialize(bakedOccluders);
    Log::Development(std::string("[MobileRenderer] Forward fallback api=") + Api);
}

void MobileGameSettings::ConfigureBrightness()
{
    for (Render::Grading* volume : world.All<Render::Grading>(true))
        if (volume->exposure.set) exposureSources.push_back({*volume, volume->exposure.value});
    exposure = object.Add<Render::Grading>();
    exposure->priority = BrightnessPriority;
}

void MobileGameSettings::ApplyBrightness(float stops)
{
    exposure->exposure = stops;
    for (const ExposureSource& source : exposureSources)
        if (source.volume) source.volume->exposure = source.authored + stops;
}

void MobileGameSettings::RestoreRendering()
{
    if (!found) return;
    Render::Picture& picture = Render::Picture::Of(world);
    picture.SetProfile(found->profile);
    if (found->surfaceBudget) picture.globals.Set(SurfaceBudget, *found->surfaceBudget);
    else picture.globals.Clear(SurfaceBudget);
    Clock().longestFrame = found->longestFrame;
    if (Render::Camera* camera = orbit ? orbit->object.Get<Render::Camera>() : nullptr)
        camera->farthest = found->farClip;
    if (Render::Daylight* daylight = world.First<Render::Daylight>())
        daylight->fogStart = found->fogStart, daylight->fogEnd = found->fogEnd;
    ApplyBrightness(0);
    Destroy(Ref<Component>(exposure));
    Destroy(Ref<Component>(look));
    Destroy(Ref<Component>(object.Get<MobileFrameBudget>()));
    Destroy(Ref<Component>(object.Get<MobileRenderBudget>()));
    found.reset();
}

void MobileGameSettings::Destroyed() { RestoreRendering(); }

}
