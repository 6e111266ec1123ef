#include "game/vehicles/mud/mud_foot_effects.h"

#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "game/base/mobile_device_quality.h"
#include "game/character/third_person_motor.h"
#include "game/vehicles/front_plot_mud.h"

namespace KelboGame::Vehicles {

using Engine::Vec3;
using Engine::Particles::Emitter;
using Engine::Particles::Particle;

COMPONENT(MudFootEffects)

namespace {

constexpr int RoomyMb = 4500;                             // of memory: more prints and drops
constexpr float Stride = 0.62f, RunningStride = 1.05f;    // metres
constexpr float Runs = 3;                                 // m/s
constexpr float FromMiddle = 0.11f;                       // metres to each foot
constexpr float Firm = 0.08f;                             // a softness that takes no prints

}

void MudFootEffects::Created()
{
    motor = object.Get<Character::ThirdPersonMotor>();
    const int memory = MobileDeviceQuality::MemoryMb();
    const bool roomy = memory <= 0 || memory > RoomyMb;
    prints = Build("Mud footprints", "Offroad/MudFootprints", roomy ? 24 : 14);
    prints->look = Emitter::Flat;
    prints->sortOffset = 2;
    prints->fade.keys = {{0, 0.85f}, {0.55f, 0.7f}, {1, 0}};
    splash = Build("Mud foot splash", "Offroad/MudDroplets", roomy ? 48 : 24);
    splash->look = Emitter::Stretched;
    splash->gravity = 1.6f;
    splash->lengthBySize = 1.4f, splash->lengthBySpeed = 0.04f;
    splash->fade.keys = {{0, 1}, {0.6f, 0.8f}, {1, 0}};
    lastStep = object.Position();
}

Emitter& MudFootEffects::Build(const char* name, const char* film, int budget)
{
    auto& emitter = world.Create(name).Add<Emitter>();
    emitter.film = Engine::Load<Engine::Render::Film>(film);
    emitter.most = budget;
    emitter.ring = true;
    return emitter;
}

void MudFootEffects::Destroyed()
{
    for (const auto& emitter : {prints, splash})
        if (emitter) Engine::Destroy(emitter->object);
}

void MudFootEffects::LateFrame()
{
    if (!motor || !motor->Live() || !motor->Grounded()) {
        armed = false;
        return;
    }
    const Vec3 here = object.Position(), way = Engine::OnPlane(here - lastStep, Engine::Up);
    if (!std::exchange(armed, true)) lastStep = here;
    else if (Length(way) >= (motor->GroundSpeed() > Runs ? RunningStride : Stride)) Step(Normal(way));
}

void MudFootEffects::Step(Vec3 way)
{
    lastStep = object.Position();
    leftFoot = !leftFoot;
    const auto ground = Engine::Physics::Space::Of(world).Ray(lastStep + Engine::Up * 0.6f, -Engine::Up, 1.4f,
                                                              {Engine::Physics::AllLayers});
    const float softness = ground ? FrontPlotMud::Sample(ground) : 0;
    if (softness <= Firm) return;
    const Vec3 foot = ground.point + Cross(Engine::Up, way) * (leftFoot ? -FromMiddle : FromMiddle);
    Print(foot, way, softness);
    Splash(foot, way, softness);
}

void MudFootEffects::Print(Vec3 foot, Vec3 way, float softness)
{
    prints->Emit({.position = foot + Engine::Up * 0.025f,
                  .life = PrintLife,
                  .size = {0.15f, 0.3f, 1},
                  .turn = {0, Engine::Heading(way), 0},
                  .colour = {0.13f, 0.085f, 0.05f, 0.55f + 0.35f * softness},
                  .share = leftFoot ? 0.f : 1.f});
}

void MudFootEffects::Splash(Vec3 foot, Vec3 way, float softness)
{
    const float speed = motor->GroundSpeed();
    for (int drops = speed > Runs ? 7 : 4; drops > 0; drops--) {
        const Vec3 up = Normal(Engine::Dice.InBall() + Engine::Up * 1.4f);
        const float size = Engine::Dice.Between(0.035f, 0.08f);
        splash->Emit(
            {.position = foot + Engine::Up * 0.04f,
             .velocity = way * (speed * 0.25f) + up * (Engine::Dice.Between(1.1f, 2.4f) * (0.8f + 0.5f * softness)),
             .life = Engine::Dice.Between(0.32f, 0.55f),
             .size = Engine::One * size,
             .colour = {0.24f, 0.16f, 0.09f, 0.95f}});
    }
}

}
