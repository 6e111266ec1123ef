/*
 * Fires shells from a row of tubes and bursts each at a point worked out in advance. Prepare
 * checks the references and clears the emitters, Begin starts the clock, and Frame does the rest.
 * FireShot stores place, time and colour of the burst in planned, and EmitBurst reads them back by
 * the same number; the flying particle itself is never asked where it is. Once the last shell has
 * burst and its tail has faded, the object is destroyed.
 */
#include "game/festival/fireworks/multi_shot_cake.h"

#include "engine/data/scene_file.h"
#include "game/festival/fireworks/firework_light.h"

namespace KelboGame::Festival {

using namespace Engine;

COMPONENT(MultiShotCake)

namespace {

constexpr Colour Palette[] = {{1, 0.23f, 0.08f}, {0.24f, 1, 0.46f}, {1, 0.7f, 0.22f}, {0.35f, 0.48f, 1},
                              {1, 0.38f, 0.65f}, {0.8f, 0.67f, 1},  {0.16f, 0.88f, 1}};
constexpr Colour Core{1, 0.78f, 0.32f};
constexpr Vec3 BreakOffsets[] = {{-11, -8, -2}, {2, 6, 2},   {12, -2, 0}, {-5, 8, -4}, {8, -10, 3},
                                 {-13, 2, 1},   {4, -5, -3}, {13, 5, 2},  {-7, -1, 4}, {0, 9, -1}};
constexpr int Stars[] = {66, 56, 58}, CoreStars = 12, SparkleStars = 72;
constexpr int Sparkles = 3;    // the pattern of who only sparkles
constexpr float Loudness = 0.72f, ShellSize = 0.035f;

void EmitAt(const Ref<Particles::Emitter>& emitter, Vec3 point, int count)
{
    emitter->object.SetPosition(point);
    emitter->Emit(count);
}

void EmitAt(const Ref<Particles::Emitter>& emitter, Vec3 point, int count, Colour colour)
{
    emitter->object.SetPosition(point);
    emitter->Emit(count, colour);
}

}

// Tubes may outnumber the shots, but the patterns must be as many as Stars, since one index serves
// both. A throw leaves prepared unset, so Begin goes on refusing.
void MultiShotCake::Check() const
{
    if (!shells || !muzzleFlash || !muzzleSmoke || !muzzleSparks || !launchAudio || !burstAudio || !ringCore ||
        !burstFlash || !burstSmoke || burstPatterns.size() != std::size(Stars) || int(tubes.size()) < shotCount)
        throw std::logic_error("Multi-shot cake references are incomplete.");
    for (const auto& pattern : burstPatterns)
        if (!pattern) throw std::logic_error("Missing aerial burst pattern.");
    if (sparkleEvery > 0 && !sparkleBurst) throw std::logic_error("Missing sparkle-only burst.");
    for (int i = 0; i < shotCount; i++)
        if (!tubes[std::size_t(i)]) throw std::logic_error("Missing cake tube " + std::to_string(i));
}

void MultiShotCake::Prepare(bool muteAudio)
{
    if (prepared) return;
    Check();
    for (Emitter* system : object.AllBelow<Emitter>(true)) system->Stop(false), system->Clear(false);
    planned.resize(std::size_t(shotCount));
    launchAudio->mute = burstAudio->mute = muteAudio;
    launchAudio->min = 4, launchAudio->max = 80;
    burstAudio->min = 20, burstAudio->max = 180;
    prepared = true;
}

bool MultiShotCake::Begin()
{
    if (!prepared || started || !Live()) return false;
    started = true;
    nextShotAt = Clock().Now();
    return true;
}

void MultiShotCake::Frame()
{
    if (!started || Clock().Delta() <= 0) return;
    const double now = Clock().Now();
    if (shotsLaunched < shotCount && now >= nextShotAt) {
        FireShot(now);
        // The pause counts from this frame, so after a long frame the later shots move back
        // instead of catching up in a bundle.
        nextShotAt = now + shotInterval;
    }
    // Bursts keep to the order of their numbers, one a frame at most: a shell that is due before
    // its predecessor waits for it. The number rises after EmitBurst, so a listener to ShellBurst
    // finds BurstsTriggered still without this shell.
    if (nextExplosion < shotsLaunched && now >= planned[std::size_t(nextExplosion)].bursts) {
        EmitBurst(nextExplosion, now);
        nextExplosion++;
    }
    if (nextExplosion == shotCount && now >= finishAt) Destroy(object);
}

void MultiShotCake::FireShot(double now)
{
    const int i = shotsLaunched++;
    const Vec3 from = tubes[std::size_t(i)]->Position();
    // The size of the cake shifts the start in the table: 10 shots begin at entry 0, 25 shots at
    // entry 3 (25 / 5 - 2).
    const Vec3 off = BreakOffsets[(i + std::max(shotCount / 5, 2) - 2) % int(std::size(BreakOffsets))];
    const Quat turned = object.Rotation();
    const Vec3 to = from + Up * (burstHeight + off.y) + turned * Right * off.x + turned * Forward * off.z;
    // Four flight times take turns, from 0.12 s below flightSeconds to 0.12 s above it: 1.63,
    // 1.71, 1.79 and 1.87 s for 1.75.
    const float flight = flightSeconds + (float(i % 4) - 1.5f) * 0.08f;
    const float fall = Emitter::Gravity * shells->gravity.High(0);
    // One colour is skipped after three shots: shots 0 to 5 take entries 0, 1, 2, 4, 5, 6.
    const Colour colour = Palette[(i + i / 3) % int(std::size(Palette))];
    // The upward extra makes up for the fall, so that the particle ends its life at the planned
    // point. With a flight of 2 s and a fall of 10 m/s² it is 10 m/s: 20 m gained, 20 m fallen.
    shells->Emit({.position = from,
                  .velocity = (to - from) / flight + Up * (flight * fall * 0.5f),
                  .life = flight,
                  .size = One * ShellSize,
                  .colour = colour});
    EmitAt(muzzleFlash, from, 1);
    EmitAt(muzzleSmoke, from, 5);
    EmitAt(muzzleSparks, from, 7);
    launchAudio->PlayOnce(launchAudio->clip, Loudness);
    planned[std::size_t(i)] = {now + flight, to, colour};
    finishAt = now + flight + tailSeconds;
    ShotFired(i, from);
}

void MultiShotCake::EmitBurst(int i, double now)
{
    const Shell& shell = planned[std::size_t(i)];
    // With sparkleEvery at 5 these are shells 4 and 9. Their pattern number lies beyond the end of
    // Stars and must not be used as an index.
    const bool sparkles = sparkleEvery > 0 && (i + 1) % sparkleEvery == 0;
    lastBurstPattern = sparkles ? Sparkles : i % int(std::size(Stars));
    lastBurstColour = shell.colour;
    if (sparkles) EmitAt(sparkleBurst, shell.at, SparkleStars, shell.colour);
    else {
        const auto pattern = std::size_t(lastBurstPattern);
        EmitAt(burstPatterns[pattern], shell.at, Stars[pattern], shell.colour);
        if (pattern == 1) EmitAt(ringCore, shell.at, CoreStars, Core);
        EmitAt(burstFlash, shell.at, 1);
    }
    EmitAt(burstSmoke, shell.at, sparkles ? 2 : 4);
    FireworkLight::Of(world).Flash(shell.at, shell.colour, sparkles ? FireworkLight::Comet : FireworkLight::Shell);
    burstAudio->object.SetPosition(shell.at);
    burstAudio->PlayOnce(burstAudio->clip, Loudness);
    // FireShot reckoned the end from the planned time; a last shell that bursts late still gets
    // its full tail.
    if (i + 1 == shotCount) finishAt = std::max(finishAt, now + tailSeconds);
    ShellBurst(i, shell.at);
}

void MultiShotCake::Disabled()
{
    if (!prepared) return;
    for (const auto& sound : {launchAudio, burstAudio})
        if (sound) sound->Stop();
}

}
