#include "engine/physics/space.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/falls/traffic_rider_fall.h"
#include "game/vehicles/riding/bike_moment.h"
#include "game/vehicles/riding/bike_wheel_roll.h"
#include "game/vehicles/riding/rider_throw.h"

/// Against a wall it throws its rider, slides along on its side, and gets up when he does.
namespace KelboGame::Vehicles {

using namespace Engine;

namespace {

constexpr float Hard = 9;                               // m/s against it
constexpr float GroundLike = 0.65f;                     // height of a normal that is no wall
constexpr double Lasts = 2.2, AfterHim = 0.6;           // seconds
constexpr double GetsUp = 0.45;                         // seconds before the end
constexpr float Lies = 78, Falls = 260, Rises = 200;    // degrees; a second
constexpr float Scrapes = 3;                            // share of its speed that a second takes away
constexpr float Bounces = 1.5f, Glances = 0.35f;        // m/s off the wall; of the speed along it
constexpr float Above = 0.6f, Deep = 1.4f;              // metres of the look for the road below it

}

void BikeRide::Touched(const Physics::Contact& contact)
{
    if (contact.other.object.Above<TrafficRagdollRoot>()) return;    // whoever lies there is no wall
    float hardest = 0;
    Vec3 wall;
    for (const auto& at : contact.points.first(std::min<std::size_t>(contact.points.size(), 6))) {
        const float closing = std::fabs(Dot(at.normal, contact.velocity));
        if (at.normal.y <= GroundLike && closing > hardest) hardest = closing, wall = at.normal;
    }
    if (hardest >= Hard && !Crashed() && car->driver) Impact(wall, hardest);
}

void BikeRide::Impact(Vec3 wall, float closing)
{
    crashUntil = Clock().Now() + Lasts;
    crashLean = Dot(wall, object.Rotation() * Right) >= 0 ? -1 : 1;
    if (wheelRoll) wheelRoll->Settle();
    if (auto* thrower = object.Get<RiderThrow>()) thrower->Throw(lastVelocity, wall, closing);
    body->SetVelocity(wall * Bounces + OnPlane(lastVelocity, wall) * Glances);
    body->SetSpin({});
    wheelie = 0, burnout = skidding = false;
    car->RideState({.rpm = 1200, .grounded = 2, .braking = true});
}

void BikeRide::StepCrash(float dt)
{
    auto* thrower = object.Get<RiderThrow>();
    const double now = Clock().Now();
    if (thrower && thrower->Active() && !thrower->Settled()) crashUntil = std::max(crashUntil, now + AfterHim);
    Lie(dt);
    before = looks;
    const bool down = crashUntil - now > GetsUp;
    looks.lean = Towards(looks.lean, down ? Lies * crashLean : 0, (down ? Falls : Rises) * dt);
    looks.pitch += (looks.slope - looks.pitch) * Hold01(8 * dt);
    looks.rise = 0;
    Smoke(false);
    if (now < crashUntil) return;
    crashUntil = 0;
    looks.lean = steerSmooth = 0;
    if (thrower) thrower->Finish();
}

/// Nothing carries its body meanwhile: it comes to rest where its rear tyre meets the road.
void BikeRide::Lie(float dt)
{
    const Vec3 at = object.Position();
    Vec3 velocity = body->Velocity();
    const float keeps = std::max(1 - Scrapes * dt, 0.f);
    velocity.x *= keeps, velocity.z *= keeps;
    const auto other = [this](const Physics::Collider& c) { return c.Body() != body.Get(); };
    const Physics::Hit road =
        Physics::Space::Of(world).Ray(at + Up * Above, -Up, Deep, {std::uint32_t(ground), false, other});
    const Axle& rear = axles[Rear];
    const float height = road ? at.y + rear.at.y - rear.radius - road.point.y : Deep;    // of the tyre over the road
    const float gravity = Physics::Space::Of(world).gravity.y * dt, lowest = std::min(-height / dt, 2.f);
    velocity.y = std::max(velocity.y - ExtraGravity * dt, lowest - gravity);
    body->SetVelocity(velocity);
    body->SetSpin({});
}

void BikeRide::HoldUpright()
{
    burnout = skidding = false;
    steerSmooth = wheelie = 0, crashUntil = 0;
    looks = before = {};
    Show(looks);
    if (wheelRoll) wheelRoll->Settle();
    Smoke(false);
    if (auto* thrower = object.Get<RiderThrow>(); thrower && thrower->Active()) thrower->Finish();
}

void BikeRide::Disabled()
{
    crashUntil = 0;
    looks.lean = before.lean = 0;
    Smoke(false);
}

}
