#include "game/street/people/passing_vehicles.h"

#include "engine/maths/ground.h"
#include "engine/navigation/navigation.h"
#include "game/street/people/pedestrian_rules.h"
#include "game/street/traffic/traffic_agent.h"
#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Street {

using namespace Engine;

namespace {

constexpr double BetweenSearches = 0.5, StandsFor = 1;    // seconds
constexpr float Stands = 0.1f;                            // m/s
constexpr float Passed = 0.3f, Beside = 0.6f;             // metres behind it; beside it that it may need
constexpr float Storey = 2.5f;                            // metres
constexpr Vec3 Bike{0.45f, 0.8f, 1.1f}, Car{1, 0.8f, 2.5f};

}

float PassingVehicle::Approaches(Vec3 whom) const
{
    const Vec3 way = Normal(velocity), side = Cross(Up, way), off = Flat(whom - centre);
    const auto reach = [&](Vec3 along) {
        return half.z * std::fabs(Dot(along, forward)) + half.x * std::fabs(Dot(along, right));
    };
    const float along = Dot(off, way), length = reach(way);
    if (along < -Passed - length || std::fabs(Dot(off, side)) > reach(side) + Beside) return INFINITY;
    return along - length;
}

Vec3 PassingVehicle::WayOut(Vec3 place, float room) const
{
    if (!counts || HeightBetween(centre, place) > Storey) return {};
    const Vec3 off = Flat(place - centre);
    const float along = Dot(off, forward), across = Dot(off, right);
    const float deep = half.z + room - std::fabs(along), wide = half.x + room - std::fabs(across);
    if (deep <= 0 || wide <= 0) return {};
    return wide < deep ? right * std::copysign(wide, across) : forward * std::copysign(deep, along);
}

bool PassingVehicle::Threatens(Vec3 place) const
{
    if (!counts || HeightBetween(centre, place) > Storey) return false;
    const Vec3 off = Flat(place - centre);
    const bool inside = std::fabs(Dot(off, forward)) < half.z + Beside && std::fabs(Dot(off, right)) < half.x + Beside;
    return inside || PedestrianRules::ReactionDue(speed, Approaches(place));
}

PassingVehicles::~PassingVehicles()
{
    for (PassingVehicle& one : all) NameObstacle(one, false);
}

std::span<const PassingVehicle> PassingVehicles::Now()
{
    if (std::exchange(measured, world.clock.Frame()) == world.clock.Frame()) return all;
    if (world.clock.Now() >= nextSearch) Find();
    for (PassingVehicle& one : all) Measure(one);
    return all;
}

void PassingVehicles::Find()
{
    nextSearch = world.clock.Now() + BetweenSearches;
    const std::vector<Vehicles::CityVehicle*> found = world.All<Vehicles::CityVehicle>();
    std::erase_if(all, [&](PassingVehicle& one) {
        if (one.vehicle && std::ranges::count(found, one.vehicle.Get())) return false;
        NameObstacle(one, false);
        return true;
    });
    for (Vehicles::CityVehicle* vehicle : found) {
        if (std::ranges::count(all, vehicle, [](const PassingVehicle& one) { return one.vehicle.Get(); })) continue;
        const Object& object = vehicle->object;
        PassingVehicle one{*vehicle, object.Get<Physics::Body>(), object.Id(), vehicle->bike ? Bike : Car};
        if (const auto* agent = object.Get<TrafficAgent>())
            one.half = {agent->width / 2, one.half.y, agent->length / 2};
        one.standsSince = world.clock.Now() - StandsFor;    // who comes with the street was parked there
        all.push_back(one);
    }
}

void PassingVehicles::Measure(PassingVehicle& one)
{
    one.counts = one.vehicle && one.body && one.vehicle->Live() && one.vehicle->Strikes() && !one.body->Kinematic();
    if (one.counts) {
        const Quat turn = one.vehicle->object.Rotation();
        one.centre = one.body->Centre(), one.velocity = Flat(one.body->Velocity()), one.speed = Length(one.velocity);
        one.forward = Normal(Flat(turn * Forward)), one.right = Normal(Flat(turn * Right));
        if (one.speed > Stands) one.standsSince = INFINITY;
        else one.standsSince = std::min(one.standsSince, world.clock.Now());
    }
    NameObstacle(one, one.counts && world.clock.Now() - one.standsSince >= StandsFor);
}

void PassingVehicles::NameObstacle(PassingVehicle& one, bool on)
{
    if (std::exchange(one.roundIt, on) == on) return;
    auto& map = Navigation::Map::Of(world);
    if (!on) return map.SetObstacle(one.name, {});
    const Vec3 end = one.forward * std::max(one.half.z - one.half.x, 0.f);
    const float radius = one.half.x;
    const Navigation::Map::Circle circles[] = {
        {one.centre - end, radius}, {one.centre, radius}, {one.centre + end, radius}};
    map.SetObstacle(one.name, circles);
}

}
