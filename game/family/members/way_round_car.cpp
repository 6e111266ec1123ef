#include "game/family/members/way_round_car.h"

#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "game/vehicles/city_vehicle.h"

#include <array>

namespace KelboGame::Family {

using namespace Engine;
using Vehicles::CityVehicle;

namespace {

constexpr float Parked = 7;                        // km/h
constexpr float Looks = 12, Elbows = 0.04f;        // metres
constexpr float Off = 0.55f;                       // metres that he keeps from its body, besides his own
constexpr float AtCorner = 0.35f, SameGoal = 3;    // metres

}

WayRoundCar::WayRoundCar() = default;
WayRoundCar::~WayRoundCar() = default;

void WayRoundCar::Forget() { car = nullptr; }

bool WayRoundCar::Leads() const { return bool(car); }

Vec3 WayRoundCar::Next(const Object& walker, Vec3 goal, float radius, float eyes)
{
    const Vec3 here = walker.Position();
    if (car && (!car->Live() || car->SpeedKph() > Parked || Distance(goal, planned) > SameGoal)) Forget();
    if (!car) {
        CityVehicle* parked = Before(walker, goal, radius, eyes);
        if (!parked) return goal;
        Plan(*parked, here, goal, radius);
    }
    if (!passing && GroundDistance(here, near) < AtCorner) {
        passing = true;
        if (!Before(walker, goal, radius, eyes)) Forget();    // the goal was beside it
    } else if (passing && GroundDistance(here, far) < AtCorner) Forget();
    if (!car) return goal;
    const Vec3 corner = passing ? far : near;
    return {corner.x, here.y, corner.z};
}

bool WayRoundCar::Covers(const Object& walker, Vec3 place, float radius, float eyes)
{
    const auto parked = [](const Physics::Collider& c) {
        const auto* car = c.object.Above<CityVehicle>();
        return car && car->SpeedKph() <= Parked;
    };
    return !Physics::Space::Of(walker.world)
                .Free(Physics::Volume::Ball(place + Up * eyes, radius), {Physics::WorldLayers, false, parked});
}

CityVehicle* WayRoundCar::Before(const Object& walker, Vec3 goal, float radius, float eyes) const
{
    const Vec3 way = Flat(goal - walker.Position());
    const auto other = [&](const Physics::Collider& c) { return !c.object.IsUnder(walker); };
    const auto ball = Physics::Volume::Ball(walker.Position() + Up * eyes, radius + Elbows);
    const Physics::Hit hit =
        Physics::Space::Of(walker.world)
            .Sweep(ball, Normal(way), std::min(Length(way), Looks), {Physics::WorldLayers, false, other});
    auto* before = hit ? hit.collider->object.Above<CityVehicle>() : nullptr;
    return before && before->Hull() && before->SpeedKph() <= Parked ? before : nullptr;
}

/// In the car's own space, where x is across and z along it.
void WayRoundCar::Plan(CityVehicle& parked, Vec3 here, Vec3 goal, float radius)
{
    const Object& body = parked.object;
    const Vec3 middle = parked.HullBox().centre, half = parked.HullBox().half + One * (radius + Off);
    const Vec3 from = body.PointToLocal(here) - middle;
    const bool beside = std::fabs(from.x) / half.x >= std::fabs(from.z) / half.z;
    const float side = (beside ? from.x : from.z) < 0 ? -1.f : 1.f;
    float best = INFINITY;
    for (const float end : {1.f, -1.f}) {
        const auto corner = [&](float face) {
            return body.ToWorld().Point(
                middle + (beside ? Vec3{face * half.x, 0, end * half.z} : Vec3{end * half.x, 0, face * half.z}));
        };
        const Vec3 first = corner(side), second = corner(-side);
        const float length = GroundDistance(here, first) + GroundDistance(first, second) + GroundDistance(second, goal);
        if (length < best) best = length, near = first, far = second;
    }
    car = parked;
    planned = goal;
    passing = false;
}

}
