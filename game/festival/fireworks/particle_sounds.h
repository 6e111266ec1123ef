#pragma once

#include "engine/audio/sound.h"
#include "engine/particles/emitter.h"

namespace KelboGame::Festival {

/// Plays its sound once, when the first particle of its object has ended.
class ChainCrackerAudio final : public Engine::Component {
public:
    Engine::Ref<Engine::Audio::Sound> audioSource;

    void Started() override;
    void Frame() override;

private:
    Engine::Ref<Engine::Particles::Emitter> ps;
    int previousParticleCount = 0;
    bool isPlayed = false;

public:
    FIELDS(ChainCrackerAudio, audioSource)
};

/// A short sound for particles that end, as long as they end one by one: a whole burst stays silent.
class ParticleDeathSound final : public Engine::Component {
public:
    Engine::Ref<Engine::Particles::Emitter> particle_System;
    Engine::Ref<Engine::Audio::Sound> audioSource;
    Engine::Asset<Engine::Audio::Clip> deathSound;
    float minTimeBetweenSounds = 0.4f;    // seconds; deaths are counted over as long
    int maxDeathsPerWindow = 5;

    void Started() override;
    void Frame() override;

private:
    int currentNumberOfParticles = 0, deathsInCurrentWindow = 0;
    double lastSoundTime = -999, windowStartTime = 0;

public:
    FIELDS(ParticleDeathSound, particle_System, audioSource, deathSound, minTimeBetweenSounds, maxDeathsPerWindow)
};

/// Sounds that begin with the particles, each time anew.
class SoundPlayerWithParticlePlay final : public Engine::Component {
public:
    struct AudioEntry {
        Engine::Ref<Engine::Audio::Sound> source;
        float delaySeconds = 0;

        FIELDS(AudioEntry, source, delaySeconds)
    };
    Engine::Ref<Engine::Particles::Emitter> particleSystemToWatch;
    std::vector<AudioEntry> audioEntries;

    void Created() override;
    void Frame() override;

private:
    Engine::Sequence Play(Engine::Ref<Engine::Audio::Sound> source, float delay);
    bool wasPlaying = false;

public:
    FIELDS(SoundPlayerWithParticlePlay, particleSystemToWatch, audioEntries)
};

}
