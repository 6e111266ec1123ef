#include "game/town/services/towed_vehicle.h"

#include "engine/maths/ground.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/damage/vehicle_damage.h"
#include "game/vehicles/damage/vehicle_loose_panel.h"
#include "game/vehicles/riding/bike_ride.h"
#include "game/vehicles/services/tow_points.h"

namespace KelboGame::Town {

using namespace Engine;
using Vehicles::CityVehicle;

namespace {

constexpr float Hanging = 0.25f, SagSpeed = 0.6f;         // metres over the ground; m/s
constexpr float Jump = 2, Steepest = 35;                  // metres in one step; degrees of the front wheels
constexpr float Wheelbase = 0.6f, LeastRadius = 0.15f;    // of its length; metres
constexpr float ShadeFades = 1.5f;                        // metres over the ground

}

TowedVehicle::TowedVehicle(CityVehicle& vehicle)
    : vehicle(vehicle),
      start(vehicle.object.WorldPlace()),
      still(vehicle.object.Get<Physics::Body>(), true),
      brake(vehicle, "recovery"),
      wasHeld(vehicle.recoveryHeld),
      before(start)
{
    vehicle.recoveryHeld = true;
    if (auto* ride = vehicle.Ride()) ride->HoldUpright();
    for (std::size_t i = 0; i < vehicle.wheelVisuals.size() && i < vehicle.visualWheelIndices.size(); i++) {
        const auto index = std::size_t(vehicle.visualWheelIndices[i]);
        const Ref<Object>& shown = vehicle.wheelVisuals[i];
        if (shown && index < vehicle.wheels.size())
            wheels.push_back({shown, shown->LocalPlace(), vehicle.wheels[index], index < 2});
    }
    for (auto* part : vehicle.object.AllBelow<Render::Model>())
        if (part->shades > 0) shades.push_back({*part, part->shades, part->ground});
    if (const auto* damage = vehicle.object.Get<Vehicles::VehicleDamage>())
        for (const Vehicles::VehicleImpactPart& part : damage->impactParts)
            if (part.loosePanel && !part.detached) panels.emplace_back(*part.loosePanel, vehicle);
}

TowedVehicle::Panel::Panel(Vehicles::VehicleLoosePanel& panel, const CityVehicle& vehicle)
    : panel(panel),
      flapped(panel.IsEnabled()),
      place{vehicle.object.PointToLocal(panel.object.Position()),
            Inverse(vehicle.object.Rotation()) * panel.object.Rotation()},
      still(panel.object.Get<Physics::Body>(), true)
{
    panel.SetEnabled(false);
}

TowedVehicle::Panel::~Panel()
{
    if (panel) panel->SetEnabled(flapped);
}

void TowedVehicle::PutDown(const Engine::Place& at)
{
    vehicle->object.SetPlace(at);
    for (const Panel& panel : panels)
        if (panel.panel)
            panel.panel->object.SetPlace(
                {vehicle->object.ToWorld().Point(panel.place.position), at.rotation * panel.place.rotation});
}

TowedVehicle::~TowedVehicle()
{
    if (!vehicle) return;
    for (const Wheel& wheel : wheels)
        if (wheel.shown) wheel.shown->SetLocalPlace(wheel.rest);
    for (const Shade& shade : shades)
        if (shade.part) shade.part->shades = shade.most, shade.part->ground = shade.ground;
    PutDown(end.value_or(start));
    vehicle->recoveryHeld = wasHeld;
    if (auto* ride = vehicle->Ride()) ride->HoldUpright();
}

void TowedVehicle::MoveTo(const Engine::Place& place, float overGround, float seconds)
{
    PutDown(place);
    const bool hangs = overGround > Hanging;
    if (!hangs) Roll(place);
    Sag(hangs, seconds);
    ShadeGround(place, overGround);
    before = place;
}

void TowedVehicle::Roll(const Engine::Place& to)
{
    const Vec3 way = to.position - before.position;
    const float forward = Length(way) < Jump ? Dot(way, before.rotation * Forward) : 0;
    if (auto* ride = vehicle->Ride()) return ride->RollWheels(forward);
    if (wheels.empty()) return;
    const float turned = Wrap(EulerOf(to.rotation).y - EulerOf(before.rotation).y) / DegreesPerRadian;
    const float between = Wheelbase * 2 * vehicle->HullBox().half.z;
    const float steer = std::fabs(forward) > 0.0001f
                            ? Hold(std::atan(turned * between / forward) * DegreesPerRadian, -Steepest, Steepest)
                            : 0;
    spun += forward / std::max(wheels.front().wheel->radius, LeastRadius) * DegreesPerRadian;
    for (const Wheel& wheel : wheels)
        if (wheel.shown)
            wheel.shown->SetLocalRotation(Turn(wheel.steers ? steer : 0, Up) * Turn(spun, Right) * wheel.rest.rotation);
}

/// Wheels that carry nothing hang down.
void TowedVehicle::Sag(bool hangs, float seconds)
{
    for (const Wheel& wheel : wheels) {
        if (!wheel.shown || !wheel.wheel) continue;
        Vec3 at = wheel.shown->LocalPosition();
        const float low = wheel.wheel->object.LocalPosition().y - wheel.wheel->drop;
        at.y = Towards(at.y, hangs ? low : wheel.wheel->radius, SagSpeed * seconds);
        wheel.shown->SetLocalPosition(at);
    }
}

void TowedVehicle::ShadeGround(const Engine::Place& at, float overGround)
{
    for (const Shade& shade : shades) {
        if (!shade.part) continue;
        shade.part->shades = shade.most * Hold01(1 - overGround / ShadeFades);
        shade.part->ground = Engine::Place{at.position - Up * overGround, Turn(EulerOf(at.rotation).y, Up)};
    }
}

}
