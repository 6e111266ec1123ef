#pragma once

#include "engine/audio/sound.h"
#include "engine/particles/line.h"
#include "engine/physics/body.h"

namespace KelboGame::Challenges {

/// A badminton court's shuttle: in a hand, on its way, or wherever it fell.
class Shuttle {
public:
    bool bold = false;    // somebody has to hit it

    void Make(const Engine::Object& like, Engine::Object& parent);

    void Hold(Engine::Vec3 at);                         // until it is hit or dropped
    void Launch(Engine::Vec3 target, float seconds);    // without any drag
    void LetGo();                                       // it falls out of a hand
    void Drop(Engine::Vec3 at, Engine::Vec3 velocity, Engine::Vec3 spin = {});
    void Show(float seconds);    // in each frame: cork first, and so that one sees it from afar

    bool Lands(float ground);         // in this frame; it hardly bounces, and never sinks in
    void Clack(float share) const;    // of a racket's full blow

    bool Is(const Engine::Physics::Body& other) const { return body.Get() == &other; }
    Engine::Object& Thing() const { return body->object; }
    Engine::Vec3 Position() const { return body->object.Position(); }
    Engine::Vec3 Velocity() const { return body->Velocity(); }
    Engine::Vec3 After(float seconds) const;    // where it will be if nothing stops it

private:
    Engine::Ref<Engine::Physics::Body> body;
    Engine::Ref<Engine::Object> feathers;    // the model, which turns by itself
    Engine::Ref<Engine::Particles::Line> trail;
    Engine::Ref<Engine::Audio::Sound> sound;
};

}
