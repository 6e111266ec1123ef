#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "game/base/advertisements.h"
#include "game/character/moment.h"
#include "game/character/third_person_motor.h"
#include "game/town/city_commerce.h"
#include "game/town/companions/drive_companions.h"
#include "game/town/phone_in_car.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/riding/bike_ride.h"
#include "game/vehicles/vehicle_cabin.h"

namespace KelboGame::Town {

using namespace Engine;
using Character::Busy;
using Physics::Space;
using Vehicles::CityVehicle;

namespace {

constexpr Busy Elsewhere = Busy::Advertisement | Busy::Activity | Character::AnyErrand | Character::AnyDevice;
constexpr float CarView = 7, BikeView = 5;    // metres behind it
constexpr float BelowWalls = 0.6f;            // metres
constexpr Vec3 Beside[] = {{-2.2f, 0, 0}, {2.2f, 0, 0}, {0, 0, -3.2f}, {0, 0, 3.2f}};
constexpr float Seat = 1, Above = 3, Deep = 6, OffTheGround = 0.12f;    // metres

/// What he walks up to. The origin of one that lies on its roof is on top.
Vec3 Underside(const CityVehicle& vehicle)
{
    if (!vehicle.Tipped() || !vehicle.Hull()) return vehicle.object.Position();
    const auto [centre, half] = vehicle.Hull()->Bounds();
    return centre - Up * half.y;
}

}

bool CityCommerce::VehicleWithinReach(Vec3 feet, const CityVehicle& vehicle)
{
    const Vec3 way = Underside(vehicle) - feet;
    return std::fabs(way.y) <= ReachUpwards && Length(way) <= Reach;
}

CityVehicle* CityCommerce::NearestVehicle() const
{
    const Vec3 feet = player->object.Position();
    return vehicles->Nearest(feet, [&](const Vehicle& own) { return !own.driver && VehicleWithinReach(feet, own); });
}

bool CityCommerce::StandsAt(const CityPoint& point, const CityVehicle& car)
{
    return car.Live() && !car.Tipped() && car.SpeedKph() < SlowKph && point.Contains(car.object.Position());
}

/// The one that he sits in, or the nearest of his own there.
CityVehicle* CityCommerce::VehicleAt(const CityPoint& point) const
{
    if (Vehicle* driven = DrivingVehicle(); driven && vehicles->Has(*driven) && StandsAt(point, *driven)) return driven;
    return vehicles->Nearest(player->object.Position(), [&](const Vehicle& car) { return StandsAt(point, car); });
}

bool CityCommerce::NeedsPass(const CityVehicle& vehicle) const
{
    return Ads::Wanted(world) && wallet && CityWallet::RequiresDrivingPass(vehicle.offerId) &&
           !wallet->HasAdPass(vehicle.offerId);
}

void CityCommerce::OfferPass(CityVehicle& vehicle)
{
    std::string placement = "vehicle_" + vehicle.offerId;
    std::ranges::replace(placement, '-', '_');
    const Ref<CityCommerce> town = *this;
    const Ref<Vehicle> car = vehicle;
    const auto enter = [town, car](bool allowed) {
        if (town && car) town->TryEnterVehicle(*car, allowed);
    };
    world.First<Ads::Advertisements>()->Offer(
        {.text = "Drive " + vehicle.DisplayName() + " for this session",
         .placement = std::move(placement),
         .grant = [town, car] { return town && car && town->wallet->GrantAdPass(car->offerId); },
         .completed = [enter] { enter(false); },
         .unavailable = [enter] { enter(true); }});
}

bool CityCommerce::TryEnterVehicle(CityVehicle& vehicle, bool allowThisEntry)
{
    if (drive || Character::Moment::Of(world).Is(Elsewhere) || !vehicles->Has(vehicle) || !vehicle.Live() ||
        vehicle.driver || !controls->readDevices || !player->Live() || vehicle.SpeedKph() > SlowKph ||
        !VehicleWithinReach(player->object.Position(), vehicle))
        return false;
    if (companions && !companions->MayEnter(vehicle)) return false;    // before he watches an ad for it
    if (!allowThisEntry && NeedsPass(vehicle)) return OfferPass(vehicle), false;
    BeginDrive(vehicle);
    if (companions) companions->Board(vehicle);
    return true;
}

bool CityCommerce::EnterVehicle()
{
    Vehicle* last = vehicles->Current();
    return last && TryEnterVehicle(*last);
}

void CityCommerce::BeginDrive(CityVehicle& vehicle)
{
    EndTalk();
    feedbackUntil = nextSave = 0;
    drive.emplace();
    drive->vehicle = vehicle;
    vehicles->Drives(vehicle);
    drive->entry = player->object.WorldPlace();
    controls->ResetInput();
    auto* cabin = vehicle.object.Below<Vehicles::VehicleCabin>();
    drive->pose = player->object.Below<Vehicles::VehicleOccupantPose>();
    if (!cabin || !drive->pose || !drive->pose->Enter(*cabin, true)) {    // he can't be seen in it
        drive->pose = {};
        player->SetEnabled(false);
        capsule->SetEnabled(false);
        drive->body.Cover(player->object.AllBelow<Render::Drawable>(true));
    }
    vehicle.driver = controls;
    if (!orbit) return;
    drive->cameraTarget = orbit->target;
    drive->cameraDistance = orbit->distance;
    orbit->target = vehicle.object;
    orbit->distance = vehicle.TwoWheeled() ? BikeView : CarView;
}

bool CityCommerce::TryExitVehicle()
{
    constexpr Busy Stays = Busy::Advertisement | Busy::Activity | Character::AnyErrand;
    if (!DrivingVehicle() || Character::Moment::Of(world).Is(Stays)) return false;
    if (const auto* bike = drive->vehicle->Ride(); bike && bike->Crashed()) return false;    // he lies beside it
    if (drive->vehicle->NeedsGroundForExit()) return Feedback("Land before getting out"), false;
    if (drive->vehicle->SpeedKph() > SlowKph) return Feedback("Stop to exit"), false;
    const std::optional<Vec3> room = StandingRoom();
    if (!room) return Feedback("Exit blocked"), false;
    EndDrive({*room, drive->entry.rotation}, true);
    Save();
    return true;
}

/// To its left, to its right, behind it, before it: the first place where he can stand and gets in again from.
std::optional<Vec3> CityCommerce::StandingRoom() const
{
    const Vehicle& vehicle = *drive->vehicle;
    const Place from{Underside(vehicle), Turn(Heading(vehicle.object.Rotation() * Forward), Up)};
    const float steepest = std::cos(capsule->slopeLimit / DegreesPerRadian), radius = capsule->Radius();
    const Vec3 ends = Up * std::max(capsule->Height() / 2 - radius, 0.f);
    const Space& space = Space::Of(world);
    const auto ceiling = [&](const Physics::Collider& c) { return !c.Body() && c.Form() != Physics::Shape::Walker; };
    const Physics::Hit roof =
        space.Ray(from.position + Up * Seat, Up, Above - Seat, {Physics::AllLayers, false, ceiling});
    const Vec3 above = Up * (roof ? Seat + roof.distance : Above);
    const auto ground = [](const Physics::Collider& c) { return c.Form() != Physics::Shape::Walker; };    // no heads
    std::optional<Vec3> climb;    // over a wall or from it, which nobody does unless he must, and then the least
    for (const Vec3 beside : Beside) {
        const Physics::Hit hit =
            space.Ray(from.position + from.rotation * beside + above, -Up, Deep, {Physics::AllLayers, false, ground});
        if (!hit || hit.normal.y < steepest || hit.collider->object.Above<Vehicle>()) continue;
        const Vec3 feet = hit.point + Up * OffTheGround, middle = feet + capsule->Centre();
        if (!space.Free(Physics::Volume::Capsule(middle - ends, middle + ends, radius), {Physics::AllLayers})) continue;
        const Vec3 low = from.position + Up * BelowWalls;
        const float height = HeightBetween(feet, from.position);
        if (height < ReachUpwards &&
            !space.Ray(low, Normal(from.rotation * beside), Length(beside), {Physics::WorldLayers, false, ceiling}))
            return feet;
        if (!climb || height < HeightBetween(*climb, from.position)) climb = feet;
    }
    return climb;
}

/// He stands there again, and everything is his as before.
void CityCommerce::EndDrive(const Place& to, bool goesOn)
{
    if (phone) phone->ClosePhone();
    Drive ended = std::move(*drive);
    drive.reset();
    if (ended.vehicle) ended.vehicle->driver = {};
    ended.body.Lift();
    if (!player) return;
    if (ended.pose) ended.pose->Exit(to);
    player->object.SetPlace(to);
    capsule->SetEnabled(true);
    player->SetEnabled(true);
    controls->ResetInput();
    if (companions) companions->GetOut(ended.vehicle.Get(), to, goesOn);
    if (!orbit) return;
    orbit->target = ended.cameraTarget;
    orbit->distance = ended.cameraDistance;
}

}
