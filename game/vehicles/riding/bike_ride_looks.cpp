#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/riding/bike_moment.h"
#include "game/vehicles/riding/bike_wheel_roll.h"
#include "game/vehicles/tyres/vehicle_tyre_effects.h"

/// What one sees of a motorcycle. Its body stays level: all of this turns what hangs below it.
namespace KelboGame::Vehicles {

using namespace Engine;

namespace {

constexpr float Rise = 30;                            // degrees of its nose in a wheelie
constexpr float SteepestFlight = 35, Follows = 72;    // degrees; a second
constexpr float ParkedLean = 2;                       // degrees, onto its side stand
constexpr float FoldsStand = 3;                       // times a second
constexpr float BurnoutSpin = 1800;                   // degrees a second
constexpr float BurnoutTread = 14, Locks = 2;         // m/s: of the tread; from here on a held brake locks the wheel
constexpr float Settled = 0.01f;                      // degrees
constexpr float Gives = 0.03f;                        // metres that its tyres seem to

float LeansBy(float share)    // of the highest speed: hardly at walking pace
{
    const float most = Smooth(share / 0.4f);
    return most + 0.04f * (1 - most);
}

}

/// Nobody sits on it.
void BikeRide::Park()
{
    looks = before = {.lean = ParkedLean};
    Show(looks);
}

void BikeRide::Pose(const Moment& now)
{
    const float forward = now.Forward(), share = Hold01(now.speed / Fastest()), dt = now.dt;
    const float rolled = forward * dt * DegreesPerRadian;
    const bool locked = std::fabs(forward) > Locks && now.held && wheelRoll;
    RotateWheels({rolled / axles[Front].radius, burnout ? BurnoutSpin * dt : locked ? 0 : rolled / axles[Rear].radius});
    before = looks;
    float slope = looks.slope;
    if (axles[Front].grounded && axles[Rear].grounded)
        slope = -std::atan2(axles[Front].point.y - axles[Rear].point.y, wheelbase) * DegreesPerRadian;
    else if (!Grounded()) {
        const float flight = std::atan2(lastVelocity.y, std::max(std::fabs(forward), 3.f)) * DegreesPerRadian;
        slope = Hold(-0.6f * flight, -SteepestFlight, SteepestFlight);
    }
    looks.slope = TurnTowards(looks.slope, slope, Follows * dt);
    const float pitch = looks.slope - (Grounded() ? Rise * wheelie : 0);
    looks.pitch += (pitch - looks.pitch) * Ease(Wheelie() ? 9 : 14, dt);

    const float lean = !now.ridden ? ParkedLean : Grounded() && Wheelie() ? 0 : -steerSmooth * maxLean * LeansBy(share);
    looks.lean += (lean - looks.lean) * Ease(5, dt);
    if (std::fabs(lean - looks.lean) < Settled) looks.lean = lean;
    if (std::fabs(pitch - looks.pitch) < Settled) looks.pitch = pitch;
    looks.steer = steerSmooth * forkTurn * (1 - 0.6f * share);
    looks.stand = Towards(looks.stand, now.ridden ? 1 : 0, FoldsStand * dt);
    looks.rise = OutOfGround(std::min(Dot(lastVelocity, normal), 0.f) * dt);
    Smoke(now.ridden && Grounded() && skidding);
}

/// While it lands its springs give way, but no tyre shows that it enters the ground.
float BikeRide::OutOfGround(float sinks) const
{
    const Place tilt = Tilt(looks);
    float rise = 0;
    for (const Axle& axle : axles)
        if (axle.grounded) {
            const float lowest = object.ToWorld().Point(tilt.position + tilt.rotation * axle.at).y - axle.radius;
            rise = std::max(rise, axle.point.y - lowest - sinks - Gives);
        }
    return rise;
}

/// Between the last two steps, like its body.
void BikeRide::Frame()
{
    if (body->Asleep()) return;
    const float share = float((Clock().Now() - Clock().Physics()) / Clocks::StepLength);
    const auto between = [&](float Looks::*part) { return Lerp(before.*part, looks.*part, share); };
    Show({between(&Looks::lean), between(&Looks::slope), between(&Looks::pitch), between(&Looks::steer),
          between(&Looks::stand), between(&Looks::rise)});
}

/// The road's slope turns it about the ground below its middle, a wheelie about its rear axle.
Place BikeRide::Tilt(const Looks& how) const
{
    const Vec3 rear = axles[Rear].at;
    const Quat pitch = Turn(how.pitch, Right);
    return {Turn(how.slope, Right) * rear - pitch * rear, pitch};
}

/// Lying on its side it rests on pegs and bars.
void BikeRide::Show(const Looks& how)
{
    const Place tilt = Tilt(how);
    if (visualRoot) visualRoot->SetLocalPlace({tilt.position + Up * how.rise, tilt.rotation});
    if (leanPivot) {
        const float angle = std::fabs(how.lean) / DegreesPerRadian;
        float under = 0;
        for (const Vec2 flank : flanks) under = std::max(under, flank.x * std::sin(angle) - flank.y * std::cos(angle));
        leanPivot->SetLocalPlace({Up * under, Turn(how.lean, Engine::Forward)});
    }
    if (fork) fork->SetLocalRotation(Turn(how.steer, Up));
    if (sideStand) sideStand->SetLocalRotation(standRest * Turn(standFolds * how.stand, Right));
}

Place BikeRide::Road() const
{
    return {object.Position(), Look(OnPlane(object.Rotation() * Engine::Forward, normal), normal)};
}

void BikeRide::RotateWheels(Vec2 degrees)
{
    if (wheelRoll) return wheelRoll->Advance(degrees);
    frontWheel->SetLocalRotation(frontWheel->LocalRotation() * Turn(degrees.x, Right));
    rearWheel->SetLocalRotation(rearWheel->LocalRotation() * Turn(degrees.y, Right));
}

void BikeRide::RollWheels(float metres)
{
    const auto degrees = [&](End end) { return metres * DegreesPerRadian / std::max(axles[end].radius, 0.15f); };
    RotateWheels({degrees(Front), degrees(Rear)});
    if (wheelRoll) wheelRoll->Settle();
}

void BikeRide::TyreMarks(const Moment& now) const
{
    const Vec3 spin = Up * (lastYaw / DegreesPerRadian / now.dt), velocity = body->Velocity(), centre = body->Centre();
    const float forward = now.Forward();
    const bool locked = now.held && std::fabs(forward) > Locks;
    const auto tyre = [&](End end, float slip, float tread) {
        const Physics::Hit& hit = now.hits[end];
        return BikeTyre{bool(hit), hit, slip, tread, velocity + Cross(spin, hit.point - centre)};
    };
    const float front = now.throttle < -0.5f && forward > 3 ? 0.75f : 0;
    VehicleTyreEffects::SubmitBike(*car, tyre(Front, front, burnout ? 0 : forward),
                                   tyre(Rear, burnout || locked ? 1 : front,
                                        burnout  ? BurnoutTread
                                        : locked ? 0
                                                 : forward),
                                   0.25f * std::fabs(now.moves.x), burnout, now.dt);
}

void BikeRide::Smoke(bool on)
{
    if (!tyreSmoke && !on) return;
    if (!tyreSmoke) {
        Object& outlet = world.Create("Rear tyre smoke", &object);
        outlet.SetLocalPosition(axles[Rear].at - Up * (0.8f * axles[Rear].radius));
        tyreSmoke = outlet.Add<Particles::Emitter>();
        tyreSmoke->film = Load<Render::Film>("particles/smoke");
        tyreSmoke->life = 0.9f, tyreSmoke->speed = 0.6f, tyreSmoke->size = {0.45f, 0.9f};
        tyreSmoke->colour = {0.82f, 0.82f, 0.82f, 0.42f};
        tyreSmoke->most = 36, tyreSmoke->gravity = -0.05f, tyreSmoke->rate = 30;
        tyreSmoke->form = Particles::Emitter::Sphere, tyreSmoke->radius = 0.12f;
        tyreSmoke->growth.keys = {{0, 0.6f}, {1, 2.2f}}, tyreSmoke->fade.keys = {{0, 0.9f}, {1, 0}};
        tyreSmoke->turn.z = {0, 360};
    }
    if (on == smoking) return;
    smoking = on;
    on ? tyreSmoke->Play() : tyreSmoke->Stop();
}

}
