#pragma once

#include "engine/particles/emitter.h"

namespace KelboGame::Festival {

/// A chain of crackers: each is a particle. They are all there before somebody lights it, and end one after another.
class ParticleSpeedController final : public Engine::Component {
public:
    static constexpr int StepsAFrame = 32, MostSteps = 6000;
    static constexpr float StepLength = 0.02f;    // seconds

    // set in the scene
    bool autoPlay = true;                                       // lights itself; else it waits for IgniteFromGame
    Engine::Ref<Engine::Particles::Emitter> particleSystem1;    // counts the crackers
    Engine::Ref<Engine::Particles::Emitter> particleSystem2, particleSystem3;    // run along; the third may be missing
    Engine::Ref<Engine::Particles::Emitter> particleSystem4;                     // only until the chain is complete
    int maxparticles = 100;
    float destroyDelay = 2;    // seconds after it was lit

    bool IsPrepared() const { return isPaused && isResumeable && !isResumed; }
    bool IgniteFromGame();
    float Burnt() const;    // share of its crackers that are gone

    void Started() override;
    void Frame() override;

private:
    Engine::Sequence PrepareChain();
    void ResumeChain();
    template<class Call> void Each(Call call)
    {
        for (const auto& system : {particleSystem1, particleSystem2, particleSystem3})
            if (system) call(*system);
    }

    bool isPaused = false, isResumeable = false, isResumed = false, manualPreparation = false;

public:
    FIELDS(ParticleSpeedController, autoPlay, particleSystem1, particleSystem2, particleSystem3, particleSystem4,
           maxparticles, destroyDelay, IsPrepared, Burnt)
};

}
