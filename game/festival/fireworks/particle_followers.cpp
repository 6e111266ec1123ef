/*
 * Small components that watch an emitter frame by frame and let something else follow it: bursts,
 * a body, a rotation, the parts of a string, a light. They read the particles or the state of the
 * emitter and keep no more than a counter, a flag or a time of their own. ChainBody alone asks a
 * ParticleSpeedController instead.
 */
#include "game/festival/fireworks/particle_followers.h"

#include "engine/data/scene_file.h"
#include "engine/maths/random.h"
#include "engine/render/model.h"
#include "game/festival/fireworks/particle_speed_controller.h"

namespace KelboGame::Festival {

using namespace Engine;
using Particles::Emitter;
using Particles::Particle;

COMPONENT(ParticleBurst)
COMPONENT(ParticleRider)
COMPONENT(SpinnerCrackerRotation)
COMPONENT(ChainBody)
COMPONENT(SparkLight)

namespace {

constexpr double FlickerSeconds = 0.06;    // between two changes: each costs all surfaces around a look at the lamp
constexpr float SparkReach = 13;           // metres

}

void ParticleBurst::Frame()
{
    // While time stands still nothing new can end, and a particle that still reports its end must
    // not burst twice.
    if (!of || of->IsPaused() || Clock().Delta() <= 0) return;
    for (const Particle& particle : of->All())
        if (particle.Ends()) Burst(particle);
}

void ParticleBurst::Burst(const Particle& ended)
{
    // The list is walked round and round: with three colours the fourth burst has the first again.
    const Colour tint = colours.empty() ? ended.colour : colours[bursts++ % colours.size()];
    for (const Part& part : parts) {
        if (!part.emitter) continue;
        part.emitter->object.SetPosition(ended.position);
        if (part.tinted) part.emitter->Emit(part.count, tint);
        else part.emitter->Emit(part.count);
    }
    if (sound) {
        if (loudUpTo > 0) sound->min = loudUpTo, sound->max = loudUpTo * 9;
        sound->object.SetPosition(ended.position);
        sound->PlayOnce(sound->clip);
    }
    if (flash.intensity > 0) FireworkLight::Of(world).Flash(ended.position, tint, flash);
}

void ParticleRider::Frame()
{
    if (!on) return;
    if (on->Count()) {
        const Particle& particle = on->All().front();
        object.SetPlace({particle.position, FromTo(Up, particle.velocity)});
        // Remembers that there was a particle, so that an emitter that is still empty before the
        // start does not hide the body.
        flies = true;
    } else if (std::exchange(flies, false)) {
        for (auto* drawable : object.AllBelow<Render::Drawable>()) drawable->hidden = true;
        for (auto* emitter : object.AllBelow<Emitter>()) emitter->Stop(false);
    }
}

void SpinnerCrackerRotation::Frame()
{
    // Once true it stays true, even when the emitter stops.
    shouldRotate |= ps && ps->IsPlaying();
    if (shouldRotate) object.SetLocalRotation(object.LocalRotation() * Turn(speed * Clock().Delta(), axis));
}

void ChainBody::Frame()
{
    auto* model = object.Get<Render::Model>();
    const int gone = chain ? int(chain->Burnt() * Parts) : 0;
    // The length of changes is also the count of hidden parts, so nothing else may add to it. At
    // half burnt gone is 4, and "Part 1" to "Part 4" are hidden.
    while (model && int(model->changes.size()) < gone)
        model->changes.push_back({.node = "Part " + std::to_string(model->changes.size() + 1), .hidden = true});
}

void SparkLight::Frame()
{
    if (!of || !of->Count() || Clock().Now() < next) return;
    next = Clock().Now() + FlickerSeconds;
    // Half of the possible sparks at intensity 5 give 2.5, which chance lowers to no less than
    // 1.875.
    const float share = float(of->Count()) / float(of->most);
    FireworkLight::Of(world).Flash(object.Position() + Up * height, colour,
                                   {intensity * Hold01(share) * Dice.Between(0.75f, 1), SparkReach, 0.3f});
}

}
