#include "engine/maths/ground.h"
#include "engine/maths/random.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_festival_settings.h"
#include "game/family/household/outings.h"
#include "game/family/pet/family_pet.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/damage/vehicle_damage.h"
#include "game/vehicles/vehicle_cabin.h"

/// Into the car, on its seat, and out again.
namespace KelboGame::Family {

using namespace Engine;
using Vehicles::Bystander;
using Vehicles::CityVehicle;
using Vehicles::VehicleCabin;

namespace {

constexpr const char* Sits = "PetRide";
constexpr double Patience = 16, TriesAgain = 3;                 // seconds
constexpr float Rolling = 7;                                    // km/h, beyond which nobody gets in
constexpr float AtDoor = 0.48f, Stop = 0.22f, Level = 0.65f;    // metres
constexpr float OffTheCar = 0.52f, UsualWidth = 1;              // metres
constexpr float Above = 1.2f, Below = 2, Eyes = 0.4f;           // metres
constexpr float Hidden = 100;                                   // square metres that a way round something counts
constexpr Vec3 OnSeat{0, -0.17f, -0.06f};                       // from the hips of a person who sits there

constexpr float Fast = 70, Slow = 45, Drives = 8, Stands = 2;    // km/h
constexpr double BetweenSamples = 0.2;                           // seconds
constexpr float Weak = 0.2f;                                     // of a blow

constexpr const char* Outside = "Pibo is waiting outside. Stop nearby to let him board.";

}

FamilyPet::Outing::Boarding::Boarding(VehicleCabin& cabin, Vec3 door, double until)
    : cabin(cabin), brake(*cabin.Vehicle(), "boarding dog"), door(door), until(until)
{}

bool FamilyPet::BeginPetBoarding(VehicleCabin& cabin)
{
    if (!ready || !Live() || !outing || outing->ride || outing->boarding || PetModalBlocked()) return false;
    if (!cabin.passengerSeat || cabin.handlebar || !cabin.Vehicle() || cabin.Vehicle()->SpeedKph() > Rolling ||
        !animator->Has(Sits))
        return false;
    ClosePetConversation();
    outing->lastSafe = object.Position();
    outing->nextPlan = 0;
    outing->boarding.emplace(cabin, DoorOf(cabin), Clock().Now() + Patience);
    return true;
}

/// He jumps in from whichever side he gets to, and climbs over.
Vec3 FamilyPet::DoorOf(const VehicleCabin& cabin) const
{
    const Object& car = cabin.Vehicle()->object;
    const Box hull = cabin.Vehicle()->HullBox();
    const float width = OffTheCar + (cabin.Vehicle()->Hull() ? std::fabs(hull.centre.x) + hull.half.x : UsualWidth);
    const Vec3 seat = car.PointToLocal(cabin.passengerSeat->Position()), here = object.Position();
    const Bystander self = Self();
    Vec3 door = car.ToWorld().Point({seat.x < 0 ? -width : width, 0, seat.z});
    float best = INFINITY;
    for (const float side : {-width, width}) {
        const auto ground = self.Ground(car.ToWorld().Point({side, 0, seat.z}), Above, Below);
        if (!ground || HeightBetween(*ground, here) > Level || !self.Fits(*ground + Up * 0.015f)) continue;
        const float way = Length(*ground - here) * Length(*ground - here);
        const float cost = way + (self.Clear(here, *ground, Eyes, &car) ? 0 : Hidden);
        if (cost < best) best = cost, door = *ground;
    }
    return door;
}

void FamilyPet::KeepBoarding()
{
    const VehicleCabin* cabin = outing->boarding->cabin.Get();
    const CityVehicle* car = cabin ? cabin->Vehicle() : nullptr;
    if (!car || !outings || outings->DrivingVehicle() != car || !cabin->passengerSeat || PetModalBlocked() ||
        car->SpeedKph() > Rolling || Clock().Now() >= outing->boarding->until) {
        outing->boarding.reset();
        outing->nextBoarding = Clock().Now() + TriesAgain;
        if (outings && outings->DrivingVehicle()) Tell(Outside);
        return;
    }
    const Vec3 door = outing->boarding->door, here = object.Position();
    const bool shutOut = Self().Beside(*car) && (outing->boarding->beside += Clock().Delta()) > Bystander::Seeks;
    if (shutOut || (GroundDistance(here, door) < AtDoor && HeightBetween(here, door) < Level)) return SitDown();
    MoveTo(door, Stop);
    CatchUp(door);
}

void FamilyPet::SitDown()
{
    const Ref<VehicleCabin> cabin = outing->boarding->cabin;
    outing->boarding.reset();
    agent->ClearPath();
    agent->SetEnabled(false);
    outing->ride.emplace();
    Outing::Ride& ride = *outing->ride;
    ride.cabin = cabin;
    ride.drawnAlways = std::exchange(animator->always, true);
    animator->SetEnabled(true);
    animator->rate = 1;
    animator->Play(Sits);
    currentAnimation = {};
    trickUntil = 0;
    if (body) body->seated = true;
    if (auto* damage = cabin->Vehicle()->object.Get<Vehicles::VehicleDamage>())
        damage->Impacted.Add<&FamilyPet::CarImpact>(*this);
    FollowSeat();
    animator->Evaluate(0);
    RideRemark(&PetDialogue::Boarded);
    CloseIn(5);
    ride.nextRemark = Clock().Now() + 6;
}

void FamilyPet::FollowSeat()
{
    const VehicleCabin* cabin = outing->ride->cabin.Get();
    if (cabin && cabin->passengerSeat)
        object.SetPlace({cabin->passengerSeat->ToWorld().Point(OnSeat), cabin->passengerSeat->Rotation()});
}

void FamilyPet::LateFrame()
{
    if (Riding()) FollowSeat();
}

void FamilyPet::KeepRiding()
{
    Outing::Ride& ride = *outing->ride;
    const CityVehicle* car = ride.cabin ? ride.cabin->Vehicle() : nullptr;
    if (!car || !outings || outings->DrivingVehicle() != car) return ExitPetVehicle(true);
    const double now = Clock().Now();
    LookAbout();
    if (trickUntil > 0 && now >= trickUntil) trickUntil = 0, animator->Fade(Sits, 0.18f);
    animator->rate = 1;
    if (now < ride.nextSample) return;
    ride.nextSample = now + BetweenSamples;
    const float kph = car->SpeedKph();
    ride.fastFor = kph > Fast ? ride.fastFor + float(BetweenSamples) : 0;
    ride.slowFor = kph < Slow ? ride.slowFor + float(BetweenSamples) : 0;
    if (PetModalBlocked() || pendingReply >= 0 || BusyPerforming() || !family->Subtitle().empty()) return;
    if (ride.fastFor >= 2 && now >= ride.nextWarning) {
        ride.warned = true;
        ride.nextWarning = now + 35;
        RideRemark(&PetDialogue::SpeedWarning);
    } else if (ride.warned && ride.slowFor >= 3 && now >= ride.nextRemark) {
        ride.warned = false;
        RideRemark(&PetDialogue::Settled);
    } else if (!conversationOpen && kph > Drives && now >= ride.nextRemark) RideRemark(nullptr);
}

bool FamilyPet::CanSuggestPetPawHere() const
{
    const VehicleCabin* cabin = Riding() ? outing->ride->cabin.Get() : nullptr;
    return !Riding() || (cabin && cabin->Vehicle() && cabin->Vehicle()->SpeedKph() < Stands);
}

/// None: whatever he would like to talk about.
void FamilyPet::RideRemark(const PetDialogue::Exchange* alert)
{
    conversationOpen = true;
    besideHimAt = Clock().Now();
    family->ActivePetConversation = this;
    if (alert) {
        season = FamilyFestivalSettings::CurrentSeason();
        Present(*alert);
    } else OpenPetTopic();
    CloseIn(6);
    outing->ride->nextRemark = Clock().Now() + Dice.Between(24, 38);
}

void FamilyPet::CarImpact(Vec3, float strength)
{
    const double now = Clock().Now();
    if (strength < Weak || !Riding() || PetModalBlocked() || now < nextSound || now < outing->ride->nextImpact) return;
    ClearPendingPetReply();
    RideRemark(&PetDialogue::ImpactWarning);
    outing->ride->nextImpact = now + 8;
}

void FamilyPet::ExitPetVehicle(bool follow)
{
    if (!outing) return;
    ClosePetConversation();
    outing->boarding.reset();
    if (outing->ride) {
        const CityVehicle* car = outing->ride->cabin ? outing->ride->cabin->Vehicle() : nullptr;
        if (auto* damage = car ? car->object.Get<Vehicles::VehicleDamage>() : nullptr)
            damage->Impacted.Remove<&FamilyPet::CarImpact>(*this);
        animator->always = outing->ride->drawnAlways;
        outing->ride.reset();
        trickUntil = 0;
        if (body) body->seated = false;
        animator->Fade(currentAnimation = "Idle", 0.15f);
        object.SetRotation(Look(Flat(object.Rotation() * Forward)));
        if (family && family->player) StandBeside(family->player->object.Position());
    }
    outing->nextPlan = outing->nextBoarding = 0;
    if (!follow) EndOuting(true);
}

}
