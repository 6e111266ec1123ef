/*
 * Turns the stored privacy answers and the player's age into the settings of the ads service, and
 * does so again before each request, so that a changed answer counts at once.
 */
#include "game/ads/ads_mediation.h"

#include "game/ads/max_ad_eligibility.h"

namespace KelboGame::Ads {

using Engine::Platform::Advertising;

MaxPrivacyFlags::Decision AdsMediation::ApplyPrivacy(Advertising& service)
{
    const MaxPrivacyFlags::Decision decision = MaxPrivacyFlags::Read();
    const auto* player = MaxAdEligibility::Player;
    const bool child = !player || player->Choice() != MaxAdEligibility::Age::Adult ||
                       decision.reason == MaxPrivacyFlags::Reason::KnownChild;
    // An adult who opted out gets do-not-sell and "LDU". One of unknown age gets "LDU" and the
    // child's tags, but do-not-sell is left unset.
    const bool keeps = decision.restricted || child;
    service.TagUnderAge(child);
    if (!child) service.SetDoNotSell(keeps);    // this network takes no children, and is left alone
    service.SetMixedAudience(child);
    service.SetDataOptions(keeps ? std::vector<std::string>{"LDU"} : std::vector<std::string>{}, 0, 0);
    return decision;
}

int AdsMediation::CreateRequest(Advertising& service, AdDiagnostics::Format format)
{
    return AdDiagnostics::Request(format, ApplyPrivacy(service));
}

}
