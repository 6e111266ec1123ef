#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "game/character/player_controls.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/riding/bike_moment.h"
#include "game/vehicles/riding/bike_wheel_roll.h"

namespace KelboGame::Vehicles {

using namespace Engine;
using Physics::By;
using Physics::Space;

COMPONENT(BikeRide)

namespace {

constexpr float Reach = 0.08f;       // metres that its rays look farther than its springs
constexpr float Steepest = 0.15f;    // height of a normal that still carries it
constexpr float RiddenBrake = 5, FreeBrake = 12, Rolls = 1, Stops = 20, Reverses = 5;    // m/s²
constexpr float Stands = 0.2f;              // m/s below which its brake holds it where it is
constexpr float Halts = 0.5f, Holds = 2;    // m/s below which it brakes by itself, and goes on to
constexpr float Pressed = 0.02f;            // of the throttle; less is none
constexpr float FallsAsleep = 0.8f;         // seconds
constexpr float Gears = 5;

/// Over the share of the highest speed.
constexpr Vec2 SteerAt[] = {{0, 1}, {0.06f, 0.78f}, {0.28f, 0.27f}, {1, 0.07f}};
constexpr Vec2 GripAt[] = {{0, 1}, {0.1f, 1}, {0.19f, 0.26f}, {1, 0.04f}};

template<std::size_t Count> float Along(const Vec2 (&knots)[Count], float t)
{
    std::size_t i = 1;
    while (i + 1 < Count && t > knots[i].x) i++;
    return Lerp(knots[i - 1].y, knots[i].y, InverseLerp(knots[i - 1].x, knots[i].x, t));
}

float Drives(float share)    // half as strong at the highest speed
{
    share = Hold01(share);
    return 1 - 0.5f * share * (2 - share);
}

}

void BikeRide::Created()
{
    body = object.Get<Physics::Body>();
    car = object.Get<CityVehicle>();
    body->SetUpright(true);
    const float sinks = Hold((ExtraGravity - Space::Of(world).gravity.y) / std::max(spring, 1.f), 0, 0.6f);
    const auto axle = [&](const Ref<Object>& wheel, float own) {
        const float radius = own > 0.05f ? own : wheelRadius;
        return Axle{object.PointToLocal(wheel->Position()), radius, 2 * radius / (1 - sinks)};
    };
    axles[Front] = axle(frontWheel, frontTyreRadius), axles[Rear] = axle(rearWheel, rearTyreRadius);
    wheelbase = std::max(Distance(frontWheel->Position(), rearWheel->Position()), 0.2f);
    if (sideStand) standRest = sideStand->LocalRotation();
    wheelRoll = object.Get<BikeWheelRoll>();
    if (wheelRoll) wheelRoll->Initialize(*frontWheel, *rearWheel);
    Park();
}

void BikeRide::Step(Vec2 input, bool brakeHeld, bool wheelieHeld, bool ridden, float dt)
{
    if (dt <= 0 || (!ridden && body->Asleep())) return;    // a parked one costs nothing
    if (Crashed()) return StepCrash(dt);
    lastVelocity = body->Velocity();
    Moment now{dt,
               ridden ? input.x : 0,
               ridden,
               ridden && brakeHeld,
               object.DirectionToLocal(lastVelocity),
               Length(lastVelocity)};
    const bool served = car->ServiceBrake();
    now.blocked = !ridden || served || car->FuelEmpty();
    now.throttle = now.blocked ? 0 : input.y;
    now.braking = !ridden || served || brakeHeld;
    const bool lifts = ridden && wheelieHeld && !served && !brakeHeld;
    const float rise = lifts ? Smooth((std::max(now.Forward(), 0.f) * 3.6f - 16) / 26) : 0;    // from 16 to 42 km/h
    wheelie = Towards(wheelie, rise, (rise > wheelie ? 3.2f : 4.5f) * dt);

    FeelGround(now);
    ChooseBurnout(now, input);
    now.stays = stays = Stays(now);
    if (Rests(now)) return;
    body->Push(Up * -ExtraGravity, By::Acceleration);
    skidding = false;
    if (Grounded()) Carry(now), Drive(now);
    Yaw(now);
    Rev(now);
    Report(now);
    if (ridden) TyreMarks(now);
    Pose(now);
}

Physics::Hit BikeRide::Contact(const Axle& axle, float length) const
{
    const auto other = [this](const Physics::Collider& c) {
        const Physics::Body* whose = c.Body();
        return whose != body.Get() && !(whose && whose->Group());    // nor somebody who lies there
    };
    std::array<Physics::Hit, 12> hits;
    const std::size_t count = Space::Of(world).Rays(object.ToWorld().Point(axle.at) + Up * axle.radius, -Up, length,
                                                    {std::uint32_t(ground), false, other}, hits);
    const auto end = hits.begin() + std::ptrdiff_t(count);
    const auto found = std::find_if(hits.begin(), end, [](const auto& hit) { return hit.normal.y >= Steepest; });
    return found == end ? Physics::Hit{} : *found;
}

void BikeRide::FeelGround(Moment& now)
{
    Vec3 sum;
    compression = 0;
    for (const End end : {Front, Rear}) {
        Axle& axle = axles[end];
        const Physics::Hit hit = Contact(axle, axle.free + (end == Front && Wheelie() ? 0 : Reach));
        now.hits[end] = hit;
        axle.grounded = bool(hit);
        if (!hit) continue;
        axle.point = hit.point;
        sum += hit.normal;
        compression += Hold01((axle.free - hit.distance) / axle.free) / 2;
    }
    normal = Grounded() ? Normal(sum) : Up;
}

/// The rear tyre spins, the motorcycle stays where it is and turns about itself.
void BikeRide::ChooseBurnout(Moment& now, Vec2 input)
{
    const float kph = now.speed * 3.6f;
    if (now.ridden && !now.blocked && car->driver && car->driver->VehicleBurnout()) {
        burnout = Grounded() && kph < (burnout ? 14 : 8);
        now.braking = now.braking || !burnout;
    } else
        burnout = CityVehicle::CanBurnout(now.ridden && Grounded(), now.held, now.blocked,
                                          {0.3f * input.x, now.throttle}, kph, burnout);
}

/// While it stands with its brake on, the slope below it doesn't count: it would creep.
void BikeRide::Carry(const Moment& now)
{
    const bool stands = (now.Held() || burnout) && std::hypot(lastVelocity.x, lastVelocity.z) < Stands;
    const Vec3 up = stands ? Up : normal;
    const float rises = Dot(lastVelocity, up), most = std::fabs(rises) / now.dt;
    const float damps = compression < 0.05f ? 0 : Hold(rises * damper, -most, most);
    body->Push(up * ((compression * spring - damps) * std::cos(wheelie / 2)), By::Acceleration);
    if (compression <= maxCompression) {
        snapped = false;
        return;
    }
    if (std::exchange(snapped, true)) return;
    const float out = (axles[Front].free + axles[Rear].free) / 2 * (compression - maxCompression);
    body->MoveTo({object.Position() + normal * out, object.Rotation()});
    if (const float into = Dot(lastVelocity, normal); into < 0)
        body->SetVelocity(lastVelocity - normal * (0.8f * into));
}

void BikeRide::Drive(const Moment& now)
{
    const float aside = now.moves.x;
    skidding = burnout || std::fabs(aside) > 3.5f || (now.ridden && now.braking && now.speed > 1.5f);
    if ((now.Held() || burnout) && std::hypot(lastVelocity.x, lastVelocity.z) < Stands)
        return body->Push(Vec3{lastVelocity.x, 0, lastVelocity.z} / -now.dt, By::Acceleration);
    const Vec3 ahead = Normal(OnPlane(object.Rotation() * Engine::Forward, normal));
    const float grip = 0.5f * Along(GripAt, std::fabs(aside) / Fastest()) * (now.braking ? 0.5f : 1);
    body->Push(ahead * Pull(now) - object.Rotation() * Right * (aside / now.dt * grip), By::Acceleration);
}

/// On a ramp it doesn't roll away before the throttle is open far enough to climb.
bool BikeRide::Stays(const Moment& now) const
{
    const Vec3 ahead = Normal(OnPlane(object.Rotation() * Engine::Forward, normal));
    const float rolls = ahead.y * (ExtraGravity - Space::Of(world).gravity.y), throttle = now.throttle;
    const bool climbs = throttle > 0 ? throttle * acceleration > rolls : throttle * Reverses < rolls;
    const bool rests = std::fabs(throttle) < Pressed || (stays && !climbs);
    return now.ridden && Grounded() && !burnout && rests && now.speed < (stays ? Holds : Halts);
}

/// m/s² along the road.
float BikeRide::Pull(const Moment& now) const
{
    const float forward = now.Forward(), all = std::fabs(forward) / now.dt;
    const float against = forward >= 0 ? -1 : 1, throttle = now.throttle;
    if (burnout) return (Towards(forward, 0, 24 * now.dt) - forward) / now.dt;
    if (now.Held()) return against * std::min(now.ridden ? RiddenBrake : FreeBrake, all);
    if (throttle > 0 && forward < 0) return Stops;
    if (throttle > 0) {
        const float health = 0.5f + 0.5f * Hold01(car->condition);
        return std::min(throttle * acceleration * Drives(now.speed / Fastest()) * health,
                        (Fastest() - forward) / now.dt);
    }
    if (throttle < 0 && forward > 0.3f) return Stops * throttle;
    if (throttle < 0) {
        const float most = reverseKph / 3.6f;
        return std::max(Reverses * throttle * (1 - 0.8f * Hold01(now.speed / most)), -(forward + most) / now.dt);
    }
    return against * std::min(all, Rolls);
}

float BikeRide::SteepestSteer(float metresPerSecond) const
{
    return maxSteer * Along(SteerAt, std::fabs(metresPerSecond) / Fastest());
}

void BikeRide::Yaw(const Moment& now)
{
    steerSmooth = Towards(steerSmooth, now.steer, 4 * now.dt);
    const float angle = steerSmooth * SteepestSteer(now.Forward()) / DegreesPerRadian;
    const float slides = now.ridden && now.braking ? 2 : 1;    // the tail comes round
    if (burnout) lastYaw = steerSmooth * 110 * now.dt;
    else if (!Grounded()) lastYaw = steerSmooth * 100 * now.dt;
    else if (std::fabs(angle) < 0.01f) lastYaw = 0;
    else lastYaw = now.Forward() * slides * now.dt * std::tan(angle) / wheelbase * DegreesPerRadian;
    body->SetSpin(Up * (lastYaw / DegreesPerRadian / now.dt));
    const Quat turned = object.Rotation();
    const Vec3 ahead = Flat(turned * Engine::Forward);
    if ((turned * Up).y < 0.99999f && Length(ahead) > 0.01f)    // somebody has set it down on a slope
        body->MoveTo({object.Position(), Look(ahead)});
}

/// Through five gears that only the ear notices.
void BikeRide::Rev(const Moment& now)
{
    const bool own = rpmFromProfile && car->profile;
    const float idle = own ? car->profile->idleRpm : 1300;
    const float redline = own ? std::max(car->profile->redlineRpm, idle + 1000) : 9000, wide = (redline - idle) / 7700;
    const float forward = std::fabs(now.Forward()), way = Gears * Hold01(forward / Fastest());
    const float pulls = forward < 0.5f ? 0 : 0.25f + 0.75f * (way - std::floor(std::min(way, Gears - 0.001f)));
    const float wanted = !now.ridden ? 0
                         : burnout   ? idle + 6900 * wide
                                     : Lerp(idle + 900 * std::fabs(now.throttle) * wide, redline, pulls);
    rpm += (wanted - rpm) * Ease(9, now.dt);
}

void BikeRide::Report(const Moment& now) const
{
    const float forward = now.Forward(), share = Hold01(now.speed / Fastest());
    car->RideState({.steer = forkTurn * steerSmooth * (1 - 0.6f * share),
                    .rpm = rpm,
                    .gear = int(std::min(Gears * share, Gears - 0.001f)),
                    .reverse = forward < -0.3f && now.throttle < 0,
                    .grounded = int(axles[Front].grounded) + int(axles[Rear].grounded),
                    .slip = skidding ? 0.6f : 0,
                    .braking = now.braking || (now.throttle < 0 && forward > 0.3f),
                    .handbrake = now.held,
                    .burnout = burnout});
}

/// Nobody rides it, and it has stood on its stand for a while.
bool BikeRide::Rests(const Moment& now)
{
    const bool still = !now.ridden && Grounded() && now.speed < Stands / 4 && rpm < 50 && looks == before;
    resting = still ? resting + now.dt : 0;
    if (resting < FallsAsleep) return false;
    body->Sleep();
    return true;
}

}
