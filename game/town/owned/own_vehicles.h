#pragma once

#include "engine/core/component.h"
#include "game/town/city_offer.h"
#include "game/town/city_wallet.h"
#include "game/town/vehicle_delivery.h"

namespace KelboGame::Vehicles {
class CityVehicle;
}

namespace KelboGame::Town {

class CityCommerce;
class CityPoint;
class ComingGround;

/// The player's vehicles: his family's, those he bought, and those his phone called up. The town's save knows how they
/// are and where they stand, but nothing of the last ones.
class OwnVehicles final : public Engine::Component, public VehicleDelivery {
public:
    using Vehicle = Vehicles::CityVehicle;

    // set in the scene
    std::vector<Engine::Ref<Vehicle>> familyVehicles;    // that he may drive
    std::vector<Engine::Place> homePurchaseParking;      // where bought vehicles stand after a restart

    bool Has(const Vehicle& vehicle) const;
    Vehicle* Nearest(Engine::Vec3 to, const std::function<bool(const Vehicle&)>& fits) const;
    Vehicle* Current() const { return current.Get(); }    // the bought one that he drove last
    bool IsVarnok(const Vehicle& vehicle) const { return called[0].Get() == &vehicle; }

    // own_vehicles.cpp: how they are kept in the wallet's record. Saving that is up to the caller
    Vehicles::CityVehicleState& Snapshot(const Vehicle& car);
    void Sync();    // all of them

    // own_vehicles_bought.cpp
    BankAnswer TryDeliver(const CityPoint& shop, const CityOffer& offer);    // an owned one is brought again
    void Drives(Vehicle& vehicle);                                           // the save tells bought ones by the last

    // own_vehicles_called.cpp
    Answer TrySpawnCodeVehicle(const std::string& number) override;
    Answer TrySpawnCodeVehicleById(const std::string& id) override;
    static bool KnowsCodeVehicle(const std::string& id);

    static constexpr bool OnePerObject = true;
    void Started() override;

private:
    CityWallet& Wallet() const;

    // own_vehicles.cpp
    void RestoreFamilyVehicles();
    Engine::Sequence Park(Engine::Ref<Vehicle> car, Engine::Place spot);
    Engine::Place FreeAtHome(const Vehicle& car, const Engine::Place& home) const;
    void RecordParking(const Vehicle& car);
    static void Load(Vehicle& car, const Vehicles::CityVehicleState& state);

    // own_vehicles_bought.cpp
    Vehicle* Purchased(std::string_view offerId) const;
    Vehicle& InstantiatePurchase(const Engine::Object& model, const Vehicles::CityVehicleState& state,
                                 const Engine::Place& at);
    void RestorePurchasedVehicles();
    static void Remove(Vehicle& old);    // at once

    // own_vehicles_called.cpp
    Answer DeliverShopRide(const CodeShopRides::Ride& ride);
    Answer DeliverCodeVehicle(Engine::Ref<Vehicle>& slot, const Engine::Object* model, const std::string& name,
                              bool bike);
    std::optional<Engine::Place> CallingSpot(const Engine::Object& model, const Vehicle* old, float distance) const;

    Engine::Ref<CityCommerce> town;
    Engine::Ref<ComingGround> ground;    // none: all of it is always there

    std::vector<Engine::Ref<Vehicle>> hanging;      // until the ground under them has come
    std::vector<Engine::Ref<Vehicle>> purchased;    // that are in the world, one of each
    Engine::Ref<Vehicle> current;                   // the one of these that he bought or drove last
    std::vector<Engine::Ref<Vehicle>> called =
        std::vector<Engine::Ref<Vehicle>>(5);    // by code; the last one from a catalogue
    std::string codeShopRideId;                  // which one of it

public:
    FIELDS(OwnVehicles, familyVehicles, homePurchaseParking)
};

}
