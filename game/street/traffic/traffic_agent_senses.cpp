#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "game/character/pavement_walker.h"
#include "game/street/traffic/traffic_agent.h"
#include "game/vehicles/city_vehicle.h"

/// What it sees ahead, beside and behind, and how it backs out of where it can't go on.
namespace KelboGame::Street {

using namespace Engine;
using Physics::Collider;
using Physics::Volume;

namespace {

constexpr float Nothing = 1000;     // metres ahead
constexpr float Slope = 0.72f;      // upward part of a surface that one drives over
constexpr float Kerb = 0.25f;       // metres that stop nobody
constexpr float BacksOut = 1.7f;    // metres
constexpr std::size_t Most = 48;

}

void TrafficAgent::Sense(float range)
{
    obstacleSpeed = 0, clearance = Nothing;
    obstacleVehicle = obstaclePlayer = false, blocker = {}, parked = {};

    const Vec3 ahead = Ahead(), bumper = object.Position() + Up * 0.7f + ahead * (length * 0.5f - 0.15f);
    const auto minds = [&](const Collider& c) {
        return !c.object.IsUnder(object) && !(passed && passed->what && c.object.IsUnder(*passed->what)) &&
               (!c.Trigger() || c.object.Above<KelboGame::Character::PavementWalker>());
    };
    std::array<Physics::Hit, Most> hits;
    const std::size_t count =
        Physics::Space::Of(world).Sweeps(Volume::Box({bumper, object.Rotation()}, {width * 0.43f, 0.25f, 0.12f}), ahead,
                                         range, {Physics::AllLayers, true, minds}, hits);
    for (const Physics::Hit& hit : std::span(hits).first(count)) {
        if (hit.normal.y > Slope || hit.distance >= clearance) continue;
        const Object& what = hit.collider->object;
        const auto* other = what.Above<Vehicles::CityVehicle>();
        clearance = hit.distance;
        obstacleVehicle = other;
        obstaclePlayer = other ? bool(other->driver) : what.IsUnder(*traffic->player);
        blocker = what.Above<TrafficAgent>();
        parked = {};
        if (LeftThere(what)) parked = other->object;
        const Vec3 moves = blocker && blocker->coasts ? blocker->Ahead() * blocker->Speed()
                           : hit.body                 ? hit.body->Velocity()
                                                      : Vec3{};
        obstacleSpeed = std::max(Dot(moves, ahead), 0.f);
    }
    if (count == Most) clearance = obstacleSpeed = 0;    // a crowd that can't be counted
    if (joining) WatchCurve();
    else WatchRoadside(range);
    WatchPet(range);
}

bool TrafficAgent::ShoulderClear() const
{
    const Quat turn = object.Rotation();
    const Vec3 at = object.ToWorld().Point({-(width * 0.5f + 0.55f), 0.8f, 5});
    const auto others = [&](const Collider& c) { return !c.object.IsUnder(object); };
    return Physics::Space::Of(world).Free(Volume::Box({at, turn}, {0.35f, 0.35f, 6}),
                                          {Physics::AllLayers, false, others});
}

bool TrafficAgent::RearClear() const
{
    const Vec3 at = object.ToWorld().Point({0, 0.8f, -(length * 0.5f + 1.1f)});
    return Fits(Volume::Box({at, object.Rotation()}, {width * 0.55f, 0.4f, 1.1f}));
}

bool TrafficAgent::LeftThere(const Object& what) const
{
    const auto* other = what.Above<Vehicles::CityVehicle>();
    const auto* agent = what.Above<TrafficAgent>();
    return other && !other->driver && (!agent || agent->Wrecked());
}

bool TrafficAgent::OnFoot(const Collider& what) const
{
    return what.object.Above<KelboGame::Character::PavementWalker>() || what.object.IsUnder(*traffic->player);
}

bool TrafficAgent::Rises(const Collider& what) const
{
    const Box bounds = what.Bounds();
    return bounds.centre.y + bounds.half.y > object.Position().y + Kerb;
}

/// Whether nothing but kerbs is there, itself and what it drives round.
bool TrafficAgent::Fits(const Volume& volume) const
{
    const Ref<Object> round = passed ? passed->what : parked;
    const auto stands = [&](const Collider& c) {
        return !c.object.IsUnder(object) && !(round && c.object.IsUnder(*round)) && Rises(c);
    };
    return Physics::Space::Of(world).Free(volume, {Physics::AllLayers, false, stands});
}

/// Of two who face each other exactly one does.
bool TrafficAgent::GivesWayHeadOn() const
{
    return blocker && Dot(blocker->Ahead(), Ahead()) < -0.35f && object.Id() > blocker->object.Id();
}

void TrafficAgent::BackOut(float steer, const Way& way, float speed)
{
    const double now = Clock().Now();
    const float zone = traffic->WorkZoneClearance(object.Position() + Ahead() * (wheelbase / 2), Ahead());
    const bool wall = joining && !obstacleVehicle && blockedSeconds > 8;
    const bool faces = clearance < 4 && (GivesWayHeadOn() || way.off > 35 || (parked && clearance < TurnsOut) || wall);
    if (blockedSeconds > 4 && now > nextReposition && now > collisionUntil && (faces || pushes > 2) && zone > 8 &&
        RearClear()) {
        reverseStart = object.Position();
        if (joining) FindCurve(object.Position() - Ahead() * (wheelbase / 2 + BacksOut), Ahead());
        reverseUntil = now + 2.2, nextReposition = now + 10;
        repositions++;
    }
    if (now >= reverseUntil) return;
    if (Distance(object.Position(), reverseStart) > BacksOut || !RearClear()) {
        reverseUntil = nextSense = 0;
        return;
    }
    state = TrafficState::Repositioning;
    Brake(speed > 2);
    vehicle->SetTrafficInput({-steer, speed > 2 ? 0 : -0.35f});
}

}
