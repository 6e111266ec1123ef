#pragma once

#include "engine/core/component.h"

namespace KelboGame::Ads {

/// What others ask about advertisements that the player watches for a reward.
class RewardedAds : public Engine::Component {
public:
    virtual bool Busy() const = 0;    // one shows, or is about to
    virtual void PrepareAtStartup() = 0;

    // What the player has allowed, where the law lets him change it.
    virtual bool PrivacyOptionsRequired() const = 0;
    virtual void ShowPrivacyOptions() = 0;
};

/// What others ask about advertisements between two parts of the game.
class ResumeAppOpenAds : public Engine::Component {
public:
    virtual void AfterSettingsApplied() = 0;    // one may come now
};

}
