/*
 * Waits for a cracker's particles to play, then shrinks and removes parts of it on timers. The two
 * watching components poll their emitter in a coroutine and then call the shared CountDown, which
 * skips objects that aren't set by then. After_Ignited also keeps the scale found at its start, so
 * that enabling it again undoes the shrinking.
 */
#include "game/festival/fireworks/after_ignited.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Festival {

using namespace Engine;
using Particles::Emitter;

COMPONENT(After_Ignited)
COMPONENT(DisableWithDelay)
COMPONENT(Auto_Play_Firework)

static constexpr float Gone = 0.01f;    // of the scale

// Both delays run side by side from the same moment: with 2 and 5 seconds, the second object goes
// 3 seconds after the first.
void ShortLivedParts::CountDown()
{
    if (disableDelay > 0 && objectToDisable) Start(Disable());
    if (destroyDelay > 0 && objectToDestroy) Start(DestroyLater());
}

Sequence ShortLivedParts::Disable()
{
    co_await Seconds(disableDelay);
    if (objectToDisable) objectToDisable->SetActive(false);
}

Sequence ShortLivedParts::DestroyLater()
{
    co_await Seconds(destroyDelay);
    Destroy(objectToDestroy);
}

void After_Ignited::Created()
{
    ps = overrideParticleSystem ? overrideParticleSystem : Ref<Emitter>(object.Below<Emitter>(true));
    if (!ps) Log::Error("Skyshot_Type_1: No ParticleSystem component found on " + object.name + " or its children.");
}

void After_Ignited::Enabled()
{
    hasTriggered = false;
    // The stored scale is zero until Started has run, and setting that would make the object
    // vanish.
    if (objectToScale && !Alike(originalScale, Vec3{})) objectToScale->SetLocalScale(originalScale);
}

void After_Ignited::Started()
{
    if (objectToScale) originalScale = objectToScale->LocalScale();
    Start(Watch());
}

void After_Ignited::Ignite()
{
    if (!ps) ps = object.Get<Emitter>();
    if (ps) ps->Play();
}

Sequence After_Ignited::Watch()
{
    co_await NextFrame();
    co_await Until([this] { return ps && ps->IsPlaying() && !hasTriggered; });
    hasTriggered = true;
    if (enableScaleOut && objectToScale) Start(ScaleOut());
    CountDown();
}

Sequence After_Ignited::ScaleOut()
{
    co_await Seconds(scaleOutStartDelay);
    while (objectToScale && objectToScale->LocalScale().x > Gone) {
        // Takes a share of what is left, so the size alone would never reach zero and Gone has to
        // end the loop. At speed 2 it falls from 1 to 0.01 in about 2.3 seconds.
        objectToScale->SetLocalScale(objectToScale->LocalScale() * (1 - Hold01(Clock().Delta() * scaleOutSpeed)));
        co_await NextFrame();
    }
    if (objectToScale) objectToScale->SetLocalScale({});
}

void DisableWithDelay::Started()
{
    ps = object.Get<Emitter>();
    if (!ps) return Log::Error("Skyshot_Type_1: No ParticleSystem component found on " + object.name);
    if (!objectToDestroy) objectToDestroy = object;
    Start(Watch());
}

void DisableWithDelay::Enabled()
{
    // Before Started has run, ps is unset and nothing starts here.
    if (ps) Start(Watch());
}

Sequence DisableWithDelay::Watch()
{
    co_await Until([this] { return ps && ps->IsPlaying(); });
    CountDown();
}

void Auto_Play_Firework::Started() { Start(Play()); }

Sequence Auto_Play_Firework::Play()
{
    co_await Seconds(delay);
    // The switch is read after the wait, so it can still be turned off during the delay.
    if (Emitter* own = object.Get<Emitter>(); own && autoPlay) own->Play();
}

}
