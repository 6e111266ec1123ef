#pragma once

#include "engine/core/component.h"
#include "engine/particles/emitter.h"

namespace KelboGame::Vehicles {

/// Dust, sparks, splinters and steam of blows. Each of its five emitters is made when it is first needed.
class ImpactEffects {
public:
    explicit ImpactEffects(Engine::Component& owner) : owner(owner) {}

    void Strike(Engine::Vec3 point, Engine::Vec3 inward, float strength);    // in the world; strength from 0 to 1
    void Shatter(const Engine::Render::Mesh* pane, Engine::Vec3 point, Engine::Vec3 inward);    // chips of its shape
    void Smoke(Engine::Vec3 point, int puffs, bool vented);    // then it grows as it rises, and drifts aside
    void Stop();
    int Count() const;
    int SmokeCount() const { return smoke ? smoke->Count() : 0; }

private:
    using Emitter = Engine::Particles::Emitter;
    Emitter& Make(Engine::Ref<Emitter>& emitter, const char* name, const char* film, int most, bool solid = false);

    Engine::Component& owner;
    Engine::Ref<Emitter> dust, sparks, fragments, smoke, shards;
};

}
