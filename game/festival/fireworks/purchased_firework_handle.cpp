#include "game/festival/fireworks/purchased_firework_handle.h"

#include "engine/data/scene_file.h"
#include "game/base/mobile_device_quality.h"
#include "game/festival/fireworks/after_ignited.h"
#include "game/festival/fireworks/firework_tuning.h"
#include "game/festival/fireworks/multi_shot_cake.h"
#include "game/festival/fireworks/particle_sounds.h"
#include "game/festival/fireworks/particle_speed_controller.h"
#include "game/festival/fireworks/peacock_cake.h"

#include <cmath>

namespace KelboGame::Festival {

using namespace Engine;
using Particles::Emitter;

COMPONENT(PurchasedFireworkHandle)

namespace {

constexpr float ShortestFuse = 0.65f, LongestFuse = 2, LargeFuse = 3;    // seconds; the last one: of what flies high
constexpr double BurnsAtMost = 150;                                      // seconds after it was lit
constexpr float WickSeconds = 0.18f, WickRate = 24;

bool IsCracker(const Emitter& emitter)    // of a chain: all of them must be there
{
    return emitter.object.name == "ModelParticle1" || emitter.object.name == "ModelParticle2";
}

}

PurchasedFireworkHandle& PurchasedFireworkHandle::Prepare(const Object* effect, Object& parent, const Place& place,
                                                          const Setting& setting)
{
    if (!effect) throw std::invalid_argument("A firework needs a template.");
    if (!std::isfinite(setting.worldScale) || setting.worldScale <= 0)
        throw std::out_of_range("worldScale: A positive finite placement scale is required.");
    Object& wrapper = parent.world.Create("Purchased firework - " + effect->name, &parent);
    try {
        wrapper.SetActive(false);
        wrapper.SetPlace(place);
        wrapper.SetLocalScale(One * setting.worldScale);
        auto& handle = wrapper.Add<PurchasedFireworkHandle>();
        handle.Initialize(*effect, setting);
        wrapper.SetActive(true);
        return handle;
    } catch (...) {
        Destroy(wrapper);
        throw;
    }
}

void PurchasedFireworkHandle::Initialize(const Object& effect, const Setting& setting)
{
    root = world.Copy(effect, &object);
    root->SetLocalPlace({});
    root->SetActive(true);
    for (auto* alone : root->AllBelow<Auto_Play_Firework>(true)) alone->SetEnabled(false);
    cake = root->Get<MultiShotCake>(), peacock = root->Get<PeacockCake>(), chain = root->Get<ParticleSpeedController>();
    if (!cake && !peacock && !chain) {
        firework = root->Get<After_Ignited>();
        if (!firework || !root->Get<Emitter>())
            throw std::logic_error("Unsupported purchased firework root: " + effect.name);
    }
    if (chain) chain->autoPlay = false;
    if (chain && !Alike(setting.worldScale, 1))
        for (Emitter* emitter : root->AllBelow<Emitter>(true))
            if (IsCracker(*emitter)) emitter->scaling = Emitter::Chain;
    Fit(setting.muteAudio);
    if (cake) cake->Prepare(setting.muteAudio);
    if (peacock) peacock->Prepare(setting.muteAudio);

    const bool large = cake || peacock || effect.name.starts_with("Skyshot_");
    fuseDelay = large ? LargeFuse : Hold(setting.ignitionDelay, ShortestFuse, LongestFuse);
    FireworkTuning tuning(*root);
    tuning.ScaleFuses();
    if (root->name.starts_with("Rocket_")) tuning.ConfigureRocket(object.Rotation() * Forward);
    if (setting.fountainHeight > 0) tuning.ConfigureFountain(setting.fountainHeight);
    fuseParticles.assign(tuning.Fuses().begin(), tuning.Fuses().end());
    initialized = true;
}

void PurchasedFireworkHandle::Fit(bool mute)
{
    const int limit = ParticleLimitFor(MobileDeviceQuality::MemoryMb());
    for (Emitter* emitter : root->AllBelow<Emitter>(true))
        if (!IsCracker(*emitter)) emitter->most = std::min(emitter->most, limit);
    const auto keep = [this](const Asset<Audio::Clip>& clip) {
        if (!clip) return;
        clip->Load();
        clips.push_back(clip);
    };
    for (auto* sound : root->AllBelow<Audio::Sound>(true)) {
        sound->mute |= mute;
        sound->placed = 1, sound->doppler = 0;
        sound->min = 3, sound->max = 70;
        sound->priority = 160;
        keep(sound->clip);
    }
    for (const auto* ends : root->AllBelow<ParticleDeathSound>(true)) keep(ends->deathSound);
}

void PurchasedFireworkHandle::Enabled() { activationFrame = Clock().Frame(); }

bool PurchasedFireworkHandle::IsPrepared() const
{
    if (!initialized || IsIgnited() || !root || !root->InPlay()) return false;
    for (const auto& clip : clips)
        if (clip && clip->Now() == Audio::Clip::State::Loading) return false;
    return chain ? chain->IsPrepared() : Clock().Frame() > activationFrame;
}

bool PurchasedFireworkHandle::Ignite(Vec3 wickPoint)
{
    if (!IsPrepared()) return false;
    litAt = Clock().Now();
    fuseBurns = true;
    ignitionFrame = std::int64_t(Clock().Frame());
    if (chain) LightChainWick(wickPoint);
    else
        for (const auto& fuse : fuseParticles)
            if (fuse) fuse->Play(false);
    Start(BurnFuse());
    return true;
}

/// It burns in what the chain's own sparks wear.
void PurchasedFireworkHandle::LightChainWick(Vec3 at)
{
    const auto emitters = root->AllBelow<Emitter>(true);
    const auto sparks = std::ranges::find_if(
        emitters, [](const Emitter* emitter) { return emitter->object.name.starts_with("Sparks") && emitter->film; });
    if (sparks == emitters.end()) return;
    auto& wick = world.Create("Chain wick", &object).Add<Emitter>();
    wick.object.SetPlace({at, Turn(-90, Right)});
    wick.film = (*sparks)->film;
    wick.loops = false, wick.endsObject = true;
    wick.duration = fuseDelay;
    wick.life = WickSeconds, wick.speed = {0.15f, 0.45f}, wick.size = {0.014f, 0.029f};
    wick.rate = WickRate, wick.most = 8;
    wick.colour = {1, 0.68f, 0.22f};
    wick.scaling = Emitter::Shape;
    wick.form = Emitter::Cone, wick.radius = 0.003f, wick.angle = 35;
    wick.Play();
}

Sequence PurchasedFireworkHandle::BurnFuse()
{
    co_await Seconds(fuseDelay);
    if (!root) co_return;
    fuseBurns = false;
    payloadFrame = std::int64_t(Clock().Frame());
    PutOutFuse();
    if (peacock && !peacock->Begin()) throw std::logic_error("Prepared Peacock display could not start.");
    if (!peacock && cake && !cake->Begin()) throw std::logic_error("Prepared multi-shot cake could not start.");
    if (firework) firework->Ignite();
    if (!peacock && !cake && chain && !chain->IgniteFromGame()) {
        Log::Error("Prepared firework chain could not start", &object);
        co_return;
    }
    if (const auto call = std::exchange(OnPayload, nullptr)) call();
}

/// For good: what starts now plays all particles below it.
void PurchasedFireworkHandle::PutOutFuse()
{
    for (const auto& fuse : fuseParticles) {
        if (!fuse) continue;
        fuse->rate = 0, fuse->Stop(false);
        if (auto* hiss = fuse->object.Get<Audio::Sound>()) hiss->clip = {}, hiss->Stop();
    }
}

void PurchasedFireworkHandle::Frame()
{
    if (IsIgnited() && root && Clock().Now() - litAt > BurnsAtMost) Destroy(root);
}

}
