#pragma once

#include <functional>

namespace KelboGame::Ads {

/// An edition of its own in which rewards come without ads. This game is not it.
struct CreatorEdition {
    static constexpr bool Enabled = false;

    static constexpr int InitialCoins(int normalCoins) { return normalCoins; }

    /// In place of an ad: completed only if the reward was stored.
    static void CompleteReward(const std::function<bool()>& grant, const std::function<void()>& completed)
    {
        if (grant && grant() && completed) completed();
    }
};

}
