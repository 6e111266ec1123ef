#include "game/town/services/fuel_service.h"

#include "engine/data/scene_file.h"
#include "engine/input/input.h"
#include "engine/maths/ground.h"
#include "game/character/third_person_motor.h"
#include "game/town/city_commerce.h"
#include "game/town/companions/drive_companions.h"
#include "game/town/roadside_help.h"
#include "game/town/services/fuel_refill_cinematic.h"
#include "game/town/world/city_navigation.h"
#include "game/vehicles/services/fuel_station.h"

namespace KelboGame::Town {

using namespace Engine;
using Character::Busy;
using Character::Moment;
using Vehicles::FuelStation;

COMPONENT(FuelService)

namespace {

constexpr float SmallOrder = 10, Least = 0.01f;    // litres or kWh
constexpr float Low = 0.15f, Reserve = 0.05f;      // shares of the tank
constexpr float SameLevel = 0.0001f;

constexpr const char *NoRoom = "Stop inside the station and leave a little room beside the fuel flap.",
                     *NotHere = "Stop your car inside the fuel station.",
                     *FullAlready = "Tank / battery is already full.", *TooPoor = "Not enough coins.",
                     *Blocked = "The attendant's path is blocked. Leave space beside the car. No coins were spent.",
                     *Cancelled = "Service cancelled. No coins spent.", *PayLater = "Payment on completion",
                     *ReserveLow = "Reserve almost empty. Visit a fuel station now.";

enum Warning { None, LowFuel, ReserveFuel, Empty };

Warning WarningOf(const Vehicles::CityVehicle& car)
{
    return car.FuelEmpty() ? Empty : car.fuelLevel <= Reserve ? ReserveFuel : car.fuelLevel <= Low ? LowFuel : None;
}

std::string Words(Warning warning, bool electric)
{
    if (warning == Empty)
        return electric ? "Battery empty. Stop and call a tow to the charging station."
                        : "Fuel empty. Stop and call a tow to the petrol pump.";
    if (warning == ReserveFuel) return ReserveLow;
    return std::string("Low ") + (electric ? "charge" : "fuel") + ". Visit a fuel station.";
}

}

void FuelService::Started()
{
    town = object.Get<CityCommerce>();
    if (!town || !town->player) return SetEnabled(false);
    attendant = object.Add<FuelRefillCinematic>();
    Moment::Of(world).Ask(*this, Busy::Shop, [this] { return MenuOpen(); });
    view.Build(object, world.First<DeviceArt>(),
               {.refuel =
                    [this](bool full) {
                        if (const BankAnswer answer = TryRefuel(full); !answer) view.SetMessage(answer.message);
                    },
                .close = [this] { Close(); },
                .price = [this](bool full) { return Price(full); }});
}

void FuelService::Frame()
{
    if (stop) KeepRefuelling();
    else if (!Moment::Of(world).Is(Busy::Recovery | Busy::Activity | Busy::Map)) WarnWhenLow();
}

/// Each level once, until he has filled up.
void FuelService::WarnWhenLow()
{
    Vehicle* car = town->DrivingVehicle();
    if (!car) return;
    if (warnedCar.Get() != car) warnedCar = car, warning = None;
    const Warning now = WarningOf(*car);
    if (now > warning) town->Notify(Words(now, car->Electric()));
    warning = now;
}

/// Whoever stands at a pump fills up there, others are led to one, or towed.
void FuelService::FuelAction()
{
    const Vehicle* car = town->DrivingVehicle();
    if (!car || Moment::Of(world).Is(Busy::Recovery | Busy::Shop | Busy::Activity)) return;
    for (const Ref<CityPoint>& point : town->points)
        if (point && point->kind == CityPointKind::Fuel && CityCommerce::StandsAt(*point, *car)) {
            town->TryOpenPoint(*point);
            return;
        }
    auto* help = car->FuelEmpty() ? world.First<RoadsideHelp>() : nullptr;
    help ? town->Notify(help->TryRequestFuelRecovery()) : Navigate();
}

void FuelService::Navigate()
{
    auto* navigation = world.First<CityNavigation>();
    if (!navigation || !navigation->data) return;
    const Vec3 at = town->DrivingVehicle()->object.Position();
    const CityMapLocation* nearest = nullptr;
    float best = INFINITY;
    for (const CityMapLocation& place : navigation->data->locations)
        if (const float way = Distance(Vec3{place.position.x, 0, place.position.y}, Flat(at));
            place.category == "Fuel" && way < best)
            best = way, nearest = &place;
    if (!nearest) return;
    navigation->SetDestination(*nearest);
    town->Notify("Route set: " + nearest->title);
}

/// The pump that is nearest to the car serves it, whichever was asked.
bool FuelService::TryOpen(CityPoint& asked)
{
    if (!attendant || !attendant->Ready()) return false;
    Vehicle* car = town->VehicleAt(asked);
    CityPoint* nearest = nullptr;
    float best = INFINITY;
    for (const Ref<CityPoint>& point : town->points) {
        const auto* station = point ? point->object.Get<FuelStation>() : nullptr;
        if (!car || !station || !point->Contains(car->object.Position()) ||
            !station->CanServe(*car, car->object.WorldPlace()))
            continue;
        if (const float way = Distance(station->nozzleHome, car->object.Position()); way < best)
            best = way, nearest = point.Get();
    }
    if (!nearest) return town->Notify(NoRoom), false;
    stop.emplace(*nearest, *car, *town->player->object.Get<Character::PlayerControls>());
    view.Show(*car, town->Wallet()->data.coins);
    view.SetMessage(PayLater);
    return true;
}

float FuelService::Amount(bool full) const
{
    const float missing = stop->car->FuelMissing();
    if (missing < Least) return 0;
    return full ? missing : std::min(missing, SmallOrder);
}

std::int32_t FuelService::Price(bool full) const
{
    if (!stop || !stop->car) return 0;
    return CityWallet::FuelPrice(Amount(full), stop->car->FuelUnitPrice());
}

/// The attendant comes. Coins are taken when he is done.
BankAnswer FuelService::TryRefuel(bool full)
{
    if (!stop || Refuelling() || !stop->car || !stop->point || !town->Own().Has(*stop->car) ||
        stop->car->SpeedKph() >= CityCommerce::SlowKph)
        return {false, NotHere};
    Vehicle& car = *stop->car;
    const float amount = Amount(full);
    if (amount < Least) return {false, FullAlready};
    if (town->Wallet()->data.coins < Price(full)) return {false, TooPoor};

    Render::Camera* camera = town->View();
    std::vector<Ref<CityPoint>> pumps{stop->point};
    for (const Ref<CityPoint>& point : town->points)
        if (point && point != stop->point && point->Contains(car.object.Position())) pumps.push_back(point);
    for (const Ref<CityPoint>& point : pumps) {
        const auto* station = point->object.Get<FuelStation>();
        if (!camera || !station || !attendant->Begin(car, *station, *camera)) continue;
        stop->point = point;
        stop->amount = amount;
        stop->level = car.fuelLevel;
        const auto* companions = object.Get<DriveCompanions>();
        const Object* company = companions ? companions->Company() : nullptr;
        if (!town->DrivingVehicle() && (attendant->Passes(town->player->object.Position()) ||
                                        (company && attendant->Passes(company->Position()))))    // they step aside
            stop->body.Cover(town->People());
        return {true};
    }
    return {false, Blocked};
}

void FuelService::KeepRefuelling()
{
    auto& input = world.Use<Input>();
    if (!stop->car || !stop->car->Live() || !stop->point || input.Take(Key::Escape) || input.Pressed(Key::PadEast))
        return Close();
    if (Clock().scale <= 0) return;
    if (Refuelling() && attendant->Tick(Clock().Delta())) Finish();
    if (Refuelling()) view.Refresh(attendant->Stage(), attendant->Progress());
    else view.Refresh(*stop->car, town->Wallet()->data.coins);
}

bool FuelService::Refuelling() const { return attendant && attendant->Running(); }

/// He pays for what was agreed, or for nothing.
void FuelService::Finish()
{
    attendant->End();
    stop->body.Lift();
    Vehicle& car = *stop->car;
    std::string message = Cancelled;
    if (town->Own().Has(car) && stop->point->Contains(car.object.Position()) &&
        std::fabs(car.fuelLevel - stop->level) < SameLevel) {
        town->Own().Snapshot(car);
        CityWallet& wallet = *town->Wallet();
        const BankAnswer answer = wallet.Refuel(car.offerId, car.FuelCapacity(), stop->level, stop->amount,
                                                car.FuelUnitPrice(), car.DisplayName());
        if (answer) car.LoadFuel(&wallet.VehicleState(car.offerId)), warning = None;
        message = answer.message;
    }
    view.SetMessage(message);
    town->Notify(message);
}

void FuelService::Close()
{
    if (attendant) attendant->End();
    if (!stop) return;
    view.Hide();
    stop.reset();
}

void FuelService::Paused(bool on)
{
    if (on) Close();
}

}
