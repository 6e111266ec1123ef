#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/lights/vehicle_lights.h"

namespace KelboGame::Vehicles {

using namespace Engine;

namespace {

constexpr double BetweenUpdates = 0.12;                          // seconds
constexpr float Dusk = 0.02f;                                    // night from which headlamps show on the road
constexpr float InDaylight = 0.4f;                               // of its strength at night
constexpr float PoolTo = 48, TrafficPoolTo = 25, HaloTo = 36;    // metres from the viewer

// A tall roof hides the road ahead from whoever follows it, so its light spreads at once and shows on both sides. Metres.
constexpr float Tall = 1.75f, AtOnce = -7;

}

void VehicleLights::LightRoad(float night)
{
    if (!Headlights || night <= Dusk) return LeaveRoad();
    if (Clock().Now() >= nextPoolUpdate) {
        nextPoolUpdate = Clock().Now() + BetweenUpdates;
        if (!viewer) viewer = Render::Camera::Main(world);
        const float distance = viewer ? Distance(viewer->object.Position(), object.Position()) : INFINITY;
        ShowHalos(distance < HaloTo);
        headlamps.strength = Burning() * Lerp(InDaylight, 1, night);
        const HeadlightPool::Lamps usual;
        headlamps.reach = trafficSurfaceOnly ? usual.reach : HeadlightPool::OwnReach;
        headlamps.spreadsFrom = !trafficSurfaceOnly && RoofHeight() > Tall ? AtOnce : usual.spreadsFrom;
        const bool near = distance < (trafficSurfaceOnly ? TrafficPoolTo : PoolTo) && headlamps.strength > 0;
        if (!near || !pool.Feel(object, headlamps, vehicle->SpeedKph() / 3.6f, trafficSurfaceOnly)) pool.Hide(world);
    }
    if (pool.Shows()) pool.Lay(object, headlamps);
}

float VehicleLights::RoofHeight() const
{
    const Box hull = vehicle->HullBox();
    return hull.centre.y + hull.half.y;
}

void VehicleLights::ShowHalos(bool on)
{
    if (on == glow->halos) return;
    if (trafficSurfaceOnly) {
        RoadLight& street = RoadLight::Of(world);
        if (!on) street.GiveHalo();
        else if (!street.TakeHalo()) return;
    }
    glow->halos = on;
}

float VehicleLights::Burning() const
{
    float all = 0, lit = 0;
    for (const VehicleLamp& lamp : lamps)
        if (lamp.front && !lamp.indicator && !lamp.daytimeRunning) all++, lit += lamp.Lit;
    return all > 0 ? lit / all : 1;
}

void VehicleLights::LeaveRoad()
{
    pool.Hide(world);
    ShowHalos(false);
    nextPoolUpdate = 0;
}

}
