#pragma once

#include "engine/maths/random.h"
#include "engine/particles/amount.h"
#include "engine/render/effect.h"
#include "engine/render/mesh.h"

#include <array>
#include <optional>
#include <span>

namespace Engine::Particles {

struct Particle {
    Vec3 position, velocity;    // in the world, or in the object's axes when the emitter is local
    float life = 1;             // seconds
    Vec3 size = One;            // metres: wide, high, deep
    Vec3 turn;                  // degrees; z turns it in the picture, y is the heading of what lies on the ground
    Colour colour;
    float age = 0;
    float share = -1;    // between the low and the high numbers of what changes over its life; below 0: any

    bool Ends() const { return life - age <= 1e-4f; }    // in this frame; no sum of frames is exact
};

/// Dust, sparks, smoke, drops, chips. It runs without a window, and on when nobody looks.
///     emitter.life = {0.4f, 0.8f}, emitter.speed = 3, emitter.form = Emitter::Cone;
///     emitter.Emit(20);    // now, where the object stands; or Play() with a rate
/// All of it may be set and read at any time, also before its object has ever been in play.
class Emitter final : public Render::Effect {
public:
    static constexpr int Order =
        -5000;    // before anybody's Frame: who is emitted there is first shown where he begins
    static constexpr float Gravity = 9.81f;

    // How it runs.
    bool startsAtOnce = false;
    bool loops = true;
    float duration = 5;    // seconds of a round
    float timeSpeed = 1;
    int most = 1000;            // particles at once: more are left out...
    bool ring = false;          // ...or the oldest make room
    bool local = false;         // particles come along with the object
    bool endsObject = false;    // which is destroyed when all is over
    enum Scaling { Own, Chain, Shape };
    Scaling scaling = Own;    // its object's own scale counts, that of all parents too, or that for the shape alone

    // What particles begin with.
    Amount rate = 0;    // a second
    Amount life = 1, speed = 0, gravity = 0;
    Amount size = 1;
    Amounts stretch{1, 1, 1};    // of the size, along its axes
    Amounts turn;
    Colour colour;

    // From where: around the object's place, or along its z axis.
    enum Form { Point, Sphere, Cone, Row };    // a row: one beside the other, along the axis with the round
    Form form = Point;
    float angle = 25, radius = 0;    // degrees from the axis; metres, a row's length
    Vec3 formTurn;                   // angles

    // Over their life.
    Gradient tints;    // none: white
    Ramp fade, growth;
    Amounts turnSpeed;    // degrees a second
    Vec3 acceleration;    // in the world
    Vec3 drift;           // and a speed besides
    float drag = 0;       // of their speed, that the air takes: so many times it in a second
    float noise = 0;      // metres a second that they swirl

    // How they look.
    enum Style { Facing, Stretched, Flat, Solid, Trailing };
    Style look = Facing;                              // flat ones lie on the ground, solid ones are meshes
    float lengthBySize = 2, lengthBySpeed = 0.02f;    // of stretched ones: times their size, and metres for each m/s
    float trail = 0.3f;                               // seconds of their way that glow behind trailing ones
    float greatest = 0.5f;                            // part of the picture's height
    Render::MeshRef mesh;                             // of few triangles

    void Emit(int count);
    void Emit(int count, Colour colour);
    void Emit(Particle one);    // as it is, the shape left out
    Particle Fresh();           // one as it would begin now, for whoever changes something of it

    // With all emitters below, or alone.
    void Play(bool below = true);
    void Pause(bool below = true);
    void Stop(bool below = true);    // no new ones; those that live go on
    void Clear(bool below = true);
    void Restart();              // from the beginning, by hand as Step
    void Step(float seconds);    // of its own time, by hand: from then on it is paused

    bool IsPlaying() const { return state != State::Off && !paused; }    // until the last particle has gone
    bool IsPaused() const { return paused; }
    int Count() const { return int(all.size()); }
    std::span<const Particle> All() const { return all; }
    void Seed(std::uint64_t seed) { dice = Random(seed), seeded = true; }

    Box Bounds() const override;
    void Draw(Render::Sprites& to) const override;

    void Enabled() override;
    void Disabled() override;
    void Frame() override;
    void LateFrame() override;

private:
    enum class State : std::uint8_t { Off, Emits, Ends };
    template<class Call> void Each(bool below, Call call);
    void Settle();    // whether all is over
    void Advance(float seconds);
    void EmitFor(float seconds);
    void Add(Particle one);
    float Any();     // 0 to 1
    void Learn();    // what changes over their life
    Vec3 Pull() const { return acceleration + Vec3{0, -Gravity, 0} * gravity.Low(Moment()); }    // in the world
    float Moment() const { return duration > 0 ? round / duration : 0; }

    struct Stage {    // of a life
        float size;
        Colour tint;
    };
    static constexpr int Stages = 64;
    struct Shown {    // a particle as it is now
        Vec3 at;
        float size, depth;
        Colour tint;
    };
    bool Look(const Particle& one, const Render::Sprites& to, Shown& shown) const;
    void DrawFacing(Render::Sprites& to) const;
    void DrawStretched(Render::Sprites& to) const;
    void DrawTurned(Render::Sprites& to) const;    // on three axes, or on the ground
    void DrawSolid(Render::Sprites& to) const;
    void DrawTrailing(Render::Sprites& to) const;

    std::vector<Particle> all;
    std::array<Stage, Stages + 2> stages{};
    Gradient knownTints;
    Ramp knownFade, knownGrowth;
    bool learned = false;

    State state = State::Off;
    bool paused = false;
    float round = 0, due = 0;      // seconds into the round; particles that are due
    std::optional<Vec3> before;    // where it emitted last
    Vec3 low, high;                // that particles reach
    float widest = 0;
    bool tilted = false;    // some of them turn on other axes than that towards the viewer
    Random dice{1};
    bool seeded = false;

public:
    FIELDS(Emitter, hidden, film, sortOffset, startsAtOnce, loops, duration, timeSpeed, most, ring, local, endsObject,
           scaling, rate, life, speed, gravity, size, stretch, turn, colour, form, angle, radius, formTurn, tints, fade,
           growth, turnSpeed, acceleration, drift, drag, noise, look, lengthBySize, lengthBySpeed, trail, greatest,
           mesh, Count)
};

}
