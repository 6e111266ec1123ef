/*
 * Runs the settings menu with its button, its fade and its hold on the player. Open notes in taken
 * the state that it is about to change, and the menu counts as open for as long as taken holds a
 * value. FinishClose gives input and camera back, while CloseMenu adds applying and saving if the
 * settings really differ. Frame places the button, handles Escape, lays out again after a change
 * of screen and moves the fade, but stops early while an advertisement runs.
 */
#include "game/shell/play/mobile_game_settings.h"

#include "engine/audio/mixer.h"
#include "engine/core/at_start.h"
#include "engine/data/files.h"
#include "engine/data/preferences.h"
#include "engine/data/record.h"
#include "engine/data/scene_file.h"
#include "engine/ui/screens.h"
#include "game/ads/creator_edition.h"
#include "game/ads/rewarded_ads.h"
#include "game/devices/digital_life.h"
#include "game/shell/mobile_boot.h"
#include "game/shell/play/mobile_whats_new.h"
#include "game/town/city_commerce.h"

namespace KelboGame::Shell {

using namespace Engine;

COMPONENT(MobileGameSettings)

namespace {

const AtStart reset(AtStart::Reset, [] { MobileGameSettings::IsOpen = false; });

constexpr double ShadowCheckSeconds = 0.2;
constexpr float ComesIn = 0.16f, SmallAtFirst = 0.96f;    // seconds; scale of the panel when it appears

}

void MobileGameSettings::Started()
{
    if (!player) return SetEnabled(false);
    if (auto* motor = player->object.Get<Character::ThirdPersonMotor>()) orbit = motor->orbit;
    commerce = world.First<Town::CityCommerce>();
    devices = world.First<Devices::DigitalLife>();
    Build();
    Apply();
    Layout();
    object.Add<MobileWhatsNew>().Initialize(player, ui->Art);
    ads = world.First<Ads::RewardedAds>();
    if (ads && !Ads::CreatorEdition::Enabled) Start(PrepareAdsAtStartup());
}

// A scene without devices or commerce counts as idle, since each is asked only if it was found.
bool MobileGameSettings::Busy() const
{
    return (devices && (devices->PhoneOpen() || devices->LaptopOpen())) ||
           (commerce && (commerce->ActivityBusy() || commerce->RecoveryInProgress()));
}

bool MobileGameSettings::Open()
{
    // If readDevices is off, something else holds the player, as DayNight does during its change,
    // and the menu must not take over from it.
    if (AdRuns() || IsOpen || MobileBoot::Loading || !player || !player->readDevices || Busy()) return false;
    if (commerce && (commerce->PointOpen() || commerce->RepairInProgress() || commerce->NavigationOpen())) return false;
    // The settings in written form, for CloseMenu to compare with.
    openedValues = Write(MobilePreferences::Current());
    openedHaptics = Haptics();
    settingsDirty = false;
    actionCaption->text = "Resume";

    player->ResetInput();
    // Must come before input and camera are switched off below, or closing would bring back the
    // off state.
    taken.emplace(Clock().scale, Audio::Mixer::Of(world).paused, player->readDevices, orbit && orbit->IsEnabled());
    player->readDevices = false;
    if (orbit) orbit->SetEnabled(false);
    IsOpen = true;
    modal->object.SetActive(true);
    fade->blocks = true;
    // Read in the background so that opening does not wait for it; Animate picks the picture up
    // when it is done.
    sceneryComing = Background([] { return ReadPhoto("LoadingViews/01-home"); });
    Layout();
    return true;
}

void MobileGameSettings::CloseMenu(bool explicitApply)
{
    if (!taken || AdRuns()) return;
    // The dirty flag alone is not enough: a setting that was changed and then changed back needs
    // no applying.
    const bool changed =
        settingsDirty && (Write(MobilePreferences::Current()) != openedValues || Haptics() != openedHaptics);
    FinishClose();
    if (!changed) return;
    Apply();
    MobilePreferences::Save();
    if (explicitApply) AfterApply();
}

void MobileGameSettings::FinishClose()
{
    if (!taken) return;
    DismissPerformanceWarning();
    IsOpen = false;
    if (player) {
        player->ResetInput();
        // Restored to the noted value instead of simply switched on.
        player->readDevices = taken->input;
    }
    if (orbit) orbit->SetEnabled(taken->camera);
    taken.reset();
    fade->blocks = false;    // the game goes on while the menu fades
}

void MobileGameSettings::Frame()
{
    // Stands before the advertisement test, so interior shadows are kept up during one as well.
    if (found && Clock().Unscaled() >= nextShadowCheck) {
        nextShadowCheck = Clock().Unscaled() + ShadowCheckSeconds;
        UpdateInteriorShadows(appliedQuality, false);
    }
    OfferPrivacy();
    if (AdRuns()) return;
    PlaceButton();
    if (Input& input = world.Use<Input>(); input.Pressed(Key::Escape)) {
        // Escape takes away one layer at a time: the warning first, then the menu; with neither
        // there it tries to open the menu.
        if (performanceWarning && performanceWarning->object.IsActive()) DismissPerformanceWarning();
        else if (taken) Close();
        else Open();
    }
    const Ui::Screens& screens = Ui::Screens::Of(world);
    if (screens.Size() != lastSize || screens.Safe() != lastArea) Layout();
    Animate();
}

void MobileGameSettings::PlaceButton()
{
    // While the menu is open readDevices is off, so taken alone must keep the button there.
    openButton->object.SetActive(taken || (player && player->readDevices && !MobileBoot::Loading && !Busy()));
    const bool driving = commerce && commerce->DrivingVehicle();
    if (buttonDriving == driving) return;
    buttonDriving = driving;
    openButton->extra = driving ? Vec2{56, 56} : Vec2{48, 48};
    openButton->position = driving ? Vec2{-248, -46} : Vec2{-44, -44};
}

/// The panel keeps its proportions and shrinks on narrow screens.
void MobileGameSettings::Layout()
{
    const Ui::Screens& screens = Ui::Screens::Of(world);
    lastSize = screens.Size(), lastArea = screens.Safe();
    const Vec2 room = safe->Size() - Vec2{32, 24};
    if (const Texture* picture = scenery->texture().get()) {    // covers the screen
        // A screen of 2000 by 1000 and a picture of 1600 by 900 give 1.125: the full width is
        // shown and 0.889 of the height, cut evenly above and below.
        const float wide = lastSize.x / lastSize.y * float(picture->Height()) / float(picture->Width());
        const Vec2 part{std::min(wide, 1.f), std::min(1 / wide, 1.f)}, low = (Vec2{1, 1} - part) * 0.5f;
        scenery->part = Area{low, low + part};
    }
    // The tighter direction decides, and the panel never grows: 600 of room for a width of 800
    // gives 0.75 if the height allows it.
    fitted = std::min({1.f, room.x / panel->extra->x, room.y / panel->extra->y});
}

void MobileGameSettings::Animate()
{
    if (taken && !sceneryComing.Empty() && sceneryComing.Done()) {
        scenery->texture = TakePhoto(sceneryComing);
        // The cut depends on the picture's proportions, so it is worked out again once the picture
        // is there.
        Layout();
    }
    shown = Towards(shown, taken ? 1 : 0, Clock().UnscaledDelta() / ComesIn);
    // Stays active after closing until the fade has run out; only then is the picture let go.
    modal->object.SetActive(taken || shown > 0);
    if (!taken && shown <= 0) scenery->texture = TextureRef();
    fade->alpha = Smooth(shown);
    panel->scale = Vec2{1, 1} * (fitted * (SmallAtFirst + (1 - SmallAtFirst) * Smooth(shown)));
}

void MobileGameSettings::Paused(bool on)
{
    // A phone may end an app in the background without further notice, so this may be the last
    // chance to save.
    if (on) MobilePreferences::Save();
}

void MobileGameSettings::Disabled()
{
    if (!taken) return;
    // Goes past CloseMenu, which would refuse during an advertisement; nothing is compared or
    // applied here, only saved.
    FinishClose();
    MobilePreferences::Save();
}

}
