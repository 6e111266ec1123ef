#include "game/town/city_commerce.h"
#include "game/town/delivery_space.h"
#include "game/town/owned/own_vehicles.h"
#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Town {

using namespace Engine;
using Vehicles::CityVehicle;
using Vehicles::CityVehicleState;

namespace {

constexpr const char *Unavailable = "Vehicle is unavailable. No coins were spent.", *TooPoor = "Not enough coins.",
                     *Occupied = "Delivery spaces are occupied. No coins were spent.",
                     *Collected = "Your vehicle is ready outside.",
                     *Bought = "Purchase complete. Your vehicle is ready outside.";

const Object* ModelOf(const CityOffer& offer, World& world)
{
    const Object* model = offer.HasVehicle() ? offer.LoadVehicle(world) : nullptr;
    return model && model->Get<CityVehicle>() ? model : nullptr;
}

}

CityVehicle* OwnVehicles::Purchased(std::string_view offerId) const
{
    const auto same = [&](const Ref<Vehicle>& car) { return car && car->offerId == offerId; };
    const auto found = std::ranges::find_if(purchased, same);
    return found == purchased.end() ? nullptr : found->Get();
}

/// Coins are taken only when the new vehicle stands there, and what he owns already costs nothing.
BankAnswer OwnVehicles::TryDeliver(const CityPoint& shop, const CityOffer& offer)
{
    const Object* model = ModelOf(offer, world);
    if (!model) return {false, Unavailable};
    const bool owned = Wallet().Owns(offer.id);
    if (!owned && Wallet().data.coins < offer.price) return {false, TooPoor};
    CityVehicle* const old = Purchased(offer.id);
    const std::optional<Place> spot = TryDeliveryPose(shop, *model, old ? &old->object : nullptr);
    if (!spot) return {false, Occupied};

    const CityVehicleState state = old     ? Snapshot(*old)
                                   : owned ? Wallet().VehicleState(offer.id)
                                           : CityVehicleState{offer.id};
    if (old) Remove(*old);    // it may stand just there
    CityVehicle& car = InstantiatePurchase(*model, state, *spot);
    if (!owned)
        if (const BankAnswer answer = Wallet().Buy(offer.id, offer.price, true, offer.title); !answer) {
            Remove(car);
            return answer;
        }
    std::erase_if(purchased, [](const Ref<Vehicle>& gone) { return !gone; });
    purchased.push_back(car);
    current = car;
    town->Save();
    return {true, owned ? Collected : Bought};
}

void OwnVehicles::Drives(CityVehicle& vehicle)
{
    if (Purchased(vehicle.offerId) == &vehicle) current = vehicle;
}

CityVehicle& OwnVehicles::InstantiatePurchase(const Object& model, const CityVehicleState& state, const Place& at)
{
    Object& made = world.Copy(model, at, &object);
    made.name = state.id;
    CityVehicle& car = *made.Get<CityVehicle>();
    car.offerId = state.id;
    Load(car, state);
    return car;
}

void OwnVehicles::Remove(CityVehicle& old)
{
    old.object.SetActive(false);
    Destroy(Ref(old.object));
}

/// In the order in which he bought them, each on the first free place. Who finds none waits at its shop. Where there are
/// no such places, the one that he had last is where he left it.
void OwnVehicles::RestorePurchasedVehicles()
{
    std::vector<const CityOffer*> offers;
    for (const Ref<CityPoint>& point : town->points)
        if (point) std::ranges::copy(point->AllOffers(), std::back_inserter(offers));
    const CitySave& save = Wallet().data;
    const std::vector<Place> left{{save.vehiclePosition, Turn(save.vehicleYaw, Up)}};
    const std::vector<Place>& spots = homePurchaseParking.empty() ? left : homePurchaseParking;
    auto spot = spots.begin();
    for (const std::string& id : std::vector(save.owned)) {
        if (homePurchaseParking.empty() && id != save.vehicleId) continue;
        const auto offer = std::ranges::find_if(offers, [&](auto* one) { return one->id == id && one->HasVehicle(); });
        const Object* model = offer != offers.end() && !Purchased(id) ? ModelOf(**offer, world) : nullptr;
        if (!model) continue;
        spot = std::find_if(spot, spots.end(), [&](const Place& at) { return ClearDelivery(*model, at); });
        if (spot == spots.end()) break;
        const CityVehicleState state = Wallet().VehicleState(id);
        purchased.push_back(current = InstantiatePurchase(*model, state, *spot++));
    }
    if (CityVehicle* last = Purchased(save.vehicleId)) current = last;
}

}
