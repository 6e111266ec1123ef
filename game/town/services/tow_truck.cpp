#include "game/town/services/tow_truck.h"

#include "engine/data/scene_file.h"
#include "engine/maths/bounds.h"
#include "game/vehicles/services/vehicle_recovery_planner.h"
#include "game/vehicles/vehicle_cabin.h"
#include "game/vehicles/vehicle_occupant_pose.h"

namespace KelboGame::Town {

using namespace Engine;
using Vehicles::CityVehicle;
using Vehicles::VehicleRecoveryPlanner;

COMPONENT(TowTruck)

namespace {

constexpr float Overhang = 4.6f;                                  // metres from its middle, where slopes are felt
constexpr float WheelRadius = 0.49f, Jump = 1, Travel = 0.22f;    // metres
constexpr Vec3 Drum{0, 1.47f, 2.42f}, Edge{0, 1.17f, -5.47f};     // where the cable leaves it, and the deck
constexpr std::size_t Knots = 12;
constexpr float HookReach = 0.17f;          // metres from its eye to what it holds
constexpr Vec3 Hinge{0, 1.085f, -5.42f};    // of a ramp
constexpr float RampLength = 3.65f, RampAside = 0.8f;
constexpr float Period = 0.8f, Lit = 0.36f;    // seconds
constexpr Colour Amber{3.5f, 1.3f, 0.04f, 1}, Dark{0, 0, 0, 1}, White{2, 1.9f, 1.6f, 1}, Red{1.4f, 0.06f, 0.04f, 1};

}

void TowTruck::Created()
{
    for (const Ref<Object>& wheel : wheels) rests.push_back({wheel->LocalPlace()});
    for (const Ref<Render::Model>& lamp : lamps)
        lamp->values.Set("_EmissionColor", lamp->object.LocalPosition().z > 0 ? White : Red);
    Unfold(0, false);
    Unhook();
}

void TowTruck::Frame()
{
    auto* cabin = object.Get<Vehicles::VehicleCabin>();
    if (driver && cabin && !driver->Seated()) driver->Enter(*cabin, true);
}

Place TowTruck::Standing(const VehicleRecoveryPlanner& planner, const CityVehicle& towed, const Place& place)
{
    const Vec3 ahead = place.rotation * Forward * Overhang, road = place.position - Up * VehicleRecoveryPlanner::Lifted;
    const auto front = planner.Ground(place.position + ahead, towed),
               rear = planner.Ground(place.position - ahead, towed);
    if (!front || !rear) return {road, place.rotation};
    const float slope = std::atan2(front->y - rear->y, 2 * Overhang) * DegreesPerRadian;
    return {{road.x, (front->y + rear->y) / 2 - VehicleRecoveryPlanner::Lifted, road.z},
            place.rotation * Turn(-slope, Right)};
}

void TowTruck::DriveTo(const Place& place)
{
    const Vec3 way = place.position - object.Position();
    if (Length(way) < Jump) rolled += Dot(way, place.rotation * Forward);
    object.SetPlace(place);
    const Quat turned = Turn(rolled / WheelRadius * DegreesPerRadian, Right);
    for (std::size_t i = 0; i < wheels.size(); i++)
        wheels[i]->SetLocalPlace({rests[i].place.position + Up * rests[i].lift, turned * rests[i].place.rotation});
}

void TowTruck::FeelGround(const VehicleRecoveryPlanner& planner, const CityVehicle& towed)
{
    for (std::size_t i = 0; i < wheels.size(); i++) {
        const Vec3 hub = object.ToWorld().Point(rests[i].place.position);
        const auto ground = planner.Ground(hub, towed);
        const float wanted = ground ? ground->y - VehicleRecoveryPlanner::Lifted + WheelRadius : hub.y;
        rests[i].lift = Hold(wanted - hub.y, -Travel, Travel);
    }
}

/// They slide out of the deck, then come down.
void TowTruck::Unfold(float share, bool one)
{
    const float out = Smooth(share * 2), tilt = Smooth(share * 2 - 1);
    const Quat turned = Turn(-tilt * std::asin(Hinge.y / RampLength) * DegreesPerRadian, Right);
    const Vec3 hinge = Hinge + Forward * (RampLength * 0.98f * (1 - out));
    for (std::size_t i = 0; i < ramps.size(); i++) {
        ramps[i]->SetActive(share > 0 && (i == 0 || !one));
        const float aside = one ? 0 : i ? RampAside : -RampAside;
        ramps[i]->SetLocalPlace({hinge + Right * aside - turned * Forward * (RampLength / 2), turned});
    }
}

void TowTruck::Flash(float seconds)
{
    const bool on = std::fmod(seconds, Period) < Lit;
    for (const Ref<Render::Model>& beacon : beacons) {
        beacon->hidden = !on;
        beacon->values.Set("_EmissionColor", on ? Amber : Dark);
    }
    if (flash) flash->SetEnabled(on);
}

/// Behind the deck it runs over a roller at its edge.
Vec3 TowTruck::WayOfCable(float share, Vec3 towPoint, bool overEdge) const
{
    const Vec3 drum = object.ToWorld().Point(Drum), edge = object.ToWorld().Point(Edge);
    if (!overEdge) return Lerp(drum, towPoint, share);
    const float first = Distance(drum, edge), whole = first + Distance(edge, towPoint), at = share * whole;
    return at < first ? Lerp(drum, edge, at / first) : Lerp(edge, towPoint, (at - first) / (whole - first));
}

void TowTruck::Haul(float share, Vec3 towPoint, float sag)
{
    const Vec3 there = object.PointToLocal(towPoint);
    const float atEdge = (Edge.z - Drum.z) / std::min(there.z - Drum.z, -0.01f);    // of a straight line
    const bool overEdge = there.z < Edge.z && Drum.y + (there.y - Drum.y) * atEdge < Edge.y;
    const Vec3 end = WayOfCable(share, towPoint, overEdge), before = WayOfCable(share * 0.97f, towPoint, overEdge);
    const Vec3 pull = Normal(before - end), eye = end + pull * HookReach;
    cable->hidden = false;
    cable->points.resize(Knots + 1);
    for (std::size_t k = 0; k <= Knots; k++) {
        const float at = float(k) / Knots;
        const Vec3 point = k == Knots ? eye : WayOfCable(share * at, towPoint, overEdge);
        cable->points[k] = point - Up * (sag * std::sin(at * 180 / DegreesPerRadian));
    }
    hook->SetActive(true);
    hook->SetPlace({eye, FromTo(Up, pull)});
}

void TowTruck::Unhook()
{
    cable->hidden = true;
    hook->SetActive(false);
}

}
