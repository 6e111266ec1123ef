#include "game/vehicles/services/fuel_station.h"

#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "game/character/third_person_motor.h"
#include "game/vehicles/bodywork/vehicle_fuel_port.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/services/vehicle_recovery_planner.h"

namespace KelboGame::Vehicles {

using namespace Engine;
using Physics::Collider;
using Physics::Space;

COMPONENT(FuelStation)

namespace {

constexpr float Margin = 0.25f, Below = 0.6f, Above = 3;           // metres, of the forecourt that counts
constexpr float Upright = 0.75f;                                   // of a car's up in the world's
constexpr float Angles[] = {0, 25, -25, 45, -45};                  // degrees from straight before the filler
constexpr float Slanted = 0.5f, Beside = 0.3f;                     // of a filler's way to the side; metres off a flank
constexpr float ArmsLength = 0.72f, Kerb = 0.65f, Step = 0.3f;     // metres
constexpr float Knees = 0.3f, Shoulders = 1.45f, Girth = 0.23f;    // of somebody who walks there
constexpr float RoundCar = 0.65f, RoundPump = 1.25f, AtPump = 2.5f, InReach = 0.72f;

Physics::Volume Person(Vec3 feet) { return Physics::Volume::Capsule(feet + Up * Knees, feet + Up * Shoulders, Girth); }

constexpr auto InTheWay = [](const Collider& other) { return !other.object.Above<Character::ThirdPersonMotor>(); };

}

struct FuelStation::Survey {
    const VehicleRecoveryPlanner& planner;
    const CityVehicle& car;
    const Space& space = Space::Of(car.world);

    std::optional<Vec3> Ground(Vec3 at) const { return planner.Ground(at, car); }
    bool Room(Vec3 feet) const { return space.Free(Person(feet), {Physics::AllLayers, false, InTheWay}); }

    bool Walkable(Vec3 from, Vec3 to) const
    {
        const float way = Distance(from, to);
        if (!Room(to)) return false;
        if (way < 0.02f) return true;
        std::array<Physics::Hit, 1> hit;
        if (space.Sweeps(Person(from), Normal(to - from), way, {Physics::AllLayers, false, InTheWay}, hit) > 0)
            return false;
        for (float metre = 1; metre <= std::ceil(way); metre++) {
            const Vec3 at = Lerp(from, to, std::min(metre / way, 1.f));
            const std::optional<Vec3> ground = Ground(at);
            if (!ground || std::fabs(ground->y - at.y) > Step) return false;
        }
        return true;
    }
};

bool FuelStation::Contains(Vec3 position) const
{
    if (!forecourt || forecourt->Form() != Physics::Shape::Box) return Distance(object.Position(), position) < radius;
    const Vec3 from = forecourt->object.PointToLocal(position) - forecourt->Centre(), half = forecourt->Size() * 0.5f;
    return std::fabs(from.x) <= half.x - Margin && std::fabs(from.z) <= half.z - Margin && from.y >= half.y - Below &&
           from.y < half.y + Above;
}

std::optional<FuelStation::Service> FuelStation::CanServe(const CityVehicle& car, const Place& place) const
{
    const auto* planner = world.First<VehicleRecoveryPlanner>();
    if (!planner || !car.Hull() || !Contains(place.position) || (place.rotation * Up).y < Upright) return {};
    Vec3 port, outward;    // in the car
    if (const auto* filler = car.object.Get<VehicleFuelPort>()) {
        port = car.object.DirectionToLocal(filler->Port() - car.object.Position());
        outward = car.object.DirectionToLocal(filler->Outward());
    } else {
        const VehicleFuelPort::Filler usual = VehicleFuelPort::Defaults(car);
        port = usual.position * car.object.Scale() + usual.outward * 0.027f;
        outward = usual.outward;
    }
    // a tank in the middle is filled by somebody beside the car
    const float middle = port.x * std::copysign(1.f, outward.x), edge = car.HullBox().half.x;
    const float away = std::max(ArmsLength, (edge + Beside - middle) / std::max(std::fabs(outward.x), Slanted));
    port = place.position + place.rotation * port;
    outward = place.rotation * outward;

    const Survey survey{*planner, car};
    for (const float angle : Angles) {
        Vec3 beside = port + Turn(angle, Up) * outward * away;
        beside.y = place.position.y;
        const std::optional<Vec3> ground = survey.Ground(beside);
        if (ground && std::fabs(ground->y - place.position.y) <= Kerb && survey.Room(*ground))
            return Service{port, *ground};
    }
    return {};
}

std::vector<Vec3> FuelStation::Approach(const CityVehicle& car, Vec3 standing) const
{
    const auto* planner = world.First<VehicleRecoveryPlanner>();
    if (!planner || !car.Hull()) return {};
    const Survey survey{*planner, car};
    std::vector<Vec3> places{standing};
    const auto consider = [&](Vec3 at) {
        at.y = standing.y;
        if (const auto ground = survey.Ground(at); ground && survey.Room(*ground)) places.push_back(*ground);
    };
    const Vec3 middle = car.HullBox().centre, half = car.HullBox().half + One * RoundCar;
    for (const float x : {-1.f, 0.f, 1.f})
        for (const float z : {-1.f, 0.f, 1.f})
            if (x != 0 || z != 0) consider(car.object.ToWorld().Point(middle + Vec3{x * half.x, 0, z * half.z}));
    for (const FuelStation* pump : world.All<FuelStation>())
        if (pump->forecourt == forecourt)
            for (const float yaw : {0.f, 90.f, 180.f, 270.f})
                consider(pump->nozzleHome + Turn(yaw, Up) * Forward * RoundPump);

    struct Way {
        float length = INFINITY;
        std::size_t next = 0;    // towards the car
        bool settled = false;
    };
    std::vector<Way> ways(places.size());
    ways[0].length = 0;
    for (;;) {
        std::size_t nearest = places.size();
        for (std::size_t i = 0; i < places.size(); i++)
            if (!ways[i].settled && ways[i].length < (nearest < places.size() ? ways[nearest].length : INFINITY))
                nearest = i;
        if (nearest == places.size()) return {};
        if (nearest > 0 && GroundDistance(places[nearest], nozzleHome) < AtPump) {
            std::vector<Vec3> route;
            for (std::size_t i = nearest; i > 0; i = ways[i].next) route.push_back(places[i]);
            route.push_back(standing);
            return route;
        }
        ways[nearest].settled = true;
        for (std::size_t i = 0; i < places.size(); i++) {
            const float length = ways[nearest].length + Distance(places[nearest], places[i]);
            if (!ways[i].settled && length < ways[i].length && survey.Walkable(places[nearest], places[i]))
                ways[i] = {length, nearest};
        }
    }
}

std::optional<Vec3> FuelStation::AtNozzle(const CityVehicle& car, Vec3 from) const
{
    const auto* planner = world.First<VehicleRecoveryPlanner>();
    if (!planner) return {};
    const Survey survey{*planner, car};
    for (const float angle : {0.f, 45.f, -45.f, 90.f, -90.f}) {    // the pump itself may be in the way
        Vec3 at = nozzleHome + Turn(angle, Up) * Normal(Flat(from - nozzleHome)) * InReach;
        at.y = from.y;
        const std::optional<Vec3> ground = survey.Ground(at);
        if (ground && survey.Walkable(from, *ground)) return ground;
    }
    return {};
}

}
