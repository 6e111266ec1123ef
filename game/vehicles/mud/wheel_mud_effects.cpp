#include "game/vehicles/mud/wheel_mud_effects.h"

#include "engine/data/scene_file.h"
#include "game/vehicles/front_plot_mud.h"

namespace KelboGame::Vehicles {

using Engine::Dice;
using Engine::Hold01;
using Engine::Up;
using Engine::Vec3;

COMPONENT(WheelMudEffects)

namespace {

constexpr float PlentyLasts = 30, FewLast = 20;    // seconds
constexpr int Plenty = 96, Few = 48;               // drops
constexpr float MostAtOnce = 3;
constexpr float Pressed = 0.12f;    // of the throttle

using Bytes = std::array<std::uint8_t, 4>;
constexpr Bytes RutTint{38, 23, 12, 0}, EdgeTint{122, 84, 50, 0};
constexpr float Sunk = 0.032f;                 // metres below the wet surface, from which on ruts lie level
constexpr float Shortest = 0.18f, Jump = 3;    // metres, of a piece
constexpr double BetweenPieces = 0.1, BetweenHoles = 0.55;    // seconds, rolling and spinning on the spot
constexpr float Rolls = 0.2f, Splashes = 0.25f;               // m/s
constexpr float HalfHole = 0.11f;                             // metres
constexpr float PictureLength = 0.8f, Bottom = 0.76f;         // metres; of the width between both banks

Vec3 Along(const MudWheel& wheel, Vec3 normal)
{
    const Vec3 ahead = Engine::OnPlane(wheel.ground.ahead, normal);
    return Normal(Length(ahead) > 0.03f ? ahead
                                        : Engine::OnPlane(wheel.wheel.object.Rotation() * Engine::Forward, normal));
}

Vec3 Surface(const Engine::Physics::Footing& ground)
{
    return FrontPlotMud::SurfacePoint({.collider = ground.collider, .point = ground.point, .normal = ground.normal});
}

/// Eight triangles, somewhat longer than wide.
Engine::Render::MeshRef Droplet()
{
    auto drop = std::make_shared<Engine::Render::Mesh>();
    drop->name = "Wet mud droplet";
    drop->positions = {{0, 0.5f, 0}, {0, -0.5f, 0}, {0.4f, 0, 0}, {0, 0, 0.32f}, {-0.4f, 0, 0}, {0, 0, -0.32f}};
    drop->parts = {{0, 3, 2, 0, 4, 3, 0, 5, 4, 0, 2, 5, 1, 2, 3, 1, 3, 4, 1, 4, 5, 1, 5, 2}};
    drop->ComputeNormals();
    drop->Update();
    return drop;
}

Bytes Opaque(Bytes tint, float alpha)
{
    tint[3] = std::uint8_t(255 * alpha);
    return tint;
}

}

void WheelMudEffects::Created()
{
    effects = object.Get<VehicleTyreEffects>();
    ruts = effects->Capable() ? PlentyLasts : FewLast;
    if (!splashes) return;
    splashes->most = effects->Capable() ? Plenty : Few;
    if (!effects->particles || !effects->particles->film)    // no smoke to blur them with: each is a solid drop
        splashes->look = Engine::Particles::Emitter::Solid, splashes->mesh = Droplet();
    splashes->Play();
}

void WheelMudEffects::Roll(const MudWheel& wheel)
{
    Track& track = tracks[std::size_t(wheel.number)];
    EmitMud(track, wheel);
    TraceMud(track, wheel);
}

void WheelMudEffects::EmitMud(Track& track, const MudWheel& wheel)
{
    const bool spins = std::fabs(wheel.throttle) > Pressed && std::fabs(wheel.wheel.Rpm()) >= 18;
    const float slip = std::max(std::fabs(wheel.wheelSpeed) - wheel.groundSpeed, 0.f);
    const float rolls = Hold01(0.25f * wheel.groundSpeed + slip / 3.5f);
    const float force = std::max(spins ? 0.3f : 0.12f, rolls) * wheel.softness;
    if ((wheel.groundSpeed <= Splashes && !spins) || force <= 0.01f || !splashes) return void(track.emission = 0);

    track.emission = std::min(track.emission + (18 + 28 * Hold01(force)) * wheel.seconds, MostAtOnce);
    const int due = int(track.emission);
    track.emission -= float(due);
    const int drops = std::min({due, effects->Room(), splashes->most - splashes->Count()});
    if (drops <= 0) return;
    const Vec3 ahead = Along(wheel, wheel.ground.normal);
    const float turns = std::fabs(wheel.wheelSpeed) > 0.05f ? wheel.wheelSpeed : Dot(wheel.velocity, ahead);
    Splash(wheel, ahead * (turns >= 0 ? -1.f : 1.f), Hold01(force), drops);
}

/// Off the tread: up, and away behind it.
void WheelMudEffects::Splash(const MudWheel& wheel, Vec3 back, float force, int drops)
{
    const Vec3 up = wheel.ground.normal, from = Surface(wheel.ground) + up * 0.015f;
    const auto any = [] { return Dice.Between(0, 360); };
    for (int i = 0; i < drops; i++) {
        const float wet = Dice.Between(0, 1);
        const Engine::Vec2 off = Dice.InDisc() * 0.025f;
        splashes->Emit({.position = from + Vec3{off.x, 0, off.y},
                        .velocity = wheel.velocity * 0.15f + up * (1.6f + 3 * force) + back * (1.2f + 3 * force) +
                                    Dice.InBall() * 0.7f,
                        .life = Dice.Between(0.45f, 0.95f),
                        .size = Engine::One * Dice.Between(0.1f, 0.24f),
                        .colour = {0.16f + 0.14f * wet, 0.08f + 0.08f * wet, 0.03f + 0.03f * wet, 1}});
    }
    if (force <= 0.3f || Dice.Between(0, 1) >= 0.5f * force || !effects->particles || effects->Room() == 0) return;
    effects->particles->Emit({.position = from + up * 0.1f,    // mist
                              .velocity = up * 1.2f + back * 1.5f + Dice.InBall() * 0.4f,
                              .life = Dice.Between(0.5f, 0.9f),
                              .size = Engine::One * Dice.Between(0.5f, 1.1f),
                              .turn = {0, 0, any()},
                              .colour = {0.33f, 0.2f, 0.1f, 0.5f}});
}

void WheelMudEffects::TraceMud(Track& track, const MudWheel& wheel)
{
    const Vec3 surface = Surface(wheel.ground), at = surface - Up * 0.009f;
    const Vec3 normal = surface.y - wheel.ground.point.y > Sunk ? Up : wheel.ground.normal;
    const float slip = std::max(std::fabs(wheel.wheelSpeed) - wheel.groundSpeed, 0.f);
    const float strength = Hold01(0.85f * wheel.softness + 0.15f * Hold01((slip - 0.5f) / 7.5f));
    if (wheel.groundSpeed > Rolls) return Dig(track, wheel, at, normal, strength);

    track.joined = false;    // it spins on the spot, and digs a hole now and then
    const bool digs = std::fabs(wheel.throttle) > Pressed && std::fabs(wheel.wheelSpeed) > 0.45f;
    if (!digs || Clock().Now() < track.nextMark) return;
    const Vec3 ahead = Along(wheel, normal), side = Normal(Cross(normal, ahead)) * (0.55f * wheel.markWidth);
    MudSection({at - ahead * HalfHole, at + ahead * HalfHole, side, side, 0, 2 * HalfHole, strength});
    track.nextMark = Clock().Now() + BetweenHoles;
}

void WheelMudEffects::Dig(Track& track, const MudWheel& wheel, Vec3 at, Vec3 normal, float strength)
{
    const Vec3 way = at - track.point;
    const float length = Length(way);
    const auto begin = [&] {
        track.joined = true, track.collider = *wheel.ground.collider;
        track.point = at, track.normal = normal, track.distance = 0;
    };
    const bool goesOn = track.joined && track.collider.Get() == wheel.ground.collider && length <= Jump &&
                        Dot(track.normal, normal) >= 0.85f;
    if (!goesOn) return begin();
    if (length < Shortest || Clock().Now() < track.nextMark) return;
    const Vec3 side = Normal(Cross(normal, way)) * (0.55f * wheel.markWidth);
    const Vec3 before = track.distance > 0 ? track.side : side;
    if (Dot(Normal(before), Normal(side)) < 0.2f) return begin();    // too sharp a turn for one piece
    MudSection({track.point, at, before, side, track.distance, length, strength});
    track.point = at, track.side = side, track.normal = normal, track.distance += length;
    track.nextMark = Clock().Now() + BetweenPieces;
}

/// The rut, and a bank on each side.
void WheelMudEffects::MudSection(const Cut& cut)
{
    const Engine::Vec2 along{cut.travelled / PictureLength, (cut.travelled + cut.length) / PictureLength};
    const auto strip = [&](float left, float right, Engine::Vec2 across, Bytes colour) {
        effects->Marks().Add({{cut.from + cut.fromSide * left, cut.from + cut.fromSide * right,
                               cut.to + cut.toSide * left, cut.to + cut.toSide * right},
                              across,
                              along,
                              colour,
                              ruts});
    };
    const Bytes bank = Opaque(EdgeTint, 0.15f + 0.17f * cut.strength);
    strip(Bottom, -Bottom, {0.12f, 0.88f}, Opaque(RutTint, 0.38f + 0.38f * cut.strength));
    strip(1, Bottom, {0, 0.12f}, bank);
    strip(-Bottom, -1, {0.88f, 1}, bank);
}

}
