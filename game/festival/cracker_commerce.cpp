#include "game/festival/cracker_commerce.h"

#include "engine/core/log.h"
#include "engine/data/dates.h"
#include "game/festival/cracker_catalog.h"

#include <algorithm>
#include <utility>

namespace KelboGame::Festival {

CrackerCommerce::CrackerCommerce(IPreviewProgressStore& store, std::function<std::int32_t()> walletCoins)
    : store(store), walletCoins(std::move(walletCoins)), progress(store.Load())
{
    progress.MigrateCatalog();
    progress.Validate();
}

int CrackerCommerce::OwnedTypes() const
{
    return int(std::ranges::count_if(progress.stock, [](const CrackerStock& line) { return line.quantity > 0; }));
}

const CrackerStock* CrackerCommerce::Stock(std::string_view id) const { return progress.Find(id); }

std::int32_t CrackerCommerce::Quantity(std::string_view id) const
{
    const CrackerStock* line = Stock(id);
    return line ? line->quantity : 0;
}

bool CrackerCommerce::AdClaimed(std::string_view id) const
{
    const CrackerStock* line = Stock(id);
    return line && line->adBonusClaimed;
}

const CrackerStock* CrackerCommerce::Offered(std::string_view id) const
{
    const CrackerProduct* product = CrackerCatalog::Find(id);
    return product && product->IsAvailable ? Stock(id) : nullptr;
}

bool CrackerCommerce::OpenShop(bool visitorNearby)
{
    if (!visitorNearby || RewardPending()) return false;
    return shopOpen = true;
}

/// The only way to the store. The record as it was stays in force until the next one is saved.
CrackerCommerce::Answer CrackerCommerce::Commit(PreviewProgress next, std::string message, std::int32_t cost)
{
    next.coins = Coins() - cost;
    try {
        store.Save(next);
    } catch (const std::exception& e) {
        Engine::Log::Error(e.what());
        return {false, "Could not save. No coins or items were changed. Please try again."};
    }
    progress = std::move(next);
    return {true, std::move(message)};
}

CrackerCommerce::Answer CrackerCommerce::SetHouseLights(bool on, int colour)
{
    if (colour < 0 || colour >= PreviewProgress::HouseLightColours)
        return {false, "Choose one of the house light colours."};
    if (on == HouseLightsOn() && colour == HouseLightColour()) return {true, "House lights unchanged."};
    PreviewProgress next = progress;
    next.houseLightsOn = on;
    next.houseLightColour = colour;
    return Commit(std::move(next), on ? "House lights updated." : "House lights turned off.");
}

CrackerCommerce::Answer CrackerCommerce::InstallApp()
{
    if (AppInstalled()) return {true, "Firecrackers is already on your in-game phone."};
    if (!shopOpen || RewardPending()) return {false, "Visit the shop to add the app first."};
    PreviewProgress next = progress;
    next.appInstalled = true;
    return Commit(std::move(next), "Firecrackers added to your Deveza!");
}

bool CrackerCommerce::CanPurchase(std::string_view id, PurchaseLocation location) const
{
    const CrackerStock* line = Offered(id);
    return line && line->quantity < CrackerStock::Most && !RewardPending() &&
           (location == PurchaseLocation::Shop ? shopOpen : AppInstalled());
}

CrackerCommerce::Answer CrackerCommerce::BuyWithCoins(std::string_view id, PurchaseLocation location)
{
    if (!CanPurchase(id, location)) return {false, "Open the shop or unlock the phone app first."};
    const CrackerProduct& product = *CrackerCatalog::Find(id);
    if (Coins() < product.CoinPrice) return {false, "Not enough coins. Nothing was charged."};
    PreviewProgress next = progress;
    next.appInstalled = true;
    CrackerStock& line = next.Line(id);
    line.quantity++;
    line.everOwned = true;
    return Commit(std::move(next), "+1 " + product.Name + " added to your stock!", product.CoinPrice);
}

CrackerCommerce::Answer CrackerCommerce::ConsumeForIgnition(const std::vector<std::string>& products)
{
    if (products.empty() || RewardPending()) return {false, "No crackers ready to light."};
    PreviewProgress next = progress;
    for (const std::string& id : products) {
        if (!Offered(id)) return {false, "This cracker is not available in the imported pack."};
        if (next.Line(id).quantity-- <= 0) return {false, "Not enough stock. Nothing was used."};
    }
    return Commit(std::move(next),
                  products.size() == 1 ? "Cracker lit!" : std::to_string(products.size()) + " crackers lit together!");
}

bool CrackerCommerce::CanGetRefill(std::string_view id) const
{
    const CrackerStock* line = Offered(id);
    return line && line->everOwned && line->adBonusClaimed && line->quantity == 0;
}

bool CrackerCommerce::AdAvailable(std::string_view id) const
{
    return Offered(id) && (!AdClaimed(id) || CanGetRefill(id));
}

CrackerCommerce::Answer CrackerCommerce::BeginReward(std::string_view id, PurchaseLocation location)
{
    if (!CanPurchase(id, location) || !AdAvailable(id)) return {false, "This ad offer is not available."};
    pendingReward = Engine::Id::New();
    pendingProduct = id;
    return {true, "Reward: +1 " + CrackerCatalog::Find(id)->Name, pendingReward};
}

CrackerCommerce::Answer CrackerCommerce::FinishReward(const std::string& token, PreviewAdResult result)
{
    if (token.empty() || token != pendingReward) return {false, "No pending reward."};
    const std::string id = std::exchange(pendingProduct, {});
    pendingReward.clear();
    if (result == PreviewAdResult::Unavailable) return {false, "No ad available. Your bonus is still there."};
    if (result != PreviewAdResult::Earned) return {false, "Ad closed. Try again for +1."};
    PreviewProgress next = progress;
    next.appInstalled = true;
    CrackerStock& line = next.Line(id);
    line.quantity++;
    line.adBonusClaimed = line.everOwned = true;
    return Commit(std::move(next), "+1 " + CrackerCatalog::Find(id)->Name + " earned!");
}

}
