#include "engine/particles/emitter.h"

#include "engine/core/marker.h"
#include "engine/data/scene_file.h"

namespace Engine::Particles {

COMPONENT(Emitter)

namespace {

constexpr float Instant = 1e-4f;    // seconds that no sum of frames is exact to
constexpr float Jump = 5;           // metres in a frame: it was set elsewhere and leaves no trail
constexpr float Swirl = 1.7f;       // turns of the noise on each metre

/// Soft winds that differ from place to place.
Vec3 Wind(Vec3 at, float time)
{
    at = at * Swirl;
    return {std::sin(at.y + time) + std::sin(at.z * 1.9f - time), std::sin(at.z + time * 1.3f) + std::sin(at.x * 1.7f),
            std::sin(at.x - time * 0.8f) + std::sin(at.y * 2.1f + time)};
}

}

template<class Call> void Emitter::Each(bool below, Call call)
{
    if (!below) return call(*this);
    for (Emitter* emitter : object.AllBelow<Emitter>(true)) call(*emitter);
}

void Emitter::Play(bool below)
{
    Each(below, [](Emitter& e) {
        if (e.state != State::Emits && !e.paused) e.round = e.due = 0, e.before.reset();
        e.state = State::Emits, e.paused = false;
        e.all.reserve(std::size_t(std::max(e.most, 0)));    // nothing is allocated while it runs
        e.Learn();
    });
}

void Emitter::Pause(bool below)
{
    Each(below, [](Emitter& e) { e.paused = true; });
}

void Emitter::Stop(bool below)
{
    Each(below, [](Emitter& e) {
        if (e.state == State::Emits) e.state = State::Ends;
        e.paused = false;
        e.Settle();
    });
}

void Emitter::Clear(bool below)
{
    Each(below, [](Emitter& e) { e.all.clear(), e.Settle(); });
}

void Emitter::Restart()
{
    all.clear();
    round = due = 0;
    before.reset();
    state = State::Emits, paused = true;
}

void Emitter::Step(float seconds)
{
    if (state == State::Off) Restart();
    paused = true;
    Advance(seconds);
    EmitFor(seconds);
}

void Emitter::Settle()
{
    if (state != State::Ends || !all.empty()) return;
    state = State::Off;
    if (endsObject) Destroy(object);
}

void Emitter::Enabled()
{
    if (startsAtOnce) Play(false);
}

void Emitter::Disabled()
{
    all.clear();
    state = State::Off, paused = false;
}

void Emitter::Frame()
{
    if (!paused && (state != State::Off || !all.empty())) Advance(Clock().Delta() * timeSpeed);
}

void Emitter::LateFrame()    // its object stands where it stays in this picture
{
    if (!paused && state == State::Emits) EmitFor(Clock().Delta() * timeSpeed);
}

/// Whoever has reached his end stays there for one picture: what bursts there takes over without a gap.
void Emitter::Advance(float seconds)
{
    if (seconds <= 0) return;
    Learn();
    const float moment = Moment(), lowPull = gravity.Low(moment), pullRange = gravity.High(moment) - lowPull;
    const Quat into = local ? Inverse(object.Rotation()) : Quat{};
    const Vec3 push = into * acceleration, down = into * Vec3{0, -Gravity, 0}, along = into * drift;
    const Vec3 lowTurn = turnSpeed.At(0, {}), turnRange = turnSpeed.At(0, One) - lowTurn;
    const bool turns = !(lowTurn == Vec3{} && turnRange == Vec3{});
    low = One * 1e9f, high = -low, widest = 0;
    float fastest = 0;    // its square
    for (std::size_t i = 0; i < all.size();) {
        Particle& p = all[i];
        if (p.Ends()) {
            p = all.back(), all.pop_back();
            continue;
        }
        const float dt = std::min(seconds, p.life - p.age);
        const Vec3 pull = push + down * (lowPull + pullRange * p.share);
        if (drag > 0) {
            const Vec3 steady = pull / drag;    // the speed at which the air carries it
            const float kept = std::exp(-drag * dt);
            p.position += (steady + along) * dt + (p.velocity - steady) * ((1 - kept) / drag);
            p.velocity = steady + (p.velocity - steady) * kept;
        } else {
            p.position += (p.velocity + along) * dt + pull * (0.5f * dt * dt);
            p.velocity += pull * dt;
        }
        p.age += dt;
        if (turns) p.turn += (lowTurn + turnRange * p.share) * dt;
        if (noise > 0) p.position += Wind(p.position, round) * (noise * 0.5f * dt);
        low = Least(low, p.position), high = Most(high, p.position);
        widest = std::max({widest, p.size.x, p.size.y}), fastest = std::max(fastest, Dot(p.velocity, p.velocity));
        i++;
    }
    widest += std::sqrt(fastest) * (look == Trailing ? trail : lengthBySpeed);
    if (state == State::Emits) {
        round += seconds;
        if (round > duration) {
            if (loops) round = duration > 0 ? std::fmod(round, duration) : 0;
            else state = State::Ends;
        }
    }
    Settle();
}

/// Evenly over the time and over the way that the object has come.
void Emitter::EmitFor(float seconds)
{
    const Vec3 now = object.Position(), from = before && Distance(*before, now) < Jump ? *before : now;
    before = now;
    if (state != State::Emits) return;
    due += rate.At(Moment(), 0.5f) * seconds;
    const int count = int(due + Instant);
    due -= float(count);
    for (int i = 0; i < count; i++) {
        const float share = (float(i) + 0.5f) / float(count), rest = seconds * (1 - share);
        Particle one = Fresh();
        if (!local) one.position += (from - now) * (1 - share);
        one.age = std::min(rest, one.life / 2);
        one.position += one.velocity * one.age;
        Add(one);
    }
}

float Emitter::Any()
{
    if (!seeded) Seed(object.Id() * 0x9e3779b9u + 1);
    return dice.Between(0, 1);
}

Particle Emitter::Fresh()
{
    const auto any = [this] { return Any(); };
    Particle one{.share = any()};
    const float moment = Moment();
    const Quat turned = Euler(formTurn.x, formTurn.y, formTurn.z);
    Vec3 off, way = Forward;
    if (form == Row) off = Forward * moment;
    if (form == Sphere) off = dice.InBall(), way = off == Vec3{} ? Up : Normal(off);
    if (form == Cone) {
        const Vec2 spot = dice.InDisc();
        off = {spot.x, spot.y, 0};
        way = Normal(Forward + off * std::tan(std::min(angle, 89.f) / DegreesPerRadian));
    }
    const Vec3 own = object.LocalScale(), chain = scaling == Own ? own : object.Scale();
    const Vec3 scale = scaling == Own ? own : scaling == Chain ? chain : One;
    const Place place = local ? Place{} : object.WorldPlace();
    one.position = place.position + place.rotation * (turned * (off * radius) * chain);
    one.velocity = place.rotation * (turned * way * speed.At(moment, any()) * scale);
    one.life = life.At(moment, any());
    one.size = stretch.At(moment, {any(), any(), any()}) * (size.At(moment, any()) * std::fabs(scale.y));
    one.turn = turn.At(moment, {any(), any(), any()});
    one.colour = colour;
    return one;
}

void Emitter::Emit(int count)
{
    for (int i = 0; i < count && (ring || Count() < most); i++) Add(Fresh());
}

void Emitter::Emit(int count, Colour other)
{
    const Colour own = std::exchange(colour, other);
    Emit(count);
    colour = own;
}

void Emitter::Emit(Particle one) { Add(one); }

void Emitter::Add(Particle one)
{
    if (most <= 0 || one.life <= 0) return;
    if (one.share < 0) one.share = Any();
    if (all.capacity() < std::size_t(most)) all.reserve(std::size_t(most));
    Learn();
    if (all.empty()) low = high = one.position, widest = 0, tilted = false;
    tilted |= one.turn.x != 0 || one.turn.y != 0 || !turnSpeed.x.IsZero() || !turnSpeed.y.IsZero();
    low = Least(low, one.position), high = Most(high, one.position);
    widest = std::max(widest, std::max(one.size.x, one.size.y) + Length(one.velocity) * lengthBySpeed);
    if (Count() < most) return all.push_back(one);
    if (!ring) return;
    *std::max_element(all.begin(), all.end(), [](const Particle& a, const Particle& b) { return a.age < b.age; }) = one;
}

/// Curves are read once and not for each particle.
void Emitter::Learn()
{
    if (learned && tints == knownTints && fade == knownFade && growth == knownGrowth) return;
    knownTints = tints, knownFade = fade, knownGrowth = growth, learned = true;
    for (int i = 0; i <= Stages + 1; i++) {
        const float share = std::min(float(i) / Stages, 1.f);
        Colour tint = tints.At(share);
        tint.a *= fade.At(share);
        stages[std::size_t(i)] = {growth.At(share), tint};
    }
}

Box Emitter::Bounds() const
{
    if (all.empty()) return {object.Position(), {}};
    float most = 1;
    for (const Stage& stage : stages) most = std::max(most, stage.size);
    const Box box = Between(low - One * (widest * most * std::max(lengthBySize, 1.f)),
                            high + One * (widest * most * std::max(lengthBySize, 1.f)));
    return local ? Engine::Moved(box, Axes(object.WorldPlace())) : box;
}

}
