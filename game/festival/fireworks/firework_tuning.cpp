/*
 * Rewrites the settings of the particle emitters below a firework's root object. The constructor
 * sorts them by name and place into fuses and others, and leaves the root's own emitter out of the
 * others. ScaleFuses works on the first list, ConfigureRocket and ConfigureFountain on the second.
 * Limits are put on through Cap, which leaves smaller values alone, while flights that must reach
 * a height get their speed from the pull on them.
 */
#include "game/festival/fireworks/firework_tuning.h"

#include <cmath>

namespace KelboGame::Festival {

using namespace Engine;
using Particles::Amount;
using Particles::Emitter;

namespace {

bool Has(const Emitter& emitter, const char* word) { return emitter.object.name.find(word) != std::string::npos; }
bool Is(const Emitter& emitter, const char* name) { return emitter.object.name == name; }

/// Brings its largest value down to `most`, as seen at this scale.
void Cap(Amount& amount, float most, float scale = 1)
{
    // With a peak of 2 at scale 0.5, 1 is seen; a limit of 0.4 then multiplies the factor by 0.4.
    // Scaling the factor keeps the proportions of a range.
    if (const float peak = scale * amount.Peak(); peak > most) amount.factor *= most / peak;
}

/// Goes straight, and only weight pulls at it.
void Free(Emitter& emitter)
{
    // Drift, acceleration and noise would spoil the heights worked out from speed and gravity.
    // Gravity itself is left for the caller to set.
    emitter.local = false, emitter.scaling = Emitter::Shape;
    emitter.drift = emitter.acceleration = {}, emitter.noise = 0;
}

}

FireworkTuning::FireworkTuning(Object& root) : firstFountain(root.name == "Fountain_1"), master(root.Get<Emitter>())
{
    for (Emitter* emitter : root.AllBelow<Emitter>(true))
        if (emitter->object.name.starts_with("Fuse_")) fuses.push_back(emitter);
        else if (emitter != master) others.push_back(emitter);
}

void FireworkTuning::ScaleFuses()
{
    for (Emitter* fuse : fuses) {
        const bool smoke = Has(*fuse, "Smoke"), flame = Has(*fuse, "Flame"), trail = Has(*fuse, "Trail");
        fuse->scaling = Emitter::Chain;
        // The limits are meant for the size as seen, so the object's scale goes into them. A
        // mirrored object has a negative scale, hence the absolute value.
        const float scale = std::max(std::fabs(fuse->object.Scale().y), 0.01f);
        Cap(fuse->speed, smoke ? 0.4f : flame ? 0.1f : 1.2f, scale);
        Cap(fuse->size, smoke ? 0.1f : flame ? 0.05f : trail ? 0.02f : 0.025f, scale);
        // Time doesn't grow with the object, so no scale is passed.
        if (smoke) Cap(fuse->life, 0.7f);
    }
}

void FireworkTuning::ConfigureRocket(Vec3 ahead)
{
    for (Emitter* emitter : others) {
        if (Is(*emitter, "Rocket_Launch")) {
            Free(*emitter);
            emitter->object.SetRotation(Look(Up, ahead));
            emitter->angle = 2, emitter->formTurn = {};
            emitter->gravity = 0.2f;
            const float flight = std::max(emitter->life.Peak(), 0.1f);
            // Solves height = speed * flight - pull * flight² / 2, so that the rocket is at the
            // burst height when its life ends. The 0.2 is the gravity set above, and both must
            // change together.
            emitter->speed = RocketBurstHeight / flight + flight * Emitter::Gravity * 0.5f * 0.2f;
            // The limits below would hold the speed just worked out to 5.
            continue;
        }
        emitter->local = false, emitter->scaling = Emitter::Shape;
        Cap(emitter->speed, 5);
        Cap(emitter->gravity, 0.6f);
        Cap(emitter->life, 2.2f);
        // The first match decides, so a name with both Smoke and Fire in it gets the limit for
        // smoke.
        Cap(emitter->size, Has(*emitter, "Smoke")   ? 1.4f
                           : Has(*emitter, "Flash") ? 2.2f
                           : Has(*emitter, "Fire")  ? 0.6f
                           : Is(*emitter, "Flame")  ? 0.18f
                                                    : 0.22f);
    }
}

/// Its sparks rise as high as wanted. Smoke and haze, which aren't hot, go their own way.
void FireworkTuning::ConfigureFountain(float height)
{
    const float pull = firstFountain ? 9 : 10.3f, secondarySpeed = firstFountain ? 1.1f : 1.65f;
    // Rising to a height h against the pull takes a speed of sqrt(2 * pull * h). A height of 2
    // leaves 1.8 after the deduction, which at a pull of 10.3 gives about 6.1 metres a second.
    const float speed = std::sqrt(2 * pull * std::max(Hold(height, 0.8f, 2.8f) - 0.2f, 0.5f));
    const auto spark = Load<Render::Film>("particles/star");
    for (Emitter* emitter : others) {
        if (!emitter->film || emitter->film->heat <= 0) continue;
        Free(*emitter);
        const Emitter* above = emitter->object.Parent() ? emitter->object.Parent()->Get<Emitter>() : nullptr;
        // Main sparks hang directly below the root's emitter; those whose parent has another
        // emitter, or none while the root has one, count as secondary.
        const bool small = Is(*emitter, "SmallSparks"), secondary = above != master;
        if (Is(*emitter, "Fash")) {
            emitter->life = {0.035f, 0.065f}, emitter->speed = 0, emitter->size = {0.045f, 0.09f};
        } else if (secondary) {
            emitter->speed = {0.35f, secondarySpeed}, emitter->gravity = 0.65f;
            emitter->life = {0.12f, 0.28f}, emitter->size = {0.008f, 0.017f};
            emitter->lengthBySize = 1.4f, emitter->lengthBySpeed = 0.014f;
            emitter->look = Emitter::Stretched;
        } else {
            const float own = small ? 0.82f * speed : speed;
            // Gravity is a multiple of Emitter::Gravity, so dividing by it yields exactly the pull
            // used for the speed. SmallSparks, at 0.82 of the speed, reach about 0.67 of the
            // height.
            emitter->speed = {0.9f * own, own}, emitter->gravity = pull / Emitter::Gravity;
            // The way up takes own / pull, so each spark lives past its highest point and falls
            // for a while: at 6.1 and 10.3 it lasts about 0.83 to 0.98 seconds.
            emitter->life = {1.4f * own / pull, 1.65f * own / pull}, emitter->size = {0.012f, small ? 0.021f : 0.028f};
            emitter->angle = firstFountain ? 7 : small ? 16 : 11;
            emitter->lengthBySize = 2.2f, emitter->lengthBySpeed = 0.025f;
            emitter->look = Emitter::Stretched;
        }
        // If the star can't be loaded, the sparks keep their own film.
        if (spark) emitter->film = spark;
        emitter->growth.keys = {{0, 0.5f}, {0.13f, 1}, {0.6f, 0.7f}, {1, 0.08f}};
        // Starting and ending at 0 keeps sparks from popping in and out.
        emitter->fade.keys = {{0, 0}, {0.06f, 1}, {0.6f, 0.9f}, {1, 0}};
    }
}

}
