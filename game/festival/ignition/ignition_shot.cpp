#include "game/festival/ignition/ignition_shot.h"

#include "engine/animation/figure.h"
#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "engine/render/camera.h"
#include "game/character/orbit_camera.h"

#include <array>

namespace KelboGame::Festival {

using namespace Engine;
using Physics::Space;

namespace {

constexpr float Comes = 0.36f, Leaves = 0.64f;          // shares of the scene: at his side from the one to the other
constexpr float Height = 0.55f, ChestHeight = 0.95f;    // metres above the ground: of what is seen, of his chest
constexpr float Narrower = 3, Narrowest = 43;           // degrees
constexpr float Lens = 0.2f, KeepsOff = 0.05f;          // metres round the camera
constexpr float Girth = 0.4f;                           // metres: so near the line of sight somebody hides something
constexpr int Steps = 6;                                // of the way there, that are tried out
constexpr float Behind = 42;                            // degrees: straighter behind him one sees no firework

/// Degrees from where he looks to the camera, to his right; metres.
struct Way {
    float aside, away, high;
};
constexpr Way Ways[] = {{112, 1.55f, 0.75f}, {84, 1.5f, 0.45f}, {58, 1.65f, 0.6f}};

}

IgnitionShot::IgnitionShot(Character::OrbitCamera& orbit, Character::PlayerControls& controls, Vec3 fuse, float fire,
                           int variant)
    : taken(controls, Character::TakenOver::Camera),
      orbit(orbit),
      camera(orbit.object.Get<Render::Camera>()),
      player(controls.object),
      place(orbit.object.WorldPlace()),
      fieldOfView(camera->fieldOfView),
      stood(player->Position())
{
    middle = Lerp(Flat(stood), Flat(fuse), 0.6f) + Up * (stood.y + Height);
    first = From(place);
    ChooseSide(variant);

    const float ahead = Heading(player->Rotation() * Forward);
    float back = Wrap(Heading(stood - place.position) - ahead);
    if (std::fabs(back) < Behind) back = std::copysign(Behind, side.heading - first.heading);
    afterwards = FireworkSight::OnTheLawn(orbit, Flat(fuse) + Up * (stood.y + fire), ahead + back);
    last = From(orbit.PlaceFor(afterwards));
    last.heading = side.heading + Wrap(last.heading - side.heading);
}

IgnitionShot::~IgnitionShot()
{
    if (!camera) return;
    camera->fieldOfView = fieldOfView;
    if (!over) camera->object.SetPlace(place);
    else if (orbit) {
        orbit->SetHeading(afterwards.yaw, afterwards.pitch);
        orbit->Show(afterwards);
    }
}

IgnitionShot::View IgnitionShot::From(const Place& eye) const
{
    const Vec3 way = eye.position - middle;
    return {Heading(way), Length(Flat(way)), way.y, eye.position + eye.rotation * Forward * Length(way)};
}

Vec3 IgnitionShot::Eye(const View& view) const
{
    return middle + Turn(view.heading, Up) * Vec3{0, view.high, view.away};
}

Vec3 IgnitionShot::Chest() const { return stood + Up * ChestHeight; }

IgnitionShot::View IgnitionShot::Between(const View& a, const View& b, float share)
{
    return {a.heading + (b.heading - a.heading) * share, Lerp(a.away, b.away, share), Lerp(a.high, b.high, share),
            Lerp(a.looks, b.looks, share)};
}

/// To the other side, where his knee is in the way, only when his right one has no room; then not at all.
void IgnitionShot::ChooseSide(int variant)
{
    const float ahead = Heading(player->Rotation() * Forward);
    for (const float right : {1.f, -1.f})
        for (int i = 0; i < 3; i++) {
            const Way& way = Ways[(variant + i) % 3];
            side = {first.heading + Wrap(ahead + way.aside * right - first.heading), way.away, way.high, middle};
            if (Fits(side)) return;
        }
    side = first;
}

/// From him to there no wall, car or person may be in the way: then the camera is in none of them.
float IgnitionShot::Free(Vec3 to) const
{
    const Vec3 way = to - Chest();
    const float length = Length(way);
    float free = length;
    std::array<Physics::Hit, 16> hits;
    const auto other = [this](const Physics::Collider& part) { return !part.object.IsUnder(*player); };
    const std::size_t count = Space::Of(player->world)
                                  .Sweeps(Physics::Volume::Ball(Chest(), Lens), Normal(way), length,
                                          {Physics::VisibleLayers, false, other}, hits);
    for (const Physics::Hit& hit : std::span(hits).first(count)) {
        const bool leaves = hit.depth > 0 && Dot(way, hit.normal) > 0;
        if (!leaves) free = std::min(free, std::max(hit.distance - KeepsOff, 0.f));
    }
    return free / length;
}

bool IgnitionShot::Fits(const View& view) const
{
    for (int i = 1; i <= Steps; i++)
        if (Free(Eye(Between(first, view, float(i) / Steps))) < 1) return false;
    return Sees(Eye(view));
}

/// Nobody stands before it; dogs have bodies that only eyes meet.
bool IgnitionShot::Sees(Vec3 from) const
{
    const Vec3 way = middle - from;
    return std::ranges::none_of(player->world.All<Animation::Figure>(), [&](const Animation::Figure* figure) {
        if (figure->object.IsUnder(*player)) return false;
        const Vec3 there = Flat(figure->object.Position() - from), line = Flat(way);
        const float along = Hold01(Dot(there, line) / Dot(line, line));
        return HeightBetween(figure->object.Position(), stood) < 1 && Distance(there, line * along) < Girth;
    });
}

void IgnitionShot::Show(float share)
{
    if (!player || !camera) return;
    over = share >= 1;
    const float there = share < 0.5f ? Smooth(share / Comes) : 1 - Smooth((share - Leaves) / (1 - Leaves));
    const View now = Between(share < 0.5f ? first : last, side, there);
    Vec3 eye = Eye(now);
    if (there > 0.5f) eye = Lerp(Chest(), eye, Free(eye));    // somebody may come by
    const Vec3 carried = (player->Position() - stood) * (1 - there);
    camera->object.SetPlace({eye + carried, Look(now.looks - eye)});
    camera->fieldOfView = Lerp(fieldOfView, std::max(fieldOfView - Narrower, Narrowest), there);
}

}
