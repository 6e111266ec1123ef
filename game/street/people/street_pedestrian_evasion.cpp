#include "engine/animation/figure.h"
#include "engine/physics/space.h"
#include "game/street/people/city_pedestrians.h"
#include "game/street/people/passing_vehicles.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/falls/traffic_rider_fall.h"

/// How he gets out of the way of vehicles.
namespace KelboGame::Street {

using namespace Engine;
using Navigation::Map;
using Navigation::Pedestrians;
using Physics::Collider;
using Physics::Hit;
using Physics::Space;
using Physics::Volume;

namespace {

constexpr float Girth = 0.28f;                                         // metres
constexpr float Shortest = 0.6f, FindsFloor = 0.6f;                    // of a dodge
constexpr float Steep = 0.65f, SteepEscape = 0.7f;                     // up component of what stops him
constexpr float Level = 0.8f, Step = 0.28f;                            // of ground; metres up or down that it may lie
constexpr double Retries = 0.35, Rests = 1.7, RestsAfterEscape = 3;    // seconds
constexpr float Waits = 1.1f, LooksAgain = 0.4f, Out = 0.62f, Back = 1.1f;
constexpr float LyingRoom = 0.55f, FindsPavement = 4;    // metres
constexpr std::size_t Most = 16;

constexpr float HopHeight = 0.13f, Reacts = 0.8f;

}

float StreetPedestrian::ReactionProgress() const { return Hold01(float(Clock().Now() - reactionAt) / Reacts); }

float StreetPedestrian::ReactionWeight() const
{
    if (!Dodging()) return 0;
    return std::sin(180 / DegreesPerRadian * ReactionProgress());
}

bool StreetPedestrian::Hops() const
{
    return evasion == PedestrianEvasion::HopAside && Dodging() && Clock().Now() < reactionAt + double(Reacts);
}

float StreetPedestrian::HopLift() const { return Hops() ? HopHeight * ReactionWeight() : 0; }

/// Aside on the pavement, if it can be; else a few hurried steps to wherever the ground carries him.
bool StreetPedestrian::TryDodge(const PassingVehicle& from)
{
    const Vec3 here = object.Position(), way = Normal(from.velocity);
    Vec3 side = Cross(Up, way);
    if (Dot(side, here - from.centre) < 0) side = -side;
    const Vec3 near = Normal(side + way * 0.45f) * 1.2f, across = Normal(way * 0.45f - side) * 1.2f;
    for (const Vec3 by : {side * 2.3f, side * -2.3f, near, across})
        if (DodgeTo(here + by, from)) return true;
    for (const Vec3 by : {side * 2.5f, side * -2.5f})
        if (EscapeTo(here + by, from)) return true;
    nextDodge = Clock().Now() + Retries;
    return false;
}

bool StreetPedestrian::DodgeTo(Vec3 place, const PassingVehicle& from)
{
    const Map& map = Map::Of(world);
    const Vec3 here = object.Position();
    const auto floor = map.Nearest(place, FindsFloor, Pedestrians);
    if (!floor || Distance(*floor, here) < Shortest || !map.Clear(here, *floor, Pedestrians)) return false;
    if (!map.FindPath(here, *floor, Pedestrians, path) || !path.Complete()) return false;
    if (!FreeAhead(*floor - here, Distance(*floor, here))) return false;
    RememberGoal();
    if (!agent->SetPath(path)) return false;
    const double now = Clock().Now();
    acceptedGoal.reset();
    agent->acceleration = 26;
    dodgeUntil = now + 0.85 + 0.2 * phase, nextDodge = now + Rests;
    BeginReaction(from.speed, *floor - here);
    return true;
}

bool StreetPedestrian::FreeAhead(Vec3 way, float distance) const
{
    const auto others = [this](const Collider& c) {
        return !c.object.IsUnder(object) && (!c.Trigger() || c.object.Above<PavementWalker>());
    };
    std::array<Hit, Most> hits;
    const std::size_t count = Space::Of(world).Sweeps(Volume::Ball(object.Position() + Up * 0.9f, Girth), Normal(way),
                                                      distance, {Physics::AllLayers, true, others}, hits);
    return count < Most && std::all_of(hits.begin(), hits.begin() + std::ptrdiff_t(count),
                                       [](const Hit& hit) { return hit.normal.y >= Steep; });
}

void StreetPedestrian::RememberGoal()
{
    if (agent->HasPath()) resumeGoal = agent->Goal();
}

void StreetPedestrian::WalkOn()
{
    agent->acceleration = 2.8f;
    if (const auto goal = std::exchange(resumeGoal, {})) Go(*goal);
}

bool StreetPedestrian::EscapeTo(Vec3 place, const PassingVehicle& from)
{
    const Vec3 here = object.Position();
    const auto ground = SafeEscape(here, place);
    if (!ground) return false;
    RememberGoal();
    agent->stopped = true, agent->movesObject = false;
    escape = Escape{here, *ground, here, 0, Waits};
    nextDodge = Clock().Now() + RestsAfterEscape;
    BeginReaction(from.speed, *ground - here);
    return true;
}

std::optional<Vec3> StreetPedestrian::SafeEscape(Vec3 from, Vec3 to) const
{
    const Space& space = Space::Of(world);
    const auto others = [this](const Collider& c) { return !c.object.IsUnder(object); };
    const Vec3 way = Flat(to - from);
    std::array<Hit, Most> hits;
    std::size_t count = space.Sweeps(Volume::Capsule(from + Up * 0.35f, from + Up * 1.45f, Girth), Normal(way),
                                     Length(way), {Physics::AllLayers, false, others}, hits);
    const auto met = std::span(hits).first(count);
    if (count == Most || std::ranges::any_of(met, [](const Hit& hit) { return hit.normal.y < SteepEscape; })) return {};

    Vec3 ground = to;
    for (const float share : {1 / 3.f, 2 / 3.f, 1.f}) {
        count = space.Rays(Lerp(from, to, share) + Up * 1.5f, -Up, 2.1f, {Physics::AllLayers, false, others}, hits);
        const auto below = std::span(hits).first(count);
        const auto level = std::ranges::find_if(below, [](const Hit& hit) { return hit.normal.y > Level; });
        if (level == below.end() || HeightBetween(level->point, from) > Step) return {};
        ground = level->point;
    }
    return ground;
}

bool StreetPedestrian::LostPatience() const
{
    return HeldUp() > Lags || (escape && Clock().Now() > reactionAt + double(Lags));
}

bool StreetPedestrian::FindBack()
{
    const Vec3 here = object.Position();
    const auto floor = Map::Of(world).Nearest(here, FindsPavement, Pedestrians);
    if (!floor || !agent || !agent->Live()) return false;
    agent->movesObject = false;
    escape = Escape{here, *floor, *floor, 0, 0, 0, true};
    return true;
}

void StreetPedestrian::StepEscape(float dt)
{
    Escape& e = *escape;
    e.speed = 0;
    if (yielding || dt <= 0) return;
    if (e.progress < 1) {
        const Vec3 before = object.Position(), leg = Flat(e.to - e.from);
        e.progress = std::min(e.progress + dt / (e.returning ? Back : Out), 1.f);
        object.SetPosition(Lerp(e.from, e.to, Smooth(e.progress)));
        if (Length(leg) > 0.03f) Turn(leg, 650 * dt);
        e.speed = Distance(object.Position(), before) / dt;
        return;
    }
    if (e.returning) {
        const Vec3 back = e.back;
        escape.reset();
        agent->movesObject = true;
        agent->Warp(back);
        return WalkOn();
    }
    if ((e.wait -= dt) > 0) return;
    e.wait = LooksAgain;
    if (SafeEscape(object.Position(), e.back)) e = {object.Position(), e.back, e.back, 0, 0, 0, true};
    else if (LostPatience()) FindBack();    // the car there may wait for him
}

void StreetPedestrian::BeginReaction(float speed, Vec3 way)
{
    evasion = PedestrianRules::SelectEvasion(personality, encounters++, speed);
    dodges++;
    reactionAt = Clock().Now();
    reactionSide = Dot(way, object.Rotation() * Right) >= 0 ? 1.f : -1.f;
    if (evasion != PedestrianEvasion::HopAside) return;
    if (animator && animator->Has("Evasion hop")) Show("Evasion hop", 0.08f);
    else evasion = PedestrianEvasion::HurryAway;
}

bool StreetPedestrian::Fallen() const { return fall && fall->Active(); }
Vec3 StreetPedestrian::WorldPosition() const { return Fallen() ? fall->Centre() : object.Position(); }

/// In each step in which a vehicle is where he is. From afar he doesn't mind them, so they do him no harm.
void StreetPedestrian::Inside(Collider& other)
{
    if (!fall || !near || !NavigationAvailable() || Clock().scale <= 0 || InWorkZone(object.Position())) return;
    const Physics::Body* body = other.Body();
    const auto* vehicle = body && !body->Kinematic() ? body->object.Get<Vehicles::CityVehicle>() : nullptr;
    if (!vehicle || !vehicle->Strikes()) return;
    const Vec3 closing = Flat(body->Velocity() - agent->Velocity());
    const bool leaves = Dot(Flat(object.Position() - body->Centre()), closing) < -0.1f;
    if (leaves || Length(closing) < PedestrianRules::KnocksDown) return;
    if (!fall->BeginPedestrian(PedestrianRules::ImpactVelocity(closing))) return;
    lastImpactSpeed = Length(closing);
    LookAt = {}, Activity = PedestrianActivity::None;
    escape.reset();
    agent->SetEnabled(false);
    contact->SetEnabled(false);
}

/// Others walk round him.
void StreetPedestrian::Lie()
{
    const Vec3 at = fall->Centre();
    fall->Hold(InWorkZone(at));
    const Map::Circle body{at, LyingRoom};
    Map::Of(world).SetObstacle(object.Id(), {&body, 1});
}

void StreetPedestrian::GetUp()
{
    if (!Fallen()) return;
    fall->Restore();
    Map::Of(world).SetObstacle(object.Id(), {});
}

}
