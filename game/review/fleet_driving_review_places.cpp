/*
 * Works out places on the track and sets the car down there at rest; Park does the setting down
 * for all of them. Fuel goes in two steps: StartFuel fixes the amount and begins the refill, and
 * FinishFuel books that same amount once the refill is over.
 */
#include "engine/maths/ground.h"
#include "game/review/fleet_driving_review.h"
#include "game/vehicles/bodywork/vehicle_fuel_port.h"
#include "game/vehicles/damage/vehicle_loose_panel.h"
#include "game/vehicles/services/fuel_station.h"

/// Where cars are set down, and how they are filled up.
namespace KelboGame::Review {

using namespace Engine;

namespace {

constexpr Vec3 BenchmarkLane{0, 0, -17};      // from the start
constexpr float BesidePump = 2.55f;           // metres from the nozzle to the filler
constexpr float Forecourt = 0.06f;            // metres over its ground
constexpr float Order = 10, Least = 0.01f;    // litres or kWh

void Rest(Physics::Body& body) { body.SetVelocity({}), body.SetSpin({}); }

}

void FleetDrivingReview::Park(const Place& place)
{
    auto& body = *Car->object.Get<Physics::Body>();
    Rest(body);
    Car->object.SetPlace(place);    // what hangs on it by a hinge comes along
    // Loose panels have bodies of their own and would swing on with their old speed. Detached ones
    // no longer belong to the car and are left alone.
    if (damage)
        for (const Vehicles::VehicleImpactPart& part : damage->impactParts)
            if (part.loosePanel && !part.detached) Rest(*part.loosePanel->object.Get<Physics::Body>());
    body.Wake();
}

Vec3 FleetDrivingReview::WallAhead() const { return Normal(Flat(impactWall->Rotation() * Forward)); }

void FleetDrivingReview::PlaceOnCrashLane(float distance)
{
    const Vec3 ahead = WallAhead(), wall = impactWall->Position();
    Controls->ResetInput();
    SetServiceBrake(false);
    // Goes back from the wall against the driving direction: with the wall at z 40, facing along
    // z, a distance of 12 gives z 28.
    Park({{wall.x - ahead.x * distance, StartPosition.y, wall.z - ahead.z * distance}, Look(ahead)});
    SetCamera(true);
}

void FleetDrivingReview::ParkForBenchmark() { Park({StartPosition + BenchmarkLane, LaneRotation()}); }

void FleetDrivingReview::ParkForFuel()
{
    const auto* filler = Car->object.Get<Vehicles::VehicleFuelPort>();
    if (!filler || !station) return;
    const Vec3 out = Normal(Flat(filler->localOutward)), port = filler->localPosition;
    // The filler's offset is taken off unturned, which fits because the car is set down without a
    // turn. With the nozzle at x 10, outward along x and the filler at 0.8, the car stands at 6.65
    // and the filler at 7.45, which is 2.55 away.
    Vec3 at = station->nozzleHome - out * BesidePump - port;
    at.y = Forecourt;
    Controls->ResetInput();
    SetServiceBrake(true);
    Park({at, {}});
}

bool FleetDrivingReview::StartFuel()
{
    serviceAmount = std::min(Car->FuelMissing(), Order);
    if (serviceAmount < Least) return Status = "Tank full", false;
    if (!station || !Service->Begin(*Car, *station, *view)) return Status = "Stop alongside the pump", false;
    // Only after the refill has begun, so a refusal leaves the wallet's record alone.
    Car->SaveFuel(Wallet->VehicleState(Car->offerId));
    return true;
}

bool FleetDrivingReview::FinishFuel()
{
    Service->End();
    const Town::BankAnswer answer =
        Wallet->Refuel(Car->offerId, Car->FuelCapacity(), Car->fuelLevel, serviceAmount, Car->FuelUnitPrice());
    // A refusal leaves the car's fuel as it is; the brake is let go either way.
    if (answer) Car->LoadFuel(&Wallet->VehicleState(Car->offerId));
    Status = answer.message;
    SetServiceBrake(false);
    return answer.done;
}

}
