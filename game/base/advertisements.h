#pragma once

#include "engine/core/component.h"
#include "game/base/creator_edition.h"

namespace KelboGame::Ads {

/// What others ask about advertisements that the player watches for a reward.
class Advertisements : public Engine::Component {
public:
    struct Reward {
        std::string text;                           // what he gets
        std::string placement;                      // where in the game
        std::function<bool()> grant;                // gives it; false: it can't be given any more
        std::function<void()> completed = [] {};    // it was given, and the game goes on
        std::function<void()> unavailable = {};     // none could be shown, and he gets it without; else he has to wait
    };

    virtual bool Supported() const = 0;    // on this device
    virtual bool Busy() const = 0;         // one shows, or is about to
    virtual void Watch(Reward reward) = 0;
    virtual void Offer(Reward reward) = 0;    // asks him before
    virtual void PrepareAtStartup() = 0;

    // What the player has allowed, where the law lets him change it.
    virtual bool PrivacyOptionsRequired() const = 0;
    virtual void ShowPrivacyOptions() = 0;
};

/// Whether a reward costs one here.
inline bool Wanted(Engine::World& world)
{
    const auto* ads = world.First<Advertisements>();
    return ads && ads->Supported() && !CreatorEdition::Enabled;
}

/// Where there are none, the reward is his at once.
inline void Earn(Engine::World& world, const Advertisements::Reward& reward)
{
    if (Wanted(world)) world.First<Advertisements>()->Watch(reward);
    else if (reward.grant()) reward.completed();
}

/// What others ask about advertisements between two parts of the game.
class BetweenParts : public Engine::Component {
public:
    virtual void AfterSettingsApplied() = 0;    // one may come now
};

}
