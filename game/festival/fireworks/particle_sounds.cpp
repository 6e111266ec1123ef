/*
 * Derives sounds from what an emitter shows from outside: its particle count or whether it plays.
 * Each component keeps the value of the last frame and compares, so a death that a birth makes up
 * for within the same frame goes unnoticed.
 */
#include "game/festival/fireworks/particle_sounds.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Festival {

using namespace Engine;

COMPONENT(ChainCrackerAudio)
COMPONENT(ParticleDeathSound)
COMPONENT(SoundPlayerWithParticlePlay)

void ChainCrackerAudio::Started()
{
    ps = object.Get<Particles::Emitter>();
    if (ps) previousParticleCount = ps->Count();
    if (!audioSource) Log::Warning("ChainCrackerAudio: AudioSource not assigned!", &object);
}

void ChainCrackerAudio::Frame()
{
    if (!ps) return;
    const int before = std::exchange(previousParticleCount, ps->Count());
    if (ps->Count() < before && audioSource && !std::exchange(isPlayed, true)) audioSource->Play();
}

void ParticleDeathSound::Started()
{
    windowStartTime = Clock().Now();
    if (particle_System) currentNumberOfParticles = particle_System->Count();
}

void ParticleDeathSound::Frame()
{
    if (!particle_System) return;
    const double now = Clock().Now();
    const int died = std::exchange(currentNumberOfParticles, particle_System->Count()) - particle_System->Count();
    if (died <= 0) return;
    // A window starts anew with the first death after its time is up. With a limit of 5, twenty
    // deaths at once fill it far beyond, and it stays silent until the next window.
    if (now - windowStartTime >= minTimeBetweenSounds) windowStartTime = now, deathsInCurrentWindow = 0;
    deathsInCurrentWindow += died;
    if (now - lastSoundTime < minTimeBetweenSounds || deathsInCurrentWindow > maxDeathsPerWindow) return;
    if (audioSource) audioSource->PlayOnce(deathSound);
    lastSoundTime = now;
}

void SoundPlayerWithParticlePlay::Created()
{
    wasPlaying = particleSystemToWatch && particleSystemToWatch->IsPlaying();
}

void SoundPlayerWithParticlePlay::Frame()
{
    if (!particleSystemToWatch) return;
    const bool before = std::exchange(wasPlaying, particleSystemToWatch->IsPlaying());
    // Only the change from still to playing counts.
    if (before || !wasPlaying) return;
    for (const AudioEntry& entry : audioEntries) Start(Play(entry.source, entry.delaySeconds));
}

// Source and delay come by value, as the coroutine may still be waiting when the caller's entry is
// gone.
Sequence SoundPlayerWithParticlePlay::Play(Ref<Audio::Sound> source, float delay)
{
    if (delay > 0) co_await Seconds(delay);
    if (source) source->Play();
}

}
