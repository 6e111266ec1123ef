#pragma once

namespace KelboGame::Ads {

/// An edition of its own in which rewards come without ads. This game is not it.
struct CreatorEdition {
    static constexpr bool Enabled = false;

    static constexpr int InitialCoins(int normalCoins) { return normalCoins; }
};

}
