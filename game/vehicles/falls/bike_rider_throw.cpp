#include "game/vehicles/falls/bike_rider_throw.h"

#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "game/character/orbit_camera.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/falls/traffic_rider_fall.h"
#include "game/vehicles/vehicle_occupant_pose.h"

namespace KelboGame::Vehicles {

using namespace Engine;

COMPONENT(BikeRiderThrow)

namespace {

constexpr float KeepsSpeed = 0.85f;                    // share of the motorcycle's
constexpr float Bounces = 0.08f, MostBounce = 1.5f;    // share of the blow, m/s
constexpr float Rises = 1.6f, ForBlow = 0.14f;         // m/s, and more for each of the blow
constexpr float LeastRise = 2, MostRise = 5;           // m/s
constexpr float Below = 0.4f, Trails = 8;              // m; times a second that the camera catches up
constexpr double GivesUp = 2;                          // seconds after the longest fall

}

bool BikeRiderThrow::Throw(Vec3 velocity, Vec3 normal, float closing)
{
    const auto* bike = object.Get<CityVehicle>();
    if (active || !Live() || !bike || !bike->driver) return false;
    pose = bike->driver->object.Below<VehicleOccupantPose>();
    if (!pose || !pose->Seated() || !pose->IsDriver()) return false;

    fall = pose->object.Add<TrafficRiderFall>();
    fall->vehicle = object.Get<CityVehicle>();
    const Vec3 launch = Flat(velocity) * KeepsSpeed + Normal(Flat(normal)) * std::min(closing * Bounces, MostBounce) +
                        Up * Hold(Rises + closing * ForBlow, LeastRise, MostRise);
    pose->FinePoseEnabled = false;
    if (!fall->Begin(launch)) return pose->FinePoseEnabled = true, false;
    active = true, settled = false;
    started = Clock().Now(), quietFor = 0;
    yaw = Heading(object.Rotation() * Forward);
    FollowBody(true);
    return true;
}

void BikeRiderThrow::Finish()
{
    if (!active) return;
    active = settled = false;
    if (fall) fall->Restore();
    if (pose) {
        pose->FinePoseEnabled = true;
        pose->ResumeSeat();
    }
    FollowBody(false);
}

Vec3 BikeRiderThrow::BelowHim() const { return fall->Centre() - Up * Below; }

void BikeRiderThrow::FollowBody(bool on)
{
    if (!orbit) orbit = world.First<Character::OrbitCamera>();
    if (!orbit) return;
    if (on) {
        if (!cameraProxy) cameraProxy = world.Create("Thrown rider camera target");
        cameraProxy->SetPlace({BelowHim(), Turn(yaw, Up)});
        previousCameraTarget = std::exchange(orbit->target, cameraProxy);
    } else if (orbit->target == cameraProxy)    // else somebody else has it now
        orbit->target = previousCameraTarget ? previousCameraTarget : Ref(object);
}

void BikeRiderThrow::LateFrame()
{
    if (!active) return;
    const auto* bike = object.Get<CityVehicle>();
    const double lasts = Clock().Now() - started;
    if (!bike || !bike->driver || !pose || !pose->Seated() || !fall || lasts > maxSeconds + GivesUp) return Finish();
    const float dt = Clock().Delta();
    if (cameraProxy) cameraProxy->SetPosition(Lerp(cameraProxy->Position(), BelowHim(), Ease(Trails, dt)));
    quietFor = fall->Speed() < settleSpeed ? quietFor + dt : 0;
    settled |= quietFor >= settleSeconds || lasts >= maxSeconds;
}

void BikeRiderThrow::Destroyed() { Destroy(cameraProxy); }

}
