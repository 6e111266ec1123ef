#pragma once

#include "engine/core/component.h"
#include "engine/render/distance_bands.h"
#include "engine/render/model.h"

namespace KelboGame::Shell {

/// Hides small things outside the house from a distance on, so that a phone draws less of them at a time. Cells that
/// stream see to theirs themselves.
class MobileRenderBudget final : public Engine::Component {
public:
    using Model = Engine::Render::Model;

    void Initialize(const std::vector<Engine::Ref<Model>>& neverHidden = {});
    void SetQuality(int tier);

    int ManagedCount() const { return int(surfaces.size()); }
    int HiddenCount() const;

    /// A global value: metres up to which grass is drawn.
    static constexpr const char* GrassDistance = "_KelboGrassDistance";

    void LateFrame() override;
    void Disabled() override;

private:
    struct Surface {
        Engine::Ref<Model> renderer;
        bool original;    // hidden before we came
        int band;         // of distance, from which on it is hidden
        Engine::Vec3 centre;
    };
    void Collect(const Engine::Scene& scene);
    void Gather(Engine::Scene& opened);
    void Drop(Engine::Scene& closed);
    void Publish();
    void Changed(std::size_t surface, int band);

    std::vector<Surface> surfaces;
    std::vector<Engine::Ref<Model>> blockers;
    Engine::Render::DistanceBands group;
    std::optional<Engine::Render::Value> previousGrass;
    int quality = 1;
    bool tracking = false, ownsGrass = false;

public:
    FIELDS(MobileRenderBudget, ManagedCount, HiddenCount)
};

}
