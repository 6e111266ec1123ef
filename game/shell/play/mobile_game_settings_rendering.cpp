/*
 * Carries the player's preferences over to sound, drawing and the frame budget. While the menu
 * holds the player, Apply only marks the settings as changed and renews the texts.
 */
#include "game/shell/play/mobile_game_settings.h"

#include "engine/audio/mixer.h"
#include "engine/platform/device.h"
#include "engine/render/picture.h"
#include "game/shell/mobile_frame_budget.h"

namespace KelboGame::Shell {

using namespace Engine;

namespace {

/// For each tier: how far finer shapes reach, how many lamps light one thing, which shadows there are.
constexpr Render::RenderProfile Presets[] = {
    {.lamps = 3, .shadowDistance = 14, .cascades = 1, .movingShadows = false, .darkNooks = false, .detail = 0.65f},
    {.lamps = 5, .detail = 0.9f},
    {.lamps = 8, .detail = 1.2f},
};

}

void MobileGameSettings::Apply()
{
    if (taken) {    // it counts when the menu closes
        settingsDirty = true;
        actionCaption->text = "Apply";
        return UpdateGraphicsDescription();
    }
    Values& now = MobilePreferences::Current();
    // `now` refers to the record itself, so validation works on what the lines below read.
    MobilePreferences::Validate(now);
    Audio::Mixer::Of(world).volume = now.volume;
    if (previewMobile || Platform::Device::Of(world).phone) {
        // A copy of the tier's preset, with the player's own choices laid over it: 2 samples with
        // MSAA on, otherwise 1.
        Render::RenderProfile profile = Presets[MobilePreferences::EffectiveGraphics()];
        profile.samples = now.msaa2x ? 2 : 1;
        profile.exposure = now.brightness;
        Render::Picture::Of(world).SetProfile(profile);
        auto* budget = object.Get<MobileFrameBudget>();
        (budget ? *budget : object.Add<MobileFrameBudget>())
            .Configure(MobilePreferences::EffectiveGraphics(), now.frameRate);
    }
    UpdateGraphicsDescription();
}

}
