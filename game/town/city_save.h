#pragma once

#include "game/vehicles/city_vehicle_state.h"

/// What the player has: coins, goods and how they are.
namespace KelboGame::Town {

struct CityTransaction {
    std::string id, title;
    std::string time;            // UTC, as Dates::Write has it
    std::int32_t amount = 0;     // below 0 when coins were paid
    std::int32_t balance = 0;    // afterwards

    FIELDS(CityTransaction, id, title, time, amount, balance)
    bool operator==(const CityTransaction&) const = default;
};

struct CityCreatorPayment {
    std::string video;
    std::int32_t total = 0;    // coins paid for it so far

    FIELDS(CityCreatorPayment, video, total)
    bool operator==(const CityCreatorPayment&) const = default;
};

enum class GarageTowPayment : std::int32_t { None, Coins, Credit };

struct CitySave {
    static constexpr std::int32_t NewestVersion = 4;
    static constexpr std::size_t MostTransactions = 100, MostPayments = 1000, MostReceipts = 512;

    std::int32_t version = 2;
    std::int32_t coins = 0;
    std::vector<std::string> owned;    // vehicles and plots by offer, "outfit-" and the outfit, eyewear
    std::string vehicleId;             // the one driven last
    Engine::Vec3 vehiclePosition;
    float vehicleYaw = 0;
    float condition = 1, dirt = 0;    // of that vehicle
    bool glasses = false;
    bool wardrobeMigrated = false;
    std::string equippedEyewear;
    std::vector<Vehicles::CityVehicleState> vehicles;
    std::vector<CityTransaction> transactions;    // the newest first
    std::vector<CityCreatorPayment> creatorPayments;
    std::vector<std::string> activityReceipts;    // the oldest first
    std::string firecrackerInventory;             // the festival's own record
    bool garageAdUsed = false, garageAdCredit = false;
    GarageTowPayment garageTowPayment = GarageTowPayment::None;    // of the tow under way

    FIELDS(CitySave, version, coins, owned, vehicleId, vehiclePosition, vehicleYaw, condition, dirt, glasses,
           wardrobeMigrated, equippedEyewear, vehicles, transactions, creatorPayments, activityReceipts,
           firecrackerInventory, garageAdUsed, garageAdCredit, garageTowPayment)
    bool operator==(const CitySave&) const = default;
};

}
