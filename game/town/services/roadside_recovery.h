#pragma once

#include "game/character/moment.h"
#include "game/character/off_his_feet.h"
#include "game/town/city_wallet.h"
#include "game/town/roadside_help.h"
#include "game/vehicles/city_vehicle.h"

#include <optional>

namespace KelboGame::Vehicles {
struct VehicleRecoveryPlan;
}

namespace KelboGame::Town {

class CityCommerce;
class CityPoint;

/// How the player's vehicle is fetched, by tow truck or crane: when, for how much, and where it ends. What its requests
/// answer is for him.
class RoadsideRecovery final : public Engine::Component, public RoadsideHelp {
public:
    std::string RoadsideVehicleName() const override;
    bool RoadsideIsBike() const override;
    std::string TryRequestRecovery(bool toGarage) override;
    std::string TryRequestFuelRecovery() override;
    std::string TryRequestNearbyCrane();
    bool TryRecoverFlightLaunch(Vehicles::CityVehicle& vehicle);    // from beside what is in its way
    void WatchGarageTow() override;
    bool RecoveryInProgress() const { return recovery.has_value(); }

    // roadside_recovery_trouble.cpp: when the driven vehicle is stuck
    bool RecoverySuggested() const { return trouble.suggested; }
    bool MudRecoverySuggested() const;    // it is bogged in the mud
    BankAnswer OpenMudRoadside();         // the phone's page for that
    void ClearRoadsideSuggestion();

    static constexpr int Order = -1;    // the vehicle is back before the town saves
    static constexpr bool OnePerObject = true;
    void Started() override;
    void Frame() override;
    void Disabled() override { CancelRecovery(); }
    void Paused(bool on) override;
    void Quitting() override { CancelRecovery(); }

private:
    using Vehicle = Vehicles::CityVehicle;
    using Seconds = double;    // unscaled time

    enum class TowTo { Nearby, Garage, Fuel };
    struct Tow;
    struct Recovery {    // under way, and what its end gives back
        Recovery(Vehicle& vehicle, const Engine::Place& end, Engine::Ref<CityPoint> point,
                 Character::PlayerControls& controls)
            : vehicle(vehicle), end(end), point(point), player(controls, What::Input | What::Camera)
        {}
        using What = Character::TakenOver;

        Engine::Ref<Vehicle> vehicle;
        const Engine::Place end;
        Engine::Ref<CityPoint> point;                   // garage or pump; none: nearby
        std::optional<Character::OffHisFeet> onFoot;    // none: he sits in it
        Character::TakenOver player;
    };
    struct Trouble {
        Engine::Ref<Vehicle> vehicle;    // that he drives
        Engine::Vec3 trail;              // follows it, and catches up when it gets nowhere
        float seconds = 0;               // for which it has been stuck
        bool suggested = false;          // a crane
        Seconds quietUntil = 0;
        Engine::Ref<Vehicle> bogged;    // one of his own, in the mud before the house
    };
    using Fits = std::function<bool(const Engine::Place&)>;    // none: every place

    Vehicle* Candidate() const;
    // Why nobody can come, in words for him; none: somebody can.
    const char* Refuses(TowTo to) const;
    const char* FindTow(const Vehicle& vehicle, TowTo to, bool crane, Tow& tow) const;
    std::string Request(TowTo to, bool crane);
    CityPoint* FindDropOff(const Vehicle& vehicle, Vehicles::VehicleRecoveryPlan& plan) const;
    std::string BeginRecovery(Vehicle& vehicle, const Tow& tow);
    void KeepRecovering();
    void FinishRecovery();
    Engine::Sequence OpenOnceSeen(Engine::Ref<CityPoint> point);
    void CancelRecovery();
    std::optional<Engine::Place> FindExit(const Vehicle& vehicle, const Engine::Place& place) const;
    void ShowWhereItIs(const Vehicle& vehicle);
    bool TryReturnToClearGround(Vehicle& vehicle, const Fits& alsoFits = {});

    // roadside_recovery_trouble.cpp
    void WatchForTrouble();
    void QuietTrouble(Seconds seconds);
    static bool InMud(const Vehicle& car);

    Engine::Ref<CityCommerce> town;
    Engine::Ref<Character::PlayerControls> controls;
    std::optional<Recovery> recovery;
    Trouble trouble;

public:
    FIELDS(RoadsideRecovery, RecoveryInProgress, RecoverySuggested)
};

}
