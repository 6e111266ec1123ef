#pragma once

#include "engine/audio/sound.h"
#include "engine/particles/emitter.h"

namespace KelboGame::Challenges {

/// What a challenge gives back to ears, eyes and hands: blows, dust, confetti, a pulse of the gamepad. It stands on the
/// challenge's own object and goes with it. All points are the world's.
class SportsFeedback final : public Engine::Component {
public:
    void Strike(Engine::Vec3 point);                     // a ball is kicked
    void Bounce(Engine::Vec3 point, float speed);        // off anything but a net, m/s; a racket's hit: 8
    void NetContact(Engine::Vec3 point, float speed);    // m/s
    void Score(Engine::Vec3 point);
    void Dust(Engine::Vec3 point, int count);
    void GoalCannons(const Engine::Object& goal);    // two of them, beside its posts; it looks into the goal
    void Pulse();                                    // that he feels, unless he has switched it off

    int ParticleCount() const;

    static constexpr bool OnePerObject = true;
    void Created() override;

private:
    using Emitter = Engine::Particles::Emitter;
    using Clip = Engine::Asset<Engine::Audio::Clip>;
    Emitter& Burst(const char* name, const char* film, int most, Engine::Particles::Amount size);
    Emitter& Cannon(const char* name);
    void Knock(Engine::Vec3 point, float share);
    void Play(Engine::Vec3 point, const Clip& clip, float share);

    Engine::Ref<Emitter> dust, celebrate, cannons[2];    // left and right
    Engine::Ref<Engine::Audio::Sound> source;
    Clip hit, bounce, success;
    double nextImpact = 0;    // when a touch is heard again

public:
    FIELDS(SportsFeedback, ParticleCount)
};

}
