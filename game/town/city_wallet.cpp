#include "game/town/city_wallet.h"

#include "engine/core/at_start.h"
#include "engine/core/log.h"
#include "engine/data/dates.h"
#include "engine/data/files.h"
#include "engine/data/record.h"
#include "engine/data/text.h"
#include "game/base/creator_edition.h"
#include "game/town/firecracker_record.h"
#include "game/vehicles/vehicle_profile.h"

#include <limits>
#include <set>

namespace KelboGame::Town {

using Engine::Hold01;
using Engine::Text::Grouped;
using Vehicles::CityVehicleState;

namespace {

constexpr const char *NotSaved = "Bank could not save. No coins were moved.", *TooPoor = "Not enough coins.",
                     *WalletFull = "Wallet limit reached.";
constexpr const char* Last = ".last";    // the record before the present one, in case that gets damaged
constexpr std::int64_t MostCoins = std::numeric_limits<std::int32_t>::max();
constexpr std::int32_t MostEarned = 1'000'000, MostReward = 10'000;
constexpr std::size_t LongestTitle = 80;

std::set<std::pair<std::string, std::string>> drivingPasses;    // of which wallet, for which vehicle

const Engine::AtStart reset(Engine::AtStart::Reset, CityWallet::StartDrivingSession);

bool Blank(std::string_view text) { return Engine::Text::Trimmed(text).empty(); }

bool Has(const std::vector<std::string>& list, std::string_view id)
{
    return std::ranges::find(list, id) != list.end();
}

/// Without these the city would pay once more what it has paid before. Old games wrote some records without them.
bool IsLedger(std::string_view gap)
{
    static const std::vector<std::string> lists{"owned", "vehicles", "transactions", "creatorPayments",
                                                "activityReceipts"};
    return Has(lists, gap) || gap.starts_with("creatorPayments[");
}

}

std::string Coins(std::int64_t number) { return Grouped(number) + (number == 1 ? " coin" : " coins"); }

CityWallet::CityWallet(Engine::Preferences& store, std::string key, std::int32_t startingCoins)
    : store(store), key(std::move(key))
{
    data.coins = Ads::CreatorEdition::InitialCoins(startingCoins);
    Load();
    if (data.garageTowPayment != GarageTowPayment::None) RefundGarageTow();    // the game ended during the tow
}

/// False when it makes no sense: then the next save keeps it under another key.
bool CityWallet::Take(const std::string& record)
{
    try {
        Engine::Reading reading(key);
        reading.finite = true;
        CitySave read;
        if (!Engine::Read(record, read, reading)) throw Engine::BadData(key + " is empty");
        for (const char* vital : {"version", "coins"})
            if (Has(reading.gaps, vital)) throw Engine::BadData(key + " has no " + vital);
        const std::string last = store.Text(key + Last);
        const auto gap = std::ranges::find_if(reading.gaps, IsLedger);
        if (gap != reading.gaps.end() && !last.empty() && record != last)
            throw Engine::BadData(key + " has no " + *gap);
        if (read.version > CitySave::NewestVersion) throw Engine::BadData(key + " comes from a newer game");
        data = std::move(read);
        return true;
    } catch (const Engine::BadData& e) {
        Engine::Log::Error(std::string("The player's coins and goods can't be read: ") + e.what());
        if (!record.empty()) unreadable.push_back(record);
        return false;
    }
}

void CityWallet::Load()
{
    const std::string present = store.Text(key), last = store.Text(key + Last);
    if (!present.empty() || !last.empty()) {
        sound = Take(present);
        if (!sound && !last.empty() && Take(last)) Engine::Log::Warning("They are as they were one save earlier.");
        else MendFirecrackers(present, last);
    }

    std::erase_if(data.vehicles, [](const CityVehicleState& state) { return Blank(state.id); });
    for (CityVehicleState& state : data.vehicles) {
        state.condition = Hold01(state.condition);
        state.dirt = Hold01(state.dirt);
    }
    data.coins = std::max(data.coins, 0);
    data.condition = Hold01(data.condition);
    data.dirt = Hold01(data.dirt);

    const bool known = std::ranges::count(data.vehicles, data.vehicleId, &CityVehicleState::id) > 0;
    if (data.version < 2 && !data.vehicleId.empty() && !known) {
        CityVehicleState& state = VehicleState(data.vehicleId);
        state.condition = data.condition;
        state.dirt = data.dirt;
    }
    data.version = std::max(data.version, 3);
}

/// All else is as new as it was.
void CityWallet::MendFirecrackers(const std::string& present, const std::string& last)
{
    const auto makeSense = [](const CitySave& save) {
        return !FirecrackersMakeSense || save.firecrackerInventory.empty() ||
               FirecrackersMakeSense(save.firecrackerInventory);
    };
    if (!sound || makeSense(data)) return;
    CitySave before;
    Engine::Log::Guarded("The last record can't be read either", [&] { Engine::Read(last, before); });
    if (before.firecrackerInventory.empty() || !makeSense(before)) return;    // perhaps another version understands it
    Engine::Log::Warning("The player's firecrackers are as they were one save earlier.");
    data.firecrackerInventory = before.firecrackerInventory;
    unreadable.push_back(present);
    sound = false;
}

void CityWallet::Save()
{
    const auto keep = [this](const std::string& under, std::string record) {
        store.Set(under, std::move(record));
        store.Flush(under);
    };
    for (; !unreadable.empty(); unreadable.pop_back())
        keep(key + ".damaged-" + std::to_string(Engine::Dates::Utc()), unreadable.back());
    std::string record = Engine::Write(data);
    const std::string present = store.Text(key);
    if (sound && record != present)
        Engine::Log::Guarded("The wallet's last record is an older one", [&] { keep(key + Last, present); });
    keep(key, std::move(record));
    sound = true;
}

std::string CityWallet::SaveBeside()
{
    try {
        if (!unreadable.empty()) return Save(), "";
    } catch (const std::exception& e) {
        return e.what();
    }
    std::string record = Engine::Write(data), present = store.Text(key);
    if (record == present) return store.FlushBeside(key);
    if (sound) store.Set(key + Last, std::move(present)), store.FlushBeside(key + Last);
    store.Set(key, std::move(record));
    sound = true;
    return store.FlushBeside(key);
}

BankAnswer CityWallet::Commit(CitySave before, std::string message)
{
    try {
        Save();
        return {true, std::move(message)};
    } catch (const std::exception& e) {
        Engine::Log::Error(e.what());
        data = std::move(before);
        return {false, NotSaved};
    }
}

void CityWallet::Journal(const std::string& title, std::int32_t amount)
{
    data.transactions.insert(
        data.transactions.begin(),
        {Engine::Id::New(), title, Engine::Dates::Write(Engine::Dates::Utc()), amount, data.coins});
    if (data.transactions.size() > CitySave::MostTransactions) data.transactions.resize(CitySave::MostTransactions);
}

CityVehicleState& CityWallet::VehicleState(const std::string& vehicleId)
{
    const auto known = std::ranges::find(data.vehicles, vehicleId, &CityVehicleState::id);
    return known != data.vehicles.end() ? *known : data.vehicles.emplace_back(CityVehicleState{vehicleId});
}

bool CityWallet::Owns(std::string_view id) const { return Has(data.owned, id); }

bool CityWallet::OwnsOutfit(const std::string& outfitId) const
{
    return outfitId == "boxer" || outfitId == "himalayan-tee" || Owns(OutfitProduct(outfitId));
}

bool CityWallet::OwnsEyewear(const std::string& eyewearId) const
{
    return eyewearId == "none" || eyewearId == "default" || Owns(eyewearId);
}

bool CityWallet::EquipEyewear(const std::string& eyewearId)
{
    if (eyewearId.empty() || !OwnsEyewear(eyewearId)) return false;
    CitySave before = data;
    data.equippedEyewear = eyewearId;
    data.glasses = eyewearId != "none" && eyewearId != "default";
    return Commit(std::move(before)).done;
}

void CityWallet::InitializeWardrobe(const std::string& legacyOutfit)
{
    static constexpr const char* Glasses = "accessory-glasses";
    if (data.wardrobeMigrated) return;
    if (!legacyOutfit.empty() && !OwnsOutfit(legacyOutfit)) data.owned.push_back(OutfitProduct(legacyOutfit));
    if (data.glasses && !Owns(Glasses)) data.owned.push_back(Glasses);
    data.equippedEyewear = data.glasses ? Glasses : "default";
    data.wardrobeMigrated = true;
    data.version = std::max(data.version, 4);
    Save();
}

BankAnswer CityWallet::Buy(const std::string& id, std::int32_t price, bool canDeliver, const std::string& name)
{
    if (price < 0 || Blank(id)) return {false, "Invalid offer."};
    if (Owns(id)) return {false, "Already owned."};
    if (!canDeliver) return {false, "Delivery space is occupied."};
    if (data.coins < price) return {false, TooPoor};
    CitySave before = data;
    data.coins -= price;
    data.owned.push_back(id);
    Journal("Purchase: " + (name.empty() ? id : name), -price);
    return Commit(std::move(before), "Purchase complete.");
}

BankAnswer CityWallet::Transfer(const std::string& recipient, std::int32_t amount)
{
    if (Blank(recipient) || Engine::Text::Length(recipient) > LongestTitle || amount <= 0)
        return {false, "Enter a contact and a positive coin amount."};
    if (data.coins < amount) return {false, TooPoor};
    CitySave before = data;
    data.coins -= amount;
    Journal("Sent to " + recipient, -amount);
    return Commit(std::move(before),
                  "Sent " + Grouped(amount) + (amount == 1 ? " game coin to " : " game coins to ") + recipient + ".");
}

BankAnswer CityWallet::SaveFirecrackers(const std::string& inventory, std::int32_t coins)
{
    if (coins < 0 || inventory.empty() || coins > data.coins) return {false, "Invalid firecracker purchase."};
    CitySave before = data;
    data.firecrackerInventory = inventory;
    data.coins = coins;
    if (coins != before.coins) Journal("Radodo firecrackers", coins - before.coins);
    return Commit(std::move(before));
}

BankAnswer CityWallet::RewardActivity(const std::string& receipt, const std::string& title, std::int32_t coins)
{
    if (!Engine::Id::Is(receipt) || Blank(title) || Engine::Text::Length(title) > LongestTitle || coins < 0 ||
        coins > MostReward)
        return {false, "Invalid activity reward."};
    if (Has(data.activityReceipts, receipt)) return {true, "Reward already received."};
    if (data.coins + std::int64_t(coins) > MostCoins) return {false, WalletFull};
    CitySave before = data;
    data.activityReceipts.push_back(receipt);
    if (data.activityReceipts.size() > CitySave::MostReceipts)
        data.activityReceipts.erase(data.activityReceipts.begin());
    data.coins += coins;
    Journal(title, coins);
    return Commit(std::move(before), "+" + Coins(coins));
}

std::int32_t CityWallet::CreatorPaid(std::string_view videoId) const
{
    const auto known = std::ranges::find(data.creatorPayments, videoId, &CityCreatorPayment::video);
    return known == data.creatorPayments.end() ? 0 : known->total;
}

BankAnswer CityWallet::CreditCreator(const std::string& videoId, std::int32_t cumulative)
{
    return CreditCreator({{videoId, cumulative}});
}

BankAnswer CityWallet::CreditCreator(const std::vector<CityCreatorPayment>& earned)
{
    CitySave before = data;
    std::string refusal;
    for (const CityCreatorPayment& video : earned)
        if (refusal = Credit(video); !refusal.empty()) break;
    const std::int32_t coins = data.coins - before.coins;
    if (coins > 0)
        if (BankAnswer answer = Commit(std::move(before)); !answer) return answer;
    return {refusal.empty(), refusal, coins};
}

/// Gives why not, if it refuses.
std::string CityWallet::Credit(const CityCreatorPayment& earned)
{
    if (!Engine::Id::Is(earned.video) || earned.total < 0 || earned.total > MostEarned) return "Invalid payout.";
    const auto known = std::ranges::find(data.creatorPayments, earned.video, &CityCreatorPayment::video);
    const bool isNew = known == data.creatorPayments.end();
    const std::int64_t amount = std::int64_t(earned.total) - (isNew ? 0 : known->total);
    if (amount <= 0) return {};
    if (data.coins + amount > MostCoins) return WalletFull;
    if (isNew && data.creatorPayments.size() >= CitySave::MostPayments) return "Payout history limit reached.";
    if (isNew) data.creatorPayments.push_back(earned);
    else known->total = earned.total;
    data.coins += std::int32_t(amount);
    Journal("Creator Studio payout", std::int32_t(amount));
    return {};
}

bool CityWallet::RequiresDrivingPass(std::string_view vehicleId)
{
    const auto record = Vehicles::VehicleProfile::Of(std::string(vehicleId));
    return record && record->drivingPass;
}

bool CityWallet::HasAdPass(const std::string& vehicleId) const { return drivingPasses.contains({key, vehicleId}); }

bool CityWallet::GrantAdPass(const std::string& vehicleId)
{
    if (!RequiresDrivingPass(vehicleId)) return false;
    drivingPasses.emplace(key, vehicleId);
    return true;
}

void CityWallet::StartDrivingSession() { drivingPasses.clear(); }

}
