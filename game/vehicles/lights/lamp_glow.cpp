#include "game/vehicles/lights/lamp_glow.h"

#include "engine/data/scene_file.h"
#include "engine/render/sprites.h"

namespace KelboGame::Vehicles {

using namespace Engine;
using Render::Sprites;

COMPONENT(LampGlow)

namespace {

// metres
constexpr float Reaches = 4;                   // from the vehicle's middle, with all its glare
constexpr float Wide = 0.28f, High = 0.22f;    // half of a halo
constexpr float Bare = 0.55f;                  // of that without one
constexpr float Nearer = 0.15f;                // than its lamp, or the bodywork would cut it

constexpr float Smallest = 0.0048f;    // half of it, by its distance: further lamps look as large
constexpr float Beside = 0.2f;         // how far round the corner one sees it

}

Box LampGlow::Bounds() const { return {object.Position(), One * Reaches}; }

void LampGlow::Draw(Sprites& to) const
{
    const Sprites::Viewer& viewer = to.For();
    const Object& carrier = body ? *body : object;
    const Affine& place = carrier.ToWorld();
    const Vec3 ahead = carrier.Rotation() * Forward;
    for (const Spot& spot : spots) {
        if (spot.colour.a <= 0) continue;
        const Vec3 at = place.Point(spot.at), way = viewer.eye.position - at;
        const float distance = Length(way), facing = Dot(spot.front ? ahead : -ahead, way) / std::max(distance, 0.01f);
        const float seen = Hold01((facing + Beside) / (1 + Beside));
        if (seen <= 0 || distance < Nearer * 2) continue;
        const float size = std::max(spot.front && halos ? 1 : Bare, Smallest * distance / High);
        const float nearer = 1 - Nearer / distance;
        Colour shown = spot.colour;
        shown.a *= seen * seen;
        to.Add(viewer.eye.position - way * nearer, viewer.right * (Wide * size * nearer),
               viewer.up * (High * size * nearer), shown.Bytes(), Sprites::Facing(0, 0, 1), 0);
    }
}

}
