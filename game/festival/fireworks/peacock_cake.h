#pragma once

#include "engine/audio/sound.h"
#include "engine/core/event.h"
#include "engine/particles/emitter.h"

#include <array>

namespace KelboGame::Festival {

/// Five mouths fire coloured comets in phrases of five, like a peacock that opens its tail. Each comet opens into a tip
/// where and when its launch has foreseen it.
class PeacockCake final : public Engine::Component {
public:
    using Emitter = Engine::Particles::Emitter;
    using Sound = Engine::Audio::Sound;
    enum Display { Sweep, Parallel, Mix };
    static constexpr int PoolSize = 48;

    // set in the scene, all of it
    Display display = Sweep;
    std::vector<Engine::Ref<Engine::Object>> mouths;                            // from left to right
    Engine::Ref<Emitter> comets, crossingLeft, crossingRight, flightGlitter;    // on their way
    Engine::Ref<Emitter> glitter, stars, willow, aerialFlash, aerialSmoke;      // tips
    Engine::Ref<Emitter> muzzleFlash, muzzleSmoke, muzzleSparks;
    Engine::Ref<Sound> launchAudio, crackleAudio, burstAudio;

    void Prepare(bool muteAudio);    // throws when something is missing
    bool Begin();                    // false until it is prepared, and once it has begun

    static float DetailDensity();    // falls with the displays that burn at the same time

    int ShotCount() const { return display == Mix ? 400 : 300; }
    int Mode() const;    // of the phrase that plays

    // so far
    int ShotsLaunched() const { return shotsLaunched; }
    int TipsTriggered() const { return tipsTriggered; }
    int LaunchSounds() const { return launches.played; }
    int CrackleSounds() const { return crackles.played; }
    int BurstSounds() const { return bursts.played; }
    int LastStyle() const { return lastStyle; }    // of a tip: glitter, willow, stars
    int LastLaunchMode() const { return lastMode; }
    Engine::Vec3 LastLaunchAcceleration() const { return lastPush; }    // to the side, of crossing comets

    Engine::Event<int, Engine::Vec3, Engine::Vec3, float> ShotFired;    // its number, from where, how fast, seconds
    Engine::Event<int, Engine::Vec3> TipOpened;                         // of which shot, and where

    void Frame() override;
    void Disabled() override;

private:
    struct Break {    // a tip that is to open
        bool active = false;
        double born = 0, time = 0;    // game time
        Engine::Vec3 origin, velocity, acceleration, point;
        Engine::Colour colour;
        int style = 0, shot = 0;
    };
    struct Shot {
        Engine::Vec3 velocity, push;    // the second besides its weight
        Emitter* comet;
    };

    float Vary(float extent);    // up to so much more or less
    void NewPhrase();
    void Launch(double now);
    void FireShot(double now, int mode, int slot);
    Shot Aim(int mode, int mouth);
    void OpenTip(const Break& tip, double now);
    void EmitFlightGlitter(double now);
    struct Voice {    // one of the three sounds, which doesn't follow itself too soon
        double next = 0;
        int played = 0;
    };
    void Play(Sound& sound, float pitch, Voice& voice, double pause);
    bool InFinale() const;

    std::array<Break, PoolSize> pending;
    int pendingCount = 0;
    bool prepared = false, started = false, registered = false;
    double nextAt = 0, finishAt = 0, nextFlightSpark = 0;
    Voice launches, crackles, bursts;
    int group = 0, step = 0;                                // phrases, and shots of this one
    float groupLean = 0, groupSpeed = 0, groupDepth = 0;    // degrees; m/s
    int shotsLaunched = 0, tipsTriggered = 0, lastStyle = 0, lastMode = 0;
    Engine::Vec3 lastPush;
    std::uint32_t randomState = 1;

    static inline int activeDisplays = 0;

public:
    FIELDS(PeacockCake, display, mouths, comets, crossingLeft, crossingRight, flightGlitter, glitter, stars, willow,
           aerialFlash, aerialSmoke, muzzleFlash, muzzleSmoke, muzzleSparks, launchAudio, crackleAudio, burstAudio,
           ShotsLaunched, TipsTriggered, LaunchSounds, CrackleSounds, BurstSounds, LastStyle, LastLaunchMode)
};

}
