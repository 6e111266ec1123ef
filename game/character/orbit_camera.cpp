#include "game/character/orbit_camera.h"

#include "engine/animation/figure.h"
#include "engine/data/scene_file.h"
#include "engine/render/camera.h"
#include "game/base/mobile_preferences.h"
#include "game/character/handlebars.h"
#include "game/character/posts.h"
#include "game/character/road_vehicle.h"
#include "game/character/third_person_motor.h"

#include <array>

namespace KelboGame::Character {

using Engine::Ease;
using Engine::Smooth;
using Engine::Up;
using Engine::Vec2;
using Engine::Vec3;

COMPONENT(OrbitCamera)

namespace {

constexpr double LookRests = 1.15;    // seconds that the player's own view stands before the camera turns by itself
constexpr float FastestTurn = 150, TurnGathers = 1000;    // degrees a second, and a second more
constexpr float Haste = 2, Hurry = 4;    // times as fast, and as willing, when a wall presses it into his back
constexpr float Doorway = 0.4f;          // seconds: before a wall comes between, it turns
constexpr float Wide = 1.0f, WorthTurning = 0.1f;    // metres between a wall and him; more than straight behind him
constexpr float WideAbove = 2.8f;                    // and one who lies on the ground
constexpr float DriverPitch = 12, WalkerPitch = 8, CabinPitch = 2, ChasePitch = 15;
constexpr float RiderPitch = 14, SteepestRider = 25;    // degrees: least and most
constexpr float BarsBelow = 38;                         // degrees below the middle of a rider's view
constexpr float CabinView = 68, RiderView = 82;         // degrees high: street and hands both find room
constexpr float LowestAtCar = -8;          // degrees: from lower the road would press the view into the car
constexpr float Trails = 16;               // times a second: at 100 km/h the view is 1.7 m behind
constexpr float LooksAhead = 3;            // metres ahead of the middle, from above
constexpr float BallAtLeast = 0.18f;       // metres
constexpr float ShortestFrame = 0.001f;    // seconds
constexpr float Cut = 20;                  // metres: a target that jumps this far is not followed, but found

Vec3 DriversEye(const Engine::Object* head, const DriverPlace* cabin, const Engine::Object& vehicle)
{
    if (head) return head->Position() + head->Rotation() * Vec3{0, 0.035f, 0.1f};    // however small HideHead made it
    if (cabin && cabin->DriverSeat()) return cabin->DriverSeat()->Position() + Up * 0.72f;
    return vehicle.Position() + Up * 1.5f;
}

std::optional<Vec3> Bars(const DriverPlace* cabin)
{
    const auto* rides = dynamic_cast<const Handlebars*>(cabin);
    return rides ? rides->MiddleOfBars() : std::nullopt;
}

/// Degrees down. Whoever rides sees his hands, the bars and their dial in the lower part of the picture.
float CabinLevel(const Engine::Object* head, const DriverPlace* cabin, const Engine::Object& vehicle)
{
    const auto bars = Bars(cabin);
    if (!bars) return CabinPitch;
    const Vec3 way = *bars - DriversEye(head, cabin, vehicle);
    const float down = std::atan2(-way.y, std::hypot(way.x, way.z)) * Engine::DegreesPerRadian;
    return Engine::Hold(down - BarsBelow, RiderPitch, SteepestRider);
}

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
    own.Lift();
    others.Lift();
    shown.reset();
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
    own.Lift();
    pivotReady = framingReady = false;
    vehicleView = (vehicleView + 1) % 3;
    distance = vehicleView == Far ? 10 : vehicle->TwoWheeled() ? 5 : 7;
    yaw = Wrapped(Heading(target->Rotation() * Engine::Forward));
    pitch = vehicleView == Cabin ? CabinLevel(head.Get(), cabin.Get(), *target) : ChasePitch;
}

void OrbitCamera::LateFrame()
{
    if (!target) return own.Lift();
    if (followed != target) Follow(*target);
    if (Clock().scale <= 0) return;
    Look();
    FollowSight();
    Recentre();
    if (InCabin()) ShowCabin();
    else ShowOrbit();
}

void OrbitCamera::Follow(Engine::Object& next)
{
    own.Lift();
    const bool lay = followed && Lies();
    followed = next;
    vehicle = next.Get<RoadVehicle>();
    cabin = next.Below<DriverPlace>();
    motor = input ? input->object.Get<ThirdPersonMotor>() : nullptr;
    head = motor && motor->animator ? motor->animator->Bone(Engine::Animation::Role::Head) : nullptr;
    if (Lies()) return LeaveWith();
    if (!lay) vehicleView = Chase;    // or he is back on his motorcycle and sees it as before
    pivotReady = framingReady = false;
    manualUntil = turning = above = turned = bowed = 0;
    shown.reset();
    yaw = Wrapped(Heading(next.Rotation() * Engine::Forward));
    pitch = vehicle ? DriverPitch : WalkerPitch;
}

/// He is thrown off: the view goes on from where it is, even if that was his own.
void OrbitCamera::LeaveWith()
{
    if (!pivotReady) {
        followPivot = pivotGoal = object.Position();
        currentDistance = framingDistance = NearestView;
    }
    if (head) head->SetLocalScale(Engine::One);    // no animation does while he falls
    pivotReady = framingReady = true;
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

/// Then the target is only a place near him.
bool OrbitCamera::Lies() const { return !vehicle && motor && followed != motor->object; }

bool OrbitCamera::Moving() const
{
    if (vehicle) return vehicle->SpeedKph() > 2;
    return motor && motor->IsEnabled() && motor->GroundSpeed() > 0.15f;
}

/// Comes round behind him, gathering pace and losing it: a view that is flung about makes people sick.
void OrbitCamera::Recentre()
{
    const float dt = Clock().Delta();
    const bool left = HasPlayersView() || shown;    // as it is
    const bool comes = !left && !disableMovementRecentering && MobilePreferences::Current().autoFollow;
    const bool follows = comes && Moving(),
               squeezed =
                   comes && !vehicle &&
                   (own.Covers() || (Lies() && currentDistance < WideAbove) ||
                    (follows && pivotReady &&
                     std::min(Room(PivotIn(Doorway / 2), Back(yaw)), Room(PivotIn(Doorway), Back(yaw))) < Wide) ||
                    (pivotReady && PostBefore(world, followPivot, Back(yaw), framingDistance)));
    const float behind = follows ? Heading(target->Rotation() * Engine::Forward) : yaw;
    const float way = follows || squeezed ? Engine::Wrap(WithRoom(behind) - yaw) : 0;
    const float fastest = FastestTurn * (squeezed ? Haste : 1), hurry = squeezed ? Hurry : 1;
    const float wanted = Engine::Hold(way * (vehicle ? 3.8f : 2.8f) * hurry, -fastest, fastest);
    turning = left ? 0 : Engine::Towards(turning, wanted, TurnGathers * hurry * dt);
    yaw = Wrapped(yaw + turning * dt);
    ownTurns += turning * dt;
    if (!follows) return;
    const float level = InCabin() ? CabinLevel(head.Get(), cabin.Get(), *target) : vehicle ? DriverPitch : WalkerPitch;
    pitch += (level - pitch) * Ease(1.5f, dt);
}

/// The heading, or the one nearby from which no wall presses the camera into his back, now or on his way, and no post
/// hides him. Where there is none: the one with most room.
float OrbitCamera::WithRoom(float heading) const
{
    if (vehicle || !pivotReady) return heading;
    const float wide = Lies() ? WideAbove : Wide;
    const std::array places{followPivot, PivotIn(Doorway / 3), PivotIn(Doorway * 2 / 3), PivotIn(Doorway)};
    const auto room = [&](float from) {
        if (PostBefore(world, followPivot, Back(from), framingDistance)) return 0.f;
        float least = wide;
        for (const Vec3 place : places) least = std::min(least, Room(place, Back(from)));
        return least;
    };
    float best = heading, most = room(heading);
    const float nearer = Engine::Wrap(yaw - heading) < 0 ? -1 : 1;    // the side where the camera is already
    const float farthest = Moving() ? 45 : 180;                       // who walks wants to see where he goes
    for (float aside = 15; aside <= farthest && most < wide; aside += 15)
        for (const float side : {nearer, -nearer})
            if (const float found = room(heading + side * aside); found > most + WorthTurning)
                best = heading + side * aside, most = found;
    return best;
}

void OrbitCamera::ShowCabin()
{
    others.Lift();
    const Vec3 ahead = target->Rotation() * Engine::Forward;
    const float heading = Heading(ahead);
    yaw = Wrapped(heading + Engine::Hold(Engine::Wrap(yaw - heading), -100, 100));
    pitch = Engine::Hold(pitch, -35, 50);
    object.SetPlace({DriversEye(head.Get(), cabin.Get(), *target), Engine::Euler(pitch, yaw, 0)});
    if (view) {
        view->closest = 0.035f;
        const float wide = Bars(cabin.Get()) ? RiderView : CabinView;
        view->fieldOfView += (wide - view->fieldOfView) * Ease(6, Clock().Delta());
    }
    HideHead();
}

void OrbitCamera::ShowOrbit()
{
    const float dt = Clock().Delta();
    if (vehicle) pitch = std::max(pitch, LowestAtCar);
    float speed = 0, walks = 0;    // 0 to 1: from walking to running, or to a fast drive; from standing to walking
    if (vehicle) speed = Smooth((vehicle->SpeedKph() - 8) / 107);
    else if (motor) {
        speed = Smooth(Engine::InverseLerp(motor->walkSpeed, motor->runSpeed, motor->GroundSpeed()));
        walks = Smooth(motor->GroundSpeed() / std::max(motor->walkSpeed, 0.1f));
    }
    float wanted = distance + 0.25f * walks + 0.45f * speed;
    if (vehicle) wanted = distance * (vehicleView == Far ? 0.82f + 0.13f * speed : 0.70f + 0.24f * speed);
    if (shown) wanted += shown->to.farther;
    wanted = std::max(wanted * MobilePreferences::Current().cameraDistance, NearestView);
    if (!framingReady) currentDistance = framingDistance = wanted;
    framingReady = true;
    framingDistance += (wanted - framingDistance) * Ease(2.8f, dt);

    radius = BallAtLeast;
    if (view) {
        view->closest = baseNear;
        const float wider = vehicle ? 6 * speed : 4 * speed - 6 + (shown ? shown->to.wider : 0);
        view->fieldOfView += (baseFov + wider - view->fieldOfView) * Ease(3, dt);
        const float half = std::tan(view->fieldOfView / 2 / Engine::DegreesPerRadian);
        radius = std::max(baseNear * half * std::hypot(view->Aspect(), 1.f) + 0.02f, BallAtLeast);
    }
    MovePivot(FindPivot(speed));
    KeepClear();
    Vec3 eye = followPivot + Back(yaw) * currentDistance;
    above = LookOver(eye);
    eye += Up * (vehicle ? above : std::max(above, ClearWay(eye, Up, MissingAbove(eye))));
    if (!vehicle) eye += StepAside(eye);
    const float down = std::atan2(above, currentDistance + LooksAhead) * Engine::DegreesPerRadian;
    object.SetPlace({eye, KeepHimIn(eye, pitch + down)});
    UpdateTargetVisibility();
    HideWhoHoldsTheCamera();
}

Vec3 OrbitCamera::Back(float heading) const { return Engine::Euler(pitch, heading, 0) * -Engine::Forward; }

Vec3 OrbitCamera::FindPivot(float speed) const
{
    if (vehicle)
        return target->Position() + Up * 1.15f + target->Rotation() * Engine::Forward * (0.15f + 0.55f * speed);
    Vec3 pivot = target->Position() + Up * PivotHeight;
    if (pitch < -32)    // looking up from low: the view rises with the head, or it would lie on the floor
        pivot.y += Smooth((-32 - pitch) / 43) * (framingDistance * std::sin(-pitch / Engine::DegreesPerRadian) + 0.36f);
    return pivot;
}

/// The pivot glides after the target, its height slower still, since stairs and jumps would shake the picture.
void OrbitCamera::MovePivot(Vec3 to)
{
    if (!pivotReady || Engine::Distance(to, followPivot) > Cut) {
        followPivot = pivotGoal = to;
        yawBefore = yaw;
    }
    pivotReady = true;
    const float dt = Clock().Delta();
    const Vec3 before = followPivot;
    const Vec3 goal = std::exchange(pivotGoal, to);
    if (vehicle && dt > 0) {    // solved for a goal that moves evenly: long and short frames show the same trail
        const Vec3 trail = (to - goal) / (dt * Trails);
        followPivot = to - trail + (followPivot - goal + trail) * std::exp(-Trails * dt);
    } else if (!vehicle) {
        followPivot += (to - followPivot) * Ease(22, dt);
        followPivot.y = before.y + (to.y - before.y) * Ease(12, dt);
        // Neither the way round a corner nor a raised view may lead it through a wall or a ceiling.
        const Vec3 safe = target->Position() + Up * PivotHeight, way = followPivot - safe;
        followPivot = safe + Engine::Normal(way) * ClearWay(safe, Engine::Normal(way), Length(way));
    }
    pivotSpeed = (followPivot - before) / std::max(dt, ShortestFrame);
    yawSpeed = Engine::Wrap(yaw - std::exchange(yawBefore, yaw)) / std::max(dt, ShortestFrame);
}

}
