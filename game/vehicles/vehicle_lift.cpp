#include "game/vehicles/vehicle_lift.h"

#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "game/character/player_controls.h"
#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Vehicles {

using Engine::Hold;
using Engine::Hold01;
using Engine::Lerp;
using Engine::Smooth;
using Engine::Up;
using Engine::Vec2;
using Engine::Vec3;
using Engine::Physics::By;

COMPONENT(VehicleLift)

namespace {

constexpr float Slow = 3;                                  // km/h, up to which it may free itself
constexpr float Upright = 0.9f, Tilted = 0.78f;            // of its up axis, to take off, and to free itself
constexpr float Overturns = 0.55f;                         // where the jets give up
constexpr float Still = 1.2f;                              // m/s up or down, to take off
constexpr float RoofMargin = 0.32f, LeastHeight = 0.4f;    // metres below a roof
constexpr float Rises = 0.55f, RisesFast = 0.32f;          // seconds
constexpr float Sinks = 2.48f, SinksFast = 1.3f;           // seconds after the start
constexpr float GroundFollows = 2.5f;                      // m/s
constexpr float RecoveryKick = 2.25f;                      // m/s, at most

Vec3 Flat(Vec3 v) { return {v.x, 0, v.z}; }

}

void VehicleLift::Created()
{
    vehicle = object.Get<CityVehicle>();
    body = object.Get<Engine::Physics::Body>();
    hull = object.Get<Engine::Physics::Collider>();
    for (const auto& jet : gasJets) {
        const Vec3 at = jet ? object.PointToLocal(jet->object.Position()) : Vec3{};
        jetMounts.push_back({at.x >= 0 ? 1.f : -1.f, at.z >= 0 ? 1.f : -1.f});
    }
}

void VehicleLift::Disabled()
{
    EndForWorldReturn();
    for (const auto& jet : gasJets)
        if (jet) jet->Stop(), jet->Clear();
}

void VehicleLift::EndForWorldReturn()
{
    requested = fromSafeLanding = false;
    if (boosting) StopBoost();
}

bool VehicleLift::CanCommand() const
{
    return Live() && vehicle && vehicle->driver && vehicle->driver->readDevices && !vehicle->ServiceBrake() &&
           !vehicle->recoveryHeld && !vehicle->FuelEmpty() && hull && !body->Kinematic() && Clock().scale > 0;
}

bool VehicleLift::NormalLaunchStance() const
{
    return vehicle->GroundedWheels() >= 3 && (object.Rotation() * Up).y >= Upright;
}

bool VehicleLift::Ready() const
{
    return CanCommand() && !requested && !boosting && Clock().Now() >= chargedAt &&
           std::fabs(body->Velocity().y) < Still && (NormalLaunchStance() || GroundSpeedKph() <= Slow);
}

float VehicleLift::GroundSpeedKph() const { return Length(Flat(body->Velocity())) * 3.6f; }

float VehicleLift::Charge() const
{
    if (boosting) return Hold01(1 - flown / ThrustSeconds);
    return Hold01(1 - float(chargedAt - Clock().Now()) / std::max(rechargeSeconds, 0.01f));
}

bool VehicleLift::NeedsLanding() const
{
    return boosting || (Clock().Now() < chargedAt && vehicle && vehicle->GroundedWheels() < 3);
}

bool VehicleLift::CanRecoverLaunch() const
{
    constexpr float GroundDistance = 1.35f;    // metres below it
    if (!Ready() || GroundSpeedKph() > Slow) return false;
    const auto ground = FindGround();
    return vehicle->GroundedWheels() > 0 || (ground && object.Position().y - *ground <= GroundDistance) ||
           HullObstructed();
}

bool VehicleLift::HasClearLaunchAt(const Engine::Place& landing) const
{
    const float room = stationaryHeight + 0.2f;
    return hull && ClearanceAbove(room, landing) >= room;
}

bool VehicleLift::TryLift()
{
    if (!Ready() || !TryPlanLift(false)) return false;
    return requested = true;
}

void VehicleLift::LaunchFromSafeLanding() { requested = fromSafeLanding = true; }

float VehicleLift::FastJumpAtSpeed(float kph) { return Smooth((kph - 23) / 39); }

float VehicleLift::HeightAtSpeed(float kph) const
{
    return Lerp(Lerp(stationaryHeight, movingHeight, (kph - 3) / 45), highSpeedHeight, FastJumpAtSpeed(kph));
}

std::optional<VehicleLift::Plan> VehicleLift::TryPlanLift(bool fromLanding) const
{
    const float kph = GroundSpeedKph();
    const bool recovery = !fromLanding && !NormalLaunchStance();
    if (recovery && (kph > Slow || vehicle->GroundedWheels() == 0 || (object.Rotation() * Up).y < Tilted)) return {};
    if (kph <= Slow && HullObstructed()) return {};
    const float height = HeightAtSpeed(kph), room = height + 0.2f, clear = ClearanceAbove(room);
    if (clear >= room) return Plan{height, recovery};
    if (kph > Slow || clear - RoofMargin < LeastHeight) return {};
    return Plan{clear - RoofMargin, true};
}

void VehicleLift::StartBoost(const Plan& next)
{
    plan = next;
    boosting = true;
    flown = 0;
    referenceHeight = object.Position().y;
    launchSpeed = GroundSpeedKph() / 3.6f;
    fastJump = FastJumpAtSpeed(GroundSpeedKph());
    const auto ground = FindGround();
    rideOffset = ground ? std::optional(referenceHeight - *ground) : std::nullopt;

    const float gravity = -Engine::Physics::Space::Of(world).gravity.y;
    const float kick =
        plan.recovery ? std::min(std::sqrt(gravity * plan.height), RecoveryKick) : fastJump * highSpeedKick;
    if (kick > 0) body->Push(Up * std::max(kick - body->Velocity().y, 0.f), By::Speed);
    jetInput = {};
    UpdateGasJets({}, gravity, 0);
    for (const auto& jet : gasJets)
        if (jet) jet->Play();
    if (thrustAudio) thrustAudio->Play();
}

void VehicleLift::StopBoost()
{
    boosting = false;
    chargedAt = Clock().Now() + rechargeSeconds;
    for (const auto& jet : gasJets)
        if (jet) jet->Stop();
    if (thrustAudio) thrustAudio->Stop();
}

void VehicleLift::PhysicsStep()
{
    if (requested) {
        requested = false;
        const bool safe = std::exchange(fromSafeLanding, false);
        const auto next = Ready() ? TryPlanLift(safe) : std::nullopt;
        if (next) StartBoost(*next);
    }
    if (!boosting) return;
    const float dt = Clock().Delta();
    flown += dt;
    if (!CanCommand() || flown >= ThrustSeconds || (object.Rotation() * Up).y < Overturns) return StopBoost();
    Fly(dt);
}

float VehicleLift::Climb(float dt)
{
    const float sinks = Lerp(Sinks, SinksFast, fastJump);
    const float risen = Smooth(flown / Lerp(Rises, RisesFast, plan.recovery ? 1 : fastJump));
    const float sunk = Smooth((flown - sinks) / (ThrustSeconds - sinks));
    if (const auto ground = rideOffset ? FindGround() : std::nullopt)
        referenceHeight = Engine::Towards(referenceHeight, *ground + *rideOffset, GroundFollows * dt);

    const float way = referenceHeight + risen * plan.height * (1 - 0.86f * sunk) - object.Position().y;
    const float braking = std::sqrt(10 * std::fabs(way));    // so that it doesn't shoot past
    return Hold(7 * way, -std::min(braking, 3.1f), std::min(4.8f + 3.4f * fastJump, braking));
}

void VehicleLift::Fly(float dt)
{
    const float gravity = -Engine::Physics::Space::Of(world).gravity.y;
    Vec3 velocity = body->Velocity();
    float wanted = Climb(dt);
    if (wanted > 0.1f || velocity.y > 0.1f) {
        const float ahead = 0.2f + 0.09f * std::max(velocity.y, 0.f);
        if (ClearanceAbove(ahead) < ahead) {    // a roof
            if (velocity.y > 0) body->Push(Up * -velocity.y, By::Speed);
            velocity.y = std::min(velocity.y, 0.f);
            if (!plan.recovery) return StopBoost();
            wanted = std::min(wanted, 0.f);
        }
    }
    const float support = Hold((wanted - velocity.y) * 13 + gravity, 0, 38 + 14 * fastJump);
    body->Push(Up * support, By::Acceleration);
    const Vec2 input = vehicle->DriveInput();
    SteerThroughAir(velocity, input);
    UpdateGasJets(vehicle->driver->VehicleHandbrake() ? Vec2{} : input, support, dt);
}

void VehicleLift::SteerThroughAir(Vec3 velocity, Vec2 input)
{
    constexpr float Forth = 7, Aside = 4.4f, Brakes = 2.6f;    // m/s²; and of the speed, a second
    const Vec3 over = Flat(velocity), ahead = Normal(Flat(object.Rotation() * Engine::Forward));
    Vec3 push = ahead * (Forth * input.y) + Cross(Up, ahead) * (Aside * input.x);
    if (const Vec3 way = Normal(over); Length(over) >= std::max(launchSpeed, 9.f))
        push -= way * std::max(Dot(push, way), 0.f);
    const float damping = 0.78f - 0.705f * Hold01((launchSpeed - 1) / 12);
    body->Push(vehicle->driver->VehicleHandbrake() ? over * -Brakes : push - over * damping, By::Acceleration);

    const Vec3 spin = body->Spin();
    const float turns = input.x * (1.05f - 0.55f * Hold01(launchSpeed / 28));
    body->Twist(Cross(object.Rotation() * Up, Up) * 20 - Flat(spin) * 5 + Up * (5 * (turns - spin.y)),
                By::Acceleration);
}

/// They blow away from where it shall go.
void VehicleLift::UpdateGasJets(Vec2 input, float support, float dt)
{
    jetInput = Engine::Towards(jetInput, input, 8 * dt);
    const float high = Hold01((object.Position().y - referenceHeight - 0.2f) / 0.85f);
    const float strength = 0.76f + 0.3f * Hold01(support / 26);
    for (std::size_t i = 0; i < gasJets.size(); i++) {
        if (!gasJets[i]) continue;
        const Vec2 mount = jetMounts[i];
        const float share = Hold(1 - 0.62f * jetInput.x * mount.x - 0.26f * jetInput.y * mount.y, 0.26f, 1.7f);
        const Vec3 spray{(0.42f - 0.23f * high + 0.6f * std::max(-jetInput.x * mount.x, 0.f)) * mount.x,
                         -(0.62f + 0.36f * high), 0.32f * mount.y - 0.44f * jetInput.y};
        gasJets[i]->object.SetRotation(object.Rotation() * Engine::Look(spray));
        gasJets[i]->rate = strength * share * (mount.y > 0 ? 30 : 24);
    }
}

}
