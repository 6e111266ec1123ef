/*
 * Builds a chain of particles up to maxparticles, halts it there and lets it burn on demand. With
 * autoPlay the emitters run normally and Frame resumes them as soon as the chain is full;
 * otherwise PrepareChain steps them ahead and IgniteFromGame resumes them. The flags move one way,
 * so a chain is lit once.
 */
#include "game/festival/fireworks/particle_speed_controller.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Festival {

using namespace Engine;
using Particles::Emitter;

COMPONENT(ParticleSpeedController)

void ParticleSpeedController::Started()
{
    if (!autoPlay) {
        Start(PrepareChain());
        return;
    }
    Each([](Emitter& system) { system.Play(); });
    if (particleSystem4) particleSystem4->Play();
}

Sequence ParticleSpeedController::PrepareChain()
{
    // Keeps Frame out while the chain is being built, and is undone however the coroutine ends.
    const Restore building(manualPreparation, true);
    if (!particleSystem1 || !particleSystem2 || maxparticles <= 0) {
        Log::Error("Firework chain has invalid preparation references: " + object.name, &object);
        co_return;
    }
    if (particleSystem4) particleSystem4->Stop(false), particleSystem4->Clear(false);
    Each([](Emitter& system) { system.Restart(); });
    co_await NextFrame();
    int steps = 0;
    const auto isShort = [this, &steps] { return particleSystem1->Count() < maxparticles && steps < MostSteps; };
    while (isShort()) {
        // Spreads the work: 32 steps of 0.02 s advance the chain by 0.64 s a frame, and the limit
        // of 6000 steps equals 120 s.
        for (int i = 0; i < StepsAFrame && isShort(); i++, steps++)
            Each([](Emitter& system) { system.Step(StepLength); });
        if (isShort()) co_await NextFrame();
    }
    if (particleSystem4) particleSystem4->Stop(false), particleSystem4->Clear(false);
    if (particleSystem1->Count() >= maxparticles) isResumeable = isPaused = true;
    else
        Log::Error("Firework chain preparation exceeded " + std::to_string(MostSteps) + " steps: " + object.name +
                       "; particles=" + std::to_string(particleSystem1->Count()) + "/" + std::to_string(maxparticles) +
                       "; simulationTime=" + std::to_string(float(steps) * StepLength),
                   &object);
}

void ParticleSpeedController::Frame()
{
    // isPaused is never taken back, so what follows happens once.
    if (manualPreparation || isPaused || !particleSystem1 || particleSystem1->Count() < maxparticles) return;
    Each([](Emitter& system) { system.Pause(); });
    isResumeable = isPaused = true;
    if (autoPlay) ResumeChain();
    else if (particleSystem4) particleSystem4->Stop(), particleSystem4->Clear();
}

bool ParticleSpeedController::IgniteFromGame()
{
    if (!IsPrepared()) return false;
    ResumeChain();
    return isResumed;
}

void ParticleSpeedController::ResumeChain()
{
    if (isResumed || !isResumeable) return;
    Each([](Emitter& system) { system.timeSpeed = 1, system.Play(); });
    if (particleSystem4) particleSystem4->Clear(), particleSystem4->Stop();
    isResumed = true;
    // The delay runs from the lighting, so it must cover the whole burning.
    world.DestroyAfter(object, destroyDelay);
}

float ParticleSpeedController::Burnt() const
{
    // With 100 crackers at the start and 75 left this is 0.25.
    return isResumed && particleSystem1 ? 1 - float(particleSystem1->Count()) / float(maxparticles) : 0;
}

}
