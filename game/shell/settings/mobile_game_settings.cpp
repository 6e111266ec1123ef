/*
 * Carries the settings menu from its building at the start through opening, fading and closing.
 * Open takes the player over and writes the record down as text; the pages then edit the record in
 * place, and CloseMenu applies and saves only if the text or the vibration has come out different.
 * `taken` says whether the menu holds the player, and IsOpen tells the same to code outside. Frame
 * reads the keys, fits the panel to the screen and moves the fade.
 */
#include "game/shell/settings/mobile_game_settings.h"

#include "engine/core/at_start.h"
#include "engine/data/files.h"
#include "engine/data/preferences.h"
#include "engine/data/record.h"
#include "engine/data/scene_file.h"
#include "engine/ui/screens.h"
#include "game/base/advertisements.h"
#include "game/base/creator_edition.h"
#include "game/base/loading.h"
#include "game/base/phone_notices.h"
#include "game/character/third_person_motor.h"
#include "game/shell/settings/mobile_whats_new.h"
#include "game/ui/reading_zoom.h"

namespace KelboGame::Shell {

using namespace Engine;
using Character::Busy;

COMPONENT(MobileGameSettings)

namespace {

// A static value outlives the component, so it has to be put back by itself.
const AtStart reset(AtStart::Reset, [] { MobileGameSettings::IsOpen = false; });

constexpr double ShadowCheckSeconds = 0.2;
constexpr float Letters = 17, MostZoom = 1.4f;            // of the panel, on a small phone
constexpr float ComesIn = 0.16f, SmallAtFirst = 0.96f;    // seconds; scale of the panel when it appears

}

void MobileGameSettings::Started()
{
    if (!player) return SetEnabled(false);
    if (auto* motor = player->object.Get<Character::ThirdPersonMotor>()) orbit = motor->orbit;
    phone = world.First<PhoneNotices>();
    Character::Moment::Of(world).Ask(*this, Busy::Settings, [] { return IsOpen; });
    // Build goes first: it makes `ui`, the panel and the labels that the following calls use.
    Build();
    Apply();
    Layout();
    object.Add<MobileWhatsNew>().Initialize(player, ui->Art);
    ads = world.First<Ads::Advertisements>();
    if (ads && !Ads::CreatorEdition::Enabled) Start(PrepareAdsAtStartup());
    AddUnaskedAds();
}

bool MobileGameSettings::PlayerBusy() const
{
    return Character::Moment::Of(world).Is(Character::AnyDevice | Busy::Activity | Busy::Recovery);
}

bool MobileGameSettings::GameControlsEnabled() const { return player && player->readDevices; }

bool MobileGameSettings::Open()
{
    if (AdRuns() || IsOpen || Loading || !GameControlsEnabled() || PlayerBusy()) return false;
    if (Character::Moment::Of(world).Is(Character::AnyErrand)) return false;
    // Written down before anything can be edited, for CloseMenu to compare with.
    openedValues = Write(MobilePreferences::Current());
    openedVibration = Vibration::On(world);
    settingsDirty = false;
    actionCaption->text = "Resume";

    taken.emplace(*player, Character::TakenOver::Everything);
    IsOpen = true;
    modal->object.SetActive(true);
    fade->blocks = true;
    // Read in the background so that opening doesn't wait for the file; Animate puts the picture
    // in when the job is done.
    sceneryComing = Background([] { return ReadPhoto("LoadingViews/01-home"); });
    Layout();
    Ui::Screens::Of(world).focus.Set(tabButtons[std::size_t(selectedTab)]->Get<Ui::Button>());
    return true;
}

void MobileGameSettings::CloseMenu(bool explicitApply)
{
    if (!taken || AdRuns()) return;
    // The flag alone isn't enough: a volume moved from 0.8 to 0.5 and back sets it, yet the text
    // is the same again and nothing needs applying.
    const bool changed = settingsDirty && (Write(MobilePreferences::Current()) != openedValues ||
                                           Vibration::On(world) != openedVibration);
    // Has to come before Apply, which only takes note of a change as long as `taken` is set.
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
    // Comes after the warning is dismissed, since that gives the focus to a tab button.
    Ui::Screens::Of(world).focus.Set(nullptr);
    IsOpen = false;
    taken.reset();
    fade->blocks = false;    // the game goes on while the menu fades
}

void MobileGameSettings::Frame()
{
    // Unscaled time keeps the check going when game time stands still. With `false` it does
    // nothing unless the player has gone in or out.
    if (found && Clock().Unscaled() >= nextShadowCheck) {
        nextShadowCheck = Clock().Unscaled() + ShadowCheckSeconds;
        UpdateInteriorShadows(appliedQuality, false);
    }
    OfferPrivacy();
    if (AdRuns()) return;
    PlaceButton();
    const Input& input = world.Use<Input>();
    // One press undoes one layer: first the warning, then the menu; with neither there it opens
    // the menu. The pad's east button only ever closes.
    if (input.Pressed(Key::Escape) || input.Pressed(Key::PadStart) || (taken && input.Pressed(Key::PadEast))) {
        if (performanceWarning && performanceWarning->object.IsActive()) DismissPerformanceWarning();
        else if (taken) Close();
        else Open();
    }
    const Ui::Screens& screens = Ui::Screens::Of(world);
    if (screens.Size() != lastSize || screens.Safe() != lastArea) Layout();
    Animate();
    focus.Follow(modal->object);
}

void MobileGameSettings::PlaceButton()
{
    openButton->object.SetActive(taken || (player && player->readDevices && !Loading && !PlayerBusy()));
    const bool driving = Character::Moment::Of(world).Is(Busy::Driving);
    // `buttonDriving` starts empty and equals neither true nor false, so the first call does place
    // the button.
    if (buttonDriving == driving) return;
    buttonDriving = driving;
    openButton->extra = driving ? Vec2{56, 56} : Vec2{48, 48};
    openButton->position = driving ? Vec2{-248, -46} : Vec2{-44, -44};
}

/// The panel keeps its proportions, shrinks on narrow screens, and grows on small ones.
void MobileGameSettings::Layout()
{
    const Ui::Screens& screens = Ui::Screens::Of(world);
    lastSize = screens.Size(), lastArea = screens.Safe();
    const Vec2 room = safe->Size() - Vec2{32, 24};
    if (const Texture* picture = scenery->texture().get()) {    // covers the screen
        // Screen shape divided by picture shape. A 2000x1000 screen and a square picture give 2:
        // the full width is shown and the middle half of the height, from 0.25 to 0.75.
        const float wide = lastSize.x / lastSize.y * float(picture->Height()) / float(picture->Width());
        const Vec2 part{std::min(wide, 1.f), std::min(1 / wide, 1.f)}, low = (Vec2{1, 1} - part) * 0.5f;
        scenery->part = Area{low, low + part};
    }
    // The smallest wins, so the panel always fits: 700 units of room for a width of 760 allow
    // about 0.92, however much larger the letters would like to be.
    fitted = std::min({ReadingZoom(*panel, Letters, MostZoom), room.x / panel->extra->x, room.y / panel->extra->y});
}

void MobileGameSettings::Animate()
{
    if (taken && !sceneryComing.Empty() && sceneryComing.Done()) {
        scenery->texture = TakePhoto(sceneryComing);
        Layout();
    }
    // A frame of 0.016 seconds is a tenth of the way. Opening again during the fade goes on from
    // where it stands.
    shown = Towards(shown, taken ? 1 : 0, Clock().UnscaledDelta() / ComesIn);
    modal->object.SetActive(taken || shown > 0);
    // The picture is let go only when the fade has ended, or it would vanish before the menu does.
    if (!taken && shown <= 0) scenery->texture = TextureRef();
    fade->alpha = Smooth(shown);
    panel->scale = Vec2{1, 1} * (fitted * (SmallAtFirst + (1 - SmallAtFirst) * Smooth(shown)));
}

// The record is saved on leaving, as a phone may end the program in the background. The time of
// return is what MemorySuffices counts from.
void MobileGameSettings::Paused(bool on)
{
    if (on) MobilePreferences::Save();
    else returnedAt = Clock().Real();
}

void MobileGameSettings::Disabled()
{
    if (!taken) return;
    FinishClose();
    MobilePreferences::Save();
}

}
