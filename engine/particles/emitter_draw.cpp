#include "engine/particles/emitter.h"
#include "engine/render/sprites.h"

// How particles look for one viewer. This runs for thousands of them in each picture.
namespace Engine::Particles {

using Render::Sprites;

namespace {

constexpr float Ahead = 0.6f;          // of their size that puffs count as nearer: the ground doesn't cut through them
constexpr float Nearby = 0.8f;         // metres before the viewer within which they fade away
constexpr float Thinnest = 0.0019f;    // part of the picture's height: thinner streaks would break into dots
constexpr int Directions = 1024;       // of a full turn

struct Direction {
    float cosine, sine;
};

Direction Towards(float degrees)
{
    static const auto table = [] {
        std::array<Direction, Directions> all;
        for (int i = 0; i < Directions; i++) {
            const float angle = float(i) * (360.f / Directions) / DegreesPerRadian;
            all[std::size_t(i)] = {std::cos(angle), std::sin(angle)};
        }
        return all;
    }();
    return table[std::size_t(int(degrees * (Directions / 360.f)) & (Directions - 1))];
}

Sprites::Bytes Paint(const Colour& a, const Colour& b)
{
    const auto byte = [](float part) { return std::uint8_t(std::min(part, 1.f) * 255 + 0.5f); };
    return {byte(a.r * b.r), byte(a.g * b.g), byte(a.b * b.b), byte(a.a * b.a)};
}

int CellOf(const Particle& one, int cells) { return int(one.share * 0.999f * float(cells * cells)); }

/// The way to the light as the axes of a piece see it.
struct Light {
    Vec3 way;    // none for what shines: its bright side is that towards the viewer
    Sprites::Bytes On(Vec3 along, Vec3 up, Vec3 out) const
    {
        if (way == Vec3{}) return Sprites::Facing(0, 0, 1);
        return Sprites::Facing(Dot(way, along), Dot(way, up), Dot(way, out));
    }
};

}

void Emitter::Draw(Sprites& to) const
{
    if (all.empty()) return;
    if (look == Solid && mesh) DrawSolid(to);
    else if (look == Flat || (look == Facing && tilted)) DrawTurned(to);
    else if (look == Stretched) DrawStretched(to);
    else if (look == Trailing) DrawTrailing(to);
    else DrawFacing(to);
}

bool Emitter::Look(const Particle& p, const Sprites& to, Shown& shown) const
{
    const Sprites::Viewer& viewer = to.For();
    shown.at = local ? object.WorldPlace().position + object.Rotation() * p.position : p.position;
    shown.depth = Dot(shown.at - viewer.eye.position, viewer.ahead);
    if (shown.depth < 0.1f) return false;
    const float age = std::min(p.age / p.life, 1.f) * Stages;
    const auto first = std::size_t(age);
    const Stage &a = stages[first], &b = stages[first + 1];
    if (a.tint.a + b.tint.a <= 0) return false;
    const float share = age - float(first);
    const auto between = [share](float from, float end) { return from + (end - from) * share; };
    shown.size = between(a.size, b.size);
    shown.tint = {between(a.tint.r, b.tint.r), between(a.tint.g, b.tint.g), between(a.tint.b, b.tint.b),
                  between(a.tint.a, b.tint.a) * std::min((shown.depth - 0.1f) / Nearby, 1.f)};
    return true;
}

void Emitter::DrawFacing(Sprites& to) const
{
    const Sprites::Viewer& viewer = to.For();
    const Vec3 light = to.Worn().toLight;
    const bool shines = light == Vec3{};
    const float along = Dot(light, viewer.right), up = Dot(light, viewer.up),
                out = shines ? 1 : -Dot(light, viewer.ahead);
    const float limit = greatest * viewer.height;
    Shown now;
    for (const Particle& p : all) {
        if (!Look(p, to, now)) continue;
        float wide = p.size.x * now.size * 0.5f, high = p.size.y * now.size * 0.5f;
        const float largest = std::max(wide, high),
                    fits = std::min(limit * now.depth * 0.5f / std::max(largest, 1e-6f), 1.f);
        const float nearer = 1 - std::min(largest * fits * Ahead / now.depth, 0.5f);
        wide *= fits * nearer, high *= fits * nearer;
        const auto [c, s] = Towards(p.turn.z);
        const Vec3 side = viewer.right * c + viewer.up * s, top = viewer.up * c - viewer.right * s;
        to.Add(viewer.eye.position + (now.at - viewer.eye.position) * nearer, side * wide, top * high,
               Paint(p.colour, now.tint), Sprites::Facing(along * c + up * s, up * c - along * s, out),
               CellOf(p, to.Worn().cells));
    }
}

void Emitter::DrawStretched(Sprites& to) const
{
    const Sprites::Viewer& viewer = to.For();
    const Light light{to.Worn().toLight};
    const Quat turned = local ? object.Rotation() : Quat{};
    const float thinnest = Thinnest * viewer.height, limit = std::max(greatest * viewer.height, thinnest);
    Shown now;
    for (const Particle& p : all) {
        if (!Look(p, to, now)) continue;
        const Vec3 way = turned * p.velocity, toEye = Normal(viewer.eye.position - now.at);
        const Vec3 seen = way - toEye * Dot(way, toEye);
        const float speed = Length(seen);
        const Vec3 top = speed > 1e-4f ? seen / speed : viewer.up, side = Cross(top, toEye);
        const float wide = std::clamp(p.size.x * now.size, thinnest * now.depth, limit * now.depth);
        const float length = std::min(wide * lengthBySize + speed * lengthBySpeed, limit * now.depth);
        to.Add(now.at - top * (length * 0.5f), side * (wide * 0.5f), top * (length * 0.5f), Paint(p.colour, now.tint),
               light.On(side, top, toEye), CellOf(p, to.Worn().cells));
    }
}

/// A band along the way that each has come, which follows from its speed: nothing is remembered. Its head is the middle
/// of the picture, and its end lies in the outer glow.
void Emitter::DrawTrailing(Sprites& to) const
{
    constexpr int Pieces = 5;
    constexpr float Outer = 0.24f;    // of the picture's height
    const Sprites::Viewer& viewer = to.For();
    const Vec3 pull = Pull();
    const float thinnest = Thinnest * viewer.height, limit = std::max(greatest * viewer.height, thinnest);
    const auto before = [&](const Particle& p, float seconds) {    // where it was
        if (drag <= 0) return p.position - p.velocity * seconds + pull * (0.5f * seconds * seconds);
        const Vec3 steady = pull / drag;
        return p.position - steady * seconds - (p.velocity - steady) * ((std::exp(drag * seconds) - 1) / drag);
    };
    const auto x = std::int16_t(Sprites::WholePicture);
    Shown now;
    for (const Particle& p : all) {
        if (!Look(p, to, now)) continue;
        const float half = std::clamp(p.size.x * now.size, thinnest * now.depth, limit * now.depth) / 2;
        const float seconds = std::min(trail, p.age);
        const Vec3 toEye = Normal(viewer.eye.position - now.at);
        const auto paint = Paint(p.colour, now.tint);
        Vec3 way = Normal(p.velocity);
        Vec3 side = Normal(Cross(way, toEye)) * half;
        if (side == Vec3{}) side = viewer.right * half, way = viewer.up;
        const auto fill = [&](Sprites::Corner* two, Vec3 at, Vec3 off, float height, float left) {
            const auto y = std::int16_t(height * Sprites::WholePicture);
            const Sprites::Bytes colour{paint[0], paint[1], paint[2], std::uint8_t(float(paint[3]) * left)};
            const Sprites::Bytes facing = Sprites::Facing(0, 0, 1);
            two[0] = {at - off, {0, y}, colour, facing, to.Worn().around, to.Worn().worn};
            two[1] = {at + off, {x, y}, colour, facing, to.Worn().around, to.Worn().worn};
        };
        Vec3 last = now.at + way * half, lastSide = side;
        float lastHeight = 1, lastLeft = 1;
        for (int i = 0; i <= Pieces; i++) {
            const float share = float(i) / Pieces;
            const Vec3 at = i ? before(p, seconds * share * share) : now.at;    // close together where it is bright
            if (i)
                if (const Vec3 across = Normal(Cross(last - at, toEye)); across != Vec3{})
                    side = across * (half * (1 - 0.6f * share));
            const float height = 0.5f - (0.5f - Outer) * share, left = 1 - share;
            Sprites::Corner* c = to.Add(at);
            if (!c) break;
            fill(c, at, side, height, left), fill(c + 2, last, lastSide, lastHeight, lastLeft);
            last = at, lastSide = side, lastHeight = height, lastLeft = left;
        }
    }
}

void Emitter::DrawTurned(Sprites& to) const
{
    const Sprites::Viewer& viewer = to.For();
    const Light light{to.Worn().toLight};
    const bool flat = look == Flat;
    const float limit = greatest * viewer.height;
    Shown now;
    for (const Particle& p : all) {
        if (!Look(p, to, now)) continue;
        const Quat turned =
            flat ? Turn(p.turn.y, Up) * Turn(90, Right) : viewer.eye.rotation * Euler(p.turn.x, p.turn.y, p.turn.z);
        const Vec3 side = turned * Right, top = turned * Up, out = turned * -Forward;
        const float wide = std::min(p.size.x * now.size, limit * now.depth),
                    high = std::min(p.size.y * now.size, limit * now.depth);
        const float towards = flat || Dot(out, viewer.ahead) < 0 ? 1 : -1;
        to.Add(now.at, side * (wide * 0.5f), top * (high * 0.5f), Paint(p.colour, now.tint),
               light.On(side, top, out * towards), CellOf(p, to.Worn().cells));
    }
}

/// Each triangle is a piece whose last two corners are one.
void Emitter::DrawSolid(Sprites& to) const
{
    const Vec3 light = to.Worn().toLight;
    const Quat turned = local ? object.Rotation() : Quat{};
    const auto& corners = mesh->positions;
    Shown now;
    for (const Particle& p : all) {
        if (!Look(p, to, now)) continue;
        const Quat pose = turned * Euler(p.turn.x, p.turn.y, p.turn.z);
        const auto paint = Paint(p.colour, now.tint);
        for (const auto& part : mesh->parts)
            for (std::size_t i = 0; i + 2 < part.size(); i += 3) {
                Vec3 at[3];
                for (std::size_t k = 0; k < 3; k++) at[k] = now.at + pose * (corners[part[i + k]] * p.size * now.size);
                Sprites::Corner* c = to.Add((at[0] + at[1] + at[2]) / 3);
                if (!c) continue;
                const Vec3 out = Normal(Cross(at[1] - at[0], at[2] - at[0]));
                const float lit = light == Vec3{} ? 1 : std::fabs(Dot(out, light)) * 0.5f + 0.5f;
                const auto shade = [lit](std::uint8_t part) { return std::uint8_t(float(part) * lit); };
                const Sprites::Bytes colour{shade(paint[0]), shade(paint[1]), shade(paint[2]), paint[3]};
                for (std::size_t k = 0; k < 4; k++) {
                    const std::size_t corner = std::min<std::size_t>(k, 2);
                    const Vec2 uv = mesh->uv.empty() ? Vec2{} : mesh->uv[part[i + corner]] * Sprites::WholePicture;
                    c[k] = {at[corner],       {std::int16_t(uv.x), std::int16_t(uv.y)},
                            colour,           Sprites::Facing(0, 0, 1),
                            to.Worn().around, to.Worn().worn};
                }
            }
    }
}

}
