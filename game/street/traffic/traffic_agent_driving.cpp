#include "engine/core/marker.h"
#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "game/street/traffic/traffic_agent.h"
#include "game/vehicles/city_vehicle.h"

/// How it drives. Speeds are metres a second.
namespace KelboGame::Street {

using namespace Engine;
using Town::TrafficLane;

namespace {

constexpr float Crossing = 4.2f;                                   // in a junction
constexpr float Slows = 22, AsksForJunction = 12, Turns = 1.9f;    // metres before the end of a lane
constexpr float Queues = 60;                                       // of them: whoever stands there waits for his turn
constexpr float Decides = 18;                                      // before it: then its lamps tell where it turns
constexpr float StopsBefore = 6;                                   // the end, when it isn't its turn
constexpr float RoomToPass = 5;                                    // metres, to turn out before what is parked
constexpr float Near = 1;                                          // metres ahead that it aims at meanwhile
constexpr float Passing = 3;                                       // what is parked
constexpr float Standing = 0.4f, Crawls = 1;
constexpr float OffRoad = 8;    // metres from its lane

// Without physics.
constexpr double Strides = 0.15;             // seconds
constexpr float SpeedsUp = 3, Brakes = 5;    // m/s²

/// From fast to slow while the angle rises from one to another.
float InBend(float fast, float slow, float angle, float from, float to)
{
    return Engine::Lerp(fast, slow, (angle - from) / (to - from));
}

}

void TrafficAgent::PhysicsStep()
{
    if (!traffic) return;
    if (held || traffic->WorkZoneCount()) RefreshCinematicHold();    // it may have rolled into one
    if (held) {
        state = TrafficState::CinematicHold, targetSpeed = 0;
        return;
    }
    if (!wrecked && !vehicle->TwoWheeled() && vehicle->condition < 0.18f) Wreck(), LetGoOfJunction();
    if (wrecked) {
        state = TrafficState::Wrecked;
        return;
    }
    const double now = Clock().Now();
    if (coasts && now < rolledAt + Strides) return;
    const Marker timing("Kelbo.Traffic.Drive");
    const float dt = coasts ? float(now - std::exchange(rolledAt, now)) : Clock().Delta(), speed = Speed();
    travelled += speed * dt;

    const Way way = FindWay(speed);
    if (!joining && heldJunction == Lane().start && progress > length + 3) LetGoOfJunction();
    if (now >= nextSense) {
        nextSense = now + (coasts ? 0.3 : 0.1);
        Sense(Hold(0.125f * speed * speed + Nature().headway * speed + 5, 10, 55));
    }
    PassParked();
    MindPlayer();

    targetSpeed = ChooseSpeed(way, speed);
    const float steer = SteerTo(way, speed, dt);
    if (coasts) Roll(dt);
    else Pedal(steer, speed), BackOut(steer, way, speed);
    blockedSeconds = speed < Standing ? blockedSeconds + dt : 0;
    pushes = speed < Standing && targetSpeed > Crawls ? pushes + dt : 0;
    if (!joining && blockedSeconds > 1 && LeftOnLane() < Queues) waitSince = std::min(waitSince, now);
    const bool astray = !joining && Distance(object.Position(), Lane().Sample(progress).point) > OffRoad;
    offRoadSeconds = astray ? offRoadSeconds + dt : 0;
    if (obstacleVehicle && clearance < 14 && blockedSeconds > 1.8f && now >= nextHorn && now > collisionUntil &&
        traffic->WorkZoneCount() == 0)
        TryHorn(false);
    Lean(speed, dt);
    UpdateSignal();
}

TrafficAgent::Way TrafficAgent::FindWay(float speed)
{
    Way way;
    if (joining) way = OnCurve();
    else {
        progress = Lane().Closest(object.Position() + Ahead() * (wheelbase / 2), progress);
        const TrafficLane::Spot spot =
            Lane().Sample(progress + (passed ? Near : Hold(0.32f * speed + 2.5f, 2.5f, 6.5f)));
        way = {spot.point, spot.forward};
    }
    way.off = std::fabs(Wrap(Heading(way.forward) - Heading(Ahead())));
    return way;
}

TrafficAgent::Way TrafficAgent::OnCurve()
{
    const Vec3 rear = object.Position() - Ahead() * (wheelbase / 2);
    const std::size_t last = curve.size() - 1;
    while (curvePoint + 1 < last && Dot(rear - curve[curvePoint], curve[curvePoint + 1] - curve[curvePoint]) > 0)
        curvePoint++;
    std::size_t to = curvePoint;
    for (float along = 0; to < last && along < std::max(wheelbase, 2.8f); to++)
        along += Distance(curve[to], curve[to + 1]);
    const Way way{curve[to], Normal(curve[to] - rear)};
    if (curvePoint >= 19 && Distance(rear, curve[last]) < 1.5f) LeaveJunction();
    return way;
}

/// The lowest of what lane, bends, junction, others and work zones allow.
float TrafficAgent::ChooseSpeed(const Way& way, float speed)
{
    float most = std::min(Lane().speed * pace, vehicle->profile->topSpeedKph / 3.6f * 0.9f);
    const auto limit = [&](float to) { most = std::min(most, to); };
    if (joining) limit(Crossing);
    if (passed) limit(Passing);
    limit(InBend(19, 3.4f, way.off, 4, 60));
    limit(InBend(20, 3.2f, Angle(Ahead(), Lane().Sample(progress + std::max(9.f, 1.3f * speed)).forward), 8, 65));
    state = joining ? TrafficState::Turning : TrafficState::Cruising;
    if (!joining && exitLane >= 0 && LeftOnLane() < Slows) limit(ApproachJunction(std::max(LeftOnLane(), 0.f)));
    if (exitLane < 0) limit(0);

    const float gap = speed * Nature().headway + 2.2f;
    if (clearance < gap + 10) {
        state = TrafficState::Following;
        limit(std::max((clearance - gap) * 0.75f + obstacleSpeed, 0.f));
    }
    if (clearance < 1.8f) limit(0);
    if (parked && !passed) limit(std::max(clearance - RoomToPass, 0.f));
    const float zone = traffic->WorkZoneClearance(object.Position() + Ahead() * (wheelbase / 2), Ahead());
    if (zone < 40) {
        state = TrafficState::GivingWay;
        limit(std::sqrt(std::max(zone - 3, 0.f) * 5));
    }
    if (Clock().Now() < collisionUntil) {
        state = TrafficState::CollisionStop;
        limit(0);
    }
    return most;
}

float TrafficAgent::ApproachJunction(float left)
{
    const float slower = std::sqrt(left * 3 + 15);
    if (left > Decides && traffic->Jammed(exitLane)) exitLane = traffic->ChooseExit(laneIndex, chance);
    if (left >= AsksForJunction) return slower;
    if (waitSince == INFINITY) waitSince = Clock().Now();
    if (!WayOver() || !traffic->Reserve(Lane().end, *this)) {
        state = TrafficState::GivingWay;
        return std::min(slower, std::sqrt(std::max(left - StopsBefore, 0.f) * 4));
    }
    heldJunction = Lane().end;
    return left >= Turns || BeginJunction() ? slower : 0;
}

/// Who can't wait looks past the others from time to time.
float TrafficAgent::TakeShoulder(float dt)
{
    const double now = Clock().Now();
    const bool room = !joining && LeftOnLane() > 35 && progress > 15 && Lane().width > 6.5f && clearance > 18;
    if (Nature().takesShoulder && room && now >= nextShoulder) {
        nextShoulder = now + 18 + 20 * chance.Share();
        if (ShoulderClear()) shoulderUntil = now + 2.5;
    }
    const float wanted = now < shoulderUntil && !joining ? 0.45f : 0;
    return shoulderOffset = Towards(shoulderOffset, wanted, 0.45f * dt);
}

/// The rear axle is to run through the point. Returns the share of the steering wheel's way.
float TrafficAgent::SteerTo(const Way& way, float speed, float dt)
{
    Vec3 aim = object.PointToLocal(way.point + Cross(way.forward, Up) * (passed ? -passed->right : TakeShoulder(dt)));
    aim.z += wheelbase / 2;
    steerAngle = DegreesPerRadian * std::atan2(2 * wheelbase * aim.x, std::max(aim.x * aim.x + aim.z * aim.z, 2.f));
    const Vehicles::VehicleProfile& profile = *vehicle->profile;
    return Hold(steerAngle / Engine::Lerp(profile.parkingSteer, profile.fastSteer, speed * 3.6f / 100), -1, 1);
}

void TrafficAgent::Pedal(float steer, float speed)
{
    const bool tooFast = targetSpeed < 0.25f || speed > targetSpeed + 1.1f;
    const bool tooClose = clearance < std::max(1.1f, 0.36f * speed);
    Brake(tooFast || tooClose);
    vehicle->SetTrafficInput({steer, brake ? 0 : Hold01(0.35f * (targetSpeed - speed) + 0.08f)});
}

/// On two axles, as its tyres would roll.
void TrafficAgent::Roll(float dt)
{
    rolls = Towards(rolls, targetSpeed, (targetSpeed > rolls ? SpeedsUp : Brakes) * dt);
    const Vehicles::VehicleProfile& profile = *vehicle->profile;
    const float lock = Engine::Lerp(profile.parkingSteer, profile.fastSteer, rolls * 3.6f / 100);
    const float way = rolls * dt, angle = Hold(steerAngle, -lock, lock) / DegreesPerRadian;
    const Vec3 rear = object.Position() - Ahead() * (wheelbase / 2);
    const Quat turned = Turn(way * std::tan(angle) / wheelbase * DegreesPerRadian, Up) * object.Rotation();
    Vec3 to = rear + turned * Forward * (way + wheelbase / 2);
    to.y = Lane().Sample(progress).point.y;    // its wheels may have been in the air
    object.SetPlace({to, turned});
}

void TrafficAgent::Lean(float speed, float dt)
{
    if (!visual || !vehicle->TwoWheeled()) return;
    const float lean = Hold(steerAngle * speed * 0.05f, -16, 16);
    visual->SetLocalRotation(Slerp(visual->LocalRotation(), Turn(-lean, Forward), std::min(4 * dt, 1.f)));
}

}
