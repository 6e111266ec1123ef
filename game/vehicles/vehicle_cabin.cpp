#include "game/vehicles/vehicle_cabin.h"

#include "engine/data/scene_file.h"
#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Vehicles {

using Engine::Quat;
using Engine::Up;
using Engine::Vec3;

COMPONENT(VehicleCabin)

namespace {

constexpr float Follows = 0.075f, Fastest = 360;    // seconds; degrees a second
constexpr float HandThickness = 0.022f;             // metres from the middle of the hand to that of the rim
constexpr float Aside = 0.94f, Above = 0.34f;       // of the radius: ten to two
constexpr float Wraps = 0.85f;                      // how far fingers go round the rim instead of ahead
constexpr float Sweep = 240, Notable = 0.5f;        // degrees: of a needle; less than that isn't worth a move

}

void VehicleCabin::Created()
{
    vehicle = object.Above<CityVehicle>();
    if (steeringWheel)
        wheelRest = {object.PointToLocal(steeringWheel->Position()),
                     Inverse(object.Rotation()) * steeringWheel->Rotation()};
}

void VehicleCabin::Frame()
{
    if (!vehicle) return;
    TurnNeedles();
    const float wanted = Engine::Hold(vehicle->SteeringAngle() * steeringRatio, -steeringLock, steeringLock);
    const float goal = wheelAngle + Engine::Wrap(-wanted - wheelAngle);
    if (goal == wheelAngle && turnVelocity == 0) return;
    wheelAngle = Engine::Follow(wheelAngle, goal, turnVelocity, Follows, Clock().Delta(), Fastest);
    if (std::fabs(goal - wheelAngle) < 0.01f && std::fabs(turnVelocity) < 0.1f) wheelAngle = goal, turnVelocity = 0;
    gripTurn = Engine::Turn(wheelAngle, steeringAxis);
    if (!steeringWheel) return;
    const Vec3 at = steeringCenter + gripTurn * (wheelRest.position - steeringCenter);
    steeringWheel->SetPlace({object.ToWorld().Point(at), object.Rotation() * gripTurn * wheelRest.rotation});
}

void VehicleCabin::TurnNeedles()
{
    const VehicleProfile* profile = vehicle->profile.Get();
    if (needles.empty() || !profile) return;
    const float revolutions = vehicle->HasDriver() ? vehicle->EngineRpm() / profile->redlineRpm : 0;
    const float shares[] = {vehicle->SpeedKph() / profile->topSpeedKph, revolutions};
    for (std::size_t i = 0; i < std::min(needles.size(), std::size(shown)); i++) {
        const float angle = Engine::Hold(shares[i], 0, 1) * Sweep;
        if (!needles[i] || std::fabs(angle - shown[i]) < Notable) continue;
        shown[i] = angle;
        needles[i]->SetLocalRotation(Engine::Turn(-angle, needleAxis));
    }
}

Vec3 VehicleCabin::GripOffset(bool left) const
{
    if (calibratedGrips) return (left ? leftGrip : rightGrip) - steeringCenter;
    const Vec3 up = Normal(Engine::OnPlane(Up, steeringAxis));
    return Vec3{left ? -Aside : Aside, 0, 0} * steeringRadius + up * (Above * steeringRadius);
}

Vec3 VehicleCabin::WheelGrip(bool left) const
{
    return object.ToWorld().Point(steeringCenter + gripTurn * GripOffset(left));
}

std::optional<Vec3> VehicleCabin::MiddleOfBars() const
{
    return handlebar ? std::optional((WheelGrip(true) + WheelGrip(false)) * 0.5f) : std::nullopt;
}

Quat VehicleCabin::GripFrame(bool left) const
{
    if (handlebar) return object.Rotation() * gripTurn * Engine::Look(Engine::Forward, -Up);
    const Vec3 axis = Normal(steeringAxis), side{left ? -1.f : 1.f, 0, 0};
    const Vec3 out = calibratedGrips ? Normal(Engine::OnPlane(GripOffset(left), axis)) : side;
    const Vec3 fingers = axis + Cross(axis, out) * (left ? -Wraps : Wraps);
    return object.Rotation() * gripTurn * Engine::Look(fingers, -out);
}

Vec3 VehicleCabin::PalmGrip(bool left) const { return WheelGrip(left) - GripFrame(left) * Up * HandThickness; }

}
