#include "game/vehicles/city_vehicle.h"

#include "engine/data/scene_file.h"
#include "engine/render/model.h"
#include "game/character/character_vehicle_contact.h"
#include "game/character/player_controls.h"
#include "game/vehicles/bodywork/vehicle_convertible_roof.h"
#include "game/vehicles/brake_hold.h"
#include "game/vehicles/damage/vehicle_damage.h"
#include "game/vehicles/damage/where_it_hit.h"
#include "game/vehicles/falls/traffic_rider_fall.h"
#include "game/vehicles/riding/bike_ride.h"
#include "game/vehicles/tyres/vehicle_tyre_effects.h"
#include "game/vehicles/vehicle_lift.h"

namespace KelboGame::Vehicles {

using Engine::Vec2;
using Engine::Vec3;
using Engine::Physics::Wheel;

COMPONENT(CityVehicle)

namespace {

constexpr Vec3 PlainCentre{0, 0.32f, 0};    // of mass, without a profile
constexpr float PlainBrake = 1600;          // N·m a wheel
constexpr float Gravity = 9.81f;
constexpr float DirtPerMetre = 0.0002f;

}

CityVehicle& Make(Engine::World& world, const std::string& id, const Engine::Place& place)
{
    Engine::Object& made = world.Copy(world.scenes.Template("Vehicles/" + id), place);
    made.name = id;
    return *made.Get<CityVehicle>();
}

BrakeHold::BrakeHold(CityVehicle& vehicle, std::string why) : why(std::move(why)), vehicle(vehicle)
{
    vehicle.holds.push_back(this);
}

BrakeHold::~BrakeHold()
{
    if (vehicle) std::erase(vehicle->holds, this);
}

bool CityVehicle::InTheOpen() const
{
    const auto* folding = object.Get<VehicleConvertibleRoof>();
    return bike || open || (folding && folding->Progress() > 0);
}

void CityVehicle::Created()
{
    body = object.Get<Engine::Physics::Body>();
    damage = object.Get<VehicleDamage>();
    ride = object.Get<BikeRide>();
    flight = object.Get<VehicleLift>();
    body->SetCentre(profile ? profile->centerOfMass : PlainCentre);
    for (std::size_t i = 0; i < wheelVisuals.size(); i++)
        visualOffsets.push_back(Inverse(object.Rotation()) * wheelVisuals[i]->Rotation());
    for (auto* part : object.AllBelow<Engine::Render::Model>())
        if (part->shades > 0) shading.push_back({*part, part->shades});
    if (!profile) return;
    if (offerId.empty()) offerId = profile->vehicleId;
    body->SetMass(profile->massKg);
    engineRpm = profile->idleRpm;
    HangWheels();
}

/// A wheel's object is its hub with the spring fully compressed: so high that the loaded wheel stands on the ground.
void CityVehicle::HangWheels()
{
    if (wheels.size() < 3) return;
    const auto ahead = [](const Engine::Ref<Wheel>& wheel) { return wheel->object.LocalPosition().z; };
    const float rear = ahead(wheels.back()), front = ahead(wheels.front());
    const float onFront = Engine::InverseLerp(rear, front, profile->centerOfMass.z);
    for (std::size_t i = 0; i < wheels.size(); i++) {
        Wheel& wheel = *wheels[i];
        const VehicleAxle& axle = i < 2 ? profile->front : profile->rear;
        wheel.drop = axle.drop, wheel.spring = axle.spring, wheel.damper = axle.damper, wheel.mass = axle.mass;
        wheel.forward = axle.forward, wheel.sideways = axle.sideways;
        const float load = profile->massKg * Gravity * (i < 2 ? onFront / 2 : (1 - onFront) / float(wheels.size() - 2));
        Vec3 hub = wheel.object.LocalPosition();
        hub.y = wheel.radius + axle.drop - load / axle.spring;
        wheel.object.SetLocalPosition(hub);
    }
}

void CityVehicle::Enabled()
{
    LeaveMud();
    Character::CharacterVehicleContact::Register(*this);
}

void CityVehicle::Disabled()
{
    LeaveMud();
    StopSpotTurn();
    driver = {};
    LeaveTraffic();
    burningOut = false;
    for (std::size_t i = 0; i < wheels.size(); i++)
        if (wheels[i]) ApplyWheelInput(i, wheels[i]->steer, 0, profile ? profile->brakeTorque : PlainBrake);
}

void CityVehicle::Destroyed() { Character::CharacterVehicleContact::Unregister(*this); }

void CityVehicle::PhysicsStep()
{
    const float dt = Clock().Delta();
    steeringBefore = steering;
    if (recoveryHeld) {
        LeaveMud();
        StopSpotTurn();
        burningOut = false;
        return;
    }
    if (ride) {
        condition = std::max(condition, 1.f);    // it never wears
        ride->Step(DriveInput(), driver && driver->VehicleHandbrake(), driver && driver->VehicleWheelie(), bool(driver),
                   dt);
    } else StepPhysics(DriveInput(), driver && driver->VehicleHandbrake(), dt);
    VehicleTyreEffects::Submit(*this, dt);
    if (driver) dirt = Engine::Hold01(dirt + Length(body->Velocity()) * dt * DirtPerMetre);
    if (Clock().Now() < appearanceAt) return;
    appearanceAt = Clock().Now() + 1;
    ApplyAppearance();
}

void CityVehicle::RideState(const Ridden& now)
{
    steering = now.steer, engineRpm = now.rpm;
    gear = std::size_t(now.gear), reverse = now.reverse;
    groundedWheels = now.grounded, tyreSlip = now.slip;
    braking = now.braking, handbraking = now.handbrake, burningOut = now.burnout;
}

std::vector<Vec3> CityVehicle::Feet() const
{
    std::vector<Vec3> feet;
    for (const auto& wheel : wheels)
        if (wheel) feet.push_back(object.PointToLocal(wheel->object.Position()));
    if (const auto* bike = object.Get<BikeRide>())
        for (const auto& wheel : {bike->frontWheel, bike->rearWheel})
            if (wheel) feet.push_back(object.PointToLocal(wheel->Position()));
    return feet;
}

void CityVehicle::SetTrafficInput(Vec2 input)
{
    trafficControlled = true;
    trafficInput = {Engine::Hold(input.x, -1, 1), Engine::Hold(input.y, -1, 1)};
    if (std::fabs(input.y) > 0.01f) body->Wake();
}

void CityVehicle::LeaveTraffic()
{
    trafficControlled = false;
    trafficInput = {};
    resting = 0;
}

Vec2 CityVehicle::DriveInput() const { return driver ? driver->VehicleMove() : trafficInput; }

float CityVehicle::SpeedKph() const { return body ? Length(body->Velocity()) * 3.6f : 0; }

float CityVehicle::StopsWithin() const
{
    constexpr float Reacts = 1, Brakes = 5;    // seconds, m/s²
    const float speed = SpeedKph() / 3.6f;
    return speed * Reacts + speed * speed / (2 * Brakes);
}

float CityVehicle::SteeringAngle() const
{
    const double since = Clock().Now() - Clock().Physics();
    return Engine::Lerp(steeringBefore, steering, float(since / Engine::Clocks::StepLength));
}

std::string CityVehicle::GearLabel() const
{
    if (!HasDriver()) return "P";
    return reverse ? "R" : Electric() ? "D" : std::to_string(gear + 1);
}

bool CityVehicle::InPoweredFlight() const { return flight && flight->Boosting() && groundedWheels < 2; }

bool CityVehicle::NeedsGroundForExit() const { return flight && flight->NeedsLanding(); }

bool CityVehicle::Tipped() const
{
    constexpr float Upright = 0.45f;    // cosine of its tilt
    return (object.Rotation() * Engine::Up).y < Upright;
}

const std::string& CityVehicle::DisplayName() const
{
    static const std::string motorcycle = "Motorcycle", vehicle = "Vehicle";
    return profile ? profile->displayName : bike ? motorcycle : vehicle;
}

void CityVehicle::Touched(const Engine::Physics::Contact& contact)
{
    constexpr float Level = 0.75f;                  // of a normal along the vehicle's own up: floors and roofs
    constexpr float Harmless = 3, Wear = 0.012f;    // m/s, and of the condition for each beyond
    constexpr float Light = 20;                     // kg: a torn off lamp, a ball
    if (recoveryHeld || contact.other.object.IsUnder(object)) return;
    if (auto* person = contact.other.object.Above<TrafficRagdollRoot>()) return person->TouchedBy(object, contact);
    if (contact.body && contact.body->Mass() < Light) return;
    const float yields =
        contact.body && !contact.other.object.Above<CityVehicle>()
            ? std::min(std::sqrt(2 * contact.body->Mass() / (contact.body->Mass() + body->Mass())), 1.f)
            : 1;    // what stands loose takes a part of the blow along
    const Vec3 up = object.Rotation() * Engine::Up;
    const auto speedOf = [&](const auto& at) {
        return std::fabs(Dot(at.normal, up)) > Level ? 0 : yields * std::fabs(Dot(at.normal, contact.velocity));
    };
    const auto hardest = std::ranges::max_element(contact.points, {}, speedOf);
    if (hardest == contact.points.end() || speedOf(*hardest) <= Harmless) return;
    const auto& [point, inward] = *hardest;
    if (damage) damage->Impact(WhereItHit(contact.own, contact.other, point, inward), inward, speedOf(*hardest));
    else if (driver && !bike) condition = Engine::Hold01(condition - (speedOf(*hardest) - Harmless) * Wear);
}

}
