#include "tools/vehicle_yard/drawing.h"

using namespace Engine;
using namespace Engine::Physics;

namespace {

constexpr Colour Concrete{0.72f, 0.72f, 0.7f}, Paint{0.85f, 0.35f, 0.2f}, Rubber{0.2f, 0.2f, 0.22f},
    Rim{0.9f, 0.9f, 0.92f};

Colour ColourOf(const Collider& collider)
{
    if (collider.Body()) return Paint;
    const std::string& name = collider.object.name;
    const auto has = [&](const char* word) { return name.find(word) != std::string::npos; };
    if (has("asphalt")) return {0.45f, 0.46f, 0.5f};
    if (has("Grass")) return {0.5f, 0.66f, 0.4f};
    if (has("ground")) return {0.76f, 0.72f, 0.6f};
    return has("Ramp") || has("Kerb") || has("wall") ? Colour{0.85f, 0.8f, 0.62f} : Concrete;
}

}

void Drawing::Solids(World& world)
{
    for (const Collider* collider : world.All<Collider>()) {
        const Place place{collider->object.ToWorld().Point(collider->Centre()), collider->object.Rotation()};
        if (collider->Form() == Shape::Box) Box(place, collider->Size(), ColourOf(*collider));
    }
}

/// Two spokes show how a wheel turns.
void Drawing::Wheels(World& world)
{
    constexpr int Corners = 16;
    constexpr float Half = 0.1f;    // m of its width
    for (const Wheel* wheel : world.All<Wheel>()) {
        const Place pose = wheel->Pose();
        const auto at = [&](float side, int corner, float radius) {
            return pose.position +
                   pose.rotation * (Right * side + Turn(360.f * float(corner) / Corners, Right) * Up * radius);
        };
        for (int i = 0; i < Corners; i++) {
            const Vec3 a = at(-Half, i, wheel->radius), b = at(Half, i, wheel->radius),
                       c = at(Half, i + 1, wheel->radius), d = at(-Half, i + 1, wheel->radius);
            sketch.Triangle(a, b, c, Rubber), sketch.Triangle(a, c, d, Rubber);
            const Colour side = i % (Corners / 2) ? Rubber : Rim;
            sketch.Triangle(at(-Half, 0, 0), a, d, side), sketch.Triangle(at(Half, 0, 0), b, c, side);
        }
    }
}

void Drawing::Box(const Place& place, Vec3 size, Colour colour)
{
    const auto corner = [&](int i) {
        return place.position +
               place.rotation * (size * Vec3{i & 1 ? 0.5f : -0.5f, i & 2 ? 0.5f : -0.5f, i & 4 ? 0.5f : -0.5f});
    };
    static constexpr int sides[][4] = {{0, 1, 3, 2}, {4, 5, 7, 6}, {0, 1, 5, 4},
                                       {2, 3, 7, 6}, {0, 2, 6, 4}, {1, 3, 7, 5}};
    for (const auto& [a, b, c, d] : sides) {
        sketch.Triangle(corner(a), corner(b), corner(c), colour);
        sketch.Triangle(corner(a), corner(c), corner(d), colour);
    }
}
