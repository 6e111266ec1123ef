/*
 * Sets what each graphics tier costs in lamps, detail, shadows and textures, and adjusts it to
 * where the player is and how much memory is left. Each method reads the picture's current
 * profile, changes its own fields and sets it again, so the others' fields survive.
 * ApplyGraphicsPreset lays the base and has the shadows worked out on top; Frame repeats the
 * shadow part as the player moves, and LowMemory cuts the textures.
 */
#include "engine/core/log.h"
#include "engine/platform/device.h"
#include "engine/render/camera.h"
#include "engine/render/daylight.h"
#include "engine/render/picture.h"
#include "game/base/mobile_device_quality.h"
#include "game/character/orbit_camera.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/shell/budget/mobile_frame_budget.h"
#include "game/shell/budget/mobile_render_budget.h"
#include "game/shell/settings/mobile_game_settings.h"
#include "game/town/city_showroom_lighting.h"

namespace KelboGame::Shell {

using namespace Engine;
using Device = MobileDeviceQuality;

namespace {

struct Preset {
    int lamps;               // that light one thing
    float detail;            // how far finer shapes reach
    int finestBody;          // of people; their faces move on all levels that are seen near by
    float shadowDistance;    // metres, out of doors
    int shadowMap;           // pixels
};
// Indexed by quality, from Low to High.
constexpr Preset Presets[] = {{1, 0.65f, 1, 8, 512}, {2, 0.9f, 1, 24, 1024}, {4, 1.2f, 0, 40, 2048}};

constexpr float HouseShadows = 32, ShowroomShadows = 28;    // metres, at least, so that whole rooms have them
constexpr float HouseShadowStrength = 0.65f;
constexpr double SecondsToSettle = 0.5;    // after coming back from the background

}

void MobileGameSettings::ApplyGraphicsPreset(int quality)
{
    const Preset& preset = Presets[quality];
    Render::Picture& picture = Render::Picture::Of(world);
    Render::RenderProfile profile = picture.Profile();
    profile.lamps = preset.lamps;
    profile.detail = preset.detail;
    profile.finestBody = preset.finestBody;
    const Platform::Device& device = Platform::Device::Of(world);
    // On Android only the first preset sets this; a later change of tier leaves the textures as
    // they are.
    if (appliedQuality < 0 || !device.android) profile.textureLimit = TextureLimit(quality);
    // Must be set before the shadows are updated, since that reads the profile again. Setting this
    // copy afterwards would bring the old shadows back.
    picture.SetProfile(profile);
    // Forced, because a new tier changes the shadows even if the player hasn't moved.
    UpdateInteriorShadows(quality, true);
    picture.globals.Set(SurfaceBudget, quality == Device::Low);
    object.Get<MobileRenderBudget>()->SetQuality(quality);

    // Depends on memory, not on the tier. The fog ends exactly where the camera stops drawing, so
    // things fade out before they are cut off.
    const float view = Device::ViewDistance(Device::MemoryMb());
    if (Render::Camera* camera = orbit ? orbit->object.Get<Render::Camera>() : nullptr) camera->farthest = view;
    if (Render::Daylight* daylight = world.First<Render::Daylight>())
        daylight->fogStart = Device::FogStart(view), daylight->fogEnd = view;
    const auto metres = [](float far) { return std::to_string(int(far)); };
    Log::Development("[MobileViewDistance] quality=" + std::to_string(quality) + " far=" + metres(view) +
                     " fogStart=" + metres(Device::FogStart(view)) + " fogEnd=" + metres(view));
}

/// The sun's shadows reach farther indoors, where they are seen through doors and windows, and are paler there.
void MobileGameSettings::UpdateInteriorShadows(int quality, bool force)
{
    const auto* house = world.First<Family::FamilyLife>();
    const bool inside = house && player && house->Inside(player->object.Position());
    const bool showroom = player && Town::CityShowroomLighting::NeedsExtendedShadows(world, player->object.Position());
    if (!force && inside == houseShadows && showroom == showroomShadows) return;
    houseShadows = inside;
    showroomShadows = showroom;

    const Preset& preset = Presets[quality];
    const Platform::Device& device = Platform::Device::Of(world);
    const bool basic =
        quality == Device::Low && Device::UseBasicHardwareProfile(device.memoryMb, device.gpu, device.android);
    Render::Picture& picture = Render::Picture::Of(world);
    Render::RenderProfile profile = picture.Profile();
    // The house or showroom distance is a minimum: Low goes from 8 to 32 metres in the house,
    // while High keeps its 40. The house goes before the showroom.
    profile.shadowDistance = std::max(preset.shadowDistance, inside ? HouseShadows : showroom ? ShowroomShadows : 0);
    // In the house Balanced gets a second cascade too; elsewhere only High has two.
    profile.cascades = quality > (inside ? Device::Low : Device::Balanced) ? 2 : 1;
    // Basic hardware stays at 512 even in the house, where Low otherwise rises to 1024.
    profile.shadowMap = basic ? 512 : std::max(preset.shadowMap, inside ? 1024 : 0);
    profile.shadowSamples = basic ? 1 : 4;
    profile.shadowStrength = inside ? HouseShadowStrength : 1;
    picture.SetProfile(profile);
}

int MobileGameSettings::TextureLimit(int quality) const
{
    return memoryPressure || (quality == Device::Low && !Device::SharpTextures(Device::MemoryMb())) ? 1 : 0;
}

/// Phones tell every program in the background that memory is short, and once more when it comes back.
bool MobileGameSettings::MemorySuffices() const
{
    const Platform::Device& device = Platform::Device::Of(world);
    // Back at 100.0, a warning at 100.3 may still be passed over if there is headroom; at 100.6 it
    // counts. The starting value of -1 lies far enough back to count as settled.
    if (!device.android || (!world.InBackground() && Clock().Real() - returnedAt >= SecondsToSettle)) return false;
    return device.HasHeadroom();
}

// Acts once, as `memoryPressure` turns later calls away. Textures shrink at once here, on Android
// too, and TextureLimit then gives 1 for every tier.
void MobileGameSettings::LowMemory()
{
    if (!found || !Live() || memoryPressure || MemorySuffices()) return;
    memoryPressure = true;
    if (auto* budget = object.Get<MobileFrameBudget>()) budget->ConstrainMemory();
    Render::Picture& picture = Render::Picture::Of(world);
    Render::RenderProfile profile = picture.Profile();
    profile.textureLimit = std::max(profile.textureLimit, 1);
    picture.SetProfile(profile);
    UpdateGraphicsDescription();
}

}
