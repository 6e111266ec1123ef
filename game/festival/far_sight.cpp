#include "game/festival/far_sight.h"

#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "engine/render/camera.h"
#include "game/character/orbit_camera.h"

#include <array>

namespace KelboGame::Festival {

using namespace Engine;
using Character::OrbitCamera;
using Physics::Space;

namespace {

constexpr float Wide = 72, Below = 8;              // degrees of the picture; of it below the horizon
constexpr float Above = 34, AboveShare = 0.75f;    // metres of sky over what bursts; of its height, if that is more
constexpr float Eyes = 2.2f;                       // metres above the ground
constexpr float Level = 1.5f;                      // metres between their ground and his
constexpr float Plain = 0.9f;                      // least upward part of its normal
constexpr float Lens = 0.25f, Foreground = 14;     // metres that must be free
constexpr float Crown = 8, Trunk = 1.5f;    // metres round him without a tree: its reach, and how finely one looks
constexpr float Step = 15;                  // degrees
constexpr float Usual = 8;                  // degrees down, when he looks away

}

std::optional<Place> FarSight::Find(const OrbitCamera& orbit, const Scenery& scenery)
{
    const auto& [ground, high, behind, eitherSide] = scenery;
    const float up = Wide - Below, away = (high + std::max(Above, high * AboveShare)) / std::tan(up / DegreesPerRadian);
    const auto& space = Space::Of(orbit.world);
    const auto stands = [](const Physics::Collider& part) { return part.Form() != Physics::Shape::Walker; };
    const Physics::Among solid{Physics::VisibleLayers, false, stands};
    const auto free = [&](Vec3 from, Vec3 to, float radius = Lens) {
        return !space.Sweep(Physics::Volume::Ball(from, radius), Normal(to - from), Distance(from, to), solid);
    };
    const auto from = [&](float heading, float share) -> std::optional<Place> {
        const Vec3 there = ground - Turn(heading, Up) * Forward * away * share;
        const auto floor = space.Ray(there + Up * (2 * Level + Eyes), -Up, 4 * Level + Eyes, solid);
        if (!floor || floor.normal.y < Plain || HeightBetween(floor.point, ground) > Level) return {};
        const Vec3 eye = floor.point + Up * Eyes;
        if (!free(eye, ground + Up * 2 * Eyes, Trunk) || !free(eye, ground + Up * high)) return {};
        for (const float aside : {-45.f, -22.f, 22.f, 45.f})    // nothing near fills half the picture
            if (!free(eye, eye + Turn(heading + aside, Up) * Forward * Foreground)) return {};
        for (float side = 0; side < 360; side += 30)    // only their trunks are solid
            if (!free(eye, eye + Turn(side, Up) * Forward * Crown, Trunk)) return {};
        return Place{eye, Euler(Below - Wide / 2, heading, 0)};
    };
    const float best = Heading(Flat(behind - ground));
    for (const auto& shares : {std::array{1.f, 1.1f}, std::array{0.85f, 0.7f}})    // nearer, a burst is cut off
        for (float aside = 0; aside <= (eitherSide ? 45 : 180); aside += Step)
            for (const float turn : {aside, -aside, aside + 180, 180 - aside}) {
                if (std::fabs(turn) > aside && !eitherSide) continue;
                for (const float share : shares)
                    if (const auto found = from(best + turn, share)) return found;
            }
    return std::nullopt;
}

FarSight::FarSight(OrbitCamera& orbit, const Place& from)
    : taken(*orbit.input, Character::TakenOver::Camera),
      orbit(orbit),
      camera(orbit.object.Get<Render::Camera>()),
      fieldOfView(camera->fieldOfView)
{
    orbit.SetHeading(Heading(from.rotation * Forward), Usual);    // as he sees it, so he walks
    orbit.object.SetPlace(from);
    camera->fieldOfView = Wide;
}

FarSight::~FarSight()
{
    if (camera) camera->fieldOfView = fieldOfView;
}

bool FarSight::Left()
{
    if (!orbit || !orbit->input) return true;
    const Vec2 look = orbit->input->ConsumeLook();
    return orbit->Moving() || orbit->input->TouchLookHeld() || Dot(look, look) > 0;
}

}
