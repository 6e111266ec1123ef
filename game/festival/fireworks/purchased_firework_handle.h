#pragma once

#include "engine/audio/clip.h"
#include "engine/core/component.h"

#include <functional>

namespace Engine::Particles {
class Emitter;
}

namespace KelboGame::Festival {

class After_Ignited;
class MultiShotCake;
class ParticleSpeedController;
class PeacockCake;

/// A cracker that somebody has set down, until it has burnt out:
///     auto& cracker = PurchasedFireworkHandle::Prepare(item->LoadEffect(world), parent, place, {.worldScale = 1});
///     ... once cracker.IsPrepared(): cracker.OnPayload = ..., cracker.Ignite(fusePoint);
///     ... once cracker.IsFinished(), or whenever it isn't wanted any more: Destroy(cracker.object);
class PurchasedFireworkHandle final : public Engine::Component {
public:
    struct Setting {
        bool muteAudio = false;
        float worldScale = 1;
        float ignitionDelay = 1.05f;    // seconds that the fuse burns, within limits
        float fountainHeight = 0;       // metres that its sparks rise; 0: it is no fountain
    };

    /// A new object below `parent`, with its own copy of the template. Throws when it can't be one, and leaves nothing.
    static PurchasedFireworkHandle& Prepare(const Engine::Object* effect, Engine::Object& parent,
                                            const Engine::Place& place, const Setting& setting);
    static constexpr int EnoughMemory = 6501;    // MB: phones with less burn fewer and smaller ones
    static int ParticleLimitFor(int memoryMb) { return memoryMb < EnoughMemory ? 384 : 768; }    // of each emitter

    /// False until it is prepared, and once it is lit. A chain catches fire at this point.
    bool Ignite(Engine::Vec3 wickPoint);
    bool Ignite() { return Ignite(object.Position()); }
    std::function<void()> OnPayload;    // once, when the fuse has burnt down

    Engine::Object* Root() const { return root.Get(); }    // what burns; none when all is over
    bool IsPrepared() const;
    bool IsIgnited() const { return ignitionFrame >= 0; }
    bool IsFuseBurning() const { return fuseBurns; }
    bool IsFinished() const { return initialized && !root; }
    std::int64_t IgnitionFrame() const { return ignitionFrame; }    // -1 until then
    std::int64_t PayloadFrame() const { return payloadFrame; }

    void Enabled() override;
    void Frame() override;

private:
    void Initialize(const Engine::Object& effect, const Setting& setting);
    void Fit(bool mute);    // for phones
    void LightChainWick(Engine::Vec3 at);
    Engine::Sequence BurnFuse();
    void PutOutFuse();

    Engine::Ref<Engine::Object> root;
    Engine::Ref<ParticleSpeedController> chain;
    Engine::Ref<MultiShotCake> cake;
    Engine::Ref<PeacockCake> peacock;
    Engine::Ref<After_Ignited> firework;
    std::vector<Engine::Ref<Engine::Particles::Emitter>> fuseParticles;
    std::vector<Engine::Asset<Engine::Audio::Clip>> clips;

    bool initialized = false, fuseBurns = false;
    std::uint64_t activationFrame = UINT64_MAX;
    std::int64_t ignitionFrame = -1, payloadFrame = -1;
    double litAt = 0;
    float fuseDelay = 0;

public:
    FIELDS(PurchasedFireworkHandle, IsPrepared, IsIgnited, IsFuseBurning, IsFinished)
};

}
