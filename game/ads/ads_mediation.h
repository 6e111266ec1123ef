#pragma once

#include "game/ads/ad_diagnostics.h"

namespace KelboGame::Ads {

/// Tells the ads service and the networks behind it what they may know of the player. In doubt he is a child.
struct AdsMediation {
    static MaxPrivacyFlags::Decision ApplyPrivacy(Engine::Platform::Advertising& service);

    /// Before each ad is requested. Gives the request's number in the diagnostics.
    static int CreateRequest(Engine::Platform::Advertising& service, AdDiagnostics::Format format);
};

}
