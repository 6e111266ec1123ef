#include "engine/physics/space.h"
#include "game/character/player_controls.h"
#include "game/character/third_person_motor.h"
#include "game/vehicles/city_vehicle.h"

/// One heavy car turns on the spot while a button is held: its sides push in opposite directions.
namespace KelboGame::Vehicles {

using Engine::Up;
using Engine::Vec3;
using Engine::Physics::Collider;

namespace {

constexpr float Fastest = 60, Rise = 90;    // degrees a second, and how much more of that in each
constexpr float Begins = 3, Lasts = 8;      // km/h, up to which it may
constexpr float Feathered = 0.08f;          // square of what the pedals may say
constexpr double Looks = 0.18;              // seconds between two looks around
constexpr float Margin = 0.06f;             // metres around it

}

bool CityVehicle::StepSpotTurn(float dt)
{
    if (!SupportsSpotTurn()) return false;
    const bool held = driver && driver->VehicleSpotTurn();
    if (held) LeaveMud();
    const bool may = held && !ServiceBrake() && !FuelEmpty() && Dot(DriveInput(), DriveInput()) <= Feathered &&
                     SpeedKph() <= (spot.turning ? Lasts : Begins);
    if (!may) {
        if (held)
            spot.hint = FuelEmpty() ? "Recharge before using Spot Turn" : "Stop and release the pedals to Spot Turn";
        return StopSpotTurn();
    }
    tyreSlip = 0, groundedWheels = 0;
    int level = 0;
    for (std::size_t i = 0; i < wheels.size(); i++) level += FeelGround(i).normal.y > 0.9f;
    groundedWheels = level;
    if (level < 3) {
        spot.hint = "Use Spot Turn on level ground";
        return StopSpotTurn();
    }
    if (Clock().Now() >= spot.looksAt || !spot.turning) {
        spot.looksAt = Clock().Now() + Looks;
        if (!SpotTurnSpaceClear()) {
            spot.hint = "Move into an open space to Spot Turn";
            return StopSpotTurn();
        }
    }
    if (!spot.turning) spot.anchor = object.Position(), spot.rate = 0, body->Wake();
    spot.turning = true;
    spot.hint = "Release Spot Turn to stop";
    TurnOnSpot(dt);
    return true;
}

void CityVehicle::TurnOnSpot(float dt)
{
    burningOut = braking = handbraking = false;
    steering = 0, tyreSlip = 0.85f;
    spot.rate = Engine::Towards(spot.rate, Fastest, Rise * dt);
    for (std::size_t i = 0; i < wheels.size(); i++) {
        wheels[i]->forward.stiffness = 0.65f * profile->roadGrip;
        wheels[i]->sideways.stiffness = 0.12f * profile->roadGrip;
        const float side = wheels[i]->object.LocalPosition().x < 0 ? -1.f : 1.f;
        ApplyWheelInput(i, 0, side * 0.28f * profile->massKg, 0);
    }
    const Vec3 off = Engine::OnPlane(spot.anchor - object.Position(), Up),
               moves = Engine::OnPlane(body->Velocity(), Up);
    body->Push(Engine::Shorten(off * 8 - moves * 5, 3), Engine::Physics::By::Acceleration);
    const Vec3 spin = body->Spin();
    body->SetSpin({spin.x, 0, spin.z});    // the wheels would turn it faster
    body->MoveTo({object.Position(), Engine::Turn(-spot.rate * dt, Up) * object.Rotation()});
    AntiRoll(0, 1);
    AntiRoll(2, 3);
    engineRpm = Engine::Lerp(profile->idleRpm, 0.35f * profile->redlineRpm, spot.rate / Fastest);
    ConsumeFuel(dt, 1, 0.45f);
}

/// Gives false: the vehicle drives as usual.
bool CityVehicle::StopSpotTurn()
{
    if (!std::exchange(spot.turning, false)) return false;
    const Vec3 spin = body->Spin();
    body->SetSpin({spin.x, 0, spin.z});
    for (std::size_t i = 0; i < wheels.size(); i++) ApplyWheelInput(i, 0, 0, profile->brakeTorque);
    return false;
}

/// In each direction that it will look to.
bool CityVehicle::SpotTurnSpaceClear() const
{
    constexpr float Touches = 0.012f;    // metres
    constexpr int Headings = 16;
    const Collider* hull = Hull();
    if (!hull) return false;
    const Vec3 centre = hull->Centre(), half = hull->Size() * 0.5f;
    const float reach = std::hypot(half.x + std::fabs(centre.x), half.z + std::fabs(centre.z)) + Margin;
    const Vec3 middle = object.Position() + Up * centre.y;
    const float floor = middle.y - half.y + 0.02f;

    const auto& space = Engine::Physics::Space::Of(world);
    const auto matters = [&](const Collider& other) {
        const bool ground = other.Form() == Engine::Physics::Shape::Mesh && !other.Body();
        return !ground && !other.object.IsUnder(object) && !other.object.Above<Character::ThirdPersonMotor>() &&
               other.Bounds().centre.y + other.Bounds().half.y > floor && !space.Ignored(*hull, other);
    };
    std::array<Collider*, 64> near;
    const auto around = Engine::Physics::Volume::Box({middle, {}}, {reach, half.y + Margin, reach});
    const std::size_t count = space.Touching(around, {Engine::Physics::VisibleLayers, false, matters}, near);
    if (count == near.size()) return false;
    for (std::size_t i = 0; i < count; i++)
        for (int heading = 0; heading < Headings; heading++) {
            const Engine::Place turned{object.Position(),
                                       Engine::Turn(360.f * float(heading) / Headings, Up) * object.Rotation()};
            if (space.Separation(*hull, turned, *near[i], near[i]->object.WorldPlace()).depth > Touches) return false;
        }
    return true;
}

}
