#include "engine/core/marker.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/tyres/vehicle_tyre_effects.h"

/// What the wheels do, 25 times a second.
namespace KelboGame::Vehicles {

using namespace Engine;

namespace {

constexpr float Steepest = 0.45f;        // upward part of the ground's normal
constexpr float Slides = 0.45f;          // m/s sideways; less is a tyre that gives way
constexpr float FullThrottle = 0.65f;    // from which on wheels may spin
constexpr float StressGrows = 3.5f;      // a second
constexpr float Soft = 0.04f;            // of mud; firmer ground is none
constexpr int MudWheels = 4;
constexpr float BikeKg = 190, CarKg = 1500;    // without a profile
constexpr double BetweenCarScuffs = 0.7, BetweenBikeScuffs = 0.5;

}

void VehicleTyreEffects::SampleWheel(CityVehicle& car, int number, float seconds)
{
    const Marker timing("Kelbo.TyreEffects.Sample");
    const Physics::Wheel* wheel = car.wheels[std::size_t(number)].Get();
    const Physics::Footing ground = wheel && wheel->Live() ? wheel->Ground() : Physics::Footing{};
    if (!ground || ground.normal.y < Steepest) return Leave(number);

    const Vec3 velocity = OnPlane(car.object.Get<Physics::Body>()->VelocityAt(ground.point), ground.normal);
    const float width = Hold(0.65f * wheel->radius, 0.18f, 0.32f), throttle = car.DriveInput().y;
    const Touch touch{*ground.collider, ground.point, ground.normal, ground.ahead, velocity, width, seconds};
    TyreMotion motion;
    motion.speed = Length(velocity), motion.wheelSpeed = wheel->Rpm() * wheel->radius * float(M_PI) / 30;
    if (car.WheelMudSoftness(std::size_t(number)) > Soft) return WadeThrough(car, number, touch, motion.wheelSpeed);

    Contact& contact = contacts[std::size_t(number)];
    if (std::exchange(contact.muddy, false) && mud) mud->Leave(number);
    if (std::fabs(Dot(velocity, ground.right)) > Slides) motion.sidewaysSlip = ground.sideSlip;
    if (car.Braking() || car.Handbraking() || std::fabs(throttle) > FullThrottle) motion.forwardSlip = ground.slip;
    motion.burnout = car.BurningOut(), motion.spotTurn = car.SpotTurning();
    motion.massKg = car.profile ? car.profile->massKg : CarKg;
    const TyreResponse response = Respond(contact, touch, motion);
    Emit(contact, touch, response.dust, OfCars);
    Mark(contact, touch, response.mark, motion.wheelSpeed, BetweenCarScuffs);
}

/// There are ruts and splashes instead of all else.
void VehicleTyreEffects::WadeThrough(CityVehicle& car, int number, const Touch& touch, float wheelSpeed)
{
    Contact& contact = contacts[std::size_t(number)];
    contact.joined = false, contact.stress = contact.emission = 0;
    if (!mud) return;
    if (++mudWheels > MudWheels) return mud->Leave(number);
    contact.muddy = true;
    const Physics::Wheel& wheel = *car.wheels[std::size_t(number)];
    const Physics::Footing ground = wheel.Ground();
    mud->Roll({number, wheel, ground, car.object.Get<Physics::Body>()->VelocityAt(touch.point), Length(touch.velocity),
               wheelSpeed, car.WheelMudSoftness(std::size_t(number)), car.DriveInput().y, touch.width, touch.seconds});
}

void VehicleTyreEffects::SampleTyre(CityVehicle& bike, int number, const BikeTyre& tyre, TyreMotion motion,
                                    float seconds)
{
    const Marker timing("Kelbo.TyreEffects.Sample");
    if (!tyre.grounded || !tyre.hit || tyre.hit.normal.y < Steepest) return Leave(number);
    const Vec3 ahead = Normal(OnPlane(bike.object.Rotation() * Forward, tyre.hit.normal));
    const Vec3 velocity = OnPlane(tyre.velocity, tyre.hit.normal);
    const Touch touch{*tyre.hit.collider, tyre.hit.point, tyre.hit.normal, ahead, velocity, BikeTyreWidth, seconds};
    motion.speed = Length(velocity), motion.wheelSpeed = tyre.wheelSpeed, motion.forwardSlip = tyre.forwardSlip;
    motion.massKg = bike.profile ? bike.profile->massKg : BikeKg;
    Contact& contact = contacts[std::size_t(number)];
    const TyreResponse response = Respond(contact, touch, motion);
    if (response.dust > 0) Emit(contact, touch, response.dust, OfBikes);    // so thin a tyre hardly smokes
    else contact.emission = 0;
    Mark(contact, touch, response.mark, motion.wheelSpeed, BetweenBikeScuffs);
}

TyreResponse VehicleTyreEffects::Respond(Contact& contact, const Touch& touch, const TyreMotion& motion)
{
    if (contact.ground.Get() != &touch.ground)
        contact.ground = touch.ground, contact.kind = TyreSurface::Classify(touch.ground);
    const TyreResponse response = TyreResponse::Evaluate(contact.kind, motion);
    contact.stress = response.mark <= 0 ? 0 : Towards(contact.stress, response.mark, StressGrows * touch.seconds);
    roadSlip = std::max(roadSlip, contact.stress);
    return response;
}

void VehicleTyreEffects::Leave(int number)
{
    Contact& contact = contacts[std::size_t(number)];
    if (contact.muddy && mud) mud->Leave(number);
    contact = {};
}

}
