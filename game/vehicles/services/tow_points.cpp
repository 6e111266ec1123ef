#include "game/vehicles/services/tow_points.h"

#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/riding/bike_ride.h"

namespace KelboGame::Vehicles::TowPoints {

using namespace Engine;

namespace {

constexpr float HookHeight = 0.35f, Inset = 0.94f;    // metres; of the hull

}

Vec3 Front(const CityVehicle& vehicle)
{
    const Box hull = vehicle.HullBox();
    if (const BikeRide* ride = vehicle.Ride()) return ride->FrontAxleLocal() + Vec3{0, 0.22f, -0.05f};    // its fork
    if (vehicle.bike) return {0, 0.52f, hull.centre.z + 0.7f * hull.half.z - 0.05f};
    return {hull.centre.x, HookHeight, hull.centre.z + Inset * hull.half.z};
}

Vec3 Towards(const CityVehicle& vehicle, Vec3 truck)
{
    if (vehicle.bike) return Front(vehicle);
    const Box hull = vehicle.HullBox();
    const Vec3 way = vehicle.object.PointToLocal(truck) - hull.centre;
    const float beyond = std::max(std::fabs(way.x) / std::max(hull.half.x * Inset, 0.01f),
                                  std::fabs(way.z) / std::max(hull.half.z * Inset, 0.01f));
    if (beyond <= 0.001f) return Front(vehicle);
    return {hull.centre.x + way.x / beyond, HookHeight, hull.centre.z + way.z / beyond};
}

Frame Lift(const CityVehicle& motorcycle)
{
    if (const BikeRide* ride = motorcycle.Ride())
        return {ride->FrontAxleLocal() + Vec3{0.09f, 0.55f, -0.17f}, ride->RearAxleLocal() + Vec3{0.12f, 0.42f, 0.24f}};
    const Box hull = motorcycle.HullBox();
    return {{0.09f, 0.85f, hull.centre.z + 0.7f * hull.half.z - 0.17f},
            {0.12f, 0.72f, hull.centre.z - 0.7f * hull.half.z + 0.24f}};
}

Vec3 Above(const CityVehicle& vehicle, const Place& place)
{
    constexpr float Room = 1.05f;    // metres for spreader and straps
    const Box turned = Moved(vehicle.HullBox(), Axes(place));
    return turned.centre + Up * (turned.half.y + Room);
}

}
