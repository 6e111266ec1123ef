#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "game/devices/creator/drone_flight.h"
#include "game/devices/digital_life.h"
#include "game/devices/shell/device_shell.h"

/// Where the drone flies, and what stops it.
namespace KelboGame::Devices {

using namespace Engine;
using Physics::AllLayers;
using Physics::Collider;
using Physics::Hit;
using Physics::Space;
using Physics::Volume;

namespace {

constexpr float LongestStep = 0.05f;                                     // seconds
constexpr float Rising = 1.5f;                                           // seconds
constexpr Vec3 Hover{0, 3.2f, 1.8f}, Home{0, 1.9f, 0.6f};                // metres from him, as he looks
constexpr float AboveHim = 0.1f, Lands = 0.6f;                           // metres
constexpr float ReturnSpeed = 11, ReturnTurn = 120;                      // metres and degrees a second
constexpr float Ahead = 9, Aside = 7, Climb = 5;                         // metres a second at full stick
constexpr float Turns = 75, Tilts = 40, Follows = 4;                     // degrees a second; times a second
constexpr float HighestTilt = -10, LowestTilt = 80;                      // degrees
constexpr float Radius = 0.32f, Room = 0.05f;                            // metres
constexpr float Clearance = 0.9f, ProbeAbove = 0.5f, ProbeLength = 3;    // metres above ground
constexpr float Lean = 2.2f, MostLean = 18;                              // degrees for each metre a second; at most
constexpr Vec3 LensAt{0, -0.07f, 0.16f};
constexpr float SpinsUp = 1.6f, SpinSpeed = 2600;    // a second; degrees a second

}

void DroneFlight::Frame()
{
    const float dt = std::min(Clock().Delta(), LongestStep);
    if (!Airborne() || !body || dt <= 0) return;
    flown += dt;
    SpinRotors(dt);
    if (phase == Phase::Launching && flown < InHand) return;
    const Vec3 at = body->Position();
    if (phase == Phase::Returning) {
        const Vec3 home = BesideHim(Home, at);
        if (Engine::Distance(at, home) < Lands) return Land();
        Place(Return(at, home, dt));
    } else Place(phase == Phase::Launching ? Rise(at) : Steer(at, dt));
    Measure();
    if (phase == Phase::Launching && flown >= InHand + Rising) phase = Phase::Flying;
}

void DroneFlight::Land()
{
    Stow();
    life->Notify("Drone landed.");
    life->Shell().Render();
}

void DroneFlight::SpinRotors(float dt)
{
    spin = Towards(spin, 1, SpinsUp * dt);
    for (std::size_t i = 0; i < rotors.size(); i++)
        if (rotors[i])
            rotors[i]->SetLocalRotation(rotors[i]->LocalRotation() *
                                        Turn((i % 2 ? -1 : 1) * SpinSpeed * spin * dt, Up));
}

Vec3 DroneFlight::Rise(Vec3 at)
{
    const float dt = std::min(Clock().Delta(), LongestStep), share = Smooth((flown - InHand) / Rising);
    return at + (BesideHim(Hover, at) - at) * Hold01(2.2f * dt + 0.04f * share);
}

/// Over what stands in its way. Who has gone indoors meanwhile gets it through the roof.
Vec3 DroneFlight::Return(Vec3 at, Vec3 home, float dt)
{
    Vec3 way = home - at;
    const Vec3 over = Flat(way);
    yaw += Engine::Hold(Wrap(Heading(way) - yaw), -ReturnTurn * dt, ReturnTurn * dt);
    if (Length(over) > AboveHim && !Free(at, way)) way = Free(at, over) ? over : Up;
    return at + Shorten(way, ReturnSpeed * dt);
}

/// Above his head where a wall keeps it from there.
Vec3 DroneFlight::BesideHim(Vec3 place, Vec3 from) const
{
    const Vec3 there = Player().ToWorld().Point(place);
    return Free(from, there - from) ? there : Player().Position() + Up * place.y;
}

/// Of all that stays where it is.
bool DroneFlight::Free(Vec3 at, Vec3 way) const
{
    const auto stays = [](const Collider& part) { return !part.Body() && part.Form() != Physics::Shape::Walker; };
    return !Space::Of(world).Sweep(Volume::Ball(at, Radius), Normal(way), Length(way), {AllLayers, false, stays});
}

Vec3 DroneFlight::Steer(Vec3 at, float dt)
{
    yaw += Lift.x * Turns * dt;
    pitch = Engine::Hold(pitch + Tilt * Tilts * dt, HighestTilt, LowestTilt);
    const Vec3 wanted = Turn(yaw, Up) * Vec3{Aside * Move.x, 0, Ahead * Move.y} + Up * Climb * Lift.y;
    velocity += (wanted - velocity) * Ease(Follows, dt);
    return KeepOffGround(KeepInRange(Pass(at, velocity * dt)));
}

/// What it touches already only stops it on the way in: it would hang in a wall for ever.
Vec3 DroneFlight::Pass(Vec3 at, Vec3 way)
{
    const float length = Length(way);
    if (length <= 0.0001f) return at;
    const auto others = [this](const Collider& part) { return !part.object.IsUnder(Player()); };
    std::array<Hit, 8> hits;
    const std::size_t count =
        Space::Of(world).Sweeps(Volume::Ball(at, Radius), Normal(way), length + Room, {AllLayers, false, others}, hits);
    for (const Hit& hit : std::span(hits).first(count)) {
        if (hit.depth > 0 && Dot(way, hit.normal) >= 0) continue;
        velocity = OnPlane(velocity, hit.normal) * 0.5f;
        return at;
    }
    return at + way;
}

Vec3 DroneFlight::KeepInRange(Vec3 at)
{
    const Vec3 player = Player().Position(), apart = Flat(at - player), out = Normal(apart);
    if (Length(apart) > MaxRange) {
        at = Vec3{player.x, at.y, player.z} + out * MaxRange;
        velocity = OnPlane(velocity, out);
    }
    if (at.y > player.y + MaxHeight) {
        at.y = player.y + MaxHeight;
        velocity.y = std::min(velocity.y, 0.f);
    }
    return at;
}

Vec3 DroneFlight::KeepOffGround(Vec3 at)
{
    const auto others = [this](const Collider& part) { return !part.object.IsUnder(Player()); };
    const Hit ground = Space::Of(world).Ray(at + Up * ProbeAbove, -Up, ProbeLength, {AllLayers, false, others});
    if (!ground || ground.point.y + Clearance <= at.y) return at;
    at.y = ground.point.y + Clearance;
    velocity.y = std::max(velocity.y, 0.f);
    return at;
}

/// The body leans into its way, the lens stays level.
void DroneFlight::Place(Vec3 at)
{
    const Quat heading = Turn(yaw, Up);
    const Vec3 own = Inverse(heading) * velocity * Lean;
    const auto lean = [](float degrees) { return Engine::Hold(degrees, -MostLean, MostLean); };
    body->SetPlace({at, Euler(lean(own.z), yaw, lean(-own.x))});
    lens->SetPlace({at + heading * LensAt, heading * Turn(180, Up) * Turn(-pitch, Right)});
}

void DroneFlight::Measure()
{
    const Vec3 apart = body->Position() - Player().Position();
    distance = Length(Flat(apart)), height = std::max(apart.y, 0.f);
}

}
