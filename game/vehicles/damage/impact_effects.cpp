#include "game/vehicles/damage/impact_effects.h"

namespace KelboGame::Vehicles {

using Engine::Colour;
using Engine::Dice;
using Engine::One;
using Engine::Up;
using Engine::Vec3;
using Engine::Particles::Particle;

namespace {

constexpr Colour Dust{0.48f, 0.45f, 0.41f, 0.55f}, Spark{1, 0.72f, 0.26f, 0.95f}, Steel{0.2f, 0.22f, 0.23f},
    Steam{0.93f, 0.95f, 0.97f, 0.5f};
constexpr float Sparks = 0.35f, Splinters = 0.4f;    // strengths above which there are any

Vec3 AnyTurn() { return Dice.InBall() * 180; }

/// A torn strip of sheet metal, one metre long.
Engine::Render::MeshRef Splinter()
{
    static const auto mesh = [] {
        auto made = std::make_shared<Engine::Render::Mesh>();
        made->name = "Splinter";
        made->positions = {{-0.5f, 0, -0.2f}, {0.05f, 0.16f, -0.3f}, {0.5f, -0.04f, 0.02f}, {0.02f, 0.1f, 0.26f}};
        made->parts = {{0, 1, 3, 1, 2, 3}};
        made->Update();
        return made;
    }();
    return mesh;
}

/// The first triangle of a pane, as large as a unit.
Engine::Render::MeshRef Chip(const Engine::Render::Mesh& pane)
{
    if (pane.parts.empty() || pane.parts[0].size() < 3) return nullptr;
    Vec3 corners[3], middle;
    for (std::size_t i = 0; i < 3; i++) middle += (corners[i] = pane.positions[pane.parts[0][i]]) / 3;
    float farthest = 0.001f;
    for (const Vec3 corner : corners) farthest = std::max(farthest, Distance(corner, middle));
    auto chip = std::make_shared<Engine::Render::Mesh>();
    chip->name = "Chip of glass";
    for (const Vec3 corner : corners) chip->positions.push_back((corner - middle) / farthest);
    chip->parts = {{0, 1, 2}};
    chip->Update();
    return chip;
}

}

ImpactEffects::Emitter& ImpactEffects::Make(Engine::Ref<Emitter>& emitter, const char* name, const char* film, int most,
                                            bool solid)
{
    if (!emitter) {
        emitter = owner.world.Create(name, &owner.object).Add<Emitter>();
        emitter->film = Engine::Load<Engine::Render::Film>(film);
        emitter->most = most, emitter->loops = false;
        emitter->gravity = solid ? 1 : 0.12f;
        emitter->fade.keys = {{0, 1}, {1, 0}};
        if (solid) emitter->look = Emitter::Solid;
    }
    emitter->Play();
    return *emitter;
}

void ImpactEffects::Strike(Vec3 point, Vec3 inward, float strength)
{
    const int count = int(std::nearbyint(strength * 20)) + 6;
    Emitter& dusty = Make(dust, "Dust of blows", "particles/dust", 32);
    Emitter& glowing = Make(sparks, "Sparks of blows", "particles/spark", 20);
    for (int i = 0; i < count; i++) {
        const Vec3 way = Dice.InBall() * (2 * strength + 1) - inward * Dice.Between(0.3f, 2);
        const float size = Dice.Between(0.08f, 0.22f) * (strength + 1);
        dusty.Emit({.position = point,
                    .velocity = way,
                    .life = Dice.Between(0.55f, 1.2f),
                    .size = One * size,
                    .turn = {0, 0, Dice.Between(0, 360)},
                    .colour = Dust});
        if (strength > Sparks && i < 8)
            glowing.Emit({.position = point, .velocity = way * 2, .life = 0.2f, .size = One * 0.018f, .colour = Spark});
    }
    if (strength <= Splinters) return;
    Emitter& steel = Make(fragments, "Splinters of blows", "particles/chip", 32, true);
    steel.mesh = Splinter();
    for (int i = 0; i < 12; i++)
        steel.Emit({.position = point,
                    .velocity = Up - inward * 3 + Dice.InBall() * 4,
                    .life = 1.8f,
                    .size = One * Dice.Between(0.018f, 0.05f),
                    .turn = AnyTurn(),
                    .colour = Steel});
}

void ImpactEffects::Shatter(const Engine::Render::Mesh* pane, Vec3 point, Vec3 inward)
{
    Emitter& glass = Make(shards, "Chips of glass", "particles/chip", 48, true);
    if (!glass.mesh && pane) glass.mesh = Chip(*pane);
    for (int i = 0; i < 28; i++)
        glass.Emit({.position = point,
                    .velocity = inward * 2 + Dice.InBall() * 3 + Up,
                    .life = Dice.Between(0.4f, 1.1f),
                    .size = One * Dice.Between(0.025f, 0.07f),
                    .turn = AnyTurn()});
}

void ImpactEffects::Smoke(Vec3 point, int puffs, bool vented)
{
    Emitter& steam = Make(smoke, "Pooled coolant smoke", "particles/smoke", 28);
    steam.ring = true;          // or a driving car's would end where it was hit
    steam.gravity = -0.025f;    // it rises
    steam.growth.keys = {{0, 0.75f}, {1, 3.4f}};
    steam.fade.keys = {{0, 0}, {0.12f, 1}, {0.45f, 0.5f}, {1, 0}};
    const Vec3 aside = owner.object.Rotation() * Engine::Right * 0.09f;
    for (int i = 0; i < puffs; i++) {
        const Vec3 way = Up * Dice.Between(0.3f, 0.6f) + (vented ? Up * 0.29f : Vec3{}) + aside;
        steam.Emit({.position = point + Dice.InBall() * 0.14f,
                    .velocity = way,
                    .life = 2.8f,
                    .size = One * Dice.Between(0.22f, 0.45f),
                    .turn = {0, 0, Dice.Between(0, 360)},
                    .colour = Steam});
    }
}

void ImpactEffects::Stop()
{
    for (const auto& emitter : {dust, sparks, fragments, smoke, shards})
        if (emitter) emitter->Stop(), emitter->Clear();
}

int ImpactEffects::Count() const
{
    int count = 0;
    for (const auto& emitter : {dust, sparks, fragments, smoke, shards}) count += emitter ? emitter->Count() : 0;
    return count;
}

}
