#pragma once

#include <string>

namespace KelboGame::Ads {

/// The names of the game's places for ads, as their service knows them. One without a name has none.
struct MobileAdUnits {
    static inline std::string Rewarded = "kelbo-rewarded", AppOpen = "kelbo-app-open",
                              SettingsInterstitial = "kelbo-settings";
};

}
