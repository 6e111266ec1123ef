/*
 * Links the menu with the advertisements: adds the ones shown on resuming where the device allows
 * them, prepares ads once after the start, and offers the privacy options while the menu is open.
 */
#include "game/shell/settings/mobile_game_settings.h"

#include "engine/platform/device.h"
#include "game/ads/resume_app_open_ads.h"
#include "game/ads/rewarded_ads.h"
#include "game/base/loading.h"
#include "game/base/phone_notices.h"
#include "game/shell/settings/mobile_whats_new.h"

namespace KelboGame::Shell {

using namespace Engine;

namespace {

constexpr double LooksRound = 1;    // seconds

}

// Needs Android, a device that advertises and RewardedAds in the world; without any one of them
// nothing is added.
void MobileGameSettings::AddUnaskedAds()
{
    const auto& device = Platform::Device::Of(world);
    auto* rewarded = world.First<Ads::RewardedAds>();
    if (!device.android || !device.advertising || !rewarded) return;
    object.Add<Ads::ResumeAppOpenAds>().Initialize(*rewarded, [this] { return GameReadyForReturn(); });
}

bool MobileGameSettings::AdRuns() const { return ads && ads->Busy(); }

bool MobileGameSettings::GameReadyForReturn() const { return Live() && !Loading && player && phone && phone->Ready(); }

/// Once, when the player has come in and knows what's new.
Sequence MobileGameSettings::PrepareAdsAtStartup()
{
    co_await Seconds(LooksRound);    // the first thing he sees is the game
    // All conditions must hold at the same moment. Without a news component, nothing counts as
    // pending.
    co_await Until([this] {
        const auto* news = object.Get<MobileWhatsNew>();
        return GameReadyForReturn() && !AdRuns() && !MobileWhatsNew::IsOpen &&
               !(news && news->Live() && news->Pending());
    });
    if (ads) ads->PrepareAtStartup();
}

// Frame calls this each time, so the button can still appear or go while the menu is open.
void MobileGameSettings::OfferPrivacy()
{
    if (taken) adPrivacy->object.SetActive(ads && ads->PrivacyOptionsRequired());
}

void MobileGameSettings::AfterApply()
{
    auto* between = world.First<Ads::BetweenParts>();
    if (between && !world.InBackground() && world.HasFocus()) between->AfterSettingsApplied();
}

}
