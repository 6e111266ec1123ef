#pragma once

#include "engine/audio/sound.h"
#include "engine/core/event.h"
#include "engine/particles/emitter.h"

namespace KelboGame::Festival {

/// A box of tubes that fires one shell after another, each to its own place above the box. Nothing in it is left to
/// chance: where, when and in which colour a shell bursts follows from its number.
class MultiShotCake final : public Engine::Component {
public:
    using Emitter = Engine::Particles::Emitter;
    using Sound = Engine::Audio::Sound;

    // set in the scene
    int shotCount = 10;
    float shotInterval = 1, flightSeconds = 1.75f, tailSeconds = 2.2f;
    float burstHeight = 64;    // metres above the tube
    int sparkleEvery = 0;      // the shells that only sparkle; 0: none
    std::vector<Engine::Ref<Engine::Object>> tubes;
    Engine::Ref<Emitter> shells, muzzleFlash, muzzleSmoke, muzzleSparks;
    std::vector<Engine::Ref<Emitter>> burstPatterns;    // three
    Engine::Ref<Emitter> ringCore, burstFlash, burstSmoke, sparkleBurst;
    Engine::Ref<Sound> launchAudio, burstAudio;

    void Prepare(bool muteAudio);    // throws when something is missing
    bool Begin();                    // false until it is prepared, and once it has begun

    struct Shell {
        double bursts = 0;    // game time
        Engine::Vec3 at;
        Engine::Colour colour;
    };
    const std::vector<Shell>& Shells() const { return planned; }    // the first ShotsLaunched of them hold
    int ShotsLaunched() const { return shotsLaunched; }
    int BurstsTriggered() const { return nextExplosion; }
    int LastBurstPattern() const { return lastBurstPattern; }    // 3: it only sparkled; -1: none yet
    Engine::Colour LastBurstColour() const { return lastBurstColour; }

    Engine::Event<int, Engine::Vec3> ShotFired, ShellBurst;    // of which shell, and where

    void Frame() override;
    void Disabled() override;

private:
    void Check() const;
    void FireShot(double now);
    void EmitBurst(int shell, double now);

    std::vector<Shell> planned;
    bool prepared = false, started = false;
    double nextShotAt = 0, finishAt = 0;
    int shotsLaunched = 0, nextExplosion = 0, lastBurstPattern = -1;
    Engine::Colour lastBurstColour;

public:
    FIELDS(MultiShotCake, shotCount, shotInterval, flightSeconds, burstHeight, tailSeconds, sparkleEvery, tubes, shells,
           muzzleFlash, muzzleSmoke, muzzleSparks, burstPatterns, ringCore, burstFlash, burstSmoke, sparkleBurst,
           launchAudio, burstAudio, ShotsLaunched, BurstsTriggered)
};

}
