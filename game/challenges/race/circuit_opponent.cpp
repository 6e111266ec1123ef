/*
 * Steers a rival's car from gate to gate and feeds it one traffic input per physics step. Each
 * step derives the course from the gates around the next one, picks a car to overtake, shifts the
 * aim sideways past it, and turns the result into steering, throttle or brake. The progress it
 * reads is only borrowed and is sampled elsewhere; without one the car stands braked with empty
 * input. The blocker, the sideways shift and the stuck timers carry over from step to step.
 */
#include "game/challenges/race/circuit_opponent.h"

#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Challenges {

using namespace Engine;
using Vehicles::CityVehicle;

COMPONENT(CircuitOpponent)

namespace {

constexpr float Arrives = 7;                            // metres from a gate, where it begins to aim for the next one
constexpr float Sight = 11, SightAhead = 8;             // metres: radius and middle of where it looks for others
constexpr float Beside = 3.5f, Behind = 3, Far = 18;    // metres from its line, and along it
constexpr float Overtaken = 6;                          // metres behind it
constexpr float Aside = 3.4f, AsideSpeed = 3;           // metres that it swerves; m/s
constexpr float Near = 4, NotSoNear = 7;                // metres that it looks ahead meanwhile
constexpr float SharpBend = 80, SharpBendKph = 18;      // degrees
constexpr float TooFast = 3;                            // km/h, before it brakes
constexpr float Reach = 5.2f, FullLock = 25;            // metres, twice its wheelbase; degrees
constexpr float Still = 2;                              // km/h
constexpr float Patience = 2.5f, BacksFor = 2.8f;       // seconds
constexpr float BackThrottle = -0.35f, LeastThrottle = 0.12f, MostThrottle = 0.8f, Push = 0.06f;

}

void CircuitOpponent::Created()
{
    car = object.Get<CityVehicle>();
    Stop();
}

void CircuitOpponent::Race(const CircuitProgress& counted)
{
    progress = &counted;
    Brake(false);
}

void CircuitOpponent::Stop()
{
    progress = nullptr;
    Brake(true);
}

void CircuitOpponent::Brake(bool on)
{
    // The hold brakes for as long as it exists. An existing one is kept, so calling this each step
    // with the same value changes nothing.
    if (!on) brake.reset();
    else if (!brake) brake.emplace(*car, "racing");
}

void CircuitOpponent::PhysicsStep()
{
    // Stop clears the progress, so a finished car falls through to the empty input in the same
    // step.
    if (progress && progress->Finished()) Stop();
    if (!progress) return car->SetTrafficInput({});
    const float seconds = Clock().Delta();
    const Course course = Ahead();
    LookForOthers(course);
    Drive(Overtake(Aim(), course, seconds), course.bend, seconds);
}

CircuitOpponent::Course CircuitOpponent::Ahead() const
{
    const Vec3 last = progress->Gate(-1), next = progress->Gate(), after = progress->Gate(1);
    const Vec3 forward = Normal(after - last);
    return {forward, Normal(Cross(Up, forward)), Angle(next - last, after - next)};
}

/// It slides on to the gate after the next one while the car arrives there.
Vec3 CircuitOpponent::Aim() const
{
    const Vec3 next = progress->Gate(), way = progress->Gate(1) - next;
    const float left = Distance(object.Position(), next);
    // The aim moves past the gate by as much as the car has come nearer than 7 m: with 3.5 m left
    // and 20 m to the following gate it lies 3.5 m along that way. Dividing by at least 7 keeps it
    // from overshooting a close gate and avoids a division by zero.
    return left < Arrives ? next + way * Hold01((Arrives - left) / std::max(Length(way), Arrives)) : next;
}

void CircuitOpponent::LookForOthers(const Course& course)
{
    const Vec3 at = object.Position();
    const auto along = [&](const CityVehicle& other) { return Dot(other.object.Position() - at, course.forward); };
    // A blocker is kept until it is more than 6 m behind, although new ones are taken only down to
    // 3 m behind. The gap keeps the car from cutting in too early or changing its mind at the
    // limit.
    if (blocker && along(*blocker) < -Overtaken) blocker = {};
    if (blocker) return;
    std::array<Physics::Collider*, 32> near;
    const auto drives = [&](const Physics::Collider& c) { return c.Body() && !c.object.IsUnder(object); };
    // The ball reaches from 3 m behind to 19 m ahead, which covers the range tested below.
    const std::size_t count = Physics::Space::Of(world).Touching(
        Physics::Volume::Ball(at + course.forward * SightAhead, Sight), {Physics::AllLayers, false, drives}, near);
    for (std::size_t i = 0; i < count && !blocker; i++) {
        auto* other = near[i]->Body()->object.Get<CityVehicle>();
        if (!other || along(*other) < -Behind || along(*other) > Far) continue;
        if (std::fabs(Dot(other->object.Position() - at, course.side)) <= Beside) blocker = other;
    }
}

/// On the side where the other one is not.
Vec3 CircuitOpponent::Overtake(Vec3 aim, const Course& course, float seconds)
{
    const Vec3 at = object.Position();
    const float off = blocker ? Dot(blocker->object.Position() - progress->Gate(), course.side) : 0;
    // The shift changes by at most 3 m/s, so a full swerve of 3.4 m takes a little over a second,
    // and so does the return to the line once nobody blocks.
    passing = Towards(passing, !blocker ? 0 : off >= 0 ? -Aside : Aside, AsideSpeed * seconds);
    aim += course.side * passing;
    if (!blocker) return aim;
    // Only the distance ahead is held between 4 and 7 m; the sideways part stays whole. A nearer
    // aim makes the car pull out more sharply.
    return at + course.forward * Hold(Dot(aim - at, course.forward), Near, NotSoNear) +
           course.side * Dot(aim - at, course.side);
}

void CircuitOpponent::Drive(Vec3 aim, float bend, float seconds)
{
    const Vec3 seen = object.PointToLocal(aim);
    const float off = Heading(seen), speed = car->SpeedKph();
    if (BacksOut(seconds)) {
        // The last forward step may have left the brake on, which would hold the car while it
        // backs out.
        Brake(false);
        // In reverse the wheels turn away from the aim, which swings the nose towards it.
        return car->SetTrafficInput({off >= 0 ? -1.f : 1.f, BackThrottle});
    }
    // The sharper of the coming bend and the present heading error sets the speed: at 40 degrees,
    // half of 80, it is 32.5 km/h with the default maximum.
    const float wanted = Lerp(maxSpeed, SharpBendKph, std::max(bend, std::fabs(off)) / SharpBend);
    Brake(speed > wanted + TooFast);
    // The angle of the arc through the aim: 2 m to the right and 10 m ahead give atan(10.4 / 104),
    // nearly 6 degrees, or 0.23 of full lock. The floor of 4 tames the steering when the aim is
    // closer than 2 m.
    const float angle = std::atan2(Reach * seen.x, std::max(Dot(seen, seen), 4.f)) * DegreesPerRadian;
    car->SetTrafficInput(
        {Hold(angle / FullLock, -1, 1), brake ? 0 : Hold((wanted - speed) * Push, LeastThrottle, MostThrottle)});
}

bool CircuitOpponent::BacksOut(float seconds)
{
    // Read before the timers change, so backing out begins one step after patience runs out. Time
    // spent reversing never counts as being blocked.
    const bool backs = reverses > 0;
    blocked = !backs && car->SpeedKph() < Still ? blocked + seconds : 0;
    reverses = std::max(reverses - seconds, 0.f);
    if (blocked > Patience) blocked = 0, reverses = BacksFor;
    return backs;
}

}
