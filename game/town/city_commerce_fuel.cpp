#include "engine/input/input.h"
#include "engine/maths/ground.h"
#include "game/base/phone_notices.h"
#include "game/town/city_commerce.h"
#include "game/town/roadside_help.h"
#include "game/town/services/fuel_refill_cinematic.h"
#include "game/town/world/city_navigation.h"
#include "game/vehicles/services/fuel_station.h"

namespace KelboGame::Town {

using namespace Engine;
using Character::Busy;
using Vehicles::FuelStation;

namespace {

constexpr float SmallOrder = 10, Least = 0.01f;    // litres or kWh
constexpr float Low = 0.15f, Reserve = 0.05f;      // shares of the tank
constexpr float SameLevel = 0.0001f;
constexpr double BetweenTries = 1;    // seconds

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

void CityCommerce::InitializeFuel()
{
    attendant = object.Add<FuelRefillCinematic>();
    fuelView.Build(object, world.First<Devices::DeviceArt>(),
                   {.refuel = [this](bool full) { BeginFuelPurchase(full); },
                    .close = [this] { CloseFuel(); },
                    .price = [this](bool full) { return FuelPrice(full); }});
}

void CityCommerce::Notify(const std::string& text) const
{
    if (auto* notices = world.First<Devices::PhoneNotices>()) notices->Notify(text);
}

/// Each level once, until he has filled up.
void CityCommerce::WarnOfFuel()
{
    Vehicle* car = DrivingVehicle();
    if (!car) return;
    if (warnedFuelCar.Get() != car) warnedFuelCar = car, fuelWarning = None;
    const Warning now = WarningOf(*car);
    if (now > fuelWarning) Notify(Words(now, car->Electric()));
    fuelWarning = now;
}

/// Whoever stands at a pump fills up there, others are led to one, or towed.
void CityCommerce::FuelAction()
{
    const Vehicle* car = DrivingVehicle();
    if (!car || Character::Moment::Of(world).Is(Busy::Recovery | Busy::Shop | Busy::Activity)) return;
    const Vec3 at = car->object.Position();
    for (const Ref<CityPoint>& point : points)
        if (point && point->kind == CityPointKind::Fuel && point->Contains(at) && car->SpeedKph() < SlowKph) {
            TryOpenPoint(*point);
            return;
        }
    auto* help = car->FuelEmpty() ? world.First<RoadsideHelp>() : nullptr;
    help ? Notify(help->TryRequestFuelRecovery()) : NavigateToFuel();
}

void CityCommerce::NavigateToFuel()
{
    auto* navigation = world.First<CityNavigation>();
    if (!navigation || !navigation->data) return;
    const Vec3 at = (drive ? drive->vehicle->object : player->object).Position();
    const CityMapLocation* nearest = nullptr;
    float best = INFINITY;
    for (const CityMapLocation& place : navigation->data->locations)
        if (const float way = Distance(Vec3{place.position.x, 0, place.position.y}, Flat(at));
            place.category == "Fuel" && way < best)
            best = way, nearest = &place;
    if (!nearest) return;
    navigation->SetDestination(*nearest);
    Notify("Route set: " + nearest->title);
}

/// The pump that is nearest to the car serves it, whichever was asked.
bool CityCommerce::OpenFuel(CityPoint& asked)
{
    if (!attendant || !attendant->Ready()) return false;
    Vehicle* car = ServiceCandidate(asked);
    CityPoint* nearest = nullptr;
    float best = INFINITY;
    for (const Ref<CityPoint>& point : points) {
        const auto* station = point ? point->object.Get<FuelStation>() : nullptr;
        if (!car || !station || !point->Contains(car->object.Position()) ||
            !station->CanServe(*car, car->object.WorldPlace()))
            continue;
        if (const float way = Distance(station->nozzleHome, car->object.Position()); way < best)
            best = way, nearest = point.Get();
    }
    if (!nearest) return Notify(NoRoom), false;
    fuelStop.emplace(*nearest, *car, *controls);
    HidePrompts();
    fuelView.Show();
    fuelView.SetMessage(PayLater);
    return true;
}

float CityCommerce::FuelOrder(bool full) const
{
    const float missing = fuelStop->car->FuelMissing();
    if (missing < Least) return 0;
    return full ? missing : std::min(missing, SmallOrder);
}

std::int32_t CityCommerce::FuelPrice(bool full) const
{
    if (!fuelStop || !fuelStop->car) return 0;
    return CityWallet::FuelPrice(FuelOrder(full), fuelStop->car->FuelUnitPrice());
}

void CityCommerce::BeginFuelPurchase(bool full)
{
    if (const BankAnswer answer = TryBeginRefuel(full); !answer) fuelView.SetMessage(answer.message);
}

/// The attendant comes. Coins are taken when he is done.
BankAnswer CityCommerce::TryBeginRefuel(bool full)
{
    if (!fuelStop || Refuelling() || !fuelStop->car || !fuelStop->point || !vehicles->Has(*fuelStop->car) ||
        fuelStop->car->SpeedKph() >= SlowKph)
        return {false, NotHere};
    Vehicle& car = *fuelStop->car;
    const float amount = FuelOrder(full);
    if (amount < Least) return {false, FullAlready};
    if (wallet->data.coins < FuelPrice(full)) return {false, TooPoor};

    Render::Camera* camera = View();
    std::vector<Ref<CityPoint>> pumps{fuelStop->point};
    for (const Ref<CityPoint>& point : points)
        if (point && point != fuelStop->point && point->Contains(car.object.Position())) pumps.push_back(point);
    for (const Ref<CityPoint>& point : pumps) {
        const auto* station = point->object.Get<FuelStation>();
        if (!camera || !station || !attendant->Begin(car, *station, *camera)) continue;
        fuelStop->point = point;
        fuelStop->amount = amount;
        fuelStop->level = car.fuelLevel;
        if (!drive && attendant->Passes(player->object.Position()))    // he steps aside
            fuelStop->body.Cover(player->object.AllBelow<Render::Drawable>(true));
        return {true};
    }
    return {false, Blocked};
}

void CityCommerce::KeepRefuelling()
{
    auto& input = world.Use<Input>();
    if (!fuelStop->car || !fuelStop->car->Live() || !fuelStop->point || input.Take(Key::Escape) ||
        input.Pressed(Key::PadEast))
        return CloseFuel();
    if (Clock().scale <= 0) return;
    if (Refuelling() && attendant->Tick(Clock().Delta())) FinishRefuel();
    if (Refuelling()) fuelView.Refresh(attendant->Stage(), attendant->Progress());
    else fuelView.Refresh(*fuelStop->car, wallet->data.coins);
}

bool CityCommerce::Refuelling() const { return attendant && attendant->Running(); }

/// He pays for what was agreed, or for nothing.
void CityCommerce::FinishRefuel()
{
    attendant->End();
    fuelStop->body.Lift();
    Vehicle& car = *fuelStop->car;
    std::string message = Cancelled;
    if (vehicles->Has(car) && fuelStop->point->Contains(car.object.Position()) &&
        std::fabs(car.fuelLevel - fuelStop->level) < SameLevel) {
        vehicles->Snapshot(car);
        const BankAnswer answer =
            wallet->Refuel(car.offerId, car.FuelCapacity(), fuelStop->level, fuelStop->amount, car.FuelUnitPrice());
        if (answer) car.LoadFuel(&wallet->VehicleState(car.offerId)), fuelWarning = None;
        message = answer.message;
    }
    fuelView.SetMessage(message);
    Notify(message);
}

void CityCommerce::CloseFuel()
{
    if (attendant) attendant->End();
    if (!fuelStop) return;
    fuelView.Hide();
    fuelStop.reset();
}

}
