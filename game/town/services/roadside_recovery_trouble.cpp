#include "engine/input/input.h"
#include "game/character/player_controls.h"
#include "game/town/city_commerce.h"
#include "game/town/phone_in_car.h"
#include "game/town/services/roadside_recovery.h"
#include "game/vehicles/front_plot_mud.h"

/// Notices when the driven vehicle is stuck, so that he is offered a crane.
namespace KelboGame::Town {

using namespace Engine;
using Vehicles::CityVehicle;

namespace {

constexpr float Stands = 1.5f, Goes = 4;         // km/h
constexpr float Throttle = 0.3f;                 // share
constexpr float Follows = 2;                     // share of the way, in a second
constexpr float Patience = 3, Forgets = 0.4f;    // seconds; of them in each second
constexpr double Quiet = 6;
constexpr float Soft = 0.05f;

constexpr const char *Unavailable = "Roadside assistance is unavailable right now.",
                     *NotStuck = "Your car is no longer stuck in this mud.";

}

void RoadsideRecovery::WatchForTrouble()
{
    if (Vehicle* car = trouble.bogged.Get()) {
        const Vehicle* driven = town->DrivingVehicle();
        if (!town->Own().Has(*car) || !car->Live() || car->SpeedKph() > Goes || (driven && driven != car) ||
            (driven && car->MudSoftness() <= Soft))
            trouble.bogged = {}, trouble.suggested = false, trouble.seconds = 0;
    }
    Vehicle* vehicle = town->DrivingVehicle();
    if (trouble.vehicle.Get() != vehicle) trouble.vehicle = vehicle, trouble.seconds = 0, trouble.suggested = false;
    if (!vehicle || Character::Moment::Of(world).Is(Character::Busy::Shop) || Clock().scale <= 0 ||
        Clock().Unscaled() < trouble.quietUntil)
        return;

    const bool tries = !vehicle->FuelEmpty() &&    // a crane brings none
                       controls->readDevices && std::fabs(controls->VehicleMove().y) > Throttle &&
                       !controls->VehicleHandbrake();
    const bool tipped = vehicle->Tipped();
    const Vec3 at = vehicle->object.Position();
    trouble.trail += (at - trouble.trail) * Ease(Follows, Clock().Delta());
    // Whatever hangs on a post trembles at some km/h.
    const float kph = std::min(vehicle->SpeedKph(), Distance(at, trouble.trail) * Follows * 3.6f);
    if (kph > Goes || vehicle->ServiceBrake()) {    // while somebody gets in no crane comes
        trouble.seconds = 0, trouble.suggested = false;
        return;
    }
    if ((tries || tipped) && kph < Stands) trouble.seconds += Clock().Delta();
    else if (!trouble.suggested) trouble.seconds = std::max(trouble.seconds - Forgets * Clock().Delta(), 0.f);
    if (trouble.seconds < Patience) return;
    trouble.suggested = true;
    if (vehicle->MudBogged() && town->Own().Has(*vehicle)) trouble.bogged = vehicle;
}

void RoadsideRecovery::QuietTrouble(Seconds seconds)
{
    trouble.suggested = false;
    trouble.seconds = 0;
    trouble.quietUntil = Clock().Unscaled() + seconds;
}

/// He comes to another place, and mustn't drive off there by himself.
void RoadsideRecovery::ClearRoadsideSuggestion()
{
    trouble.bogged = {};
    QuietTrouble(Quiet);
    world.Use<Input>().LetGo();
}

bool RoadsideRecovery::MudRecoverySuggested() const
{
    return trouble.suggested && trouble.bogged && trouble.bogged.Get() == town->DrivingVehicle();
}

BankAnswer RoadsideRecovery::OpenMudRoadside()
{
    using Character::Busy;
    constexpr Busy Elsewhere =
        Busy::Laptop | Busy::Settings | Busy::Advertisement | Busy::Activity | Busy::Stopped | Character::AnyErrand;
    auto* phone = world.First<PhoneInCar>();
    if (!MudRecoverySuggested() || !town->Own().Has(*trouble.bogged) || !phone ||
        Character::Moment::Of(world).Is(Elsewhere))
        return {false, Unavailable};
    if (!InMud(*trouble.bogged)) {
        trouble.bogged = {}, trouble.suggested = false, trouble.seconds = 0;
        return {false, NotStuck};
    }
    const bool opened = phone->OpenForHelp();
    return {opened, opened ? "" : Unavailable};
}

bool RoadsideRecovery::InMud(const CityVehicle& car)
{
    if (car.bike || car.recoveryHeld || car.SpeedKph() >= Goes) return false;
    return std::ranges::any_of(car.wheels, [](const Ref<Physics::Wheel>& wheel) {
        const Physics::Footing ground = wheel ? wheel->Ground() : Physics::Footing();
        return ground && Vehicles::FrontPlotMud::Sample(ground.collider, ground.point, ground.normal) > Soft;
    });
}

}
