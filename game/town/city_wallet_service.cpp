#include "game/town/city_wallet.h"

#include <limits>

/// What the wallet pays for a vehicle: wash, repair, fuel and the garage's tow.
namespace KelboGame::Town {

using Vehicles::CityVehicleState;

namespace {

constexpr float Sound = 0.99f, Clean = 0.01f;    // condition and dirt that no service is needed for
constexpr std::int32_t LeastRepair = 100;
constexpr float WreckRepair = 2900;    // on top of that
constexpr float LargestTank = 300;
constexpr std::int32_t DearestFuel = 1000;

}

std::int32_t CityWallet::RepairPrice(const CityVehicleState& state)
{
    if (state.condition >= Sound && state.dents.empty() && state.brokenParts == 0 && state.parts.empty()) return 0;
    return LeastRepair + std::int32_t(std::ceil((1 - Engine::Hold01(state.condition)) * WreckRepair));
}

BankAnswer CityWallet::Service(bool wash, std::int32_t price, bool inBay)
{
    if (!data.vehicleId.empty()) {
        CityVehicleState& state = VehicleState(data.vehicleId);
        state.condition = data.condition, state.dirt = data.dirt;
    }
    return ServiceVehicle(data.vehicleId, wash, price, inBay);
}

BankAnswer CityWallet::ServiceVehicle(const std::string& vehicleId, bool wash, std::int32_t price, bool inBay)
{
    if (!inBay || vehicleId.empty()) return {false, "Bring your vehicle into this bay."};
    CityVehicleState& state = VehicleState(vehicleId);
    if (price < 0 || data.coins < price) return {false, "Not enough coins."};
    if (!wash && RepairPrice(state) == 0) return {false, "No repair needed."};
    if (wash && state.dirt <= Clean) return {false, "Vehicle is already clean."};

    CitySave before = data;
    data.coins -= price;
    if (wash) {
        state.dirt = 0;
    } else {
        state.condition = 1;
        state.dents.clear();
        state.brokenParts = 0;
        state.parts.clear();
    }
    if (vehicleId == data.vehicleId) {
        data.condition = state.condition;
        data.dirt = state.dirt;
    }
    Journal(wash ? "Vehicle wash" : "Vehicle repair", -price);
    return Commit(std::move(before), wash ? "Vehicle washed." : "Vehicle repaired.");
}

std::int32_t CityWallet::FuelPrice(float amount, std::int32_t unitPrice)
{
    constexpr float Error = 0.001f;    // of the product: 320.00006 is 320
    return std::int32_t(std::ceil(std::max(float(unitPrice) * amount - Error, 0.f)));
}

BankAnswer CityWallet::Refuel(const std::string& vehicleId, float capacity, float expectedLevel, float amount,
                              std::int32_t unitPrice, const std::string& name)
{
    const auto within = [](float value, float low, float high) { return value >= low && value <= high; };    // no NaN
    const BankAnswer outdated{false, "Fuel quote is no longer valid."};
    if (vehicleId.empty() || unitPrice < 1 || unitPrice > DearestFuel || !within(expectedLevel, 0, 1) ||
        !within(capacity, 0, LargestTank) || capacity == 0 || !(amount > 0) || !std::isfinite(amount))
        return outdated;
    CityVehicleState& state = VehicleState(vehicleId);
    if (!state.hasFuelState || !(std::fabs(state.fuelLevel - expectedLevel) <= 0.0001f) ||
        amount > (1 - expectedLevel) * capacity + 0.001f)
        return outdated;
    const std::int32_t price = FuelPrice(amount, unitPrice);
    if (data.coins < price) return {false, "Not enough coins."};

    CitySave before = data;
    state.fuelLevel = Engine::Hold01(expectedLevel + amount / capacity);
    data.coins -= price;
    Journal("Fuel / charging: " + (name.empty() ? vehicleId : name), -price);
    return Commit(std::move(before), "Service complete. " + Coins(price) + " paid.");
}

bool CityWallet::GrantGarageAd()
{
    if (data.garageAdUsed) return false;
    CitySave before = data;
    data.garageAdUsed = data.garageAdCredit = true;
    return Commit(std::move(before)).done;
}

bool CityWallet::PayGarageTow()
{
    if (data.garageTowPayment != GarageTowPayment::None) return false;
    if (!data.garageAdCredit && data.coins < TowPrice) return false;
    CitySave before = data;
    if (data.garageAdCredit) {
        data.garageAdCredit = false;
        data.garageTowPayment = GarageTowPayment::Credit;
    } else {
        data.garageTowPayment = GarageTowPayment::Coins;
        data.coins -= TowPrice;
        Journal("Garage tow", -TowPrice);
    }
    return Commit(std::move(before)).done;
}

bool CityWallet::CompleteGarageTow()
{
    if (data.garageTowPayment == GarageTowPayment::None) return true;
    CitySave before = data;
    data.garageTowPayment = GarageTowPayment::None;
    const bool saved = Commit(std::move(before)).done;
    data.garageTowPayment = GarageTowPayment::None;    // it was driven, so nobody pays it back: the next save says so
    return saved;
}

bool CityWallet::RefundGarageTow()
{
    if (data.garageTowPayment == GarageTowPayment::None) return true;
    CitySave before = data;
    if (data.garageTowPayment == GarageTowPayment::Coins) {
        const std::int32_t room = std::numeric_limits<std::int32_t>::max() - data.coins;
        data.coins += std::min(TowPrice, room);
        Journal("Garage tow refund", std::min(TowPrice, room));
    }
    if (data.garageTowPayment == GarageTowPayment::Credit) data.garageAdCredit = true;
    data.garageTowPayment = GarageTowPayment::None;
    return Commit(std::move(before)).done;
}

}
