#pragma once

#include "engine/particles/emitter.h"

namespace KelboGame::Festival {

/// Parts of a cracker that go some time after its particles have begun to play.
class ShortLivedParts : public Engine::Component {
public:
    // set in the scene; seconds, 0: never
    float disableDelay = 2, destroyDelay = 5;
    Engine::Ref<Engine::Object> objectToDisable, objectToDestroy;

protected:
    void CountDown();
    Engine::Ref<Engine::Particles::Emitter> ps;

private:
    Engine::Sequence Disable();
    Engine::Sequence DestroyLater();
};

/// Sets off a cracker of particles, and clears it away: what is left of it shrinks, and parts of it go.
class After_Ignited final : public ShortLivedParts {
public:
    // set in the scene
    bool enableScaleOut = true;
    float scaleOutStartDelay = 1;    // seconds
    float scaleOutSpeed = 2;         // share of its size that goes in a second
    Engine::Ref<Engine::Object> objectToScale;
    Engine::Ref<Engine::Particles::Emitter> overrideParticleSystem;    // else that of its own object, or the next below

    void Ignite();

    void Created() override;
    void Enabled() override;
    void Started() override;

private:
    Engine::Sequence Watch();
    Engine::Sequence ScaleOut();

    Engine::Vec3 originalScale;
    bool hasTriggered = false;

public:
    FIELDS(After_Ignited, disableDelay, destroyDelay, scaleOutStartDelay, scaleOutSpeed, enableScaleOut,
           objectToDisable, objectToDestroy, objectToScale, overrideParticleSystem)
};

/// The same for a part that has particles of its own; it goes itself when nothing else is named.
class DisableWithDelay final : public ShortLivedParts {
public:
    void Enabled() override;
    void Started() override;

private:
    Engine::Sequence Watch();

public:
    FIELDS(DisableWithDelay, disableDelay, destroyDelay, objectToDisable, objectToDestroy)
};

/// Plays the particles of its object by itself, for who looks at a template as it is.
class Auto_Play_Firework final : public Engine::Component {
public:
    bool autoPlay = true;
    float delay = 2;    // seconds

    void Started() override;

private:
    Engine::Sequence Play();

public:
    FIELDS(Auto_Play_Firework, autoPlay, delay)
};

}
