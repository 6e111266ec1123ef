#include "game/town/services/roadside_recovery.h"

#include "engine/data/scene_file.h"
#include "engine/input/input.h"
#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "game/base/advertisements.h"
#include "game/base/world_edge.h"
#include "game/character/orbit_camera.h"
#include "game/character/third_person_motor.h"
#include "game/town/city_commerce.h"
#include "game/town/companions/drive_companions.h"
#include "game/town/edge_landings.h"
#include "game/town/phone_in_car.h"
#include "game/town/services/vehicle_recovery_cinematic.h"
#include "game/vehicles/services/fuel_station.h"
#include "game/vehicles/services/vehicle_recovery_planner.h"
#include "game/vehicles/vehicle_lift.h"

namespace KelboGame::Town {

using namespace Engine;
using Character::Busy;
using Character::Moment;
using Physics::Space;
using Vehicles::CityVehicle;
using Vehicles::VehicleRecoveryPlanner;

COMPONENT(RoadsideRecovery)

namespace {

constexpr float CallReach = 14;                      // metres to a car for which he calls
constexpr float Storey = 3;                          // metres of height: from there on a floor lies between
constexpr double Quiet = 6, QuietAfterCancel = 3;    // seconds without a suggestion
constexpr Vec3 Exits[] = {{-2, 0, 0}, {2, 0, 0}, {-2.5f, 0, -2}, {2.5f, 0, -2}};    // beside the car
constexpr Vec3 Views[] = {
    {-2.4f, 0, 4.8f}, {2.4f, 0, 4.8f}, {-2.4f, 0, -4.8f}, {2.4f, 0, -4.8f}};    // he sees it whole
constexpr float Eyes = 1.4f, BehindHim = 2.2f;                                  // metres, up and back to his camera
constexpr float Down = 10, PastHim = 20;                                        // degrees of the view
constexpr float OffTheGround = 0.03f;

constexpr const char *InChallenge = "Finish or leave the challenge first.",
                     *StopFirst = "Stop your vehicle before requesting recovery.",
                     *NotForBikes = "Bikes don't get damaged. Use the nearby pickup.",
                     *Price = "Garage tow costs 300 coins, or use the one-time rewarded offer.",
                     *Returned = "Returned to nearby safe ground.", *MovedClear = "Moved clear of the obstruction.",
                     *NoTruck = "Recovery truck is unavailable.",
                     *Blocked = "Crane access is blocked, or no supported dry landing is available nearby. Clear space "
                                "and try again.",
                     *PumpsTaken = "Fuel-station bays are occupied. No recovery started.",
                     *BayTaken = "Service centre drop-off is occupied. Clear the bay and try again.",
                     *NoExit = "No safe standing space at the recovery destination.",
                     *NotBegun = "Recovery could not start. Your car has not moved.",
                     *NotSaved = "Payment could not be saved. Tow cancelled.", *NoneNearby = "No owned car nearby",
                     *Dispatched[] = {"Roadside pickup dispatched", "Service-centre recovery dispatched",
                                      "Fuel-station tow dispatched"};

constexpr const char *OfferUsed = "Ad tow already used. Garage tow costs 300 coins.",
                     *Offer = "One garage tow (repairs not included)", *Placement = "garage_tow";

}

struct RoadsideRecovery::Tow {
    Vehicles::VehicleRecoveryPlan plan;
    Ref<CityPoint> point;    // garage or pump; none: nearby
};

void RoadsideRecovery::Started()
{
    town = object.Get<CityCommerce>();
    if (!town || !town->player) return SetEnabled(false);
    controls = town->player->object.Get<Character::PlayerControls>();
    Moment::Of(world).Ask(*this, Busy::Recovery, [this] { return RecoveryInProgress(); });
}

void RoadsideRecovery::Frame() { recovery ? KeepRecovering() : WatchForTrouble(); }

void RoadsideRecovery::Paused(bool on)
{
    if (on) CancelRecovery();
}

/// The one that he sits in, or the nearest of his own that nobody drives.
CityVehicle* RoadsideRecovery::Candidate() const
{
    if (Vehicle* driven = town->DrivingVehicle()) return driven;
    const Vec3 at = town->player->object.Position();
    if (Vehicle* car = trouble.bogged.Get(); car && town->Own().Has(*car) && car->Live() && !car->driver &&
                                             Distance(at, car->object.Position()) < CallReach && InMud(*car))
        return car;
    return town->Own().Nearest(at, [&](const Vehicle& car) {
        const Vec3 there = car.object.Position();
        return !car.driver && Distance(at, there) < CallReach && HeightBetween(at, there) < Storey;
    });
}

std::string RoadsideRecovery::RoadsideVehicleName() const
{
    const Vehicle* vehicle = Candidate();
    return vehicle ? vehicle->DisplayName() : NoneNearby;
}

bool RoadsideRecovery::RoadsideIsBike() const
{
    const Vehicle* vehicle = Candidate();
    return vehicle && vehicle->TwoWheeled();
}

std::string RoadsideRecovery::TryRequestRecovery(bool toGarage)
{
    return Request(toGarage ? TowTo::Garage : TowTo::Nearby, false);
}

std::string RoadsideRecovery::TryRequestFuelRecovery() { return Request(TowTo::Fuel, false); }
std::string RoadsideRecovery::TryRequestNearbyCrane() { return Request(TowTo::Nearby, true); }

const char* RoadsideRecovery::Refuses(TowTo to) const
{
    const Moment& moment = Moment::Of(world);
    const auto* companions = object.Get<DriveCompanions>();
    if (moment.Is(Busy::Activity)) return InChallenge;
    if (!Live() || !town->Wallet() || Clock().scale <= 0 || recovery ||
        moment.Is(Busy::Laptop | Busy::Shop | Busy::Repair) || (companions && companions->CompanionBoarding()))
        return StopFirst;
    const Vehicle* vehicle = Candidate();
    if (!vehicle) return NoneNearby;
    if (vehicle->SpeedKph() >= CityCommerce::SlowKph) return StopFirst;
    return to == TowTo::Garage && vehicle->TwoWheeled() ? NotForBikes : nullptr;
}

const char* RoadsideRecovery::FindTow(const CityVehicle& vehicle, TowTo to, bool crane, Tow& tow) const
{
    const auto* truck = object.Get<VehicleRecoveryCinematic>();
    const auto* planner = world.First<VehicleRecoveryPlanner>();
    if (!truck || !truck->Ready() || !planner) return NoTruck;
    const bool mud = to == TowTo::Nearby && (vehicle.MudBogged() || trouble.bogged.Get() == &vehicle) && InMud(vehicle);
    const auto plan = crane || mud ? planner->TryCrane(vehicle) : planner->TryRecovery(vehicle);
    if (!plan) return Blocked;
    tow.plan = *plan;
    tow.plan.toGarage = to != TowTo::Nearby, tow.plan.toFuel = to == TowTo::Fuel;
    if (to == TowTo::Nearby) return nullptr;
    tow.point = FindDropOff(vehicle, tow.plan);
    return tow.point ? nullptr : to == TowTo::Fuel ? PumpsTaken : BayTaken;
}

std::string RoadsideRecovery::Request(TowTo to, bool crane)
{
    if (const char* refusal = Refuses(to)) return refusal;
    const CitySave& save = town->Wallet()->data;
    if (to == TowTo::Garage && !save.garageAdCredit && save.coins < CityWallet::TowPrice) return Price;
    Vehicle& vehicle = *Candidate();
    Tow tow;
    const char* refusal = FindTow(vehicle, to, crane, tow);
    if (!refusal) return BeginRecovery(vehicle, tow);
    return to == TowTo::Nearby && TryReturnToClearGround(vehicle) ? Returned : refusal;
}

/// The nearest one with room for it; to fill up, first those that have what it needs.
CityPoint* RoadsideRecovery::FindDropOff(const CityVehicle& vehicle, Vehicles::VehicleRecoveryPlan& plan) const
{
    const Vec3 from = vehicle.object.Position();
    std::vector<CityPoint*> near;
    for (const Ref<CityPoint>& point : town->points)
        if (point && point->Live() && point->kind == (plan.toFuel ? CityPointKind::Fuel : CityPointKind::Repair))
            near.push_back(point.Get());
    const auto suits = [&](const CityPoint* point) {
        const auto* station = point->object.Get<Vehicles::FuelStation>();
        return !station || station->charges == vehicle.Electric();
    };
    std::ranges::stable_sort(near, {}, [&](const CityPoint* point) {
        return std::pair(!suits(point), Distance(from, point->object.Position()));
    });
    const auto* planner = world.First<VehicleRecoveryPlanner>();
    for (CityPoint* point : near) {
        const auto* station = point->object.Get<Vehicles::FuelStation>();
        if (plan.toFuel && !station) continue;
        const Object& centre = point->delivery ? *point->delivery : point->object;
        if (planner->AddGarage(
                vehicle,
                {centre.WorldPlace(), point->object.Position(), point->radius, plan.toFuel ? station : nullptr}, plan))
            return point;
    }
    return nullptr;
}

std::string RoadsideRecovery::BeginRecovery(CityVehicle& vehicle, const Tow& tow)
{
    const Vehicles::VehicleRecoveryPlan& plan = tow.plan;
    const Place end{plan.destination, plan.destinationRotation};
    const bool driving = town->DrivingVehicle();
    if (!driving && !FindExit(vehicle, end)) return NoExit;
    if (auto* phone = world.First<PhoneInCar>()) phone->ClosePhone();
    if (Moment::Of(world).Is(Busy::Phone)) return StopFirst;

    town->EndTalk();
    if (auto* companions = object.Get<DriveCompanions>()) companions->StopRideConversation();
    recovery.emplace(vehicle, end, tow.point, *controls);
    if (!driving) recovery->onFoot.emplace(*town->player);
    Render::Camera* camera = town->View();
    const auto hidden = !driving || vehicle.TwoWheeled() ? town->People() : std::vector<Render::Drawable*>();
    if (!camera || !object.Get<VehicleRecoveryCinematic>()->Begin(vehicle, *camera, hidden, plan))
        return recovery.reset(), NotBegun;
    ClearRoadsideSuggestion();
    const TowTo to = plan.toFuel ? TowTo::Fuel : plan.toGarage ? TowTo::Garage : TowTo::Nearby;
    if (to == TowTo::Garage && !town->Wallet()->PayGarageTow()) return CancelRecovery(), NotSaved;
    return Dispatched[int(to)];
}

void RoadsideRecovery::KeepRecovering()
{
    auto* truck = object.Get<VehicleRecoveryCinematic>();
    if (!recovery->vehicle || !truck || !truck->Running()) return CancelRecovery();
    if (Clock().scale <= 0) return;
    auto& input = world.Use<Input>();
    if (input.Take(Key::Escape) || input.Take(Key::PadEast)) return CancelRecovery();
    if (truck->Tick(Clock().UnscaledDelta())) FinishRecovery();
    else if (!truck->Running()) CancelRecovery();
}

/// It stays there if there is still room for it and for the player.
void RoadsideRecovery::FinishRecovery()
{
    const Ref<Vehicle> vehicle = recovery->vehicle;
    const Ref<CityPoint> point = recovery->point;
    const auto* planner = world.First<VehicleRecoveryPlanner>();
    const std::optional<Place> exit =
        recovery->onFoot ? FindExit(*vehicle, recovery->end) : std::optional(recovery->end);
    const bool free = exit && planner->LandingClear(*vehicle, recovery->end);
    object.Get<VehicleRecoveryCinematic>()->End(free);
    const bool onFoot = recovery->onFoot.has_value();
    if (free && onFoot) recovery->onFoot->leaves = exit;
    recovery.reset();
    if (auto* companions = object.Get<DriveCompanions>(); companions && free && onFoot) companions->StandBeside(*exit);
    if (free) ShowWhereItIs(*vehicle);
    free ? town->Wallet()->CompleteGarageTow() : town->Wallet()->RefundGarageTow();
    QuietTrouble(Quiet);
    const bool bike = vehicle->TwoWheeled();
    if (!free)
        return town->Notify(std::string("Drop-off became occupied. Recovery cancelled; ") + (bike ? "bike" : "car") +
                            " returned to its original position.");
    town->Save();
    const bool pump = point && point->kind == CityPointKind::Fuel;
    town->Notify(pump    ? "Delivered to fuel station. Choose your refill amount."
                 : point ? "Delivered to service centre. Repair is available at the bay."
                 : bike  ? "Your bike is back on clear ground."
                         : "Your car is back on clear ground.");
    if (pump) Start(OpenOnceSeen(point));
}

/// The camera must find him there first.
Sequence RoadsideRecovery::OpenOnceSeen(Ref<CityPoint> point)
{
    for (int frame = 0; frame < 2; frame++) co_await NextFrame();
    if (point && !recovery) town->TryOpenPoint(*point);
}

/// Everything is as before, coins too.
void RoadsideRecovery::CancelRecovery()
{
    if (!recovery) return;
    town->Wallet()->RefundGarageTow();
    if (auto* truck = object.Get<VehicleRecoveryCinematic>()) truck->End(false);
    recovery.reset();
    trouble.bogged = {};
    QuietTrouble(QuietAfterCancel);
}

/// Where he sees a vehicle that would stand there, or else beside it.
std::optional<Place> RoadsideRecovery::FindExit(const CityVehicle& vehicle, const Place& place) const
{
    const auto* planner = world.First<VehicleRecoveryPlanner>();
    const Object& player = town->player->object;
    const auto& capsule = *player.Get<Physics::Walker>();
    const Space& space = Space::Of(world);
    const float radius = capsule.Radius();
    const auto other = [&](const Physics::Collider& c) {
        return !c.object.IsUnder(vehicle.object) && !c.object.IsUnder(player);
    };
    const Physics::Among solid{Physics::AllLayers, false, other};
    const auto stand = [&](Vec3 beside) -> std::optional<Place> {
        const auto feet = planner->Ground(place.position + place.rotation * beside, vehicle);
        if (!feet) return {};
        const Vec3 low = *feet + Up * (radius + OffTheGround), high = *feet + Up * (capsule.Height() - radius);
        if (!space.Free(Physics::Volume::Capsule(low, high, radius), solid)) return {};
        return Place{*feet, Look(Flat(place.position - *feet))};
    };
    for (const Vec3 beside : Views)
        if (const auto there = stand(beside)) {
            const Vec3 ahead = there->rotation * Forward, eye = there->position + Up * Eyes - ahead * BehindHim;
            if (!space.Ray(eye, ahead, BehindHim + GroundDistance(there->position, place.position), solid))
                return there;
        }
    for (const Vec3 beside : Exits)
        if (const auto there = stand(beside)) return there;
    return {};
}

/// He looks the way it stands now, or at it.
void RoadsideRecovery::ShowWhereItIs(const CityVehicle& vehicle)
{
    auto* orbit = town->player->orbit.Get();
    if (!orbit || orbit->InCabin()) return;
    if (town->DrivingVehicle()) orbit->SetHeading(Heading(vehicle.object.Rotation() * Forward), Down);
    else orbit->SetHeading(Heading(town->player->object.Rotation() * Forward) + PastHim, Down);
}

/// At once, where no truck gets through.
bool RoadsideRecovery::TryReturnToClearGround(CityVehicle& vehicle, const Fits& alsoFits)
{
    const auto* body = vehicle.object.Get<Physics::Body>();
    const auto* planner = world.First<VehicleRecoveryPlanner>();
    if (!body || body->Kinematic() || vehicle.recoveryHeld || !planner) return false;
    const bool driving = town->DrivingVehicle();
    std::optional<Place> exit;
    const auto fits = [&](const Place& place) {
        if (alsoFits && !alsoFits(place)) return false;
        return driving || (exit = FindExit(vehicle, place));
    };
    const bool beyond = WorldEdge::InFoothills(vehicle.object.Position());
    const auto* edge = beyond ? world.First<EdgeLandings>() : nullptr;
    if (beyond && !edge) return false;
    const auto landing = edge ? edge->TryFindFoothillLanding(vehicle, fits) : planner->TryNearbyLanding(vehicle, fits);
    if (!landing) return false;
    if (auto* phone = world.First<PhoneInCar>()) phone->ClosePhone();
    if (Moment::Of(world).Is(Busy::Phone)) return false;
    VehicleRecoveryPlanner::MoveVehicleToLanding(vehicle, *landing);
    if (!driving) {
        auto& capsule = *town->player->object.Get<Physics::Walker>();
        const bool solid = capsule.IsEnabled();
        capsule.SetEnabled(false);
        town->player->object.SetPlace(*exit);
        capsule.SetEnabled(solid);
        controls->ResetInput();
        if (auto* companions = object.Get<DriveCompanions>()) companions->StandBeside(*exit);
    }
    ShowWhereItIs(vehicle);
    ClearRoadsideSuggestion();
    town->Save();
    return true;
}

bool RoadsideRecovery::TryRecoverFlightLaunch(CityVehicle& vehicle)
{
    auto* lift = vehicle.object.Get<Vehicles::VehicleLift>();
    const bool free = Live() && town->DrivingVehicle() == &vehicle && !recovery;
    if (!free || !lift || !lift->CanRecoverLaunch() || Moment::Of(world).Is(Busy::Activity | Busy::Shop | Busy::Repair))
        return false;
    if (!TryReturnToClearGround(vehicle, [lift](const Place& place) { return lift->HasClearLaunchAt(place); }))
        return false;
    lift->LaunchFromSafeLanding();
    town->Notify(MovedClear);
    return true;
}

/// Once, for an advertisement, and only if somebody could come. What can't be shown costs him nothing.
void RoadsideRecovery::WatchGarageTow()
{
    if (!town->Wallet()) return;
    if (town->Wallet()->data.garageAdUsed) return town->Notify(OfferUsed);
    const char* refusal = Refuses(TowTo::Garage);
    if (Tow found; !refusal) refusal = FindTow(*Candidate(), TowTo::Garage, false, found);
    if (refusal) return town->Notify(refusal);
    const Ref<RoadsideRecovery> help = *this;
    const auto grant = [help] { return help && help->town->Wallet()->GrantGarageAd(); };
    const auto tow = [help] {
        if (help) help->town->Notify(help->TryRequestRecovery(true));
    };
    Ads::Earn(world,
              {.text = Offer, .placement = Placement, .grant = grant, .completed = tow, .unavailable = [grant, tow] {
                   if (grant()) tow();
               }});
}

}
