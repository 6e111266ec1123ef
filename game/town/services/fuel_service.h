#pragma once

#include "game/character/moment.h"
#include "game/character/veil.h"
#include "game/town/city_wallet.h"
#include "game/town/services/fuel_service_view.h"
#include "game/vehicles/brake_hold.h"
#include "game/vehicles/city_vehicle.h"

#include <optional>

namespace KelboGame::Town {

class CityCommerce;
class CityPoint;
class FuelRefillCinematic;

/// Whoever drives is told when his tank runs low, finds the next station, and fills up there: an attendant does it, and
/// is paid when he is done.
class FuelService final : public Engine::Component {
public:
    void FuelAction();                 // the button beside the wheel
    bool TryOpen(CityPoint& point);    // a pump at which his car stands
    void Close();
    bool MenuOpen() const { return stop.has_value(); }
    bool Refuelling() const;

    static constexpr int Order = -1;    // whatever it holds is free before the town saves
    static constexpr bool OnePerObject = true;
    void Started() override;
    void Frame() override;
    void Disabled() override { Close(); }
    void Paused(bool on) override;
    void Quitting() override { Close(); }

private:
    using Vehicle = Vehicles::CityVehicle;

    struct Stop {    // at a pump, and what its end gives back
        Stop(CityPoint& point, Vehicle& car, Character::PlayerControls& controls)
            : point(point), car(car), player(controls, What::Input | What::Camera), brake(car, "refuelling")
        {}
        ~Stop() { body.Lift(); }
        using What = Character::TakenOver;

        Engine::Ref<CityPoint> point;
        Engine::Ref<Vehicle> car;
        float amount = 0, level = 0;    // that is ordered; of the tank before
        Character::TakenOver player;
        Vehicles::BrakeHold brake;
        Character::Veil body;    // of the player, where the attendant passes
    };
    void Navigate();    // to the next station
    void WarnWhenLow();
    float Amount(bool full) const;    // that he would order
    std::int32_t Price(bool full) const;
    BankAnswer TryRefuel(bool full);
    void KeepRefuelling();
    void Finish();

    Engine::Ref<CityCommerce> town;
    Engine::Ref<FuelRefillCinematic> attendant;
    std::optional<Stop> stop;
    FuelServiceView view;
    Engine::Ref<Vehicle> warnedCar;
    int warning = 0;    // the last one for it

public:
    FIELDS(FuelService, MenuOpen, Refuelling)
};

}
