#include "game/shell/settings/mobile_game_settings.h"

#include "game/base/advertisements.h"
#include "game/base/loading.h"
#include "game/base/phone_notices.h"
#include "game/shell/settings/mobile_whats_new.h"

namespace KelboGame::Shell {

using namespace Engine;

bool MobileGameSettings::AdRuns() const { return ads && ads->Busy(); }

bool MobileGameSettings::GameReadyForReturn() const { return Live() && !Loading && player && phone && phone->Ready(); }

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

void MobileGameSettings::AfterApply()
{
    auto* between = world.First<Ads::BetweenParts>();
    if (between && !world.InBackground() && world.HasFocus()) between->AfterSettingsApplied();
}

}
