#pragma once

#include "game/festival/preview_progress_store.h"

#include <functional>

namespace KelboGame::Festival {

struct CrackerProduct;

enum class PurchaseLocation : std::int32_t { Shop, Phone };
enum class PreviewAdResult : std::int32_t { Earned, Unavailable, Closed };

/// The festival's shop: what the player owns, buys, gets for ads and lights. Every change is saved before it counts.
class CrackerCommerce {
public:
    struct Answer {
        bool done = false;
        std::string message;    // for the player
        std::string token;      // of the ad bonus that began

        explicit operator bool() const { return done; }
    };

    /// Throws when what is stored can't be used, and leaves it as it is. Without a purse the record has its own coins.
    explicit CrackerCommerce(IPreviewProgressStore& store, std::function<std::int32_t()> walletCoins = nullptr);

    std::int32_t Coins() const { return walletCoins ? walletCoins() : progress.coins; }
    bool AppInstalled() const { return progress.appInstalled; }
    bool HouseLightsOn() const { return progress.houseLightsOn; }
    int HouseLightColour() const { return progress.houseLightColour; }
    int OwnedTypes() const;
    const CrackerStock* Stock(std::string_view id) const;    // none for an unknown id
    std::int32_t Quantity(std::string_view id) const;
    bool AdClaimed(std::string_view id) const;

    bool ShopOpen() const { return shopOpen; }
    bool OpenShop(bool visitorNearby);
    void CloseShop() { shopOpen = false; }

    Answer SetHouseLights(bool on, int colour);
    Answer InstallApp();
    bool CanPurchase(std::string_view id, PurchaseLocation location) const;
    Answer BuyWithCoins(std::string_view id, PurchaseLocation location);
    Answer ConsumeForIgnition(const std::vector<std::string>& products);    // one id for each firework

    /// Each product has one bonus, and another whenever the player has run out of it.
    bool AdAvailable(std::string_view id) const;
    bool CanGetRefill(std::string_view id) const;
    bool RewardPending() const { return !pendingReward.empty(); }
    Answer BeginReward(std::string_view id, PurchaseLocation location);
    Answer FinishReward(const std::string& token, PreviewAdResult result);
    void CancelPendingReward() { pendingReward.clear(), pendingProduct.clear(); }

private:
    const CrackerStock* Offered(std::string_view id) const;    // none for what isn't sold
    Answer Commit(PreviewProgress next, std::string message, std::int32_t cost = 0);

    IPreviewProgressStore& store;
    std::function<std::int32_t()> walletCoins;
    PreviewProgress progress;
    bool shopOpen = false;
    std::string pendingReward, pendingProduct;    // a token and an id while an ad runs
};

}
