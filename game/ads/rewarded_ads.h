#pragma once

#include "engine/core/component.h"

namespace KelboGame::Ads {

/// What others ask about advertisements that the player watches for a reward.
class RewardedAds : public Engine::Component {
public:
    virtual bool Busy() const = 0;    // one shows, or is about to
};

}
