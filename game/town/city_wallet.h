#pragma once

#include "engine/data/preferences.h"
#include "game/town/city_save.h"

namespace KelboGame::Town {

std::string Coins(std::int64_t number);    // "1 coin", "2,300 coins"

/// What the bank says to an order. The message is for the player.
struct BankAnswer {
    bool done = false;
    std::string message;
    std::int32_t coins = 0;    // credited by it

    explicit operator bool() const { return done; }
};

/// The only ledger of coins, and the keeper of the city's save. An order is carried out and saved as a whole, or
/// nothing of it happened.
class CityWallet {
public:
    static constexpr const char* DefaultKey = "KelboGame.CityEconomy.v1";
    static constexpr std::int32_t TowPrice = 300;

    CityWallet(Engine::Preferences& store, std::string key, std::int32_t startingCoins);

    /// An order that can't be saved puts the whole old record back, so keep nothing that points into it.
    CitySave data;

    void Save();                 // throws when nothing was saved
    std::string SaveBeside();    // by a worker; gives what went wrong the last time
    Vehicles::CityVehicleState& VehicleState(const std::string& vehicleId);    // a new one where there is none

    bool Owns(std::string_view id) const;
    static std::string OutfitProduct(const std::string& outfitId) { return "outfit-" + outfitId; }
    bool OwnsOutfit(const std::string& outfitId) const;
    bool OwnsEyewear(const std::string& eyewearId) const;
    bool EquipEyewear(const std::string& eyewearId);
    void InitializeWardrobe(const std::string& legacyOutfit);

    // The bank shows the name of what is paid for, if there is one, else its id.
    BankAnswer Buy(const std::string& id, std::int32_t price, bool canDeliver, const std::string& name = {});
    BankAnswer Transfer(const std::string& recipient, std::int32_t amount);
    BankAnswer SaveFirecrackers(const std::string& inventory, std::int32_t coins);
    BankAnswer RewardActivity(const std::string& receipt, const std::string& title, std::int32_t coins);
    std::int32_t CreatorPaid(std::string_view videoId) const;
    BankAnswer CreditCreator(const std::string& videoId, std::int32_t cumulative);
    BankAnswer CreditCreator(const std::vector<CityCreatorPayment>& earned);    // saves once; up to the first refusal

    static std::int32_t RepairPrice(const Vehicles::CityVehicleState& state);
    BankAnswer ServiceVehicle(const std::string& vehicleId, bool wash, std::int32_t price, bool inBay);
    BankAnswer Service(bool wash, std::int32_t price, bool inBay);    // of the one that he drove last
    static std::int32_t FuelPrice(float amount, std::int32_t unitPrice);
    BankAnswer Refuel(const std::string& vehicleId, float capacity, float expectedLevel, float amount,
                      std::int32_t unitPrice, const std::string& name = {});

    bool GrantGarageAd();
    bool PayGarageTow();
    bool CompleteGarageTow();
    bool RefundGarageTow();

    static bool RequiresDrivingPass(std::string_view vehicleId);

    /// Earned by watching an ad, and gone when the game ends.
    bool HasAdPass(const std::string& vehicleId) const;
    bool GrantAdPass(const std::string& vehicleId);
    static void StartDrivingSession();

private:
    void Load();
    bool Take(const std::string& record);
    void MendFirecrackers(const std::string& present, const std::string& last);
    std::string Credit(const CityCreatorPayment& earned);
    void Journal(const std::string& title, std::int32_t amount);
    BankAnswer Commit(CitySave before, std::string message = {});

    Engine::Preferences& store;
    std::string key;
    std::vector<std::string> unreadable;    // stored records that made no sense: the next save keeps them elsewhere
    bool sound = false;                     // the stored record, so that the next save keeps it as the last one
};

}
