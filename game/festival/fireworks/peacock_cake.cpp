/*
 * Plays a display of comets from five mouths, in groups that send one shot from each mouth.
 * Prepare checks and sets up, Begin starts, and Frame opens the tips that are due before it
 * launches more. Mode picks the pattern of the group, Aim the velocity, and FireShot emits the
 * comet and stores its path in the pool pending; OpenTip and EmitFlightGlitter later work from
 * that path, not from the particle. The displays that are burning share activeDisplays and thin
 * out their particles by it.
 */
#include "game/festival/fireworks/peacock_cake.h"

#include "engine/data/scene_file.h"
#include "game/festival/fireworks/firework_light.h"

namespace KelboGame::Festival {

using namespace Engine;

COMPONENT(PeacockCake)

namespace {

constexpr Colour Gold{1, 0.65f, 0.18f}, Flash{1, 0.8f, 0.46f, 0.72f};
constexpr Colour Colours[] = {{0.68f, 0.31f, 1}, {1, 0.22f, 0.1f},  {0.08f, 0.85f, 1},
                              {1, 0.48f, 0.76f}, {0.32f, 1, 0.48f}, {1, 0.85f, 0.42f}};

enum Style { Glitter, Willow, Stars };
// In the order of Style, as is the array of emitters in OpenTip.
constexpr int TipParticles[] = {24, 18, 28}, CompanionParticles = 6;

enum Pattern { LeftToRight, RightToLeft, Volley, Crossing, GoldFan, StarVolley };
struct Phrase {
    int together;    // shots at once
    float speed;     // m/s
    float fan;       // degrees from mouth to mouth
    float flight;    // seconds
};
// Indexed by Pattern, so both must keep the same order.
constexpr Phrase Phrases[] = {{1, 27, 13.5f, 2.1f},  {1, 27, 13.5f, 2.1f}, {5, 27, 13.5f, 2.1f},
                              {2, 27, 13.5f, 2.22f}, {5, 24, 11.5f, 1.9f}, {5, 29, 13.5f, 2.22f}};

constexpr int Mouths = 5, Middle = 2, FinalGroups = 6;
constexpr float Sideways = 12;    // m/s² that bring crossing comets back
constexpr float CometSize = 0.34f;
constexpr double Afterglow = 2.8;    // seconds after the last tip

}

// Four displays at once halve the particles of each, sixteen leave a quarter.
float PeacockCake::DetailDensity() { return 1 / std::sqrt(float(std::max(1, activeDisplays))); }

int PeacockCake::Mode() const
{
    if (display == Sweep) return group % 2;
    const int part = group % 6;
    return display == Mix ? part : part < 4 ? Volley : part == 4 ? Crossing : StarVolley;
}

// The last six groups: with 100 shots there are 20 groups, and the finale begins at group 14.
bool PeacockCake::InFinale() const { return group >= ShotCount() / Mouths - FinalGroups; }

void PeacockCake::Prepare(bool muteAudio)
{
    if (prepared) return;
    const Ref<Emitter> all[] = {comets, crossingLeft, crossingRight, flightGlitter, glitter,     stars,
                                willow, aerialFlash,  aerialSmoke,   muzzleFlash,   muzzleSmoke, muzzleSparks};
    const auto there = [](const auto& one) { return bool(one); };
    if (mouths.size() != Mouths || !std::ranges::all_of(all, there) || !launchAudio || !crackleAudio || !burstAudio)
        throw std::logic_error("Peacock display references are incomplete.");
    if (!std::ranges::all_of(mouths, there)) throw std::logic_error("Missing Peacock launch mouth.");
    for (Emitter* system : object.AllBelow<Emitter>(true)) system->Stop(false), system->Clear(false);

    // Never 0, because the shifts in Vary would then give 0 for ever.
    randomState = std::max(std::uint32_t(object.Id() * 747796405u) ^ std::uint32_t(Dice.Between(0, 1) * 1e9f), 1u);
    const Vec3 right = object.Rotation() * Right;
    // Fixed in world directions here, while Aim reads the rotation anew for each shot: the box
    // must not be turned after this.
    crossingLeft->acceleration = right * Sideways, crossingRight->acceleration = right * -Sideways;
    launchAudio->min = 7, launchAudio->max = 95, launchAudio->priority = 145;
    crackleAudio->min = 22, crackleAudio->max = 150, crackleAudio->priority = 175;
    burstAudio->min = 28, burstAudio->max = 180, burstAudio->priority = 155;
    for (const auto& sound : {launchAudio, crackleAudio, burstAudio}) sound->mute = muteAudio;
    prepared = true;
}

bool PeacockCake::Begin()
{
    if (!prepared || started || !Live()) return false;
    started = registered = true;
    activeDisplays++;
    nextAt = nextFlightSpark = Clock().Now();
    NewPhrase();
    return true;
}

float PeacockCake::Vary(float extent)
{
    randomState ^= randomState << 13, randomState ^= randomState >> 17, randomState ^= randomState << 5;
    // The low 24 bits become a number from -1 to 1, so the result lies within extent on either
    // side of 0.
    return (float(randomState & 0xffffff) / 16777215.f * 2 - 1) * extent;
}

// These three hold for a whole group, so that its shots lean together; Aim adds a smaller
// variation for each shot.
void PeacockCake::NewPhrase()
{
    groupLean = Vary(1.2f);
    groupSpeed = Vary(0.7f);
    groupDepth = Vary(0.7f);
}

void PeacockCake::Frame()
{
    if (!started || Clock().Delta() <= 0) return;
    const double now = Clock().Now();
    for (Break& tip : pending)
        if (tip.active && now >= tip.time) {
            OpenTip(tip, now);
            tip.active = false, pendingCount--;
        }
    if (now >= nextFlightSpark) EmitFlightGlitter(now);
    // A launch may need five places at once. Until so many are free it is put off, not dropped.
    if (shotsLaunched < ShotCount() && now >= nextAt && pendingCount <= PoolSize - Mouths) Launch(now);
    if (shotsLaunched == ShotCount() && pendingCount == 0 && now >= finishAt) Destroy(object);
}

void PeacockCake::Launch(double now)
{
    // Crossing comets leave as 2, 2 and 1; a volley takes all five mouths in one go and never
    // comes to the short pause below.
    const int mode = Mode(), shots = std::min(Phrases[mode].together, Mouths - step);
    const bool finale = InFinale();
    for (int i = 0; i < shots; i++) FireShot(now, mode, step++);
    if (step < Mouths) {
        nextAt = now + (mode == Crossing ? 0.16f : finale ? 0.075f : 0.11f) + Vary(0.012f);
        return;
    }
    // Only now may the group change, since FireShot takes colour and style from it.
    group++, step = 0;
    const float rest = finale ? 0.64f : display == Parallel ? 0.94f : 0.78f;
    // Six groups make a round, with a longer rest after it: 0.78 + 0.85 = 1.63 s, give or take
    // 0.045. The finale has no such rest.
    nextAt = now + rest + (!finale && group % 6 == 0 ? 0.85f : 0) + Vary(0.045f);
    NewPhrase();
}

/// Of crossing comets those at the sides start outwards and curve to the other side.
PeacockCake::Shot PeacockCake::Aim(int mode, int mouth)
{
    const Phrase& phrase = Phrases[mode];
    const Quat turned = object.Rotation();
    const Vec3 right = turned * Right, ahead = turned * Forward;
    const float lean = Vary(1.4f), faster = Vary(0.65f), deeper = Vary(0.55f);
    if (mode == Crossing && mouth != Middle) {
        // Mouth 0 starts at 12 m/s to the left and is pushed to the right by 12 m/s². Variations
        // aside, it turns after 1 s, is back above its mouth after 2 s and opens after 2.22 s,
        // some 3 m to the right of it. The inner mouths start at 8 m/s and get about 12 m across.
        const float side = mouth < Middle ? -1.f : 1.f, outwards = mouth == 0 || mouth == Mouths - 1 ? 12.f : 8.f;
        const float across = side * outwards + Vary(0.4f), up = groupSpeed + 28.4f + Vary(0.6f);
        // The push must equal the acceleration that Prepare gave to this emitter, or the tip would
        // open away from the comet.
        return {right * across + Up * up + ahead * (groupDepth + Vary(0.5f)), right * (-side * Sideways),
                (side < 0 ? crossingLeft : crossingRight).Get()};
    }
    // With a fan of 13.5 degrees the mouths point to -27, -13.5, 0, 13.5 and 27, before the lean
    // is added.
    const float angle = (phrase.fan * float(mouth - Middle) + groupLean + lean) / DegreesPerRadian;
    const float speed = phrase.speed + groupSpeed + faster;
    return {right * (std::sin(angle) * speed) + Up * (std::cos(angle) * speed) + ahead * (groupDepth + deeper),
            {},
            comets.Get()};
}

void PeacockCake::FireShot(double now, int mode, int slot)
{
    // Pairs from the outside inwards, so that the two shots of a step mirror each other; the
    // middle one goes last.
    static constexpr int FromOutside[] = {0, 4, 1, 3, 2};
    const int mouth = mode == RightToLeft ? Mouths - 1 - slot : mode == Crossing ? FromOutside[slot] : slot;
    const Vec3 from = mouths[std::size_t(mouth)]->Position();
    const Shot shot = Aim(mode, mouth);
    const float flight = Phrases[mode].flight + Vary(0.09f);
    // The colour changes with every second group, and a Parallel display is two colours ahead:
    // group 4 has entry 2, or there entry 4.
    const Colour colour = mode == GoldFan ? Gold : Colours[(2 * (display == Parallel) + group / 2) % 6];
    shot.comet->Emit(
        {.position = from, .velocity = shot.velocity, .life = flight, .size = One * CometSize, .colour = colour});

    // The gravity of comets stands for all three emitters, so the crossing ones need the same.
    const Vec3 pull = shot.push + Up * (-Emitter::Gravity * comets->gravity.High(0));
    const auto place = std::ranges::find(pending, false, &Break::active);
    if (place != pending.end()) {
        const Vec3 point = from + shot.velocity * flight + pull * (flight * flight / 2);
        const int style = mode == GoldFan ? Willow : mode == StarVolley || group % 4 == 3 ? Stars : Glitter;
        *place = {true, now, now + flight, from, shot.velocity, pull, point, colour, style, shotsLaunched};
        pendingCount++;
    }
    const std::pair<Emitter&, int> muzzle[] = {{*muzzleFlash, 1}, {*muzzleSmoke, 2}, {*muzzleSparks, 3}};
    for (const auto& [emitter, count] : muzzle) emitter.object.SetPosition(from), emitter.Emit(count);
    // Shots of a volley fall into the same moment, so one launch is heard for all of them.
    Play(*launchAudio, 0.92f + 0.035f * float(group % 5), launches, 0.095);
    lastMode = mode, lastPush = shot.push;
    finishAt = std::max(finishAt, now + flight + Afterglow);
    // The number passed on is the one stored with the tip, so listeners can match ShotFired and
    // TipOpened.
    ShotFired(shotsLaunched++, from, shot.velocity, flight);
}

void PeacockCake::OpenTip(const Break& tip, double now)
{
    const float density = DetailDensity();
    const auto open = [&](Emitter& emitter, int count, Colour colour) {
        emitter.object.SetPosition(tip.point);
        emitter.Emit(count, colour);
    };
    Emitter* const tips[] = {glitter.Get(), willow.Get(), stars.Get()};
    open(*tips[tip.style], Whole(float(TipParticles[tip.style]) * density), tip.style == Willow ? Gold : tip.colour);
    if (tip.style != Willow) {
        // The other of glitter and stars joins in, as 2 - 0 is 2 and 2 - 2 is 0; a willow would
        // only find itself. However many displays burn, two particles remain.
        open(*tips[Stars - tip.style], std::max(2, Whole(CompanionParticles * density)), Gold);
        open(*aerialFlash, 1, Flash);
        open(*aerialSmoke, 1, aerialSmoke->colour);
        // The source moves only when Play will really sound, so that a burst still ringing does
        // not jump to another tip.
        if (now >= bursts.next) burstAudio->object.SetPosition(tip.point);
        Play(*burstAudio, 0.9f + 0.06f * float(group % 3), bursts, 0.48);
    }
    if (now >= crackles.next) crackleAudio->object.SetPosition(tip.point);
    Play(*crackleAudio, 1 + 0.045f * float(group % 4), crackles, 0.7);
    FireworkLight::Of(world).Flash(tip.point, tip.style == Willow ? Gold : tip.colour, FireworkLight::Comet);
    lastStyle = tip.style;
    tipsTriggered++;
    TipOpened(tip.shot, tip.point);
}

/// Sparks that comets shed.
void PeacockCake::EmitFlightGlitter(double now)
{
    const Quat turned = object.Rotation();
    for (const Break& comet : pending) {
        const auto age = float(now - comet.born);
        // No sparks right at the mouth, nor in the last 0.08 s before the tip opens.
        if (!comet.active || age < 0.09f || comet.time - 0.08 < now) continue;
        const Vec3 drift = turned * Vec3{Vary(0.55f), 0, Vary(0.55f)} + Up * (Vary(0.4f) - 1.1f);
        const float size = 0.14f + Vary(0.04f), life = 0.34f + Vary(0.09f);
        // The same motion as that of the tip in FireShot, taken at the comet's present age, which
        // keeps the sparks on its track.
        flightGlitter->Emit({.position = comet.origin + comet.velocity * age + comet.acceleration * (age * age / 2),
                             .velocity = drift,
                             .life = life,
                             .size = One * size,
                             .colour = Gold});
    }
    // Fewer sparks by longer pauses: 0.09 s for one display, 0.18 s for four.
    nextFlightSpark = now + 0.09 / DetailDensity();
}

void PeacockCake::Play(Sound& sound, float pitch, Voice& voice, double pause)
{
    // A sound that comes too early is left out, not played later.
    if (Clock().Now() < voice.next) return;
    sound.pitch = pitch;
    sound.PlayOnce(sound.clip);
    voice.next = Clock().Now() + pause;
    voice.played++;
}

void PeacockCake::Disabled()
{
    // Counts down once, and only after a Begin; otherwise the number would drift and change the
    // density of the other displays.
    if (std::exchange(registered, false)) activeDisplays = std::max(activeDisplays - 1, 0);
    for (const auto& sound : {launchAudio, crackleAudio, burstAudio})
        if (sound) sound->Stop();
}

}
