#include "game/town/companions/drive_companions.h"

#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "game/base/phone_notices.h"
#include "game/character/third_person_motor.h"
#include "game/family/members/family_npc.h"
#include "game/family/pet/family_pet.h"
#include "game/town/city_commerce.h"
#include "game/town/companions/way_to_door.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/riding/bike_ride.h"
#include "game/vehicles/vehicle_cabin.h"

namespace KelboGame::Town {

using namespace Engine;
using Character::Busy;
using Family::FamilyNpc;
using Family::FamilyPet;
using Vehicles::Bystander;
using Vehicles::CityVehicle;

COMPONENT(DriveCompanions)

namespace {

constexpr float Asks = 3.2f, PetComes = 18;                         // metres from the player
constexpr double Patience = 12, Longest = 30;                       // seconds: a car waits for who stands; at all
constexpr float Comes = 0.3f;                                       // m/s
constexpr float AtCorner = 0.3f, AtDoor = 0.72f, Step = 0.65f;      // metres
constexpr float Eyes = 0.75f;                                       // metres
constexpr float Beside[] = {1.05f, 1.65f, 2.3f};                    // metres from the player, who gets out first
constexpr float Round[] = {90, -90, 180, 0, 45, -45, 135, -135};    // degrees from where he looks
constexpr float Kerb = 0.4f, OffTheGround = 0.03f;                  // metres

constexpr const char *PetComesAlready = "Pibo is joining this drive. End his outing first.",
                     *Missed = "Passenger could not reach the door. Invite them again when nearby.",
                     *NoSeat = "This vehicle has no passenger seat", *SeatTaken = "Passenger seat unavailable",
                     *NoPetSeat = "Pibo needs a free passenger seat. Choose another car.",
                     *PetTooFar = "Wait for Pibo to come closer";

Bystander OnFoot(const FamilyNpc& member) { return Bystander::Of(*member.object.Get<Physics::Walker>()); }

}

DriveCompanions::Boarding::Boarding(Vehicles::VehicleCabin& cabin, std::vector<Vec3> way, double until)
    : cabin(cabin),
      brake(*cabin.Vehicle(), "boarding"),
      way(std::move(way)),
      until(until),
      last(until + Longest - Patience)
{}

void DriveCompanions::Started() { town = world.First<CityCommerce>(); }

CityVehicle* DriveCompanions::DrivingVehicle() const { return town ? town->DrivingVehicle() : nullptr; }

bool DriveCompanions::VehicleAtHand() const { return town && town->NearestVehicle(); }

const Object* DriveCompanions::Company() const { return companion ? &companion->object : pet ? &pet->object : nullptr; }

bool DriveCompanions::CompanionBoarding() const { return boarding || (pet && pet->PetBoarding()); }

Family::FamilyRideConversation* DriveCompanions::RideConversation() const { return talk.get(); }

bool DriveCompanions::RequestLongDrive(FamilyNpc& member)
{
    if (pet) return town->Feedback(PetComesAlready), false;
    const auto& player = *town->player;
    if (DrivingVehicle() || Character::Moment::Of(world).Is(Busy::Shop) || member.Riding() || member.IsPrivate() ||
        !player.Live() || Distance(member.object.Position(), player.object.Position()) > Asks)
        return false;
    if (companion.Get() == &member) return CancelLongDrive(), true;
    const bool comes =
        member.Following() || (member.WaitsOutside() ? member.ResumeLongDrive() : member.RequestFollow(true));
    if (!comes) return false;
    if (companion) companion->CancelFollow();
    companion = member;
    member.PrepareLongDrive();
    if (auto* phone = world.First<PhoneNotices>()) phone->Notify(member.profile->displayName + " will join your drive");
    return true;
}

bool DriveCompanions::ComesAlong() const
{
    return companion->Live() && !companion->IsPrivate() &&
           (companion->Following() || companion->AskedOnTheWay() || companion->Riding() ||
            companion->WaitingForService());
}

void DriveCompanions::CancelLongDrive()
{
    if (passenger) return;
    boarding.reset();
    if (companion) companion->CancelFollow();
    companion = nullptr;
}

bool DriveCompanions::MayEnter(const CityVehicle& vehicle)
{
    const auto* cabin = vehicle.object.Below<Vehicles::VehicleCabin>();
    const bool seat = cabin && cabin->passengerSeat;
    if (pet && !pet->Live()) pet = nullptr;
    if (pet && (!seat || cabin->handlebar || companion)) return town->Feedback(NoPetSeat), false;
    if (pet && Distance(pet->object.Position(), town->player->object.Position()) > PetComes)
        return town->Feedback(PetTooFar), false;
    if (companion && !ComesAlong()) CancelLongDrive();
    const bool fits = !companion || (seat && companion->object.Below<Vehicles::VehicleOccupantPose>());
    if (!fits) town->Feedback(NoSeat);
    return fits;
}

/// At once: a member whose player can't walk any more follows nobody unless it knows the door.
void DriveCompanions::Board(CityVehicle& vehicle)
{
    auto* cabin = vehicle.object.Below<Vehicles::VehicleCabin>();
    if (companion) {
        companion->DropWish();
        boarding.emplace(*cabin, WayToDoor(*cabin, OnFoot(*companion)), Clock().Now() + Patience);
        KeepBoarding();
    }
    if (pet) pet->BeginPetBoarding(*cabin);
}

void DriveCompanions::Frame()
{
    if (companion && !ComesAlong()) passenger ? KeepPassenger() : CancelLongDrive();
    CityVehicle* vehicle = DrivingVehicle();
    if (!vehicle) return;
    if (companion && vehicle->Ride()) GetUp(*vehicle);
    if (boarding) KeepBoarding();
    if (passenger) KeepPassenger();
    if (talk) talk->Tick();
}

bool DriveCompanions::MissesCar() const
{
    const CityVehicle* car = boarding->cabin ? boarding->cabin->Vehicle() : nullptr;
    return !companion || !companion->Live() || !companion->Following() || !car || !boarding->cabin->passengerSeat ||
           Clock().Now() >= boarding->until || car->SpeedKph() > CityCommerce::SlowKph;
}

void DriveCompanions::KeepBoarding()
{
    if (companion && companion->motor->GroundSpeed() > Comes)    // down the stairs, or over a road
        boarding->until = std::min(Clock().Now() + Patience, boarding->last);
    if (MissesCar()) return CancelLongDrive(), town->Feedback(Missed);
    const Object& car = boarding->cabin->Vehicle()->object;
    const Bystander who = OnFoot(*companion);
    const Vec3 here = companion->object.Position(), next = BesideCar(car, boarding->way.front(), who);
    const bool last = boarding->way.size() == 1, level = HeightBetween(here, next) < Step;
    const float left = GroundDistance(here, next);
    if (!last && level && left < AtCorner) {
        boarding->way.erase(boarding->way.begin());
        return;
    }
    companion->ApproachPassengerDoor(next);
    const bool shutOut = who.Beside(*boarding->cabin->Vehicle()) && (boarding->beside += Clock().Delta()) > who.Seeks;
    if ((shutOut || (last && level && left < AtDoor)) && companion->SeatWeight() < 0.01f) {
        if (shutOut || who.Clear(here, next, Eyes, &car)) SitDown();
        return;
    }
    town->Feedback("Waiting for " + companion->profile->displayName + " to board");
}

void DriveCompanions::SitDown()
{
    const Ref<Vehicles::VehicleCabin> cabin = boarding->cabin;
    auto* pose = companion->object.Below<Vehicles::VehicleOccupantPose>();
    if (!pose || !companion->BeginRide() || !pose->Enter(*cabin, false)) {
        companion->EndRide();
        CancelLongDrive();
        return town->Feedback(SeatTaken);
    }
    passenger = pose;
    boarding.reset();
    town->Feedback("");
    talk = std::make_unique<Family::PassengerTalk>(*companion, *cabin->Vehicle());
}

/// Somebody else may have put it out of its seat.
void DriveCompanions::KeepPassenger()
{
    if (companion && companion->Live() && passenger->Seated()) return;
    talk.reset();
    const CityVehicle* car = DrivingVehicle();
    if (passenger->Seated()) {
        const Place beside{town->player->object.Position(), {}};
        passenger->Exit({StandingRoom(car, beside), {}});
    }
    passenger = nullptr;
    if (companion) companion->EndRide();
    companion = nullptr;
}

/// Whoever fell with the motorcycle stands beside it until the rider sits again.
void DriveCompanions::GetUp(CityVehicle& bike)
{
    const bool lies = bike.Ride()->Crashed();
    if (lies && passenger) {
        talk.reset();
        const Place beside = {StandingRoom(&bike, {bike.object.Position(), {}}), {}};
        std::exchange(passenger, nullptr)->Exit(beside);
        companion->EndRide();
        companion->WaitForService(&bike.object);
    } else if (!lies && companion->WaitingForService() && companion->ResumeLongDrive()) Board(bike);
}

void DriveCompanions::GetOut(const CityVehicle* vehicle, const Place& player, bool goesOn)
{
    talk.reset();
    if (boarding) boarding.reset(), town->Feedback("");    // nobody is waited for any more
    if (passenger) {
        if (passenger->Seated()) passenger->Exit({StandingRoom(vehicle, player), player.rotation});
        passenger = nullptr;
        if (companion) companion->EndRide();
    } else if (companion && !goesOn) companion->CancelFollow();
    if (companion && !(goesOn && companion->ResumeLongDrive())) companion = nullptr;
    if (pet) pet->ExitPetVehicle(goesOn);
}

/// Within his sight and on his level, so that it can follow him.
Vec3 DriveCompanions::StandingRoom(const CityVehicle* vehicle, const Place& player) const
{
    if (!companion) return player.position;
    const Bystander who = OnFoot(*companion);
    const Object* car = vehicle ? &vehicle->object : nullptr;
    for (const float away : Beside)
        for (const float angle : Round) {
            const Vec3 there = player.position + player.rotation * Turn(angle, Up) * (Forward * away);
            const std::optional<Vec3> ground = who.Ground(there, Step, Step);
            if (ground && HeightBetween(*ground, player.position) < Kerb && who.Fits(*ground + Up * OffTheGround) &&
                who.Clear(player.position, *ground, Eyes, car))
                return *ground + Up * OffTheGround;
        }
    return player.position;
}

void DriveCompanions::StandBeside(const Place& player)
{
    if (companion && companion->OnDrive()) companion->object.SetPlace({StandingRoom(nullptr, player), player.rotation});
    if (pet && pet->FollowingPlayer()) pet->StandBeside(player.position);
}

void DriveCompanions::WaitAtService(FamilyNpc& member, const Place& at, CityVehicle& car)
{
    member.object.SetPlace(at);
    member.WaitForService(&car.object);
}

void DriveCompanions::EndServiceWait(FamilyNpc& member)
{
    member.WaitForService(nullptr);
    if (member.ResumeLongDrive()) companion = member;
}

bool DriveCompanions::RequestPetDrive(FamilyPet& dog)
{
    constexpr Busy Elsewhere = Busy::Driving | Busy::Activity | Character::AnyErrand;
    if (!dog.Ready() || companion || (pet && pet.Get() != &dog) || Character::Moment::Of(world).Is(Elsewhere))
        return false;
    pet = dog;
    return true;
}

void DriveCompanions::ReleasePetCompanion(const FamilyPet& dog)
{
    if (pet.Get() == &dog) pet = nullptr;
}

void DriveCompanions::Disabled() { CancelLongDrive(); }

}
