#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "game/character/third_person_motor.h"
#include "game/devices/creator/tripod_camera_experiment.h"
#include "game/devices/digital_life.h"

/// Where the tripod finds clear, level ground.
namespace KelboGame::Devices {

using namespace Engine;
using Physics::Collider;
using Physics::Hit;
using Physics::Space;
using Physics::VisibleLayers;
using Physics::Volume;

namespace {

// metres
constexpr Vec3 Feet[] = {{-0.37f, 0, 0.165f}, {0.32f, 0, 0.295f}, {-0.009f, 0, -0.515f}};
constexpr float Beside = 0.12f;                               // to his right, where his hand is
constexpr float ProbeAbove = 0.6f, ProbeLength = 1.5f;        // of the ground
constexpr float Uneven = 0.035f, OffGround = 0.025f;          // a foot above or below the others; what a box may touch
constexpr float Shoulder = 1.35f, Top = 1.3f, Arm = 0.09f;    // the way that the phone takes, and its radius
constexpr float Slope = 8;                                    // degrees

}

std::optional<Engine::Place> TripodCameraExperiment::FindPlacement() const
{
    const Object& player = life->player->object;
    const auto* box = world.scenes.Template(tripodPrefab).Below<Collider>(true);
    if (!box || box->Form() != Physics::Shape::Box) return {};

    const Vec3 ahead = Normal(Flat(player.Rotation() * Forward));
    const Vec3 wanted = player.Position() + ahead * placementDistance + player.Rotation() * Right * Beside;
    const Hit ground = Ground(wanted);
    if (!Level(ground)) return {};
    const Engine::Place at{ground.point, Look(-ahead)};
    for (const Vec3 foot : Feet) {
        const Hit below = Ground(at.position + at.rotation * foot);
        if (!Level(below) || std::fabs(below.point.y - at.position.y) > Uneven) return {};
    }

    const Vec3 centre = at.position + at.rotation * box->Centre() + Up * OffGround;
    const Vec3 half = box->Size() * 0.5f - Up * OffGround;
    const auto others = [this](const Collider& part) { return !IsOwn(part.object); };
    if (!Space::Of(world).Free(Volume::Box({centre, at.rotation}, half), {VisibleLayers, false, others})) return {};
    if (!Clear(player.Position() + Up * Shoulder, at.position + Up * Top)) return {};
    return at;
}

Hit TripodCameraExperiment::Ground(Vec3 at) const
{
    const auto others = [this](const Collider& part) { return !IsOwn(part.object); };
    return Space::Of(world).Ray(at + Up * ProbeAbove, -Up, ProbeLength, {VisibleLayers, false, others});
}

/// And it doesn't drive off.
bool TripodCameraExperiment::Level(const Hit& ground) const
{
    return ground && !ground.body && ground.normal.y >= std::cos(Slope / DegreesPerRadian);
}

bool TripodCameraExperiment::Clear(Vec3 from, Vec3 to) const
{
    const auto others = [this](const Collider& part) { return !IsOwn(part.object); };
    Hit met[1];
    return !Space::Of(world).Sweeps(Volume::Ball(from, Arm), Normal(to - from), Distance(from, to),
                                    {VisibleLayers, false, others}, met);
}

bool TripodCameraExperiment::IsOwn(const Object& other) const
{
    return other.IsUnder(life->player->object) || other.IsUnder(life->phone->object) ||
           (stand && other.IsUnder(*stand));
}

bool TripodCameraExperiment::CanPickup() const
{
    if (!mounted || busy || !Available() || !Walking()) return false;
    const Vec3 player = life->player->object.Position();
    return Distance(player, floor.position) <= pickupDistance && Clear(player + Up * Shoulder, lens->Position());
}

}
