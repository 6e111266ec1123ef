#pragma once

#include "engine/render/daylight.h"
#include "game/shell/streaming/house_shadow_geometry.h"

namespace KelboGame::Streaming {

/// Things that lie wholly in the shadow of a roof throw none themselves: nobody could see it.
class HouseSunShadowBudget final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<Engine::Render::Daylight> sun;
    int renderersPerFrame = 48;
    float safetyMargin = 0.08f;    // metres

    int EligibleCount() const { return int(targets.size()); }
    int SurfaceCount() const { return int(surfaces.size()); }
    int SuppressedCount() const;
    double LastPassMilliseconds() const { return lastPass; }    // from a change until all casters were looked at
    bool Settled() const { return !dirty && cursor == targets.size(); }

    static constexpr int Order = 320;
    void Enabled() override;
    void LateFrame() override;
    void Disabled() override;

private:
    using Model = Engine::Render::Model;

    struct Plane {
        Engine::Vec3 normal;
        float offset = 0;    // along it
    };
    struct Prism {    // the shadow of a surface: behind all its planes
        Engine::Ref<Model> renderer;
        std::vector<Plane> planes;
    };
    struct Target {
        Engine::Ref<Model> renderer;
        Engine::Box bounds;
        Engine::Affine matrix;
        bool owned = false;    // its shadow is off because of us
    };
    struct Blocker {
        Engine::Ref<Model> renderer;
        Engine::Affine matrix;
        bool casting;
    };

    bool Shines() const;
    void Rebuild(Engine::Vec3 toSun);
    bool CastersAreRead() const;
    void Evaluate(Target& target) const;
    bool Covers(const Prism& prism, const Engine::Box& box) const;
    void Restore();
    void Changed(Engine::Scene&) { dirty = true; }

    std::vector<Target> targets;
    std::vector<Prism> surfaces;
    std::vector<Blocker> blockers;    // whose shadows the prisms are, or would be if they threw any
    Engine::Vec3 evaluatedSun;
    std::size_t cursor = 0;    // the next target
    bool dirty = true, shadowing = false;
    double passStarted = 0, lastPass = 0;    // real time; milliseconds
    double nextBlockerCheck = 0;             // unscaled time

public:
    FIELDS(HouseSunShadowBudget, sun, renderersPerFrame, safetyMargin, EligibleCount, SuppressedCount,
           LastPassMilliseconds, Settled)
};

}
