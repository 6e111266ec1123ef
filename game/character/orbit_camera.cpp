#include "game/character/orbit_camera.h"

#include "engine/animation/figure.h"
#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "engine/render/camera.h"
#include "engine/render/drawable.h"
#include "game/character/third_person_motor.h"
#include "game/shell/mobile_preferences.h"
#include "game/vehicles/city_vehicle.h"

#include <array>

namespace KelboGame::Character {

using Engine::Ease;
using Engine::Smooth;
using Engine::Up;
using Engine::Vec2;
using Engine::Vec3;
using Shell::MobilePreferences;

COMPONENT(OrbitCamera)

namespace {

constexpr double LookRests = 1.15;    // seconds that the player's own view stands before the camera turns by itself
constexpr float FastestTurn = 130, TurnGathers = 400;    // degrees a second, and a second more
constexpr float DriverPitch = 12, WalkerPitch = 8, CabinPitch = 2, ChasePitch = 15;
constexpr float PivotHeight = 1.33f;    // metres above the feet
constexpr float NearestView = 0.12f;    // metres between pivot and camera, however narrow it is
constexpr float BallAtLeast = 0.18f, KeepsOff = 0.08f;
constexpr float Cut = 20;    // metres: a target that jumps this far is not followed, but found

float Wrapped(float degrees) { return degrees - 360 * std::floor(degrees / 360); }

}

void OrbitCamera::Created()
{
    currentDistance = distance;
    view = object.Get<Engine::Render::Camera>();
    if (!view) return;
    baseFov = view->fieldOfView;
    baseNear = view->closest;
}

void OrbitCamera::Disabled()
{
    RestoreVisibility();
    framingReady = pivotReady = false;
    if (view) view->closest = baseNear;
}

void OrbitCamera::SetHeading(float toYaw, float toPitch)
{
    yaw = Wrapped(toYaw);
    pitch = Engine::Hold(toPitch, MinimumPitch, MaximumPitch);
    framingReady = false;
}

void OrbitCamera::CycleVehicleView()
{
    if (!vehicle) return;
    RestoreVisibility();
    pivotReady = framingReady = false;
    vehicleView = (vehicleView + 1) % 3;
    distance = vehicleView == Far ? 10 : vehicle->bike ? 5 : 7;
    yaw = Wrapped(Heading(target->Rotation() * Engine::Forward));
    pitch = vehicleView == Cabin ? CabinPitch : ChasePitch;
}

void OrbitCamera::LateFrame()
{
    if (!target) return RestoreVisibility();
    if (followed != target) Follow(*target);
    if (Clock().scale <= 0) return;
    Look();
    Recentre();
    if (InCabin()) ShowCabin();
    else ShowOrbit();
}

void OrbitCamera::Follow(Engine::Object& next)
{
    RestoreVisibility();
    followed = next;
    vehicle = next.Get<Vehicles::CityVehicle>();
    cabin = next.Get<Vehicles::VehicleCabin>();
    motor = input ? input->object.Get<ThirdPersonMotor>() : nullptr;
    head = motor && motor->animator ? motor->animator->Bone(Engine::Animation::Role::Head) : nullptr;
    vehicleView = Chase;
    pivotReady = framingReady = false;
    manualUntil = turning = 0;
    yaw = Wrapped(Heading(next.Rotation() * Engine::Forward));
    pitch = vehicle ? DriverPitch : WalkerPitch;
}

void OrbitCamera::Look()
{
    const MobilePreferences::Values& wishes = MobilePreferences::Current();
    Vec2 look = input ? input->ConsumeLook() * (vehicle ? wishes.drivingLook : wishes.look) : Vec2{};
    if (wishes.invertY) look.y = -look.y;
    if (Dot(look, look) > 0.0001f || (input && input->TouchLookHeld())) manualUntil = Clock().Unscaled() + LookRests;
    yaw = Wrapped(yaw + look.x);
    pitch = Engine::Hold(pitch - look.y, MinimumPitch, MaximumPitch);
}

bool OrbitCamera::Moving() const
{
    if (vehicle) return vehicle->SpeedKph() > 2;
    return motor && motor->IsEnabled() && motor->GroundSpeed() > 0.15f;
}

/// Comes round behind him, gathering pace and losing it: a view that is flung about makes people sick.
void OrbitCamera::Recentre()
{
    const float dt = Clock().Delta();
    const bool left = Clock().Unscaled() < manualUntil;    // to the player
    const bool comes = !left && !disableMovementRecentering && Moving() && MobilePreferences::Current().autoFollow;
    const float way = Engine::Wrap(Heading(target->Rotation() * Engine::Forward) - yaw);
    const float wanted = comes ? Engine::Hold(way * (vehicle ? 3.8f : 2.8f), -FastestTurn, FastestTurn) : 0;
    turning = left ? 0 : Engine::Towards(turning, wanted, TurnGathers * dt);
    yaw = Wrapped(yaw + turning * dt);
    ownTurns += turning * dt;
    if (!comes) return;
    const float level = InCabin() ? CabinPitch : vehicle ? DriverPitch : WalkerPitch;
    pitch += (level - pitch) * Ease(1.5f, dt);
}

void OrbitCamera::ShowCabin()
{
    const Vec3 ahead = target->Rotation() * Engine::Forward;
    const float heading = Heading(ahead);
    yaw = Wrapped(heading + Engine::Hold(Engine::Wrap(yaw - heading), -100, 100));
    pitch = Engine::Hold(pitch, -35, 50);
    const Vec3 eye = head                         ? head->Position() + ahead * 0.1f + Up * 0.035f
                     : cabin && cabin->driverSeat ? cabin->driverSeat->Position() + Up * 0.72f
                                                  : target->Position() + Up * 1.5f;
    object.SetPlace({eye, Engine::Euler(pitch, yaw, 0)});
    if (view) {
        view->closest = 0.035f;
        view->fieldOfView += (68 - view->fieldOfView) * Ease(6, Clock().Delta());
    }
    if (!hidden && motor) HideBelow(motor->object, true);
}

void OrbitCamera::ShowOrbit()
{
    const float dt = Clock().Delta();
    float speed = 0, walks = 0;    // 0 to 1: from walking to running, or to a fast drive; from standing to walking
    if (vehicle) speed = Smooth((vehicle->SpeedKph() - 8) / 107);
    else if (motor) {
        speed = Smooth(Engine::InverseLerp(motor->walkSpeed, motor->runSpeed, motor->GroundSpeed()));
        walks = Smooth(motor->GroundSpeed() / std::max(motor->walkSpeed, 0.1f));
    }

    float wanted = distance + 0.25f * walks + 0.45f * speed;
    if (vehicle) wanted = distance * (vehicleView == Far ? 0.82f + 0.13f * speed : 0.70f + 0.24f * speed);
    wanted = std::max(wanted * MobilePreferences::Current().cameraDistance, NearestView);
    if (!framingReady) currentDistance = framingDistance = wanted;
    framingReady = true;
    framingDistance += (wanted - framingDistance) * Ease(2.8f, dt);

    float radius = BallAtLeast;
    if (view) {
        view->closest = baseNear;
        view->fieldOfView += (baseFov + (vehicle ? 6 * speed : 4 * speed - 6) - view->fieldOfView) * Ease(3, dt);
        const float corner =
            std::tan(view->fieldOfView / 2 / Engine::DegreesPerRadian) * std::hypot(view->Aspect(), 1.f);
        radius = std::max(baseNear * corner + 0.02f, BallAtLeast);
    }

    MovePivot(FindPivot(speed), radius);
    const Engine::Quat rotation = Engine::Euler(pitch, yaw, 0);
    const Vec3 back = rotation * -Engine::Forward;
    const float free = ClearWay(followPivot, back, framingDistance, radius);
    const float allowed = free < framingDistance ? std::max(free - KeepsOff, NearestView) : framingDistance;
    currentDistance = allowed < currentDistance ? allowed : currentDistance + (allowed - currentDistance) * Ease(8, dt);
    object.SetPlace({followPivot + back * currentDistance, rotation});
    UpdateTargetVisibility();
}

Vec3 OrbitCamera::FindPivot(float speed) const
{
    if (vehicle)
        return target->Position() + Up * 1.15f + target->Rotation() * Engine::Forward * (0.15f + 0.55f * speed);
    Vec3 pivot = target->Position() + Up * PivotHeight;
    if (pitch < -32)    // looking up from low: the view rises with the head, or it would lie on the floor
        pivot.y += Smooth((-32 - pitch) / 43) * (framingDistance * std::sin(-pitch / Engine::DegreesPerRadian) + 0.36f);
    return pivot;
}

/// He glides after the target, his height slower still, since stairs and jumps would shake the picture.
void OrbitCamera::MovePivot(Vec3 to, float radius)
{
    if (!pivotReady || Engine::Distance(to, followPivot) > Cut) followPivot = to;
    pivotReady = true;
    const float dt = Clock().Delta(), height = followPivot.y;
    followPivot += (to - followPivot) * Ease(vehicle ? 16 : 22, dt);
    if (vehicle) return;
    followPivot.y = height + (to.y - height) * Ease(12, dt);

    // Neither the way round a corner nor a raised view may lead it through a wall or a ceiling.
    const Vec3 safe = target->Position() + Up * PivotHeight, way = followPivot - safe;
    const float length = Engine::Length(way);
    followPivot = safe + Engine::Normal(way) * ClearWay(safe, Engine::Normal(way), length, radius);
}

/// How far a ball comes before it meets something that isn't the target's own.
float OrbitCamera::ClearWay(Vec3 from, Vec3 direction, float length, float radius) const
{
    using namespace Engine::Physics;
    std::array<Hit, 32> hits;
    const auto other = [this](const Collider& collider) { return !IsOwn(collider.object); };
    const std::size_t count =
        Space::Of(world).Sweeps(Volume::Ball(from, radius), direction, length, {VisibleLayers, false, other}, hits);
    for (std::size_t i = 0; i < count; i++) {
        const bool leaves =
            hits[i].depth > 0 && Dot(direction, hits[i].normal) > 0;    // it only touches what is behind
        if (!leaves) length = std::min(length, hits[i].distance);
    }
    return length;
}

bool OrbitCamera::IsOwn(const Engine::Object& other) const
{
    return other.IsUnder(*target) || (motor && other.IsUnder(motor->object));
}

void OrbitCamera::UpdateTargetVisibility()
{
    if (vehicle) return RestoreVisibility();
    const float hide = std::max(avatarHideDistance, 0.1f), reveal = std::max(avatarRevealDistance, hide + 0.1f);
    const bool under = pitch < -65 && head && Engine::Distance(head->Position(), object.Position()) < 0.8f;
    if (!under && currentDistance >= (hidden ? reveal : hide)) return RestoreVisibility();
    if (hidden && Clock().Unscaled() < nextVisibilityScan) return;
    HideBelow(*target, false);
    nextVisibilityScan = Clock().Unscaled() + 0.25;    // clothes may change meanwhile
}

/// Notes what each drawing had before. Others hide parts of a body too and must find them as they left them.
void OrbitCamera::HideBelow(const Engine::Object& root, bool onlyHead)
{
    const auto ofHead = [this](const Engine::Object& part) {
        std::string name = part.name;
        for (char& letter : name) letter = char(std::tolower(static_cast<unsigned char>(letter)));
        return (head && part.IsUnder(*head)) || name.find("head") != name.npos || name.find("hair") != name.npos ||
               name.find("glasses") != name.npos;
    };
    std::erase_if(previousHidden, [&](const Hidden& one) {
        if (one.drawable && one.drawable->object.IsUnder(root)) return false;
        if (one.drawable) one.drawable->hidden = one.before;
        return true;
    });
    for (Engine::Render::Drawable* drawable : root.AllBelow<Engine::Render::Drawable>(!onlyHead)) {
        const auto same = [&](const Hidden& one) { return one.drawable.Get() == drawable; };
        if (std::ranges::any_of(previousHidden, same) || (onlyHead && !ofHead(drawable->object))) continue;
        previousHidden.push_back({drawable, drawable->hidden});
        drawable->hidden = true;
    }
    hidden = true;
}

void OrbitCamera::RestoreVisibility()
{
    for (const Hidden& one : previousHidden)
        if (one.drawable) one.drawable->hidden = one.before;
    previousHidden.clear();
    hidden = false;
}

}
