/*
 * Ties the settings menu to the ads: tells when one may run, prepares them a single time after the
 * start, shows the privacy button, and sends word once changed settings have been applied.
 */
#include "game/shell/play/mobile_game_settings.h"

#include "game/ads/rewarded_ads.h"
#include "game/devices/digital_life.h"
#include "game/shell/mobile_boot.h"
#include "game/shell/play/mobile_whats_new.h"

namespace KelboGame::Shell {

using namespace Engine;

bool MobileGameSettings::AdRuns() const { return ads && ads->Busy(); }

bool MobileGameSettings::GameReadyForReturn() const
{
    return Live() && !MobileBoot::Loading && player && devices && devices->Ready();
}

/// Once, when the player has come in and knows what's new.
Sequence MobileGameSettings::PrepareAdsAtStartup()
{
    co_await Until([this] {
        const auto* news = object.Get<MobileWhatsNew>();
        return GameReadyForReturn() && !AdRuns() && !MobileWhatsNew::IsOpen &&
               !(news && news->Live() && news->Pending());
    });
    if (ads) ads->PrepareAtStartup();
}

void MobileGameSettings::OfferPrivacy()
{
    if (taken) adPrivacy->object.SetActive(ads && ads->PrivacyOptionsRequired());
}

// Sends nothing while the app is in the background or without focus, and keeps nothing to send
// later.
void MobileGameSettings::AfterApply()
{
    auto* between = world.First<Ads::ResumeAppOpenAds>();
    if (between && !world.InBackground() && world.HasFocus()) between->AfterSettingsApplied();
}

}
