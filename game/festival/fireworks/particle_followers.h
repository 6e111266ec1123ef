#pragma once

#include "engine/audio/sound.h"
#include "engine/particles/emitter.h"
#include "game/festival/fireworks/firework_light.h"

namespace KelboGame::Festival {

class ParticleSpeedController;

/// Something bursts wherever a particle ends: shells in the sky, crackers of a chain.
class ParticleBurst final : public Engine::Component {
public:
    struct Part {
        Engine::Ref<Engine::Particles::Emitter> emitter;
        int count = 1;
        bool tinted = false;    // it takes the colour of who has ended

        FIELDS(Part, emitter, count, tinted)
    };
    Engine::Ref<Engine::Particles::Emitter> of;
    std::vector<Part> parts;
    std::vector<Engine::Colour> colours;        // of those, one after the other, in place of it
    Engine::Ref<Engine::Audio::Sound> sound;    // comes from there
    float loudUpTo = 0;    // metres from there, and nine times as far until it is silent; 0: as set
    FireworkLight::Power flash{};

    void Frame() override;

private:
    void Burst(const Engine::Particles::Particle& ended);
    std::size_t bursts = 0;

public:
    FIELDS(ParticleBurst, of, parts, colours, sound, loudUpTo, flash)
};

/// Flies with the first particle of an emitter, its top ahead, and is gone with it: the body of a rocket. What smoulders
/// below it goes out then.
class ParticleRider final : public Engine::Component {
public:
    Engine::Ref<Engine::Particles::Emitter> on;

    void Frame() override;

private:
    bool flies = false;

public:
    FIELDS(ParticleRider, on)
};

/// Turns and never stops, once its particles have begun to play.
class SpinnerCrackerRotation final : public Engine::Component {
public:
    Engine::Vec3 axis = Engine::Up;
    float speed = 30;    // degrees a second
    Engine::Ref<Engine::Particles::Emitter> ps;

    void Frame() override;

private:
    bool shouldRotate = false;

public:
    FIELDS(SpinnerCrackerRotation, axis, speed, ps)
};

/// The string of a chain, whose parts go as its crackers do.
class ChainBody final : public Engine::Component {
public:
    static constexpr int Parts = 8;
    Engine::Ref<ParticleSpeedController> chain;

    void Frame() override;

    FIELDS(ChainBody, chain)
};

/// The flickering light of sparks that go on pouring.
class SparkLight final : public Engine::Component {
public:
    Engine::Ref<Engine::Particles::Emitter> of;
    Engine::Colour colour{1, 0.72f, 0.38f};
    float height = 0.7f;    // metres above its object
    float intensity = 5;    // of the lamp, with as many sparks as there may be

    void Frame() override;

private:
    double next = 0;

public:
    FIELDS(SparkLight, of, colour, height, intensity)
};

}
