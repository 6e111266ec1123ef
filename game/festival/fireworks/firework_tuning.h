#pragma once

#include "engine/particles/emitter.h"

namespace KelboGame::Festival {

/// Fits the particles of a template to the size and the place in which it burns. Fuses are those whose names begin with
/// "Fuse_"; `root` only starts the others.
class FireworkTuning {
public:
    using Emitter = Engine::Particles::Emitter;
    static constexpr float RocketBurstHeight = 80;    // metres

    explicit FireworkTuning(Engine::Object& root);

    const std::vector<Emitter*>& Fuses() const { return fuses; }
    void ScaleFuses();                           // a small flame, however large the cracker is
    void ConfigureRocket(Engine::Vec3 ahead);    // as its handle stands
    void ConfigureFountain(float height);

private:
    bool firstFountain;
    std::vector<Emitter*> fuses, others;
    const Emitter* master;
};

}
