#include "game/character/player_controls.h"
#include "game/vehicles/brake_hold.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/vehicle_lift.h"

/// How a vehicle drives: pedals and steering become torque, brakes and angles at its wheels.
namespace KelboGame::Vehicles {

using Engine::Hold;
using Engine::Hold01;
using Engine::Vec2;
using Engine::Vec3;
using Engine::Physics::Footing;
using Engine::Physics::Wheel;

namespace {

constexpr float Pressed = 0.02f;      // of a pedal; less is none
constexpr float Opposes = 0.5f;       // m/s against the pedal: brake first
constexpr float IdleBrake = 35;       // N·m a wheel
constexpr double ShiftPause = 0.4;    // seconds
constexpr float WornOut = 0.35f;      // of the torque is left to a wreck
constexpr float Gravity = 9.81f;
constexpr float Stops = 0.5f, Holds = 2;    // m/s below which it begins to hold itself, and goes on to
constexpr float HoldsAfter = 0.3f;          // seconds until it does with all its brakes: no jolt

/// The rear tyres hold more than the front ones, so that the tail stays behind. Backwards the front is the tail, and has
/// to hold while it pulls, too.
struct Tyre {    // how many times as much it holds
    float ahead, aside;
};
Tyre Backwards(const VehicleProfile& profile, std::size_t wheel, bool loose)
{
    constexpr Tyre OnGrass{2.2f, 1.1f};    // or wheels that spin there would slide aside
    const float aside = profile.rear.sideways.peak / profile.front.sideways.peak;
    if (wheel >= 2) return {1, 1 / aside};
    const float ahead = std::max(profile.rear.forward.peak / profile.front.forward.peak, 1.f);
    return loose ? Tyre{ahead * OnGrass.ahead, aside * OnGrass.aside} : Tyre{ahead, aside};
}

}

void CityVehicle::StepPhysics(Vec2 input, bool handbrake, float dt)
{
    if (!driver) LeaveMud();
    const bool still = !HasDriver() || (trafficControlled && std::fabs(input.y) < 0.01f);
    if (dt <= 0 || (still && body->Asleep())) return;    // a parked one costs nothing
    if (!HasDriver()) input = {};
    if (driver && ServiceBrake() && std::fabs(input.y) > 0.5f)
        Engine::Log::Development("It won't drive off because of: " + holds.back()->why, &object);

    handbraking = handbrake;
    corners.resize(wheels.size());
    if (StepSpotTurn(dt)) return;
    ConsumeFuel(dt, Length(body->Velocity()), std::fabs(input.y));
    tyreSlip = 0, groundedWheels = 0;
    profile ? ProfilePhysics(input, dt) : PlainPhysics(input);
}

void CityVehicle::ProfilePhysics(Vec2 input, float dt)
{
    const Vec3 velocity = body->Velocity();
    const float forward = Dot(velocity, object.Rotation() * Engine::Forward), throttle = input.y;
    Direct(input, forward);
    TurnEngine(throttle, dt);
    Shift();
    const float lock = Engine::Lerp(profile->parkingSteer, profile->fastSteer, SpeedKph() / 100);
    steering = Engine::Towards(steering, input.x * lock, profile->steeringRate * dt);

    const float torque = WheelTorque(throttle, forward);
    mudSoftness = mudSpray = 0;
    const bool steers = driver && driver->readDevices;
    mudTrial = {.free = steers && !handbraking && !braking && !FuelEmpty(), .throttle = throttle};
    for (std::size_t i = 0; i < wheels.size(); i++) DriveWheel(i, throttle, torque, dt);
    if (InMud()) {
        mudTrial.progress = std::hypot(velocity.x, velocity.z);
        mudStuck.Step(dt, mudTrial);
    }
    if (Rests(throttle, dt) || !HasDriver() || groundedWheels == 0) return;
    AntiRoll(0, 1);
    AntiRoll(2, 3);
    body->Push(velocity * (-profile->aeroDrag * Length(velocity)));
}

/// For who has no record: a plain push on all wheels.
void CityVehicle::PlainPhysics(Vec2 input)
{
    const float speed = Dot(body->Velocity(), object.Rotation() * Engine::Forward), fastest = bike ? 24 : 28;
    const float hardest = bike ? 300 : 1600, strongest = bike ? 100 : 430;    // N·m
    steering = input.x * (30 - 17 * std::min(std::fabs(speed) / 24, 1.f));
    braking = input.y * speed < -1.5f || ServiceBrake() || !HasDriver();
    const bool drives = !braking && !FuelEmpty() && std::fabs(speed) < fastest;
    const float motor = drives ? input.y * strongest * (0.5f + 0.5f * Hold01(condition)) : 0;
    float brake = braking ? hardest : std::fabs(input.y) < Pressed ? 25 : 0;
    if (FuelEmpty()) brake = std::max(brake, SpeedKph() < 2 ? 1600.f : 140.f);
    for (std::size_t i = 0; i < wheels.size(); i++) {
        groundedWheels += bool(wheels[i]->Ground());
        ApplyWheelInput(i, i < 2 ? steering : 0, motor, brake);
    }
}

/// A pedal against the way brakes. From a slow roll on it chooses the direction.
void CityVehicle::Direct(Vec2 input, float forward)
{
    const float throttle = input.y;
    const bool pressed = std::fabs(throttle) > Pressed;
    const bool opposing = pressed && (throttle < 0 ? -forward : forward) < -Opposes;
    if (pressed && !opposing && reverse != (throttle < 0)) reverse = throttle < 0, gear = 0;
    braking = opposing || !HasDriver() || ServiceBrake();

    burningOut = CanBurnout(driver && !bike, handbraking, braking || FuelEmpty(), input, SpeedKph(), burningOut);
}

bool CityVehicle::CanBurnout(bool controlled, bool handbrake, bool blocked, Vec2 input, float kph, bool active)
{
    return controlled && handbrake && !blocked && input.y > 0.65f && std::fabs(input.x) < 0.35f &&
           kph < (active ? 14 : 8);
}

void CityVehicle::TurnEngine(float throttle, float dt)
{
    float rpm = 0, driven = 0;
    for (std::size_t i = 0; i < wheels.size(); i++)
        if (Driven(i)) rpm += std::fabs(wheels[i]->Rpm()), driven++;
    gear = std::min(gear, profile->gears.size() - 1);
    rpm *= Ratio() * profile->finalDrive / std::max(driven, 1.f);

    throttle = std::fabs(throttle);
    const float idle = profile->idleRpm + 400 * throttle;
    engineRpm += ((rpm < idle ? idle : std::min(rpm, profile->redlineRpm)) - engineRpm) * Engine::Ease(10, dt);
    if (burningOut)
        engineRpm = std::max(engineRpm, Engine::Lerp(profile->idleRpm, 0.68f * profile->redlineRpm, throttle));
    if (FuelEmpty()) engineRpm = 0;
}

void CityVehicle::Shift()
{
    if (!HasDriver() || reverse || profile->electric || handbraking || Clock().Now() < nextShift) return;
    const std::size_t before = gear;
    if (engineRpm > profile->upshiftRpm && gear + 1 < profile->gears.size()) gear++;
    else if (engineRpm < profile->downshiftRpm && gear > 0) gear--;
    if (gear != before) nextShift = Clock().Now() + ShiftPause;
}

bool CityVehicle::Driven(std::size_t wheel) const
{
    return profile && (profile->drive == VehicleDrive::All || (wheel < 2) == (profile->drive == VehicleDrive::Front));
}

/// Of each driven wheel, signed. It fades over the last twentieth before the highest speed.
float CityVehicle::WheelTorque(float throttle, float forward) const
{
    if (braking || FuelEmpty() || (flight && flight->Boosting())) return 0;
    const float limit = reverse ? profile->reverseSpeedKph : profile->topSpeedKph;
    const float fade = Engine::Smooth(Engine::InverseLerp(0.95f * limit, limit, std::fabs(forward) * 3.6f));
    const float health = WornOut + (1 - WornOut) * Hold01(condition);
    float driven = 0;
    for (std::size_t i = 0; i < wheels.size(); i++) driven += Driven(i);
    return (1 - fade) * throttle * Ratio() * profile->EngineTorque(engineRpm) * profile->finalDrive *
           profile->efficiency * health / std::max(driven, 1.f);
}

Footing CityVehicle::FeelGround(std::size_t index)
{
    const Wheel& wheel = *wheels[index];
    Corner& corner = corners[index];
    const Footing ground = wheel.Ground();
    corner.grounded = bool(ground);
    if (!ground) return ground;
    groundedWheels++;
    const float locked = braking || handbraking ? std::fabs(ground.slip) : 0;
    tyreSlip = std::max({tyreSlip, std::fabs(ground.sideSlip), locked});
    corner.hub = wheel.object.Position(), corner.point = ground.point;
    corner.hangs = Hold01((Dot(corner.hub - ground.point, object.Rotation() * Engine::Up) - wheel.radius) / wheel.drop);
    if (corner.ground.Get() != ground.collider) {
        corner.ground = ground.collider;
        corner.surface = TyreSurface::Classify(*ground.collider);
    }
    return ground;
}

void CityVehicle::DriveWheel(std::size_t index, float throttle, float torque, float dt)
{
    const Footing ground = FeelGround(index);
    const bool held = handbraking && index >= 2;
    const bool loose = ground && corners[index].surface == TyreSurfaceKind::Loose;
    const float grip = loose ? profile->dirtGrip : profile->roadGrip;
    const Tyre holds = reverse ? Backwards(*profile, index, loose) : Tyre{1, 1};
    wheels[index]->forward.stiffness = grip * holds.ahead;
    wheels[index]->sideways.stiffness = grip * holds.aside * (held ? profile->driftRearGrip : 1);

    const float traction = ground ? 1 - 0.65f * Hold01((std::fabs(ground.slip) - 0.4f) / 1.1f) : 0.2f;
    float motor = Driven(index) ? torque * traction : 0;
    float brake = braking ? profile->brakeTorque : std::fabs(throttle) < Pressed ? IdleBrake : 0;
    brake = std::max(brake, Hold01(resting / HoldsAfter) * profile->brakeTorque);
    if (held) brake = std::max(brake, profile->handbrakeTorque);
    if (burningOut) Burn(index, torque, motor, brake);
    if (FuelEmpty()) brake = std::max(brake, (SpeedKph() < 2 ? 1 : 0.08f) * profile->brakeTorque);
    if (InMud()) Wade(index, ground, dt);
    ApplyWheelInput(index, index < 2 ? steering : 0, motor, brake);
}

void CityVehicle::ApplyWheelInput(std::size_t index, float steer, float motor, float brake)
{
    Wheel& wheel = *wheels[index];
    wheel.steer = steer, wheel.motor = motor, wheel.brake = brake;
}

bool CityVehicle::Spins(std::size_t wheel) const
{
    return (wheel < 2) == (profile->drive == VehicleDrive::Front);    // with all wheels driven the rear ones do
}

/// One axle is held, the other spins near a speed of its own.
void CityVehicle::Burn(std::size_t index, float torque, float& motor, float& brake)
{
    if (!Spins(index)) {
        motor = 0, brake = 1.5f * profile->handbrakeTorque;
        return;
    }
    const float rpm = std::fabs(wheels[index]->Rpm());
    const float wanted = std::max(0.8f * profile->redlineRpm / std::max(Ratio() * profile->finalDrive, 0.1f), 100.f);
    const float reached = Hold01((rpm - 0.8f * wanted) / (0.2f * wanted));
    motor = (1 - reached) * torque * (profile->drive == VehicleDrive::All ? 2 : 1);
    brake = Hold(5 * (rpm - wanted), 0, profile->brakeTorque);
    wheels[index]->forward.stiffness *= 0.22f;
}

/// On a ramp it stays where it came to rest, until a pedal is pressed far enough to climb. One of the traffic that is
/// held may sleep.
bool CityVehicle::Rests(float throttle, float dt)
{
    const Vec3 ahead = object.Rotation() * Engine::Forward;
    const auto driven = float(profile->drive == VehicleDrive::All ? wheels.size() : 2);
    const float rolls = ahead.y * body->Mass() * Gravity * wheels[0]->radius / driven;    // N·m
    const float torque = WheelTorque(throttle, Dot(body->Velocity(), ahead));
    const bool slips = throttle > 0 ? torque < rolls : torque > rolls;
    const bool stays = std::fabs(throttle) < Pressed || (resting > 0 && slips);
    const bool stands = stays && HasDriver() && Length(body->Velocity()) < (resting > 0 ? Holds : Stops);

    const bool still = trafficControlled && std::fabs(throttle) < 0.01f && ServiceBrake() && !wheels.empty() &&
                       groundedWheels == int(wheels.size()) && Length(body->Velocity()) < 0.03f &&
                       Length(body->Spin()) < 0.02f;
    resting = still || stands ? resting + dt : 0;
    if (still && resting > 0.75f) body->Sleep();
    return still;
}

void CityVehicle::AntiRoll(std::size_t left, std::size_t right)
{
    if (right >= corners.size()) return;
    const auto hangs = [](const Corner& corner) { return corner.grounded ? corner.hangs : 1; };
    const Corner &a = corners[left], &b = corners[right];
    const Vec3 push = object.Rotation() * Engine::Up * ((hangs(a) - hangs(b)) * profile->antiRoll);
    if (a.grounded) body->PushAt(a.hub, -push);
    if (b.grounded) body->PushAt(b.hub, push);
}

}
